#pragma once

#include "FinInputForm.h"

// The enterprise's shares. They are entered once a year, so the window shows only the periods that end one.
class TStocksForm final : public TFinInputForm {
public:
    TStocksForm(TViewManager &link, int viewKind) : TFinInputForm(link, viewKind, Family::Shares) { }
    void FormCreate() override;

    PeriodRange periodChoice() const override;
    int periodStep() const override;

protected:
    TableSpec describe(const ViewContext &context) const override;
    bool isObsolete() const override; // no period ends a year
    void closeEvent(QCloseEvent *event) override;
};
