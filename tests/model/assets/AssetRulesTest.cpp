#include "model/plan/assets/Depreciation.h"
#include "model/plan/assets/InitialCost.h"
#include "model/plan/assets/WriteOff.h"

#include <gtest/gtest.h>

#include <map>

namespace {

Fixed amount(long double value) { return *Fixed::fromReal(value); }
BookValue book(long double cost, long double wear) { return {amount(cost), amount(wear)}; }

std::vector<Fixed> sameInAll(int periods, int value)
{
    return std::vector<Fixed>(std::size_t(periods + 1), Fixed::whole(value));
}

using ByPeriod = std::map<int, double>;

ByPeriod amountsOf(const WriteOffSchedule &schedule)
{
    ByPeriod amounts;
    for (std::size_t period = 0; period < schedule.size(); ++period) {
        if (schedule[period].amount != Fixed())
            amounts[int(period)] = double(schedule[period].amount.toReal());
    }
    return amounts;
}

constexpr HalfYears years{1, 12}, quarters{1, 3}, months{1, 1}, quartersFromJuly{7, 3};

} // namespace

TEST(DepreciationRule, TheLastChargeTakesWhatIsLeft)
{
    const struct {
        const char *what;
        BookValue before;
        long double rate;
        int period;
        long double charge, excess;
    } cases[] = {
        {"an ordinary charge", book(1000, 100), 10, 1, 100, 0},
        {"no rate, no charge, however little is left", book(1000, 999.5L), 0, 1, 0, 0},
        {"a small rest goes with it", book(1000, 899), 10, 1, 101, 0},
        {"a larger one stays", book(1000, 898.9L), 10, 1, 100, 0},
        {"more than is left", book(1000, 960), 10, 1, 40, 60},
        {"a rate that was rounded down", book(3000000, 2749989), 8.3333L, 12, 250011, 0},
        {"a rate that was rounded up", book(3000000, 2916690), 2.7778L, 36, 83310, 0},
        {"the same miss too early to come from rounding", book(3000000, 2916690), 2.7778L, 15, 83310, 24},
        {"wear above the cost gives nothing back", book(100, 120), 10, 1, 0, 30},
    };
    for (const auto &c : cases) {
        const DepreciationCharge charge = chargeByRate(c.before, amount(c.rate), c.period, Fixed::whole(1));
        EXPECT_EQ(charge.amount, amount(c.charge)) << c.what;
        EXPECT_EQ(charge.excess, amount(c.excess)) << c.what;
    }
}

TEST(SaleRule, FindsWhatIsImpossible)
{
    const struct {
        const char *what;
        BookValue before;
        int unsold;
        BookValue sold;
        SaleFaults faults;
        BookValue rest;
    } cases[] = {
        {"a half", book(100, 40), 100, book(50, 20), {}, book(50, 20)},
        {"one unit too much passes", book(100, 40), 100, book(101, 41), {}, {}},
        {"fully depreciated, and off the books", {}, 100, book(100, 100), {}, {}},
        {"sold before", {}, 0, {}, {.nothingToSell = true}, {}},
        {"more than there is", book(100, 40), 100, book(150, 40), {.costTooHigh = true}, {}},
        {"without its wear", book(100, 40), 100, book(90, 0), {.residualTooHigh = true}, {}},
        {"what is not there", {}, -50, book(30, 0), {.costTooHigh = true}, {}},
        {"more wear than there is", book(100, 40), 100, book(60, 50), {.wearTooHigh = true}, {}},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(checkSale(c.before, Fixed::whole(c.unsold), {Fixed::whole(45), c.sold}), c.faults) << c.what;
        EXPECT_EQ(afterSale(c.before, c.sold), c.rest) << c.what;
        EXPECT_EQ(takenBySale(c.before, c.sold).residual(), c.before.residual() - c.rest.residual()) << c.what;
    }
}

