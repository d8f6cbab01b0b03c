#pragma once

#include <algorithm>

// How much of an expense, or of a group of expenses, a product or a group of products holds in one period.
// GetParam takes the packed id of the expense, then the period. Facts and services know only their own output.
namespace ExpenseQuery {
enum Number : int {
    InOneUnit = 170, // of its stock, on average; period 0: of the opening stock
    InSales = 254,
    InOwnOutput = 260, // what was finished, without what came with its semi-products
    Consumed = 264, // in the period, before work in progress; its semi-products aside
    InProgress = 266, // at the end of the period; period 0: at the start of the plan
    MineralTax = 268, // all of it, if it is the tax on this very mineral
    InOutput = 272, // what was finished, its semi-products included
    InFinalOutput = 274, // the same, but nothing for a semi-product, which is part of another's output

    // In the displayed money unit; the outputs over the displayed period that ends with the one asked for
    ShownInOwnOutput = 262,
    ShownConsumed = 265,
    ShownInProgress = 267,
    ShownInOutput = 273,
};
} // namespace ExpenseQuery

constexpr bool isExpenseQuery(int question)
{
    using namespace ExpenseQuery;
    constexpr int all[] = {InOneUnit, InSales, InOwnOutput, Consumed, InProgress, MineralTax, InOutput, InFinalOutput,
        ShownInOwnOutput, ShownConsumed, ShownInProgress, ShownInOutput};
    return std::ranges::count(all, question) > 0;
}
