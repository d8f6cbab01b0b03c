#pragma once

#include "model/rows/VyrItem.h"

// How a tax is split between the budgets, in per cent.
struct BudgetShares {
    Fixed federal = {}, regional = {}, local = {};

    bool operator==(const BudgetShares &) const = default;
    Fixed total() const { return federal + regional + local; }
};

// The split with which a tax starts; nothing for a row that is not split.
std::optional<BudgetShares> usualBudgetShares(ItemId tax, const VariantContext &variant, int period);

BudgetShares budgetSharesOf(const TVyrItem &tax, int period);
void setBudgetShares(TVyrItem &tax, int period, const BudgetShares &shares);
