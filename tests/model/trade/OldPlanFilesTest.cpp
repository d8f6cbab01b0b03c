#include "tests/model/OldRows.h"
#include "tests/model/TestPlan.h"

#include "base/text/ItemFlags.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/names/PartnerRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/RevenueRows.h"
#include "model/names/TaxRows.h"
#include "model/partners/DebtItems.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/plan/trade/PlanGoodsItems.h"

#include <QScopedValueRollback>

// Plans from older files: goods, the costs of trade and services, opening debts, payments, rates, the use of profit.

namespace {

constexpr EcoSet totalFlags = {EcoFlag::Total}, sumAlone = {EcoFlag::SumOnly};

TestPlan oldPlan(int activity, int version, const OldFamilies &families)
{
    TestPlan plan({.kind = PeriodKind::Year, .periods = 1, .start = QDate(2003, 1, 1), .activity = activity});
    readOldFamilies(*plan, version, families);
    return plan;
}

// What every row with one value begins with.
void writeAmount(TagWriter &out, RowKey key, int amount)
{
    out.WriteInteger(0), out.WriteBoolean(false), out.WriteBoolean(false);
    for (int number : {int(key.group), int(key.ident), 0, 0, 0, 0}) // then parent, order and flags
        out.WriteInteger(number);
    out.writeRaw(Fixed()), out.writeRaw(Fixed::whole(amount));
}

// A family that mirrors a template stores the values of its rows alone.
void readOldMirror(const TestPlan &plan, int version, const std::vector<std::pair<RowKey, int>> &amounts)
{
    TagWriter out;
    out.WriteInteger(int(amounts.size()));
    out.WriteListBegin();
    for (const auto &[key, amount] : amounts) {
        out.WriteInteger(key.group), out.WriteInteger(key.ident);
        writeAmount(out, key, amount);
    }
    out.WriteListEnd();
    plan->bulk([&] {
        TFamily &family = *plan->family(amounts.front().first.family);
        for (TVyrItem *row : family.rows()) { // a variant that is being read has no counterparties yet
            if (row->GetGroupNo() >= RowGroup::Debts)
                family.Remove(*row);
        }
        const QScopedValueRollback opened(plan->formatVersion, version);
        TagReader reader(out.bytes());
        family.LoadTailFromStream(reader);
        EXPECT_EQ(reader.left(), 0);
        family.Parse();
    });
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
            [&](TagWriter &out) { writeIntegers(out), out.WriteFloat(1), out.WriteFloat(1000), writeIntegers(out); },
            100, 1000},
        {10, 17, [&](TagWriter &out) { writeOptions(out), writeFormerUnit(out); }, 100, 1},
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
        EXPECT_EQ(plan.amounts(GoodsRow::Total), Numbers{500});
        EXPECT_EQ(plan.amounts(GoodsRow::Total, EcoCode::Vat), Numbers{old.vat});
        EXPECT_EQ(goods.IsExcisable(), old.version > 8);
        EXPECT_EQ(partnerLinksOf(goods, RowGroup::Customers)->only()->moneyUnit().scale, old.customersScale);
    }
}

TEST(OldPlanFiles, GoodsWithoutPartnersGiveTheirPurchasesToASupplier)
{
    const auto writeUnits = [](TagWriter &out) {
        out.WriteInteger(0), out.WriteInteger(0);
        out.WriteFloat(1000), out.WriteFloat(1);
        out.WriteInteger(0), out.WriteInteger(0);
    };
    const std::map<int, int> soldAndBought = {{1, 4}, {3, 600}, {4, 6}}; // quantity; sum and quantity
    const TestPlan plan = oldPlan(ProjectCreateStruct::Trade, 8,
        {{Family::Goods,
            {{"TTotalGoodsItem", {1, 0}, {}, totalFlags, 0, 16},
                {"TGoodsItem", {1, 256}, {1, 0}, {}, 500, 16, writeUnits, soldAndBought}}}})
                              .reopened();
    const TVyrItem &goods = plan.row({Family::Goods, 1, 256});
    EXPECT_EQ(partnerLinksOf(goods, RowGroup::Suppliers)->only()->moneyUnit().scale, 1000);
    EXPECT_EQ(plan.amounts(goods, GoodsCode::Stock), Numbers{2});
    EXPECT_EQ(plan.amounts(GoodsRow::PurchaseCost), Numbers{400});
    EXPECT_EQ(plan.amounts(GoodsRow::Markup), Numbers{100});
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
    EXPECT_EQ(plan.amounts(CostRow::Wages), Numbers{1000});
    EXPECT_EQ(plan.row(CostRow::OverheadWages).branches().front()->GetName(), u"Персонал");
    EXPECT_EQ(plan.row(CostRow::Storage).parent(), &plan.row(CostRow::TradeCosts));
    EXPECT_EQ(plan.reopened().amounts(CostRow::Total), Numbers{1000 + contributions + 70});
}

