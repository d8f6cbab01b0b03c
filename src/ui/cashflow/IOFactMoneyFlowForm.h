#pragma once

#include "model/cashflow/FactInputFlowFamily.h"
#include "ui/views/PrimaryGridForm.h"

// The cash-flow report of a fact variant: one period at a time, in the form of its date.
class TIOFactMoneyFlowForm final : public TPrimaryGridForm {
public:
    using TPrimaryGridForm::TPrimaryGridForm;
    void FormCreate() override;

    PeriodRange periodChoice() const override;
    std::vector<Printout> printouts(ExportTarget target) const override; // the official form

    TFactInputFlowFamily &report() const;
    TCustomFactFlowItem *currentLine() const { return static_cast<TCustomFactFlowItem *>(currentRow()); }

    // Its commands
    void InsertNewItem();
    void RenameCurrentItem();
    void DeleteCurrentItem();
    void copyTo(); // the current column to another one, in a period of the same form
    void switchYearToDate();

protected:
    QString baseName() const override;
    TableSpec describe(const ViewContext &context) const override;
    QString check() const override; // the first error of the period

private:
    QList<ViewButton> commands() const;
};
