#pragma once

#include "FinInputForm.h"

// The balance sheet of a fact variant, the opening balance of a plan.
class TBalanceForm final : public TFinInputForm {
public:
    TBalanceForm(TViewManager &link, int viewKind) : TFinInputForm(link, viewKind, 104) {}
    void FormCreate() override;

    void copyToYearStart();

protected:
    TableSpec describe(const ViewContext &context) const override;
    QString check() const override; // whether assets and liabilities agree
};
