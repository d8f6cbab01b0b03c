#include "TieOuts.h"
#include "tests/model/TestPlan.h"
#include "tests/model/assets/AssetPlan.h"

#include "model/names/ForecastRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/partners/SupplierRows.h"

// Imports of what the customs usually have nothing to do with.

TEST(ImportedEnergy, BearsVatThatAFarmPaysAndChargesToItsCosts)
{
    TestPlan farm(PlanShape{.kind = PeriodKind::Quarter, .periods = 1}.underFarmTax());
    TVyrItem &power = farm.addMaterial("Электроэнергия", CostRow::Energy);
    farm->command([&] {
        power.SetEcoFlags({EcoFlag::OwnEntry}, true);
        power.SetInTotal(Entry::Whole);
        partnerLinksOf(power, RowGroup::Suppliers)->only()->setForeign(true);
    });
    farm.buy(power, {100}, {10});
    farm.enter(power, Material::UsedQuantity, {100});
    EXPECT_TRUE(holds(farm.row(TaxRow::ImportDuties), 0, {180}));
    EXPECT_TRUE(holds(farm.row(CostRow::VatInCosts), 0, {180}));
    EXPECT_TRUE(holds(farm.row(ForecastRow::VatOnPurchases), 0, {0}));
    EXPECT_TRUE(tiesOut(*farm));
}

TEST(ImportedEnergy, CostsItsCustomsInAGroupAndOutside)
{
    const PlanShape shape{.kind = PeriodKind::Quarter, .periods = 1};
    for (const PlanShape &one : {shape, shape.underFarmTax()}) {
        TestPlan plan(one);
        TVyrItem &gas = plan.addMaterial("Газ", CostRow::Energy);
        TCustomerItem &supplier = *partnerLinksOf(gas, RowGroup::Suppliers)->only();
        plan->command([&] { supplier.setForeign(true); });
        plan.buy(gas, {100}, {10});
        const double before = plan.amounts(ProfitRow::BeforeTax).front();
        plan.enter(supplier, SupplierCode::CustomsDuty, {50});
        const Numbers profit = plan.amounts(ProfitRow::BeforeTax), cash = plan.amounts(ForecastRow::Cash);
        EXPECT_NEAR(before - profit.front(), plan->GetOptionE() ? 59 : 50, 0.01) << "a farm bears their VAT too";

        TVyrItem &group = plan.addMaterial("Топливо котельной", CostRow::Energy);
        plan->command([&] { gas.SetParent(&group); });
        EXPECT_EQ(plan.amounts(ProfitRow::BeforeTax), profit);
        EXPECT_EQ(plan.amounts(ForecastRow::Cash), cash);
        EXPECT_TRUE(tiesOut(*plan));
    }
}

TEST(ImportedLand, StandsInTheFixedAssetsWithItsCustoms)
{
    const AssetPlan plan({PeriodKind::Quarter, 1});
    TCustomerItem &seller = *plan.suppliersOf(plan.buy(AssetRow::Land, 0, {1000})).only();
    plan->command([&] { seller.setForeign(true); });
    plan.enter(seller, InvestCode::CustomsDuty, {50});
    plan.enter(seller, InvestCode::CustomsFees, {5});
    EXPECT_TRUE(holds(plan.row(ForecastRow::FixedAssets), 0, {1055}));
    EXPECT_TRUE(holds(plan.row(ForecastRow::UnfinishedInvestments), 0, {0}));
    EXPECT_TRUE(tiesOut(*plan));
}
