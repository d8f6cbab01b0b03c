#include "tests/model/OldRows.h"
#include "tests/model/TestPlan.h"

#include "base/text/ItemFlags.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/names/RevenueRows.h"
#include "model/names/TaxRows.h"
#include "model/plan/trade/PlanGoodsItems.h"

// Plans of trade and services from older files.

namespace {

constexpr EcoSet totalFlags = {EcoFlag::Total}, sumAlone = {EcoFlag::SumOnly};

TestPlan oldPlan(int activity, int version, const OldFamilies &families)
{
    TestPlan plan({.activity = activity, .kind = PeriodKind::Year, .start = QDate(2003, 1, 1), .periods = 1});
    readOldFamilies(*plan, version, families);
    return plan;
}

TEST(OldPlanFiles, GoodsAreReadInEachLayout)
{
    const auto writeIntegers = [](TagWriter &out) { out.WriteInteger(0), out.WriteInteger(0); };
    const auto writeOptions = [](TagWriter &out) { out.WriteString(ItemFlagsToLetters(GoodsOption::Excise)); };
    const auto writeFormerUnit = [](TagWriter &out) { out.WriteString(u"шт."), out.WriteInteger(0); };
    const struct {
        int version, columns;
        std::function<void(TagWriter &)> head;
        double vat, customersScale;
    } layouts[] = {
        {8, 16,
            [&](TagWriter &out) { writeIntegers(out), out.WriteFloat(1), out.WriteFloat(1000), writeIntegers(out); }, 0,
            1000},
        {10, 17, [&](TagWriter &out) { writeOptions(out), writeFormerUnit(out); }, 0, 1},
        {11, 19, [&](TagWriter &out) { writeOptions(out), writeFormerUnit(out), out.WriteFloat(10); }, 50, 1},
        {12, 19, [&](TagWriter &out) { out.WriteInteger(-1), writeOptions(out), out.WriteFloat(20); }, 100, 1},
    };
    for (const auto &old : layouts) {
        SCOPED_TRACE(old.version);
        const TestPlan plan = oldPlan(ProjectCreateStruct::Trade, old.version,
            {{Family::Goods,
                {{"TTotalGoodsItem", {1, 0}, {}, totalFlags, 0, old.columns},
                    {"TGoodsItem", {1, 256}, {1, 0}, {}, 500, old.columns, old.head}}}});
        const auto &goods = dynamic_cast<const TGoodsItem &>(plan.row({Family::Goods, 1, 256}));
        EXPECT_EQ(plan.amounts(GoodsRow::Total), Amounts{500});
        EXPECT_EQ(plan.amounts(GoodsRow::Total, EcoCode::Vat), Amounts{old.vat});
        EXPECT_EQ(goods.IsExcisable(), old.version > 8);
        EXPECT_EQ(partnerLinksOf(goods, RowGroup::Customers)->only()->moneyUnit().scale, old.customersScale);
    }
}

TEST(OldPlanFiles, CostsOfTradingGetTheirFullCostAndTheirStaff)
{
    constexpr const char *Cost = "TPlanEcoItem";
    const TestPlan plan = oldPlan(ProjectCreateStruct::Trade, 12,
        {{Family::TradeCosts,
            {{Cost, {6, 0}, {}, totalFlags, 0, 3}, {Cost, {4, 33}, {6, 0}, {EcoFlag::Staff}, 1000, 3},
                {Cost, {4, 9}, {6, 0}, {EcoFlag::Tax}, 0, 3}, {Cost, {4, 15}, {6, 0}, sumAlone, 70, 3},
                {Cost, {4, 20}, {6, 0}, sumAlone, 999, 3}, {Cost, {4, 35}, {6, 0}, sumAlone, 0, 3}}}});
    const double contributions = plan.amounts(TaxRow::Contributions).front();
    EXPECT_GT(contributions, 0);
    EXPECT_EQ(plan.amounts(CostRow::Wages), Amounts{1000});
    EXPECT_EQ(plan.row(CostRow::OverheadWages).branches().front()->GetName(), u"Персонал");
    EXPECT_EQ(plan.row(CostRow::Storage).parent(), &plan.row(CostRow::TradeCosts));
    EXPECT_EQ(plan.reopened().amounts(CostRow::Total), Amounts{1000 + contributions + 70});
}

TEST(OldPlanFiles, MaterialsOfServicesWereBoughtAsTheyWereUsed)
{
    constexpr const char *Cost = "TOneDataCostItem";
    const TestPlan plan = oldPlan(ProjectCreateStruct::Services, 30,
        {{Family::Costs,
            {{Cost, {6, 0}, {}, totalFlags}, {Cost, {2, 0}, {6, 0}}, {Cost, {2, 1}, {2, 0}, {EcoFlag::Group}},
                {"TServiceMatExpenseItem", {2, 256}, {2, 1}, sumAlone, 50, 1,
                    [](TagWriter &out) { out.WriteFloat(10); }},
                {Cost, {4, 0}, {6, 0}}, {Cost, {4, 15}, {4, 0}, sumAlone, 7}, {Cost, {4, 35}, {4, 0}, sumAlone}}}})
                              .reopened();
    EXPECT_EQ(plan.row(CostRow::Materials).GetIdentNo(), 91);
    EXPECT_EQ(plan.amounts(CostRow::Materials, Material::BoughtSum), Amounts{50});
    EXPECT_EQ(plan.amounts(CostRow::Materials, Material::StockSum), Amounts{0});
    EXPECT_EQ(plan.amounts(TaxRow::VatOnResources), Amounts{5});
    EXPECT_EQ(plan.amounts(CostRow::Total), Amounts{57});
}

} // namespace
