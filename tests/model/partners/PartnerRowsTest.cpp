#include "PartnerPlan.h"

#include "base/libraries/PartnerConsts.h"
#include "model/queries/Queries.h"

using namespace Qt::StringLiterals;

namespace {

class PartnerRows : public testing::Test {
protected:
    const TestPlan plan{{PeriodKind::Quarter, 2}};
    TPartnersFamily &partners = TPartnersFamily::of(*plan);
};

TEST_F(PartnerRows, AnImportPaysVatAndExciseAtTheCustoms)
{
    TradedItem &steel = addBought(*plan, 20);
    TCustomerItem &row = steel.row();
    steel.setExcisable(true);
    row.setForeign(true);
    for (const auto &[code, value] : {std::pair{SupplierCode::Sum, 1000.0}, {SupplierCode::ImportExcise, 100},
             {SupplierCode::CustomsDuty, 50}, {SupplierCode::CustomsFee, 20}})
        plan.enter(row, code, {value});
    EXPECT_TRUE(holds(row, SupplierCode::ImportVat, {230}));
    EXPECT_TRUE(holds(row, SupplierCode::Customs, {400}));
    EXPECT_TRUE(holds(row, SupplierCode::Excise, {}));
    EXPECT_TRUE(holds(*row.partner(), CashLine::Paid, {1000}));

    plan->command([&] { row.setForeign(false); });
    EXPECT_TRUE(holds(row, SupplierCode::Excise, {100}));
    EXPECT_TRUE(holds(*row.partner(), CashLine::Paid, {1320}));
    row.setForeign(true);
    EXPECT_TRUE(holds(row, SupplierCode::CustomsDuty, {})); // it does not come back
}

TEST_F(PartnerRows, GoodsBearExciseOnlyAsAnImport)
{
    TradedItem &wine = addTraded(*plan, "TGoodsSupplierItem", 20);
    wine.setExcisable(true);
    EXPECT_FALSE(wine.row().CanStoreValue(1, SupplierCode::ImportExcise));
    wine.row().setForeign(true);
    plan.enter(wine.row(), SupplierCode::OwnGoodsSum, {1000});
    plan.enter(wine.row(), SupplierCode::ImportExcise, {100});
    EXPECT_TRUE(holds(wine.row(), SupplierCode::ImportVat, {220}));
    wine.setExcisable(false);
    wine.setExcisable(true);
    EXPECT_TRUE(holds(wine.row(), SupplierCode::ImportExcise, {}));
}

TEST_F(PartnerRows, ExportIsAMarkOfTheCustomerAndReachesRowsThatComeLater)
{
    TPartnerItem &north = addPartner(*plan, 1, TPartnerRecord::Buyer);
    TradedItem &first = addSold(*plan, 20), &second = addSold(*plan, 20), &third = addSold(*plan, 20);
    TCustomerItem &marked = first.links.add(north), &other = second.links.add(north);
    marked.setForeign(true);
    EXPECT_TRUE(other.isForeign());
    EXPECT_TRUE(third.links.add(north).isForeign());
    EXPECT_FALSE(first.row().isForeign());
    plan.enter(other, CustomerCode::Sum, {1000});
    EXPECT_TRUE(holds(north, CashLine::Received, {1000}));
}

TEST_F(PartnerRows, ANewCounterpartyStartsWithThePricesOfTheFirst)
{
    TradedItem &table = addSold(*plan, 20);
    plan.enter(table.row(), CustomerCode::Quantity, {10, 10});
    plan.enter(table.row(), CustomerCode::Price, {50, 60});
    TCustomerItem &north = table.links.add(addPartner(*plan, 1, TPartnerRecord::Buyer));
    EXPECT_TRUE(holds(north, CustomerCode::Sum, {}));
    for (TCustomerItem *half : {&table.row(), &north})
        plan.enter(*half, CustomerCode::Quantity, {5, 5});
    EXPECT_TRUE(holds(north, CustomerCode::Sum, {250, 300}));
}

TEST_F(PartnerRows, SumQuantityAndPriceFollowEachOther)
{
    const struct {
        const char *rowClass;
        int sum, factor; // quantity and price have the next codes
        std::vector<std::pair<int, double>> edits;
        Numbers expected;
    } cases[] = {
        {"TProductCustomerItem", 0, ActiveFactor::Sum, {{2, 50}, {1, 4}}, {200, 4, 50}},
        {"TServiceCustomerItem", 0, ActiveFactor::Sum, {{0, 100}, {1, 4}}, {100, 4, 25}},
        {"TGoodsCustomerItem", 0, ActiveFactor::Quantity, {{2, 50}, {0, 300}}, {300, 6, 50}},
        {"TMatResSupplierItem", 4, ActiveFactor::Quantity, {{5, 4}, {6, 50}, {4, 300}}, {300, 4, 75}},
    };
    for (const auto &test : cases) {
        TCustomerItem &row = addTraded(*plan, test.rowClass, 20).row();
        plan->SetActiveFactor(Family::Goods, test.factor);
        for (const auto &[code, value] : test.edits)
            plan.enter(row, code, {value});
        for (int i : {0, 1, 2})
            EXPECT_TRUE(holds(row, test.sum + i, {test.expected[std::size_t(i)]})) << test.rowClass;
    }
}

TEST_F(PartnerRows, TheOwnerWritesThroughToAnOnlyPartnerInTheVariantsMoney)
{
    TradedItem &item = addSold(*plan, 20);
    EXPECT_TRUE(item.links.writeThrough(1, CustomerCode::Price, number(5)));
    item.row().setMoneyUnit({840, 1000});
    EXPECT_FALSE(item.links.writeThrough(1, CustomerCode::Sum, number(7)));
    EXPECT_TRUE(item.links.writeThrough(1, CustomerCode::Quantity, number(2)));
    item.links.changeUnit(1000);
    EXPECT_EQ(item.links.GetData(1, CustomerCode::Price), number(0.005));

    plan.enter(item.links.add(addPartner(*plan, 1, TPartnerRecord::Buyer)), CustomerCode::Sum, {30});
    EXPECT_FALSE(item.links.canWriteThrough(CustomerCode::Quantity));
    EXPECT_EQ(item.links.GetData(1, CustomerCode::Sum), number(40));
    EXPECT_EQ(item.links.GetData(1, CustomerCode::Price), Fixed());
}

TEST_F(PartnerRows, RowsEndWithTheirOwnerAndTheTermsWithTheLastRow)
{
    TPartnerItem &north = addPartner(*plan, 1, TPartnerRecord::Buyer);
    TradedItem &item = addSold(*plan, 20);
    plan.enter(item.links.add(north), CustomerCode::Sum, {1000});
    enterShares(*plan, north, 1, {50, 0, 0, 0});
    EXPECT_EQ(partners.partnerList().FindByID(1)->UseCountTotal(), 1);

    TFamily &family = *item.GetFamily();
    plan->command([&] { family.Remove(item); });
    EXPECT_EQ(family.Count(), 0);
    EXPECT_EQ(partners.partnerList().FindByID(1)->UseCountTotal(), 0);
    EXPECT_TRUE(holds(north, TermsCode::percent(Term::AtOnce), {100, 100}));
    EXPECT_TRUE(holds(plan.row(PartnerRow::Sales), TermsCode::Turnover, {}));
    EXPECT_EQ(problemsIn(partners.errors), Problems());
}

TEST_F(PartnerRows, TheFamilyFollowsItsListButKeepsWhatIsInUse)
{
    TPartnerItem &used = addPartner(*plan, 1, TPartnerRecord::Buyer);
    addPartner(*plan, 2, TPartnerRecord::Buyer, u"Юг"_s);
    addSold(*plan, 20).links.add(used);
    EXPECT_EQ(used.GetIdentNo(), 21);
    EXPECT_EQ(partners.total(RowGroup::Customers).branches().back(), &otherPartners(*plan));

    TPartnersList &list = partners.partnerList();
    list.FindByID(1)->Name = u"Северный завод"_s;
    list.FindByID(1)->Status = 1 << TPartnerRecord::Removed | 1 << TPartnerRecord::AssetSupplier;
    list.FindByID(2)->SetStatusBit(TPartnerRecord::Removed, true);
    plan->command([&] { SendCommand(&partners, {.id = Vm::PartnersChanged}); });

    EXPECT_EQ(used.GetName(), u"Северный завод"_s);
    EXPECT_TRUE(partners.FindPartnerRow(1, TPartnerRecord::AssetSupplier));
    EXPECT_FALSE(partners.record(2) || partners.FindPartnerRow(2, TPartnerRecord::Buyer) || partners.FindItem({0, 2}));
    EXPECT_EQ(partners.FindItem({0, TMainPartnerItem::OthersIdent})->GetName(), u"Прочие контрагенты"_s);
}

TEST_F(PartnerRows, NewTermsTakeTheNumbersThatDeletedOnesHaveLeft)
{
    addPartner(*plan, 1, TPartnerRecord::Buyer).setId(ItemId::of(RowGroup::Customers, PartnerConsts::LastIdent));
    EXPECT_EQ(addPartner(*plan, 2, TPartnerRecord::Buyer).GetIdentNo(), PartnerConsts::FirstIdent);
    EXPECT_EQ(addPartner(*plan, 3, TPartnerRecord::AssetSupplier).GetIdentNo(), PartnerConsts::FirstIdent + 1);
    EXPECT_EQ(partners.FindItem(ItemId::of(RowGroup::Customers, PartnerConsts::FirstIdent))->GetName(), u"Север"_s);
}

TEST_F(PartnerRows, OtherProgramsAskForCounterpartiesByNumber)
{
    EXPECT_EQ(partners.GetParam(Query::LinkPartners, 0, 0), Param(1));
    TVyrItem *const north = &addPartner(*plan, 5, TPartnerRecord::AssetSupplier);
    EXPECT_TRUE(std::get<const TPartnersList *>(plan->GetParam(Query::Partners, 0, 0).value())->FindByID(5));
    EXPECT_EQ(partners.GetParam(Query::PartnerTerms, 5, TPartnerRecord::AssetSupplier), Param(north));
    EXPECT_EQ(partners.GetParam(Query::PartnerTerms, TBasePartnerItem::AllPartners, TPartnerRecord::Debtor),
        Param(&plan.row(PartnerRow::Debts)));
    EXPECT_EQ(partners.GetParam(Query::LinkPartners, 0, 0), Param(0));

    addPartner(*plan, 100'000, TPartnerRecord::Buyer, u"Юг"_s);
    EXPECT_EQ(partners.FindItemByIdent(0, 100'000)->GetName(), u"Юг"_s);
    EXPECT_EQ(partners.FindItemByIdent(0, TMainPartnerItem::OthersIdent)->GetName(), u"Прочие контрагенты"_s);
}

TEST(PartnerNotice, OnlyTheFirstTurnoverAndTheFirstAdvanceAreAnnounced)
{
    struct Host : PlainHost {
        explicit Host(const PlainHost &plain) : PlainHost(plain) { }
        bool handle(VmMessage &message) override { return (notices += message.id == Vm::PartnerChanged), false; }
        int notices = 0;
    } host(statementHost());
    const ProjectCreateStruct wishes =
        wishesFor(false, ProjectCreateStruct::Production, PeriodKind::Year, QDate(2011, 1, 1), QDate(2012, 1, 1));
    const TestPlan plan(createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes)}, wishes, &host));
    TCustomerItem &sale = addSold(*plan, 18).row();
    for (int period : {2, 1})
        plan.enter(sale, CustomerCode::Sum, {100}, period);
    EXPECT_EQ(host.notices, 1);
    plan.enter(*sale.partner(), TermsCode::amount(Term::Advance), {5, 6});
    EXPECT_EQ(host.notices, 2);
}

TEST_F(PartnerRows, CounterpartiesMaySwapTheirIdsWhenTheyAreLinked)
{
    const TPartnerItem &north = addPartner(*plan, 1, TPartnerRecord::Buyer);
    const TPartnerItem &south = addPartner(*plan, 2, TPartnerRecord::Buyer, u"Юг"_s);
    EXPECT_TRUE(partners.LinkPartnersToDB([](TPartnersList &list) {
        list.FindByID(1)->GeneralID = 2;
        list.FindByID(2)->GeneralID = 1;
        return true;
    }));
    EXPECT_EQ(partners.FindPartnerRow(2, TPartnerRecord::Buyer), &north);
    EXPECT_EQ(partners.FindPartnerRow(1, TPartnerRecord::Buyer), &south);
    EXPECT_EQ(partners.FindItem({0, 1})->GetName(), u"Юг"_s);
}

} // namespace
