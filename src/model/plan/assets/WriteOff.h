#pragma once

#include "base/money/Fixed.h"

#include <optional>
#include <span>
#include <vector>

// Under the agricultural tax an asset is no expense by its depreciation: its cost is written off at the ends of
// half-years, by a schedule that the law gives for each kind of asset. Lists are indexed by period; entry 0 is empty.

// Which periods close a half-year; also those behind the last one of the plan.
struct HalfYears {
    int firstMonth = 1; // in which period 1 begins
    int monthsPerPeriod = 12;

    bool closesYear(int period) const { return monthsGone(period) % 12 == 0; }
    bool closesHalfYear(int period) const { return monthsGone(period) % 6 == 0; } // the second one too
    bool isYearly() const { return monthsPerPeriod == 12; }
    int monthsGone(int period) const { return firstMonth - 1 + period * monthsPerPeriod; } // since that year began
};

struct WriteOffShare {
    Fixed percent, amount;
};
using WriteOffSchedule = std::vector<WriteOffShare>;

// An asset that the enterprise had before: with a life of up to 3 years in one year, of up to 15 years in three
// (50, 30 and 20 %), else in ten.
WriteOffSchedule scheduleOfExistingAsset(const HalfYears &calendar, std::span<const Fixed> base, int life);

// A new asset: in equal parts over what is left of the year of its commissioning. A sale lowers the parts that follow.
WriteOffSchedule scheduleOfNewAsset(
    const HalfYears &calendar, std::span<const Fixed> base, std::span<const Fixed> soldCost, int commissioned);

// A plot: in equal parts over seven years.
WriteOffSchedule scheduleOfLand(const HalfYears &calendar, std::span<const Fixed> base, int ownedFrom);

// An intangible asset: at the end of each half-year what has been spent on it since the last one.
WriteOffSchedule scheduleOfGrowth(const HalfYears &calendar, std::span<const Fixed> base);

// The first period in which the entered amounts so far exceed the limit of that period.
std::optional<int> firstOverrun(std::span<const Fixed> amounts, std::span<const Fixed> limits);

// Who sells an asset within so many periods must restore what was written off beyond its depreciation.
int periodsOfRestoration(int life, int monthsPerPeriod);