TEST(OldPlanFiles, TaxesAmongTheCostsOfTradingBecomeTaxesAndOverheadsBearVat)
{
    constexpr const char *Cost = "TPlanEcoItem";
    const TestPlan plan = oldPlan(ProjectCreateStruct::Trade, 14,
        {{Family::TradeCosts,
            {{Cost, {6, 1}, {6, 0}, totalFlags, 0, 3}, {Cost, {4, 33}, {6, 1}, {EcoFlag::Staff}, 1000, 3},
                {Cost, {4, 9}, {6, 1}, {EcoFlag::Tax}, 0, 3}, {Cost, {4, 15}, {6, 1}, sumAlone, 70, 3},
                {Cost, {4, 20}, {6, 1}, sumAlone, 5, 3}, {Cost, {4, 35}, {6, 1}, {EcoFlag::Tax}, 0, 3},
                {Cost, {4, 256}, {4, 35}, {EcoFlag::Tax}, 30, 3}}}});
    EXPECT_STREQ(plan.row({Family::TradeCosts, 4, 256}).className(), "TTaxesItem");
    EXPECT_EQ(plan.amounts(CostRow::Taxes), Numbers{30});
    EXPECT_EQ(plan.amounts(CostRow::VatBase), Numbers{75});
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
    EXPECT_EQ(plan.amounts(CostRow::Materials, Material::BoughtSum), Numbers{50});
    EXPECT_EQ(plan.amounts(CostRow::Materials, Material::StockSum), Numbers{0});
    EXPECT_EQ(plan.amounts(TaxRow::VatOnResources), Numbers{5});
    EXPECT_EQ(plan.amounts(CostRow::Total), Numbers{57});
}

TEST(OldPlanFiles, AMaterialOfServicesKeepsItsSupplierWhenItChangesItsClass)
{
    constexpr const char *Cost = "TOneDataCostItem";
    const auto writeVat = [](TagWriter &out) { out.WriteFloat(10); };
    const auto writeMoneyUnit = [](TagWriter &out) {
        out.WriteString(u""), out.WriteInteger(0), out.WriteFloat(1000), out.WriteInteger(643);
    };
    const TestPlan plan = oldPlan(ProjectCreateStruct::Services, 30,
        {{Family::Costs,
            {{Cost, {6, 0}, {}, totalFlags}, {Cost, {2, 0}, {6, 0}}, {Cost, {2, 91}, {2, 0}, {EcoFlag::Group}},
                {"TServiceMatExpenseItem", {2, 256}, {2, 91}, sumAlone, 50, 1, writeVat},
                {"TExpenseSupplierItem", {18256, 12}, {2, 256}, {}, 50, 1, writeMoneyUnit}, {Cost, {4, 0}, {6, 0}},
                {Cost, {4, 15}, {4, 0}, sumAlone}, {Cost, {4, 35}, {4, 0}, sumAlone}}}})
                              .reopened();
    EXPECT_EQ(partnerLinksOf(plan.row({Family::Costs, 2, 256}), RowGroup::Suppliers)->only()->moneyUnit().scale, 1000);
    EXPECT_EQ(plan.amounts(PartnerRow::Purchases), Numbers{50});
    EXPECT_EQ(plan.amounts(CostRow::Materials, Material::StockSum), Numbers{0});
}

TEST(OldPlanFiles, TheOldestMaterialsBearTheGeneralVatAndGetASupplier)
{
    constexpr const char *Cost = "TOneDataCostItem";
    const struct {
        int activity;
        const char *material;
    } kinds[] = {{ProjectCreateStruct::Services, "TServiceMatExpenseItem"},
        {ProjectCreateStruct::OtherActivity, "TSimplePlanMatExpenseItem"}};
    for (const auto &old : kinds) {
        SCOPED_TRACE(old.material);
        const TestPlan plan = oldPlan(old.activity, 10,
            {{Family::Costs,
                {{Cost, {6, 0}, {}, totalFlags}, {Cost, {2, 0}, {6, 0}}, {Cost, {2, 1}, {2, 0}, {EcoFlag::Group}},
                    {old.material, {2, 256}, {2, 1}, sumAlone, 50}, {Cost, {4, 0}, {6, 0}},
                    {Cost, {4, 15}, {4, 0}, sumAlone}, {Cost, {4, 35}, {4, 0}, sumAlone}}}})
                                  .reopened();
        EXPECT_EQ(plan.amounts(CostRow::Total), Numbers{50});
        EXPECT_EQ(plan.amounts(PartnerRow::Purchases), Numbers{50});
        EXPECT_EQ(plan.amounts(TaxRow::VatOnResources), Numbers{10});
    }
}

