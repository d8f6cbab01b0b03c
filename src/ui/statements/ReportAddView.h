#pragma once

#include "FinInputForm.h"

// The addition to the profit and loss report: the costs by their elements.
class TReportAddForm final : public TFinInputForm {
public:
    TReportAddForm(TViewManager &link, int viewKind) : TFinInputForm(link, viewKind, Family::ReportAddition) { }

    PeriodRange periodChoice() const override { return periodsSinceYearStart(); }

protected:
    TableSpec describe(const ViewContext &context) const override;
};
