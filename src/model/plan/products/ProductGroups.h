#pragma once

#include "model/economy/revenue/ProductItems.h"

// What a group of planned products and the total of all have in common.

// Sales, output, stocks and the opening balances of the rows below. Quantities add up only in a common unit.
void sumProducts(TCustomProductItem &group, PeriodRange periods);

// Once the products have their cost price: in all groups from this one down, the output, the finished goods and the
// work in progress. Semi-products are no finished goods, and their output is inside that of other products.
void sumCostPrice(TCustomProductItem &group);

// For the tables of columns
constexpr ValueColumn productMoney(int code, int column, int firstPeriod = 1)
{
    return {.code = code,
        .column = column,
        .role = Role::Sum,
        .money = Money::Variant,
        .firstPeriod = firstPeriod,
        .entered = false};
}
constexpr ValueColumn productQuantity(int code, int column, int firstPeriod = 1, bool entered = false)
{
    return {.code = code,
        .column = column,
        .kind = Kind::Quantity,
        .role = Role::Quantity,
        .firstPeriod = firstPeriod,
        .entered = entered};
}
