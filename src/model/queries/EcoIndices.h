#pragma once

#include "model/rows/VyrItem.h"

// How a row has changed between two displayed periods, each named by its last period. An index of 1 means no change;
// it is 0 where there is nothing to compare with.
struct Compared {
    int current, base;
};

Fixed valueIndex(const TVyrItem &row, Compared periods);
Fixed volumeIndex(const TVyrItem &row, Compared periods); // of unlike things: their quantities at the earlier prices
Fixed priceIndex(const TVyrItem &row, Compared periods);

// What a cost has added to the profit: what it would be had it grown like the revenue, less what it is.
Fixed GetGrowthFactor(const TVyrItem &cost, Compared periods);
Fixed volumeEffect(const TVyrItem &cost, Compared periods); // the part of that which is due to its quantity

// The sums of what the single costs have added to the profit, and of what they have taken from it. The row is one of
// their family; 0 for any other.
Fixed GetSumPlus(const TVyrItem &row, Compared periods);
Fixed GetSumMinus(const TVyrItem &row, Compared periods);
