#pragma once

#include "FinInputForm.h"

// Figures that are kept beside a statement. Two windows share their family; each copies and clears only its own rows.
class TFinInputDopForm : public TFinInputForm {
public:
    TFinInputDopForm(TViewManager &link, int viewKind) : TFinInputForm(link, viewKind, Family::AdditionalData) { }

protected:
    TableSpec additionalData(std::span<const int> idents) const;
    VariantCommand copiesColumn(Cell source, Cell target) const override;
};

class TBalanceDopForm final : public TFinInputDopForm {
public:
    using TFinInputDopForm::TFinInputDopForm;

protected:
    TableSpec describe(const ViewContext &context) const override;
};

// It also shows the depreciation from the addition to the report.
class TReportDopForm final : public TFinInputDopForm {
public:
    using TFinInputDopForm::TFinInputDopForm;

    PeriodRange periodChoice() const override { return periodsSinceYearStart(); }
    void importFigures(); // from the report, the cash flows and the staff
    void switchAutoDepreciation();

protected:
    TableSpec describe(const ViewContext &context) const override;

private:
    bool replaceFigures(const VariantCommand &command); // asks if that puts other figures in place of typed ones
};
