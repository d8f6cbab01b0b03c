#include "model/plan/costprice/WorkInProgress.h"

#include <gtest/gtest.h>

using namespace Costing;

TEST(WorkInProgress, TheOpeningBalanceLeavesFirst)
{
    const struct {
        double passedOn, passed, left;
    } cases[] = {{25, 280, 60}, {5, 50, 290}, {10, 100, 240}, {0, 0, 340}, {31, 352, 0}};
    for (const auto &c : cases) {
        const WipSplit split = splitWip(10, 20, c.passedOn); // 10 for 100, 20 more at 12
        EXPECT_DOUBLE_EQ(split.passed(100.0, 12.0), c.passed) << c.passedOn;
        EXPECT_DOUBLE_EQ(split.left(100.0, 12.0), c.left) << c.passedOn;
    }
}

TEST(WorkInProgress, ConsumptionAndOutputFollowTheRule)
{
    enum Problem { None, Negative, Overdrawn, DespiteAll };
    const struct {
        const char *what;
        WipRule rule;
        double opening, entered, byNorm;
        double consumed, finished, closing;
        Problem problem = None;
    } cases[] = {
        {"a quarter stays", {25}, 0, 0, 75, 100, 75, 25},
        {"the balance counts", {25}, 25, 999, 75, 75, 75, 25},
        {"a pause keeps the balance", {0, false, false}, 25, 0, 0, 0, 0, 25},
        {"output without a norm leaves it there", {0}, 25, 0, 0, 0, 0, 25, Negative},
        {"too much is there already", {25}, 200, 0, 75, 0, 75, 125, Negative},
        {"the last digit of a norm asks for nothing", {0}, 100, 0, 100.0000000001, 0, 100.0000000001, 0},
        {"all stays", {100, false, false}, 10, 30, 0, 30, 0, 40},
        {"more than all is all", {150}, 10, 30, 5, 30, 0, 40, DespiteAll},
        {"the output follows", {20, true}, 10, 40, 999, 40, 40, 10},
        {"but not without production", {20, true, false}, 10, 40, 0, 40, 0, 50},
        {"an older norm for a pause passes on what there is", {20, true, false}, 10, 40, 30, 40, 30, 20},
        {"and no more", {20, true, false}, 10, 0, 30, 0, 10, 0},
        {"what is entered for a pause stays too", {20, false, false}, 10, 40, 0, 40, 0, 50},
        {"both are entered", {}, 10, 40, 45, 40, 45, 5},
        {"and may not fit", {}, 10, 40, 51, 40, 51, 0, Overdrawn},
        {"rounding is no fault", {}, 10, 40, 50.00005, 40, 50.00005, 0},
    };
    for (const auto &c : cases) {
        const WipFlow flow = flowThroughWip(c.rule, c.opening, c.entered, c.byNorm);
        EXPECT_DOUBLE_EQ(flow.consumed, c.consumed) << c.what;
        EXPECT_DOUBLE_EQ(flow.finished, c.finished) << c.what;
        EXPECT_DOUBLE_EQ(flow.closing, c.closing) << c.what;
        EXPECT_EQ(flow.consumptionNegative, c.problem == Negative) << c.what;
        EXPECT_EQ(flow.overdrawn, c.problem == Overdrawn) << c.what;
        EXPECT_EQ(flow.finishedDespiteAll, c.problem == DespiteAll) << c.what;
    }
}

TEST(WorkInProgress, ThePercentageTellsTheOpeningBalance)
{
    EXPECT_EQ(openingByPercent({20}, 500, 480), 100);
    EXPECT_EQ(openingByPercent({20}, 700, 480), 0);
    EXPECT_FALSE(openingByPercent({100}, 500, 0));
    EXPECT_FALSE(openingByPercent({}, 500, 480));
    EXPECT_FALSE(firstFlowThroughWip({20}, 100, 500, 480).openingDisagrees);
    EXPECT_TRUE(firstFlowThroughWip({20}, 101, 500, 480).openingDisagrees);
}
