#include "tests/model/TestPlan.h"

#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/taxes/Taxes.h"

using Wishes = ProjectCreateStruct;

namespace {

// The pension fund, the social one, the federal and the territorial medical fund.
using FundRates = std::array<double, 4>;

constexpr struct LawOfYear {
    int year;
    double vat, profitTax, federalShare, propertyTax;
    bool movablesTaxed;
    FundRates contributions, ofFarms;
    double ceiling, oilTax;
} law[] = {
    {2003, 20, 24, 10, 2, true, {20, 2.9, 1.1, 2}, {15.8, 1.9, 1.1, 1.2}, 415'000, 419},
    {2008, 18, 24, 10, 2.2, true, {20, 2.9, 1.1, 2}, {15.8, 1.9, 1.1, 1.2}, 415'000, 419},
    {2009, 18, 20, 10, 2.2, true, {20, 2.9, 1.1, 2}, {15.8, 1.9, 1.1, 1.2}, 415'000, 419},
    {2010, 18, 20, 10, 2.2, true, {20, 2.9, 1.1, 2}, {15.8, 1.9, 1.1, 1.2}, 415'000, 419},
    {2011, 18, 20, 10, 2.2, true, {26, 2.9, 3.1, 2}, {16, 1.9, 1.1, 1.2}, 463'000, 419},
    {2012, 18, 20, 10, 2.2, true, {22, 2.9, 5.1, 0}, {16, 1.9, 2.3, 0}, 512'000, 446},
    {2013, 18, 20, 10, 2.2, true, {22, 2.9, 5.1, 0}, {21, 2.4, 3.7, 0}, 568'000, 470},
    {2014, 18, 20, 10, 2.2, true, {22, 2.9, 5.1, 0}, {21, 2.4, 3.7, 0}, 624'000, 493},
    {2015, 18, 20, 10, 2.2, true, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 711'000, 766},
    {2016, 18, 20, 10, 2.2, true, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 796'000, 857},
    {2017, 18, 20, 15, 2.2, true, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 876'000, 919},
    {2018, 18, 20, 15, 2.2, true, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 1'021'000, 919},
    {2019, 20, 20, 15, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 1'150'000, 919},
    {2020, 20, 20, 15, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 1'292'000, 919},
    {2021, 20, 20, 15, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 1'465'000, 919},
    {2022, 20, 20, 15, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 1'565'000, 919},
    {2023, 20, 20, 15, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 1'917'000, 919},
    {2024, 20, 20, 15, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 2'225'000, 919},
    {2025, 20, 25, 32, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 2'759'000, 919},
    {2026, 22, 25, 32, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 2'979'000, 919},
    {2027, 22, 25, 32, 2.2, false, {22, 2.9, 5.1, 0}, {22, 2.9, 5.1, 0}, 2'979'000, 919},
};

constexpr int FarmsOweNone = 2004; // of the profit tax, from this year on
constexpr int LastYear = std::rbegin(law)->year;

constexpr RowKey funds[] = {
    TaxRow::PensionFund, TaxRow::SocialFund, TaxRow::FederalMedicalFund, TaxRow::TerritorialMedicalFund};

FundRates fundRates(const TestPlan &plan, int period)
{
    FundRates rates;
    std::ranges::transform(funds, rates.begin(),
        [&](RowKey fund) { return double(plan.row(fund).GetData(period, TaxCode::Rate).toReal() / 1000); });
    return rates;
}

} // namespace

TEST(Law, APlanTakesTheFiguresOfEachOfItsYears)
{
    constexpr int FirstYear = std::begin(law)->year, Years = LastYear - FirstYear + 1;
    const TestPlan plan({.kind = PeriodKind::Year, .periods = Years, .start = QDate(FirstYear, 1, 1)});
    const TestPlan farm(
        {.kind = PeriodKind::Year, .periods = Years, .start = QDate(FirstYear, 1, 1), .activity = Wishes::Agriculture});
    for (const LawOfYear &lawful : law) {
        SCOPED_TRACE(lawful.year);
        const int period = lawful.year - FirstYear + 1;
        const auto in = [&](RowKey row, int code) { return double(plan.row(row).GetData(period, code).toReal()); };
        EXPECT_EQ(in(TaxRow::ProfitTax, TaxCode::Rate), lawful.profitTax * 1000);
        EXPECT_EQ(double(farm.row(TaxRow::ProfitTax).GetData(period, TaxCode::Rate).toReal()),
            lawful.year < FarmsOweNone ? lawful.profitTax * 1000 : 0);
        EXPECT_EQ(in(TaxRow::ProfitTax, TaxCode::FederalShare), lawful.federalShare);
        EXPECT_EQ(in(TaxRow::ProfitTax, TaxCode::RegionalShare), 100 - lawful.federalShare);
        EXPECT_EQ(in(TaxRow::PropertyTax, TaxCode::Rate), lawful.propertyTax * 1000);
        EXPECT_EQ(in(TaxRow::IncomeTax, TaxCode::Rate), 13000);
        EXPECT_EQ(in(RateRow::ContributionCeiling, 0), lawful.ceiling);
        EXPECT_EQ(in(RateRow::OilTax, 0), lawful.oilTax);
        EXPECT_EQ(fundRates(plan, period), lawful.contributions);
        EXPECT_EQ(fundRates(farm, period), lawful.ofFarms);
        EXPECT_EQ(areMovablesTaxed(lawful.year), lawful.movablesTaxed);

        const TestPlan startedThen({.kind = PeriodKind::Year, .periods = 2, .start = QDate(lawful.year, 1, 1)});
        EXPECT_EQ(startedThen.amounts(TaxRow::VatOnSales, TaxCode::Rate), startedThen.always(lawful.vat * 1000));
    }
}

// A new figure needs a line in the table above.
TEST(Law, ChangesInNoYearBehindTheLastOneThatIsTested)
{
    constexpr int FarYear = LastYear + 50;
    std::vector<ItemId> rows = {RateRow::ContributionCeiling, RateRow::OilTax};
    for (const Tax &tax : allTaxes())
        rows.push_back(tax.row);
    for (const ItemId row : rows) {
        for (const int activity : {Wishes::Production, Wishes::Agriculture, Wishes::Trade, Wishes::Services}) {
            for (const Lawful figure : {Lawful::Amount, Lawful::FederalShare, Lawful::TaxedMovables}) {
                for (int year = LastYear + 1; year <= FarYear; ++year)
                    ASSERT_EQ(lawfulFigure(row, year, activity, figure), lawfulFigure(row, LastYear, activity, figure))
                        << year << ", row " << row.group << '/' << row.ident;
            }
        }
    }
}

TEST(Law, AddedPeriodsFollowTheLawWhereThePlanDid)
{
    const PlanShape ofLastYears{.kind = PeriodKind::Year, .periods = 1, .start = QDate(2024, 1, 1)};
    const TestPlan plan(ofLastYears);
    plan.enter(TaxRow::PropertyTax, TaxCode::Rate, {1500});
    plan.enter(RateRow::Refinancing, 0, {16});
    plan.enter(RateRow::OilTax, 0, {9000});
    PlanShape wider = ofLastYears;
    wider.periods = 3;
    const TestPlan longer = plan.changedTo(wider);
    EXPECT_EQ(longer.amounts(TaxRow::ProfitTax, TaxCode::Rate), Numbers({20000, 25000, 25000}));
    EXPECT_EQ(longer.amounts(TaxRow::ProfitTax, TaxCode::FederalShare), Numbers({15, 32, 32}));
    EXPECT_EQ(longer.amounts(RateRow::ContributionCeiling), Numbers({2225000, 2759000, 2979000}));
    EXPECT_EQ(longer.amounts(TaxRow::VatOnSales, TaxCode::Rate), longer.always(20000));
    EXPECT_EQ(longer.amounts(TaxRow::PropertyTax, TaxCode::Rate), longer.always(1500));
    EXPECT_EQ(longer.amounts(RateRow::Refinancing), longer.always(16));
    EXPECT_EQ(longer.amounts(RateRow::OilTax), longer.always(9000));
}
