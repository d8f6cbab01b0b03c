#include "TieOuts.h"
#include "tests/model/TestPlan.h"

#include "model/names/ForecastRows.h"
#include "model/names/TaxRows.h"
#include "model/plan/taxes/MineralTaxItems.h"
#include "model/plan/taxes/TaxCodes.h"

// What a plan keeps when it gets other periods.

namespace {

const QDate January(2013, 1, 1), July(2013, 7, 1);

} // namespace

TEST(LongerPlan, GoesOnWithTheRatesOfItsMineralTaxes)
{
    TestPlan works({.periods = 1});
    TPlanProductItem &oil = works.addProduct("Нефть", {}, Valuation::None, nullptr, ProductOption::Oil);
    TPlanProductItem &sand = works.addProduct("Песок", {}, Valuation::None, nullptr, ProductOption::Mineral);
    works.enter(*dynamic_cast<TOilTaxItem &>(*oil.mineralTax()).sections().front(), TOilSectionItem::Depletion, {0.5});
    works.enter(*sand.mineralTax(), EcoCode::RateFraction, {0.06});

    TestPlan longer(works.changedTo({PeriodKind::Quarter, 2, January}));
    longer.enter(longer.same(oil), ProductCode::Produced, {0, 100});
    longer.sell(longer.same(sand), {0, 10}, {0, 10}, {0, 100});
    longer.enter(*longer.same(sand).mineralTax(), TaxCode::Base, {0, 1000});
    EXPECT_TRUE(holds(*longer.same(oil).mineralTax(), TaxCode::Sum, {0, 23500}));
    EXPECT_TRUE(holds(*longer.same(sand).mineralTax(), TaxCode::Sum, {0, 60}));
}

TEST(LaterPlan, KnowsThePaySinceJanuaryButHasNoProfitYet)
{
    TestPlan works({.periods = 4});
    TVyrItem &staff = works.addStaff(CostRow::OverheadWages);
    works.enter(staff, EcoCode::SpentQuantity, works.always(1));
    works.enter(staff, EcoCode::Price, works.always(200000));
    ASSERT_TRUE(holds(works.row(TaxRow::Contributions), TaxCode::Sum, {60000, 60000, 50400, 0}));

    const TestPlan later(works.changedTo({PeriodKind::Quarter, 2, July}));
    EXPECT_TRUE(holds(later.row(TaxRow::Contributions), TaxCode::Sum, {50400, 0}));
    EXPECT_EQ(later.row(ForecastRow::PlannedProfit).GetData(0, 0), Fixed());
    EXPECT_TRUE(tiesOut(*later));
}

TEST(LaterPlan, OpensWithoutTheShortagesOfThatDay)
{
    TestPlan works({.periods = 3});
    TPlanProductItem &table = works.addProduct("Стол");
    TVyrItem &wood = works.addMaterial("Доска");
    works.setNorm(wood, table, 1);
    works.sell(table, {10, 10, 10}, {10, 15, 10}, {100, 100, 100});
    works.buy(wood, {10, 4, 10}, {20, 20, 20});
    ASSERT_EQ(works.problemNumbers().size(), 2u);

    const TestPlan later(works.changedTo({PeriodKind::Quarter, 1, July}));
    EXPECT_EQ(later.same(table).GetData(0, ProductCode::Stock), Fixed());
    EXPECT_EQ(later.row(CostRow::Materials).GetData(0, Material::StockSum), Fixed());
    EXPECT_EQ(later.problemNumbers(), std::vector<int>());
    EXPECT_TRUE(tiesOut(*later));
}

TEST(EarlierPlan, OpensWithTheSameStocksAndTheirValue)
{
    TestPlan works({.periods = 2});
    TPlanProductItem &table = works.addProduct("Стол"),
                     &board = works.addProduct("Доска", {EcoFlag::SemiProduct}, Valuation::Materials);
    works.setOpeningStock(table, 10, 900);
    works.setOpeningStock(board, 20, 400);
    const TestPlan earlier(works.changedTo({PeriodKind::Quarter, 3, QDate(2012, 10, 1)}));
    EXPECT_EQ(earlier.same(table).GetData(0, ProductCode::StockValue), Fixed::whole(900));
    EXPECT_EQ(earlier.same(board).GetData(0, ProductCode::SemiCost), Fixed::whole(400));
}

TEST(LongerPlan, HasNoDataInTheAddedPeriods)
{
    TestPlan works({.periods = 2});
    works.setOverheads({100});
    works.sell(works.addProduct("Стол"), {0, 1}, {0, 1}, {0, 5});
    const TestPlan longer = works.changedTo({PeriodKind::Quarter, 3, January});
    EXPECT_TRUE(longer->HasItemThat(1));
    EXPECT_TRUE(longer->HasItemThat(2));
    EXPECT_FALSE(longer->HasItemThat(3));
}
