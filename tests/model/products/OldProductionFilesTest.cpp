#include "tests/model/OldRows.h"
#include "tests/model/TestPlan.h"

#include "model/names/CostRows.h"
#include "model/names/RevenueRows.h"

// Plans of production from older files.

namespace {

constexpr const char *Plain = "TEcoItem";

TestPlan oldProductionPlan(int version, const OldFamilies &families)
{
    TestPlan plan({.kind = PeriodKind::Year, .periods = 1, .start = QDate(2003, 1, 1)});
    readOldFamilies(*plan, version, families);
    return plan;
}

std::vector<OldRow> costsOfOneClass()
{
    constexpr EcoSet section = {EcoFlag::Section}, group = {EcoFlag::Group}, sumAlone = {EcoFlag::SumOnly};
    return {{"TCostPriceItem", {6, 0}, {}, {EcoFlag::Total}, 0, 3}, {"TSumCostItem", {2, 0}, {6, 0}, section, 0, 3},
        {Plain, {2, 1}, {2, 0}, group}, {Plain, {2, 256}, {2, 1}},
        {Plain, {2, 7}, {2, 0}, {EcoFlag::Group, EcoFlag::Staff}}, {Plain, {2, 257}, {2, 7}, {EcoFlag::Staff}, 100},
        {Plain, {2, 258}, {2, 0}, sumAlone, 20}, {"TSumCostItem", {4, 0}, {6, 0}, section, 0, 3},
        {Plain, {4, 15}, {4, 0}, sumAlone}, {Plain, {4, 20}, {4, 0}, sumAlone, 999}, {Plain, {4, 32}, {4, 0}, sumAlone},
        {Plain, {4, 35}, {4, 0}, sumAlone}, {Plain, {4, 22}, {4, 35}, sumAlone, 3}};
}

TEST(OldProductionFiles, CostsGetTheirClassesAndTheLaterTaxes)
{
    const TestPlan plan = oldProductionPlan(4, {{Family::Costs, costsOfOneClass()}}).reopened();
    const std::pair<RowKey, const char *> classes[] = {
        {CostRow::RawMaterials, "TSumMatExpensesItem"},
        {{Family::Costs, 2, 256}, "TMatResourcesItem"},
        {CostRow::DirectWages, "TSumVarExpenseItem"},
        {{Family::Costs, 2, 257}, "TVarExpenseItem"},
        {{Family::Costs, 2, 258}, "TVarExpenseItem"},
        {CostRow::TransportTax, "TExpensesTaxItem"},
        {CostRow::VatInCosts, "TExpensesTaxItem"},
        {CostRow::MineralTax, "TSumMineralTaxItem"},
    };
    for (const auto &[key, className] : classes)
        EXPECT_STREQ(plan.row(key).className(), className) << key.group << '/' << key.ident;
    EXPECT_TRUE(plan.row({Family::Costs, 2, 256}).HasEcoFlag(EcoFlag::Material));
    EXPECT_EQ(plan.row(CostRow::RawMaterials).parent(), &plan.row(CostRow::Materials));
    EXPECT_EQ(plan.amounts(CostRow::OtherVariable), Numbers{20});
    EXPECT_EQ(plan.amounts(CostRow::Wages), Numbers{100});
    EXPECT_EQ(plan.amounts(CostRow::Total), Numbers{123}) << "without the abolished tax";
}

TEST(OldProductionFiles, PlainRevenueRowsBecomeProducts)
{
    const TestPlan plan = oldProductionPlan(3,
        {{Family::Revenue,
            {{"TTotalGainItem", {1, 0}, {}, {EcoFlag::Total}, 0, 7}, {Plain, {1, 256}, {1, 0}, {}, 500}}}})
                              .reopened();
    EXPECT_STREQ(plan.row({Family::Revenue, 1, 256}).className(), "TPlanProductItem");
    EXPECT_EQ(plan.amounts(RevenueRow::Total), Numbers{500});
}

} // namespace
