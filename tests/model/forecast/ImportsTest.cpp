#include "TieOuts.h"
#include "tests/model/TestPlan.h"
#include "tests/model/assets/AssetPlan.h"

#include "model/names/ForecastRows.h"
#include "model/names/TaxRows.h"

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
