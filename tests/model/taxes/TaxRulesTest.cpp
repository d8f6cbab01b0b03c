#include "model/economy/CalendarPoints.h"
#include "model/economy/TaxRate.h"
#include "model/plan/taxes/AssetTaxes.h"
#include "model/plan/taxes/PaymentShares.h"

#include <gtest/gtest.h>

namespace {

using Amounts = std::vector<double>;

TDateManager calendarFrom(PeriodKind kind, int month, int count)
{
    const QDate start(2013, month, 1);
    TDateManager periods;
    periods.Setup(kind, start.addMonths(monthsPerPeriod(kind)), start.addMonths(count * monthsPerPeriod(kind)));
    return periods;
}

std::vector<Fixed> asFixed(const Amounts &amounts)
{
    std::vector<Fixed> values;
    for (double amount : amounts)
        values.push_back(*Fixed::fromReal(amount));
    return values;
}

std::vector<Fixed> constantRate(double percent, int count)
{
    return std::vector(std::size_t(count) + 1, *Fixed::fromReal(percent) * TaxRate::OnePercent);
}

Amounts ofPlannedPeriods(const std::vector<PropertyTaxPeriod> &result, Fixed PropertyTaxPeriod::*member)
{
    Amounts amounts;
    for (std::size_t period = 1; period < result.size(); ++period)
        amounts.push_back(double((result[period].*member).toReal()));
    return amounts;
}

Amounts propertyTaxOf(PeriodKind kind, int month, const Amounts &values, double inJanuary,
    Fixed PropertyTaxPeriod::*member = &PropertyTaxPeriod::tax)
{
    const int count = int(values.size()) - 1;
    return ofPlannedPeriods(
        propertyTax(calendarFrom(kind, month, count),
            {asFixed(values), asFixed(values), *Fixed::fromReal(inJanuary), constantRate(2.2, count)}),
        member);
}

Amounts landTaxOf(PeriodKind kind, int month, const Amounts &values, bool ownedBefore)
{
    const int count = int(values.size()) - 1;
    Amounts amounts;
    for (Fixed tax :
        landTax(calendarFrom(kind, month, count), {asFixed(values), constantRate(1.5, count), ownedBefore}))
        amounts.push_back(double(tax.toReal()));
    return {amounts.begin() + 1, amounts.end()};
}

Amounts paidByPreset(PaymentPreset preset, PeriodKind kind, const Amounts &accrued)
{
    const TDateManager periods = calendarFrom(kind, 1, int(accrued.size()));
    Amounts paid;
    Fixed payables;
    for (Fixed amount : asFixed(accrued)) {
        const PaymentShares shares = presetShares(preset, periods, int(paid.size()) + 1);
        EXPECT_TRUE(amount == Fixed() || shares.coverAccrual());
        const Fixed repayment = amountOfPercent(payables, shares.repaid);
        payables = payablesAfter(payables, repayment, amountOfPercent(amount, shares.later));
        paid.push_back(double((amountOfPercent(amount, shares.atOnce) + repayment).toReal()));
    }
    return paid;
}

} // namespace

TEST(PropertyTax, BaseIsTheAverageSinceJanuaryAndTheYearsEndBearsTheRest)
{
    const Amounts values = {1000, 900, 800, 700, 600, 500};
    EXPECT_EQ(
        propertyTaxOf(PeriodKind::Quarter, 1, values, 0, &PropertyTaxPeriod::base), Amounts({950, 900, 850, 800, 550}));
    EXPECT_EQ(propertyTaxOf(PeriodKind::Quarter, 1, values, 0), Amounts({5.225, 4.95, 4.675, 2.75, 3.025}));
    EXPECT_EQ(propertyTaxOf(PeriodKind::Year, 1, {1000, 800, 600}, 0), Amounts({19.8, 15.4}));
}

TEST(PropertyTax, AdvancesBeyondTheYearsTaxAreNotRefunded)
{
    EXPECT_EQ(propertyTaxOf(PeriodKind::Quarter, 1, {1000, 0, 0, 0, 0}, 0).back(), 0);
}