TEST(OldPlanFiles, WagesGetTermsOfPayment)
{
    constexpr const char *Cost = "TPlanEcoItem";
    const TestPlan plan = oldPlan(ProjectCreateStruct::Trade, 13,
        {{Family::TradeCosts,
             {{Cost, {6, 1}, {6, 0}, totalFlags, 0, 3}, {Cost, {4, 33}, {6, 1}, {EcoFlag::Staff}, 1200, 3},
                 {Cost, {4, 9}, {6, 1}, {EcoFlag::Tax}, 0, 3}, {Cost, {4, 15}, {6, 1}, sumAlone, 0, 3},
                 {Cost, {4, 35}, {6, 1}, {EcoFlag::Tax}, 0, 3}}},
            {Family::Payments,
                {}}}).reopened();
    EXPECT_GT(plan.amounts(PaymentRow::Wages, Payment::Accrued).front(), 1000); // less the income tax
    EXPECT_EQ(plan.amounts(PaymentRow::Wages, Payment::WholeShare), Numbers{100});
}

TEST(OldPlanFiles, AdvancesPaidWereNotKeptByCounterparty)
{
    for (const auto &[version, ofPartners] : {std::pair(8, 40.0), std::pair(13, 40.0), std::pair(14, 0.0)}) {
        SCOPED_TRACE(version);
        const TestPlan plan = oldPlan(ProjectCreateStruct::Trade, version, {});
        const RowKey unknown{Family::OpeningDebts, 48, 77};
        readOldMirror(plan, version, {{DebtRow::AdvancesPaid, 40}, {unknown, 1}, {DebtRow::Staff, 7}});
        EXPECT_EQ(plan.amounts(DebtRow::AdvancesByPartner, DebtCode::OfPartners), Numbers{ofPartners});
        EXPECT_EQ(plan.amounts(DebtRow::Staff), Numbers{7});
    }
}

TEST(OldPlanFiles, TheRatesOfOilAreMadeAnew)
{
    for (int version : {10, 12, 26}) {
        SCOPED_TRACE(version);
        TagWriter out;
        out.WriteInteger(1);
        out.WriteListBegin();
        for (RowKey key : {RateRow::Refinancing, RateRow::OilTax, RateRow::OilPriceCoefficient}) {
            if (version < 11 && key != RateRow::Refinancing)
                continue;
            out.WriteString(u"TRateItem");
            writeAmount(out, key, 5);
            out.WriteString(u"Ставка"), out.WriteInteger(0);
        }
        out.WriteListEnd();

        const TestPlan plan = oldPlan(ProjectCreateStruct::Production, version, {});
        plan->bulk([&] {
            const QScopedValueRollback opened(plan->formatVersion, version);
            TagReader reader(out.bytes());
            plan->family(Family::Rates)->LoadTailFromStream(reader);
            plan->ParseFamilies();
        });
        EXPECT_EQ(plan.amounts(RateRow::Refinancing), Numbers{5});
        EXPECT_EQ(plan.amounts(RateRow::OilTax), Numbers{419});
        EXPECT_EQ(plan.amounts(RateRow::OilPriceCoefficient), Numbers{1});
    }
}

TEST(OldPlanFiles, TheUseOfProfitStoodInThePlannedPayments)
{
    for (const auto &[version, used] : {std::pair(10, 70.0), std::pair(11, 25.0)}) {
        SCOPED_TRACE(version);
        const TestPlan plan = oldPlan(ProjectCreateStruct::Trade, version, {});
        plan->bulk([&] { // the delivered template has none of the three lines
            TFamily &payments = *plan->family(Family::PlannedPayments);
            payments.ensureRow({.className = "TOneDataItem", .id = {6, 10100}, .listed = false})
                ->SetData(1, 0, Fixed::whole(50));
            payments.ensureRow({.className = "TOneDataItem", .id = {6, 10300}, .listed = false})
                ->SetData(1, 0, Fixed::whole(20));
        });
        readOldMirror(plan, version, {{{Family::ProfitUse, 96, 21}, 25}});
        EXPECT_EQ(plan.amounts(ProfitUseRow::Total), Numbers{used});
        EXPECT_EQ(plan.amounts(ProfitUseRow::ToFunds), Numbers{25});
    }
}

} // namespace
