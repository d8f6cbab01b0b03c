#pragma once

#include "model/economy/resources/SumMatExpensesItem.h"

// A standard group of a plan's materials, or their total. It keeps customs duties and fees as one amount.
class TSumMatExpensesItem final : public TCustomSumMatExpensesItem {
public:
    using TCustomSumMatExpensesItem::TCustomSumMatExpensesItem;
    static const RowClass Class;

    Fixed GetNDSRate() const override; // proposed for new materials
    Fixed GetSValue(int period) const override;
    Fixed GetCValue(int period) const override;
    Fixed GetData(int period, int code) const override;

protected:
    int codeInSum(const TVyrItem &below, int code) const override;

private:
    Fixed soldWithTaxes(int period) const;
};
