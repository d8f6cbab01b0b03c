#pragma once

#include "FinInputForm.h"

// A statement of simplified taxation: all periods side by side, and of its rows those that the user has put to use.
class TFinInputReductiveForm : public TFinInputForm {
public:
    using TFinInputForm::TFinInputForm;

    void useRow();
    void dropRow(); // with its values

protected:
    TableSpec reductive() const;
};

class TFinInputIncomeAndExpensesForm final : public TFinInputReductiveForm { // view kind 606
public:
    TFinInputIncomeAndExpensesForm(TViewManager &link, int viewKind) : TFinInputReductiveForm(link, viewKind, 127) {}

protected:
    TableSpec describe(const ViewContext &context) const override;
};

class TFinInputPropertyForm final : public TFinInputReductiveForm { // view kind 607
public:
    TFinInputPropertyForm(TViewManager &link, int viewKind) : TFinInputReductiveForm(link, viewKind, 128) {}

protected:
    TableSpec describe(const ViewContext &context) const override;
};
