#pragma once

#include "FinInputForm.h"

// A statement under the simplified tax: all periods side by side, and only the rows in use.
class TFinInputReductiveForm : public TFinInputForm {
public:
    using TFinInputForm::TFinInputForm;

    void useRow();
    void dropRow(); // with its values

protected:
    TableSpec reductive() const;
};

class TFinInputIncomeAndExpensesForm final : public TFinInputReductiveForm {
public:
    TFinInputIncomeAndExpensesForm(TViewManager &link, int viewKind) :
        TFinInputReductiveForm(link, viewKind, Family::IncomeAndExpenses)
    {
    }

protected:
    TableSpec describe(const ViewContext &context) const override;
};

class TFinInputPropertyForm final : public TFinInputReductiveForm {
public:
    TFinInputPropertyForm(TViewManager &link, int viewKind) : TFinInputReductiveForm(link, viewKind, Family::Property)
    {
    }

protected:
    TableSpec describe(const ViewContext &context) const override;
};
