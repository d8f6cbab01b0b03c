#pragma once

#include "FinInputForm.h"

// The profit and loss report of a fact variant; in a plan, that of the part of the year before it starts.
class TReportForm final : public TFinInputForm {
public:
    TReportForm(TViewManager &link, int viewKind) : TFinInputForm(link, viewKind, Family::Report) { }

    PeriodRange periodChoice() const override { return periodsSinceYearStart(); }
    std::vector<Printout> printouts(ExportTarget target) const override; // the official form
    bool HasViewCommand() const override { return true; }
    void TabSetChange(int tab); // of a form that has several

protected:
    QString baseName() const override;
    TableSpec describe(const ViewContext &context) const override;

private:
    void addTabs(TableSpec &table, const QStringList &tabs) const;

    int m_tab = 0;
};