TEST(PropertyTax, ValuesBeforeAMidYearStartLieOnALine)
{
    EXPECT_EQ(propertyTaxOf(PeriodKind::Month, 7, {6000, 5940, 5880, 5820, 5760, 5700, 5640}, 6300),
        Amounts({0, 0, 33.3795, 0, 0, 30.2026}));
}

TEST(AssetTaxes, AConstantValuePaysTheSameEveryQuarterWheneverThePlanStarts)
{
    constexpr int Count = 15;
    for (PeriodKind kind : {PeriodKind::Month, PeriodKind::Quarter}) {
        for (int month = 1; month <= 12; month += monthsPerPeriod(kind)) {
            const TDateManager periods = calendarFrom(kind, month, Count);
            const Amounts property = propertyTaxOf(kind, month, Amounts(Count + 1, 1000), 1000);
            const Amounts land = landTaxOf(kind, month, Amounts(Count + 1, 1200), true);
            for (int period = 1; period <= Count; ++period) {
                const bool due = closesQuarter(periods.GetDate(period));
                EXPECT_EQ(property[std::size_t(period - 1)], due ? 5.5 : 0) << month << ' ' << period;
                EXPECT_EQ(land[std::size_t(period - 1)], due ? 4.5 : 0) << month << ' ' << period;
            }
        }
    }
}

TEST(LandTax, APlotThatIsBoughtPaysForTheMonthsInWhichItIsOwned)
{
    EXPECT_EQ(landTaxOf(PeriodKind::Month, 8, {0, 1200, 1200, 1200, 1200, 1200}, false), Amounts({0, 3, 0, 0, 4.5}));
    EXPECT_EQ(landTaxOf(PeriodKind::Year, 1, {0, 0, 1200}, false), Amounts({0, 18}));
}

TEST(PaymentTerms, PresetsPayByTheUsualDeadlines)
{
    using enum PaymentPreset;
    const struct {
        PaymentPreset preset;
        PeriodKind kind;
        Amounts accrued, paid;
    } cases[] = {
        {SamePeriod, PeriodKind::Month, {10, 20}, {10, 20}},
        {NextMonth, PeriodKind::Month, {10, 20, 0}, {0, 10, 20}},
        {NextMonth, PeriodKind::Quarter, {300, 300, 0}, {200.0001, 300, 99.9999}},
        {NextMonth, PeriodKind::Year, {120, 0}, {110, 10}},
        {NextQuarter, PeriodKind::Month, {0, 0, 30, 0, 0, 60, 0}, {0, 0, 0, 30, 0, 0, 60}},
        {NextQuarter, PeriodKind::Quarter, {40, 38, 0}, {0, 40, 38}},
        {NextQuarter, PeriodKind::Year, {40, 0}, {30, 10}},
        {AfterHalfYear, PeriodKind::Month, {0, 0, 0, 0, 0, 5, 0, 0, 0, 0, 0, 8, 0, 0, 0},
            {0, 0, 0, 0, 0, 0, 5, 0, 0, 0, 0, 0, 0, 0, 8}},
        {AfterHalfYear, PeriodKind::Quarter, {0, 500, 0, 800, 0, 200}, {0, 0, 500, 0, 800, 0}},
        {AfterHalfYear, PeriodKind::Year, {40, 0}, {20, 20}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(paidByPreset(c.preset, c.kind, c.accrued), c.paid) << int(c.preset) << ' ' << int(c.kind);
}

TEST(PaymentTerms, SharesMayMissTheWholeByTheirRounding)
{
    EXPECT_TRUE((PaymentShares{33.333, 33.333, 33.332}.coverAccrual()));
    EXPECT_TRUE((PaymentShares{50, 0, 50.001}.coverAccrual()));
    EXPECT_FALSE((PaymentShares{33.33, 33.33, 33.33}.coverAccrual()));
    EXPECT_FALSE((PaymentShares{50, 0, 50.0011}.coverAccrual()));
}
