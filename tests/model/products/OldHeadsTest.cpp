#include "tests/model/OldRows.h"
#include "tests/model/TestPlan.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/names/RevenueRows.h"
#include "model/plan/products/PlanProductItem.h"

// The same small plan as each older version wrote its products, materials, wages and norms.

namespace {

constexpr RowKey Table{Family::Revenue, 1, 256}, Steel{Family::Costs, 2, 256}, Workers{Family::Costs, 2, 257};
constexpr int Piece = 796, Kilogram = 166, OldDollar = 1, IsoDollar = 840;

using Head = std::function<void(TagWriter &)>;

void writeNorms(TagWriter &out, int version, const char *className, double norm)
{
    out.WriteInteger(0), out.WriteBoolean(false), out.WriteBoolean(true);
    if (version < 8)
        out.WriteBoolean(false);
    out.WriteInteger(1), out.WriteListBegin();
    out.WriteString(className), out.WriteInteger(20), out.WriteInteger(1), out.WriteInteger(Table.ident);
    if (version < 22)
        out.writeRaw(Fixed::fromReal(norm).value());
    else
        out.writeRaw(norm);
    if (version >= 25)
        out.writeRaw(std::array<double, 3>{});
    out.WriteListEnd();
}

void writeOnlyPartner(TagWriter &out) { out.WriteInteger(0), out.WriteFloat(1000), out.WriteInteger(OldDollar); }

int productColumnCount(int version) { return version < 25 ? 13 : version < 30 ? 16 : 20; }

Head productHead(int version, const char *options)
{
    return [=](TagWriter &out) {
        if (version >= 8 && version < 11)
            out.WriteString(u"Код");
        if (version >= 8)
            out.WriteInteger(Piece);
        out.WriteString(options);
        if (version < 9)
            writeOnlyPartner(out);
        if (version >= 11)
            out.WriteFloat(10);
        if (version >= 30)
            out.WriteInteger(int(Valuation::DirectCosts));
    };
}

// 12 are made and 10 sold for 500 with an excise of 40, which its customer holds from version 11 on.
std::vector<OldRow> oldProducts(int version)
{
    std::vector<OldRow> rows = {
        {"TTotalGainItem", {1, 0}, {}, {EcoFlag::Total}, 0, version < 30 ? productColumnCount(version) : 18},
        {"TPlanProductItem", Table, {1, 0}, {EcoFlag::CommonUnit}, 500, productColumnCount(version),
            productHead(version, "A"), {{1, 10}, {2, 50}, {3, 12}, {9, 40}}, {{4, 3}, {6, 60}}}};
    const Head customer = [](TagWriter &out) {
        out.WriteString(u""), out.WriteInteger(0), out.WriteFloat(1), out.WriteInteger(-1);
    };
    if (version >= 9) {
        rows.push_back({"TProductCustomerItem", {12256, 11}, Table, {EcoFlag::CommonUnit}, 500, version < 11 ? 4 : 6,
            customer, {{1, 10}, {2, 50}, {5, 40}}});
    }
    return rows;
}

// 30 kg are bought at 5; one table takes 2 kg and wages of 7.
std::vector<OldRow> oldCosts(int version)
{
    const auto expense = [version](Head more = [](TagWriter &) {}) -> Head {
        return [=](TagWriter &out) {
            if (version == 9 || version == 10)
                out.WriteString(u"Код");
            more(out);
        };
    };
    const Head group = expense([version](TagWriter &out) {
        if (version >= 9)
            out.WriteInteger(int(Entry::Unit));
        if (version >= 19)
            out.WriteBoolean(false);
    });
    const Head material = expense([version](TagWriter &out) {
        writeNorms(out, version, "TProductSlaveItem", 2);
        if (version >= 19)
            out.WriteInteger(int(Entry::Parent));
        out.WriteString(u"");
        if (version == 8)
            out.WriteString(u"Код");
        if (version >= 8)
            out.WriteInteger(Kilogram);
        if (version >= 11)
            out.WriteFloat(10);
        if (version < 9)
            writeOnlyPartner(out);
    });
    const Head wages = expense([](TagWriter &out) { out.WriteInteger(int(Entry::Unit)); });
    const Head workers = expense([version](TagWriter &out) {
        writeNorms(out, version, "TProductSlaveItem", 7);
        if (version >= 31)
            out.WriteInteger(int(Entry::Parent));
    });

    constexpr EcoSet section = {EcoFlag::Section}, sumAlone = {EcoFlag::SumOnly};
    return {{"TCostPriceItem", {6, 0}, {}, {EcoFlag::Total}, 0, 3}, {"TSumCostItem", {2, 0}, {6, 0}, section, 0, 3},
        {"TSumMatExpensesItem", {2, 1}, {2, 0}, {EcoFlag::Group, EcoFlag::Material}, 0, version < 11 ? 18 : 20, group},
        {"TMatResourcesItem", Steel, {2, 1}, {EcoFlag::Material, EcoFlag::CommonUnit}, 0, version < 16 ? 20 : 21,
            material, {{3, 150}, {4, 30}, {5, 5}}},
        {"TSumVarExpenseItem", {2, 7}, {2, 0}, {EcoFlag::Group, EcoFlag::Staff}, 0, 3, wages},
        {"TVarExpenseItem", Workers, {2, 7}, {EcoFlag::Staff}, 0, 3, workers},
        {"TSumCostItem", {4, 0}, {6, 0}, section, 0, 3}, {"TExpensesItem", {4, 15}, {4, 0}, sumAlone, 96, 3, expense()},
        {"TExpensesItem", {4, 32}, {4, 0}, sumAlone, 0, 3, expense()},
        {"TExpensesItem", {4, 35}, {4, 0}, sumAlone, 0, 3, expense()}};
}

TestPlan oldPlan(int version, const std::vector<OldRow> &products)
{
    TestPlan plan({.kind = PeriodKind::Year, .periods = 1, .start = QDate(2003, 1, 1)});
    plan->SetInTotal(int(Entry::Unit));
    readOldFamilies(*plan, version, {{Family::Revenue, products}, {Family::Costs, oldCosts(version)}});
    return plan.reopened();
}

TEST(OldHeads, EveryVersionGivesTheSamePlan)
{
    for (int version = 4; version <= 31; ++version) {
        SCOPED_TRACE(version);
        const TestPlan plan = oldPlan(version, oldProducts(version));
        EXPECT_EQ(plan.amounts(RevenueRow::Total), Numbers{500});
        EXPECT_EQ(plan.amounts(Table, EcoCode::Quantity), Numbers{10});
        EXPECT_EQ(plan.amounts(Table, ProductCode::Stock), Numbers{5});
        EXPECT_EQ(plan.amounts(Table, ProductCode::Excise), Numbers{40});
        EXPECT_EQ(plan.amounts(Steel, Material::StockQuantity), Numbers{6});
        EXPECT_EQ(plan.amounts(Steel), Numbers{120});
        EXPECT_EQ(plan.amounts(Workers), Numbers{84});
        EXPECT_EQ(plan.amounts(CostRow::Total, EcoCode::ReportedSum), Numbers{240}) << "10 of 15 worth 60 + 300";
        EXPECT_EQ(plan.row(CostRow::OtherOverheads).HasEcoFlag(EcoFlag::WhollyInVatBase), version < 31);

        for (const auto &[key, unit] : {std::pair(Table, Piece), std::pair(Steel, Kilogram)}) {
            auto &row = dynamic_cast<TCustomEcoItem &>(plan.row(key));
            EXPECT_EQ(row.GetUnitCode(), version < 8 ? -1 : unit);
            EXPECT_EQ(row.GetCode().isEmpty(), version < 8);
            EXPECT_EQ(row.GetNDSRate(), Fixed::whole(version < 11 ? 20 : 10)) << "without one: the general rate";
            const TCustomerItem *partner = dynamic_cast<PartnerOwner &>(row).GetPartnerLinks(0)->only();
            ASSERT_TRUE(partner);
            EXPECT_EQ(partner->moneyUnit().currency == IsoDollar && partner->moneyUnit().scale == 1000, version < 9);
        }
    }
}

TEST(OldHeads, ASemiProductHasItsConsumersFromVersion30On)
{
    constexpr RowKey Leg{Family::Revenue, 1, 257};
    for (int version : {25, 29, 30, 31}) {
        SCOPED_TRACE(version);
        const Head head = [version](TagWriter &out) {
            productHead(version, "")(out);
            if (version < 30)
                return;
            out.WriteInteger(int(Entry::Volume));
            writeNorms(out, version, "TSemiProductLinkItem", 48);
        };
        std::vector<OldRow> products = oldProducts(version);
        products.push_back({"TPlanProductItem", Leg, {1, 0}, {EcoFlag::CommonUnit, EcoFlag::SemiProduct}, 0,
            productColumnCount(version), head, {{3, 50}}});

        const TestPlan plan = oldPlan(version, products);
        EXPECT_TRUE(plan->GetOptionH());
        EXPECT_EQ(plan.amounts(Leg, ProductCode::Stock), Numbers{version < 30 ? 50. : 2.});
        EXPECT_EQ(dynamic_cast<TPlanProductItem &>(plan.row(Leg)).GetWIPMethod(),
            version < 30 ? Valuation::None : Valuation::DirectCosts);
    }
}

} // namespace
