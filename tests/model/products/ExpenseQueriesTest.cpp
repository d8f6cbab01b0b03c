#include "tests/model/TestPlan.h"

#include "model/queries/Queries.h"

// How much of an expense a product holds, asked by number.

namespace {

class ExpenseQueries : public testing::Test, public TestPlan {
protected:
    ExpenseQueries() : TestPlan({.periods = 4}), steel(addMaterial("Сталь")), workers(addStaff())
    {
        plan->planKind = ProjectCreateStruct::NewEnterpriseProject;
        plan->SetCostSharing(CostSharing::Output);
        buy(steel, {100000}, {2});
        enter(workers, EcoCode::SpentQuantity, always(1));
        setOverheads({600, 900, 300, 450});
    }

    static double ask(const TVyrItem &product, int question, const TVyrItem &expense, int period)
    {
        return double(std::get<Fixed>(product.GetParam(question, int(expense.id().packed()), period).value()).toReal());
    }

    TVyrItem &steel, &workers;
};

TEST_F(ExpenseQueries, OwnOutputLeavesOutWhatCameWithSemiProducts)
{
    using namespace ExpenseQuery;
    TPlanProductItem &leg = addProduct("Ножка", {EcoFlag::SemiProduct}, Valuation::ProductionCost);
    TPlanProductItem &table = addProduct("Стол");
    enter(leg, ProductCode::Produced, always(20));
    sell(table, {10, 10, 10, 10}, {5, 5, 5, 5}, {500, 500, 500, 500});
    setNorm(leg, table, 2);
    EXPECT_TRUE(std::get<const NormList *>(*leg.GetParam(ProductQuery::Consumers))->find(table));
    EXPECT_FALSE(std::get<const NormList *>(*table.GetParam(ProductQuery::Consumers)));
    const Norm &steelInLegs = setNorm(steel, leg, 3), &steelInTables = setNorm(steel, table, 1);

    const TVyrItem &overheads = row(CostRow::Overheads), &all = row(RevenueRow::Total);
    const struct {
        const TVyrItem &product, &expense;
        int question;
        double amount;
    } cases[] = {{table, steel, InOwnOutput, 20}, {table, steel, InOutput, 140}, {table, steel, InOneUnit, 14},
        {table, steel, InSales, 70}, {table, steel, Consumed, 20}, {table, overheads, InOwnOutput, 200},
        {table, overheads, InOutput, 600}, {leg, steel, InOutput, 120}, {leg, steel, InFinalOutput, 0},
        {all, steel, InOwnOutput, 140}, {all, steel, InFinalOutput, 140}, {table, steel, MineralTax, 0}};
    for (const auto &c : cases)
        EXPECT_EQ(ask(c.product, c.question, c.expense, 1), c.amount) << &c - cases;

    EXPECT_EQ(steelInTables.GetValue(1, NormValue::SoldMoney), 70);
    EXPECT_EQ(steelInTables.GetValue(1, NormValue::FinalQuantity), 10);
    EXPECT_EQ(steelInLegs.GetValue(1, NormValue::FinalQuantity), 0);
    EXPECT_EQ(steelInLegs.GetValue(1, NormValue::FinalMoney), 120);

    plan->SetLookUp({.kind = PeriodKind::Year, .from = 4, .to = 4});
    plan->SetLookUpScaleValue(1000);
    EXPECT_EQ(ask(table, ShownInOwnOutput, steel, 4), 0.08);
    EXPECT_EQ(ask(table, ShownInOutput, steel, 4), 0.56);
    EXPECT_EQ(ask(table, ShownConsumed, steel, 4), 0.02);
    EXPECT_EQ(steelInLegs.GetShownValue(4, NormValue::UsedMoney), Fixed::fromRaw(4800));
}

TEST_F(ExpenseQueries, TheOpeningStockIsMadeUpLikeTheFirstOutputOrElseByItsNorms)
{
    TPlanProductItem &table = addProduct("Стол"), &chair = addProduct("Стул");
    sell(table, {10}, {12}, {500});
    for (TPlanProductItem *product : {&table, &chair}) {
        enter(*product, ProductCode::Stock, {5}, 0);
        enter(*product, ProductCode::StockValue, {200}, 0);
        setNorm(steel, *product, 10);
    }
    enter(steel, Material::StockQuantity, {10}, 0);
    enter(steel, Material::StockSum, {20}, 0);
    EXPECT_EQ(ask(table, ExpenseQuery::InOneUnit, steel, 0), 10) << "20 of the 80 that one costs in period 1";
    EXPECT_EQ(ask(table, ExpenseQuery::InOneUnit, row(CostRow::Overheads), 0), 30);
    EXPECT_EQ(ask(chair, ExpenseQuery::InOneUnit, steel, 0), 20);
}

// The two are worked out in different ways.
TEST_F(ExpenseQueries, WithoutSemiProductsTheOwnOutputIsAllOutput)
{
    using namespace ExpenseQuery;
    plan->SetOptionZ(true);
    for (Valuation valuation : {Valuation::Materials, Valuation::DirectCosts, Valuation::ProductionCost}) {
        TPlanProductItem &pump =
            addProduct("Насос", {EcoFlag::WorkInProgress, EcoFlag::WorkInProgressByPercent}, valuation);
        sell(pump, {30, 20, 0, 40}, {20, 20, 10, 30}, {90, 90, 90, 90});
        enter(pump, ProductCode::WipPercent, {25, 50, 100, 0});
        enter(pump, ProductCode::InProgress, {150}, 0);
        setConsumption(setNorm(steel, pump, 3), 1, 100);
        setConsumption(setNorm(workers, pump, 5), 1, 190);
    }
    const TVyrItem &all = row(RevenueRow::Total);
    const auto expectAgreement = [&](RowKey key) {
        for (const TVyrItem *pump : all.branches()) {
            for (int period : PeriodRange{1, 4}) {
                EXPECT_NEAR(ask(*pump, InOwnOutput, row(key), period), ask(*pump, InOutput, row(key), period), 0.001)
                    << key.ident << " in " << pump->GetIdentNo() << ", period " << period;
            }
        }
        EXPECT_GT(ask(all, InOwnOutput, row(key), 4), 0);
        for (int period : PeriodRange{0, 4}) {
            EXPECT_NEAR(ask(all, InProgress, row(key), period),
                double(row(key).GetData(period, CostCode::InProgress).toReal()), 0.001)
                << key.ident << ", period " << period;
        }
    };
    for (const int sharing : {CostSharing::Output, CostSharing::Revenue}) { // the second also while nothing is made
        plan->SetCostSharing(sharing);
        for (RowKey key :
            {CostRow::Materials, CostRow::Wages, CostRow::DirectContributions, CostRow::ThirdPartyServices})
            expectAgreement(key);
    }
}

TEST_F(ExpenseQueries, AMineralHoldsItsOwnTaxWhoseSumSurvivesAnotherBase)
{
    TPlanProductItem &ore = addProduct("Руда", {}, Valuation::None, nullptr, ProductOption::Mineral);
    TPlanProductItem &sand = addProduct("Песок");
    sell(ore, {10}, {10}, {100});
    TVyrItem &tax = *ore.mineralTax();
    enter(tax, EcoCode::Quantity, {1000});
    enter(tax, EcoCode::RateFraction, {0.06});
    for (int question : {ExpenseQuery::MineralTax, ExpenseQuery::InOwnOutput}) {
        EXPECT_EQ(ask(ore, question, tax, 1), 60);
        EXPECT_EQ(ask(sand, question, tax, 1), 0);
    }

    plan->command([&] { ore.SetOptions(ProductOption::Mineral | ProductOption::MineralTaxByQuantity); });
    enter(tax, EcoCode::Quantity, {10});
    EXPECT_TRUE(holds(tax, EcoCode::Sum, {60}));
    EXPECT_TRUE(holds(tax, EcoCode::Price, {6}));
}

} // namespace
