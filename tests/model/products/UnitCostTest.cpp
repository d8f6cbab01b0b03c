#include "tests/model/TestPlan.h"

#include "model/names/TaxRows.h"

// What products cost in plans that begin with a period without sales, output or purchases.

using namespace Qt::StringLiterals;

namespace {

class UnitCost : public testing::Test, public TestPlan {
protected:
    UnitCost() : TestPlan({.periods = 5}) { plan->planKind = ProjectCreateStruct::NewEnterpriseProject; }
};

} // namespace

TEST_F(UnitCost, OverheadsOfAPeriodWithoutRevenueNeedAnotherBase)
{
    constexpr int NothingToShareBy = 11055;
    TPlanProductItem &table = addProduct("Стол");
    setOverheads(always(3000));
    sell(table, always(10), {0, 20, 10, 10, 10}, always(1000));
    EXPECT_EQ(problemNumbers(), std::vector{NothingToShareBy});
    EXPECT_TRUE(holds(table, ProductCode::StockValue, {}));
    EXPECT_TRUE(holds(row(CostRow::Total), EcoCode::ReportedSum, always(3000))) << "they are spent at once";
    for (int method : {CostSharing::OutputAtPrice, CostSharing::Output}) {
        plan->SetCostSharing(method);
        EXPECT_EQ(problemNumbers(), std::vector<int>());
        EXPECT_TRUE(holds(table, ProductCode::StockValue, {3000}));
        EXPECT_TRUE(holds(table, ProductCode::CostOfSales, {0, 6000, 3000, 3000, 3000}));
    }
}

// While the rest of it is sold, it bears its share of the overheads. What its last output has left stays in progress.
TEST_F(UnitCost, AProductThatIsNoLongerMadeStillBearsTheOverheadsOfItsSales)
{
    TPlanProductItem &old = addProduct("Стол", {EcoFlag::WorkInProgress, EcoFlag::WorkInProgressByPercent},
                         Valuation::ProductionCost),
                     &next = addProduct("Парта");
    TVyrItem &wood = addMaterial("Доска");
    buy(wood, {5000}, {200});
    setNorm(wood, old, 1);
    sell(old, {1000, 1000, 500}, always(500), always(900));
    sell(next, always(1000), always(1000), always(900));
    setOverheads(always(300000));
    enter(old, ProductCode::WipPercent, {10, 10, 10});
    EXPECT_EQ(problemNumbers(), std::vector<int>());
    EXPECT_TRUE(holds(old, ProductCode::InProgress, {32222.2222, 33222.2222, 22211.1111, 22211.1111, 22211.1111}));
    const Numbers costs = amounts(CostRow::Total, EcoCode::ReportedSum);
    EXPECT_NEAR(std::reduce(costs.begin(), costs.end()), 2500 * 200 + 5 * 300000 - 11100, 0.1)
        << "but for the overheads in progress";
    enter(old, ProductCode::Produced, {100}, 5);
    const Numbers withLaterOutput = amounts(CostRow::Total, EcoCode::ReportedSum);
    EXPECT_TRUE(std::equal(costs.begin(), costs.end() - 1, withLaterOutput.begin()))
        << "a later output changes nothing";
}

// A norm that follows from the consumption leaves what was typed for a period without output.
TEST_F(UnitCost, AnEntryThatWaitsForAPeriodWithoutOutputDoesNotExplainTheOpeningStock)
{
    TPlanProductItem &table =
        addProduct("Стол", {EcoFlag::WorkInProgress, EcoFlag::WorkInProgressByPercent}, Valuation::ProductionCost);
    setOpeningStock(table, 100, 30000);
    sell(table, {}, {100}, {900});
    setOverheads(always(5000));
    plan->command([&] { row(CostRow::RawMaterials).SetInTotal(Entry::Volume); });
    TVyrItem &steel = addMaterial("Сталь");
    buy(steel, {1000}, {100});
    Norm &norm = enterNorms(steel, table, {0, 0, 200});
    plan->command([&] { steel.SetEcoFlags({EcoFlag::EntersWorkInProgress}, true); });
    const Numbers tax = amounts(TaxRow::ProfitTax);
    EXPECT_EQ(tax[0], 17000);
    enter(table, ProductCode::Produced, {100}, 3);
    EXPECT_EQ(amounts(TaxRow::ProfitTax)[0], tax[0]);
    EXPECT_EQ(reopened().amounts(TaxRow::ProfitTax)[0], tax[0]);
    enter(table, ProductCode::Produced, {0}, 3);
    EXPECT_EQ(norm.GetValue(3, NormValue::Entered), 200) << "it is the entry again";
}

