#pragma once

#include "model/objects/VyrItem.h"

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

// The questions under which economic rows answer these and a few more. GetParam takes the current and the base period.
namespace EcoQuery {

enum Number : int {
    GroupCaption = 10, // a selector instead of the period
    ValueIndex = 210,
    VolumeIndex = 211,
    PriceIndex = 212,
    GrowthEffect = 220,
    VolumeEffect = 221,
    PriceEffect = 222,
    ValueGrowth = 230,
    VolumeGrowth = 231,
    PriceGrowth = 232,
    HoldsInput = 652,
};

} // namespace EcoQuery
