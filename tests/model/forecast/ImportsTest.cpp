#include "TieOuts.h"
#include "tests/model/ProductionPlan.h"
#include "tests/model/assets/AssetPlan.h"

#include "model/names/ForecastRows.h"
#include "model/names/TaxRows.h"

// Imports of what the customs usually have nothing to do with.

TEST(ImportedEnergy, BearsVatThatAFarmPaysAndChargesToItsCosts)
{
    ProductionPlan farm(newPlan({.kind = PeriodKind::Quarter, .periods = 1, .farmTax = true}));
    TVyrItem &power = farm.addMaterial("Электроэнергия", CostRow::Energy);
    farm.plan->command([&] {
        power.SetEcoFlags({EcoFlag::OwnEntry}, true);
        power.SetInTotal(Entry::Whole);
        partnerLinksOf(power, RowGroup::Suppliers)->only()->setForeign(true);
    });
    farm.buy(power, {100}, {10});
    farm.set(power, Material::UsedQuantity, {100});
    EXPECT_TRUE(holds(farm.row(TaxRow::ImportDuties), 0, {180}));
    EXPECT_TRUE(holds(farm.row(CostRow::VatInCosts), 0, {180}));
    EXPECT_TRUE(holds(farm.row(ForecastRow::VatOnPurchases), 0, {0}));
    EXPECT_TRUE(tiesOut(*farm.plan));
}

TEST(ImportedLand, StandsInTheFixedAssetsWithItsCustoms)
{
    const AssetPlan plan({PeriodKind::Quarter, 1});
    TCustomerItem &seller = *plan.suppliersOf(plan.buy(AssetRow::Land, 0, {1000})).only();
    plan.project->command([&] { seller.setForeign(true); });
    plan.set(seller, InvestCode::CustomsDuty, {50});
    plan.set(seller, InvestCode::CustomsFees, {5});
    EXPECT_TRUE(holds(plan.row(ForecastRow::FixedAssets), 0, {1055}));
    EXPECT_TRUE(holds(plan.row(ForecastRow::UnfinishedInvestments), 0, {0}));
    EXPECT_TRUE(tiesOut(*plan.project));
}