TEST_F(UnitCost, AnOpeningStockFollowsTheLaterPriceOfItsMaterials)
{
    TPlanProductItem &table = addProduct("Стол", {EcoFlag::WorkInProgress}, Valuation::ProductionCost);
    setOpeningStock(table, 100, 50000);
    sell(table, {0, 100, 100}, always(50), always(5000));
    TVyrItem &gas = addMaterial("Газ", CostRow::Energy), &steel = addMaterial("Сталь");
    for (TVyrItem *material : {&gas, &steel})
        setNorm(*material, table, 2);
    buy(gas, {400, 400, 400}, always(70));
    buy(steel, {0, 400, 400}, {0, 100, 100});
    setOverheads(always(3000));
    EXPECT_NEAR(amounts(TaxRow::ProfitTax)[0], 47400, 0.01);
    enter(steel, Material::OnlySupplierPrice, {300}, 2);
    EXPECT_NEAR(amounts(TaxRow::ProfitTax)[0], 45345.95, 0.01);
    EXPECT_EQ(reopened().amounts(TaxRow::ProfitTax), amounts(TaxRow::ProfitTax));
}

// The norms tell how much of an opening stock is material, also if that is bought later. The rest is overheads.
TEST_F(UnitCost, AnOpeningStockIsMadeOfMaterialsThatAreBoughtLater)
{
    TPlanProductItem &table = addProduct("Стол");
    setOpeningStock(table, 20, 6000);
    sell(table, {0, 10, 10, 10, 10}, always(10), always(1000));
    setOverheads(always(500));
    TVyrItem &steel = addMaterial("Сталь");
    setNorm(steel, table, 2);
    buy(steel, {0, 20, 20, 20, 20}, always(100));
    const auto costsOfMaterials = [&] { return holds(table, ProductCode::SoldWithoutOverheads, always(2000)); };
    EXPECT_TRUE(costsOfMaterials());

    auto &group = dynamic_cast<TExpensesItem &>(row(CostRow::RawMaterials));
    for (const Entry entry : {Entry::Volume, Entry::Unit}) {
        plan->command([&] { group.SetInTotal(entry); });
        EXPECT_TRUE(costsOfMaterials());
        for (const bool inMoney : {true, false}) {
            plan->command([&] { group.SetNormsInMoney(inMoney); });
            EXPECT_TRUE(costsOfMaterials());
        }
    }
    EXPECT_EQ(normsOf(steel).find(table)->norm[1], 2);
}

TEST_F(UnitCost, NormsForOneUnitComeBackWhereNothingIsMade)
{
    TPlanProductItem &table = addProduct("Стол"), &never = addProduct("Стул");
    enter(table, ProductCode::Produced, {0, 10, 0, 10, 0});
    TVyrItem &steel = addMaterial("Сталь");
    const Norm &norm = enterNorms(steel, table, {2, 2, 2, 3, 3}), &unused = setNorm(steel, never, 5);
    for (const Entry entry : {Entry::Volume, Entry::Unit})
        plan->command([&] { row(CostRow::RawMaterials).SetInTotal(entry); });
    for (int period = 1; const double expected : {2, 2, 2, 3, 3}) {
        EXPECT_EQ(norm.norm[period], expected) << period;
        EXPECT_EQ(unused.norm[period++], 5);
    }
}

// The first output tells the price, the last one while there is none.
TEST_F(UnitCost, AnOwnMaterialCostsWhatItDoesAtOtherTimes)
{
    TPlanProductItem &sand = addProduct("Песок", {EcoFlag::UsedAsMaterial}), &brick = addProduct("Кирпич");
    TVyrItem &coal = addMaterial("Уголь"), &own = *sand.ownMaterial();
    buy(coal, always(20), always(100));
    setNorm(coal, sand, 1);
    setNorm(own, brick, 1);
    sell(brick, always(10), always(10), always(250));
    const auto make = [&](const Numbers &quantities) {
        enter(sand, ProductCode::Produced, quantities);
        enter(sand, ProductCode::ToMaterials, quantities);
    };
    make({0, 20, 10, 10, 10});
    EXPECT_TRUE(holds(own, EcoCode::Sum, always(1000)));
    EXPECT_TRUE(holds(own, Material::StockSum, {-1000}));
    EXPECT_TRUE(holds(brick, ProductCode::CostOfSales, always(1000)));
    EXPECT_TRUE(holds(reopened().same(own), EcoCode::Sum, always(1000)));

    make({0, 20, 0, 0, 20});
    buy(coal, {0, 20, 0, 0, 20}, always(100));
    constexpr int OutputWithoutCosts = 11051;
    EXPECT_EQ(std::ranges::count(problemNumbers(), OutputWithoutCosts), 0) << "bricks are made of sand";
    EXPECT_TRUE(holds(own, EcoCode::Sum, always(1000)));
    EXPECT_TRUE(holds(own, Material::StockSum, {-1000, 0, -1000, -2000, -1000}));

    enter(own, Material::SoldQuantity, {5});
    EXPECT_TRUE(holds(own, Material::SoldAtCost, {500}));
    enter(own, Material::SoldQuantity, {0});
    setOpeningStock(own, 10, 700); // is known first
    EXPECT_TRUE(holds(own, EcoCode::Sum, {700, 1000, 1000, 1000, 1000}));
    make({0, 0, 20, 10, 10});
    EXPECT_EQ(own.GetData(2, EcoCode::Sum), number(700));
}