TEST(InitialCostRule, HoldsCustomsInterestAndTheVatThatCannotBeDeducted)
{
    const Fixed hundred = Fixed::whole(100), ten = Fixed::whole(10);
    std::vector<InvestmentCosts> costs(6);
    costs[1].invested = costs[2].invested = costs[3].invested = hundred;
    const std::vector<Fixed> unfinished = unfinishedInvestments(costs, 4);
    EXPECT_EQ(unfinished, (std::vector<Fixed>{{}, hundred, Fixed::whole(200), Fixed::whole(300), {}, {}}));
    EXPECT_EQ(unfinishedInvestments(costs, 0).back(), Fixed::whole(300));

    const ConstructionInterest alone{sameInAll(5, 10), unfinished}, withOthers{sameInAll(5, 10), sameInAll(5, 400)};
    EXPECT_EQ(initialCost(costs, 4, {}, {}), Fixed::whole(300));
    EXPECT_EQ(initialCost(costs, 4, alone, {}), Fixed::whole(330));
    EXPECT_EQ(initialCost(costs, 4, withOthers, {}), Fixed::whole(315));

    costs[4] = {.invested = {}, .duty = hundred, .fees = ten};
    EXPECT_EQ(initialCost(costs, 4, alone, amount(0.2L)), Fixed::whole(400 + 80 + 10 + 30));
}

TEST(WriteOffRule, AnExistingAssetGoesByItsLife)
{
    const struct {
        HalfYears calendar;
        int life;
        ByPeriod amounts;
    } cases[] = {
        {years, 36, {{1, 1000}}},
        {years, 37, {{1, 500}, {2, 300}, {3, 200}}},
        {quarters, 24, {{2, 500}, {4, 500}}},
        {quarters, 180, {{2, 250}, {4, 250}, {6, 150}, {8, 150}, {10, 100}, {12, 100}}},
        {quartersFromJuly, 120, {{2, 250}, {4, 150}, {6, 150}, {8, 100}, {10, 100}}},
        {months, 181, {{6, 50}, {12, 50}}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(amountsOf(scheduleOfExistingAsset(c.calendar, sameInAll(14, 1000), c.life)), c.amounts) << c.life;
    EXPECT_EQ(amountsOf(scheduleOfExistingAsset(years, sameInAll(14, 1000), 181)).size(), 10u);
}

TEST(WriteOffRule, ANewAssetGoesWithinItsFirstYear)
{
    const struct {
        int commissioned, soldIn, sold;
        ByPeriod amounts;
    } cases[] = {
        {3, 0, 0, {{6, 500}, {12, 500}}},
        {6, 0, 0, {{6, 500}, {12, 500}}},
        {9, 0, 0, {{12, 1000}}},
        {12, 0, 0, {{12, 1000}}},
        {14, 0, 0, {{18, 500}}}, // the plan ends first
        {3, 8, 400, {{6, 500}, {12, 300}}},
        {3, 8, 1100, {{6, 500}}}, // what is sold holds customs and interest too
        {3, 3, 400, {{6, 500}, {12, 500}}}, // the base of that period is without it
        {0, 0, 0, {}},
    };
    for (const auto &c : cases) {
        std::vector<Fixed> sold(21);
        sold[std::size_t(c.soldIn)] = Fixed::whole(c.sold);
        EXPECT_EQ(amountsOf(scheduleOfNewAsset(months, sameInAll(20, 1000), sold, c.commissioned)), c.amounts)
            << c.commissioned << ' ' << c.soldIn;
    }
}

TEST(WriteOffRule, APlotGoesInSevenYears)
{
    const struct {
        HalfYears calendar;
        int ownedFrom;
        double first;
        std::size_t parts;
    } cases[] = {{years, 2, 200, 7}, {quarters, 1, 100, 14}, {quarters, 3, 200, 13}, {months, 6, 100, 14}};
    for (const auto &c : cases) {
        const ByPeriod amounts = amountsOf(scheduleOfLand(c.calendar, sameInAll(100, 1400), c.ownedFrom));
        EXPECT_EQ(amounts.begin()->second, c.first);
        EXPECT_EQ(amounts.size(), c.parts);
    }
}

TEST(WriteOffRule, AnIntangibleAssetGoesAsItGrows)
{
    std::vector<Fixed> base = sameInAll(6, 300);
    base[1] = base[2] = Fixed::whole(100);
    EXPECT_EQ(amountsOf(scheduleOfGrowth(quarters, base)), (ByPeriod{{2, 100}, {4, 200}}));
}
