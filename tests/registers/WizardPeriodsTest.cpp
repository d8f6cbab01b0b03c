#include "base/periods/DayNumber.h"
#include "registers/wizard/VariantPeriods.h"

#include <gtest/gtest.h>

using enum PeriodKind;

TEST(WizardPeriods, AreThoseThatANewVariantMostOftenHas)
{
    const struct {
        PeriodKind kind;
        bool isFact;
        QDate today;
        int from, to;
    } cases[] = {
        {Quarter, true, {2024, 2, 15}, 45017, 45292},
        {Quarter, true, {2024, 5, 15}, 45017, 45383},
        {Year, true, {2024, 5, 15}, 44927, 45292},
        {Month, false, {2024, 5, 15}, 45323, 45689},
    };
    for (const auto &c : cases) {
        ProjectCreateStruct params;
        const VariantPeriods usual = VariantPeriods::usual(c.kind, c.isFact, c.today);
        usual.store(params);
        EXPECT_EQ(DayNumber::fromDate(params.FromTime), c.from);
        EXPECT_EQ(DayNumber::fromDate(params.ToTime), c.to);
        EXPECT_EQ(VariantPeriods::of(params).last, usual.last);
        EXPECT_EQ(usual.problem(c.isFact), QString());
    }
}

TEST(WizardPeriods, AreRefusedWhereNoVariantCanHaveThem)
{
    const struct {
        PeriodKind kind;
        QDate last;
        bool fact, plan;
    } cases[] = {
        {Month, {2024, 1, 1}, true, false},
        {Month, {2024, 2, 1}, true, true},
        {Month, {2023, 12, 1}, false, false},
        {Month, {2123, 12, 1}, true, true},
        {Month, {2124, 1, 1}, false, false},
        {Year, {2124, 1, 1}, true, true},
    };
    for (const auto &c : cases) {
        const VariantPeriods periods{c.kind, {2024, 1, 1}, c.last};
        EXPECT_EQ(periods.problem(true).isEmpty(), c.fact) << c.last.toString().toStdString();
        EXPECT_EQ(periods.problem(false).isEmpty(), c.plan) << c.last.toString().toStdString();

        ProjectCreateStruct params;
        periods.store(params);
        TDateManager axis;
        if (c.fact) {
            EXPECT_NO_THROW(axis.Setup(c.kind, params.FromTime, params.ToTime));
        }
    }
}
