#include "WriteOff.h"

#include "base/money/Percent.h"

#include <algorithm>

namespace {

constexpr int ShortLife = 36, MediumLife = 180; // months

std::vector<int> yearlyPercents(int life)
{
    if (life <= ShortLife)
        return {100};
    if (life <= MediumLife)
        return {50, 30, 20};
    return std::vector<int>(10, 10);
}

} // namespace

WriteOffSchedule scheduleOfExistingAsset(const HalfYears &calendar, std::span<const Fixed> base, int life)
{
    const std::vector<int> percents = yearlyPercents(life);
    const Fixed partsOfYear = Fixed::whole(calendar.isYearly() ? 1 : 2);
    WriteOffSchedule schedule(base.size());
    std::size_t year = 0;
    for (std::size_t period = 1; period < base.size() && year < percents.size(); ++period) {
        if (!calendar.closesHalfYear(int(period)))
            continue;
        const Fixed percent = Fixed::whole(percents[year]) / partsOfYear;
        schedule[period] = {percent, percentOf(base[period], percent)};
        if (calendar.closesYear(int(period)))
            ++year;
    }
    return schedule;
}

WriteOffSchedule scheduleOfNewAsset(
    const HalfYears &calendar, std::span<const Fixed> base, std::span<const Fixed> soldCost, int commissioned)
{
    WriteOffSchedule schedule(base.size());
    if (commissioned < 1)
        return schedule;
    int firstPoint = commissioned;
    while (!calendar.closesHalfYear(firstPoint))
        ++firstPoint;
    const Fixed parts = Fixed::whole(calendar.closesYear(firstPoint) ? 1 : 2);
    Fixed value = base[std::size_t(commissioned)]; // a sale of that period is taken off already
    for (auto period = std::size_t(commissioned); period < base.size(); ++period) {
        if (int(period) > commissioned)
            value = std::max(value - soldCost[period], Fixed());
        if (calendar.closesHalfYear(int(period)))
            schedule[period].amount = value / parts;
        if (calendar.closesYear(int(period)))
            break;
    }
    return schedule;
}

WriteOffSchedule scheduleOfLand(const HalfYears &calendar, std::span<const Fixed> base, int ownedFrom)
{
    constexpr int AllHalfYears = 14;
    WriteOffSchedule schedule(base.size());
    if (ownedFrom < 1)
        return schedule;
    int left = AllHalfYears;
    for (auto period = std::size_t(ownedFrom); period < base.size() && left > 0; ++period) {
        if (!calendar.closesHalfYear(int(period)))
            continue;
        // The first year counts in full, also when the plot is bought in its second half.
        const bool wholeYear = calendar.isYearly() || (left == AllHalfYears && calendar.closesYear(int(period)));
        const int halves = wholeYear ? 2 : 1;
        const Fixed part = Fixed::whole(halves), all = Fixed::whole(AllHalfYears);
        schedule[period] = {asPercent(part, all), Fixed::muldiv(base[period], part, all)};
        left -= halves;
    }
    return schedule;
}

WriteOffSchedule scheduleOfGrowth(const HalfYears &calendar, std::span<const Fixed> base)
{
    WriteOffSchedule schedule(base.size());
    Fixed writtenOff;
    for (std::size_t period = 1; period < base.size(); ++period) {
        if (!calendar.closesHalfYear(int(period)) || base[period] <= Fixed())
            continue;
        schedule[period].amount = base[period] - writtenOff;
        writtenOff = base[period];
    }
    return schedule;
}

std::optional<int> firstOverrun(std::span<const Fixed> amounts, std::span<const Fixed> limits)
{
    Fixed sum;
    for (std::size_t period = 1; period < amounts.size(); ++period) {
        sum += amounts[period];
        if (amounts[period] > Fixed() && sum > limits[period])
            return int(period);
    }
    return std::nullopt;
}

int periodsOfRestoration(int life, int monthsPerPeriod)
{
    constexpr int ThreeYears = 36, TenYears = 120;
    return (life <= MediumLife ? ThreeYears : TenYears) / monthsPerPeriod;
}
