#pragma once

#include "base/money/Fixed.h"

#include <optional>

class TGainItem;
class TVyrItem;

// Where a product or a group of products holds an expense, in one period.
enum class ExpenseIn {
    OneUnit, // of its stock, on average; period 0: of the opening stock
    Sales, // what was sold
    OwnOutput, // what was finished, without what came with its semi-products
    Consumption, // what it took in the period, before work in progress; its semi-products aside
    WorkInProgress, // at the end of the period; period 0: at the start of the plan
    MineralTax, // all of it, if it is the tax on this very mineral
    Output, // what was finished, its semi-products included
    FinalOutput, // the same, but nothing for a semi-product, which is part of another's output
};

// How much of an expense, or of a group of expenses, a product or a service holds, or a group of them. Facts and
// services know only their own output. In a plan of products the cost price is worked out anew up to that period: not
// for loops.
std::optional<Fixed> expenseIn(const TGainItem &sold, ExpenseIn where, const TVyrItem &expense, int period);
