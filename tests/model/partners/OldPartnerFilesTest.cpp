#include "PartnerPlan.h"

#include "tests/model/TestPlan.h"
#include "tests/model/loans/OldStream.h"

#include "base/money/FixedText.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int North = 7, NorthsTerms = 21; // a customer's id, and the ident of its terms
constexpr double Share = 1000; // of one per cent

void writeRecord(OldStream &file, int id, const QString &name, std::uint16_t roles)
{
    TagWriter &out = file.out;
    out.writeRaw(std::int32_t(id));
    FixedText::write(out, name, 256);
    FixedText::write(out, u"7701000001"_s, file.version < 15 ? 11 : 13);
    FixedText::write(out, {}, 9);
    out.writeRaw(roles);
    for (int field = 0; field < (file.version < 20 ? 7 : 8); ++field)
        out.writeRaw(std::int32_t(0));
}

void writeTerms(OldStream &file, int partner, int role, int ident, const OldStream::Columns &columns = {})
{
    const bool isTotal = partner == TBasePartnerItem::AllPartners;
    const int version = file.version;
    const int ofTotal = version < 14 ? 16
        : version < 27               ? 18
                                     : 26,
              ofTerms = version < 14 ? 26
        : version < 27               ? 30
                                     : 38;
    file.out.WriteString(isTotal ? "TSumPartnerItem" : "TPartnerItem");
    file.rowHead(ItemId::of(groupOfRole(role), ident), isTotal,
        version < 11  ? 8
            : isTotal ? ofTotal
                      : ofTerms,
        columns);
    file.name(u"Север");
    file.out.WriteInteger(partner);
    file.out.WriteInteger(role);
    if (version >= 14)
        file.out.WriteBoolean(true);
    if (version >= 27)
        file.out.WriteString(u"");
}

void writePartners(OldStream &file, const OldStream::Columns &termsOfNorth)
{
    file.familyHead(Family::Partners);
    file.out.WriteInteger(2);
    writeRecord(file, TPartnerRecord::OthersID, u"Прочие контрагенты"_s, 0x3E);
    writeRecord(file, North, u"Север"_s, 1 << TPartnerRecord::Buyer);
    file.list(10, [&] {
        for (int role = 1; role <= 4; ++role)
            writeTerms(file, TBasePartnerItem::AllPartners, role, role);
        for (int role : PartnerRoles)
            writeTerms(file, TPartnerRecord::OthersID, role, othersIdent(role), {{1, Numbers(2, 100 * Share)}});
        writeTerms(file, North, TPartnerRecord::Buyer, NorthsTerms, termsOfNorth);
        if (file.version >= 20) {
            file.out.WriteString("TMainPartnerItem");
            file.rowHead(ItemId::of(0, North));
            file.out.WriteInteger(North);
        }
    });
}

// Of a customer or a supplier, in thousands.
void writePartnerRow(
    OldStream &file, const TCustomerItem &row, int columnCount, const OldStream::Columns &columns, int currency)
{
    TagWriter &out = file.out;
    file.rowHead(row.id(), 0, columnCount, columns);
    file.name();
    if (file.version >= 26)
        out.WriteString(u"");
    for (int ofSource = 0; ofSource < 3; ++ofSource)
        out.WriteInteger(0);
    if (file.version >= 11)
        out.WriteString(u"");
    if (file.version >= 23 && file.version < 26)
        out.WriteString(u"");
    out.WriteString(row.PartnerGroup() == RowGroup::Customers ? u"x" : u"C");
    out.WriteInteger(3);
    out.WriteFloat(1000);
    out.WriteInteger(currency);
}

// Sells 1000 and 2000 to the north, which the family of the file will bring too.
class OldPartnerFiles : public testing::Test {
protected:
    static TestPlan planWithSales(std::initializer_list<int> vatRates = {18})
    {
        TestPlan plan({PeriodKind::Quarter, 2});
        const TPartnerItem &north = addPartner(*plan, North, TPartnerRecord::Buyer);
        for (int rate : vatRates)
            plan.enter(addSold(*plan, rate).links.add(north), CustomerCode::Sum, {1000, 2000});
        return plan;
    }
    static TPartnerItem &northIn(const TProject &plan)
    {
        return *TPartnersFamily::of(plan).FindPartnerRow(North, TPartnerRecord::Buyer);
    }
};

TEST_F(OldPartnerFiles, EveryLayoutOfTheTermsGivesTheSameReceipts)
{
    for (int version : {9, 10, 11, 13, 14, 15, 19, 20, 26, 27, 31}) {
        SCOPED_TRACE(version);
        const TestPlan plan = planWithSales();
        const double gross = version < 11 ? 1.18 : 1;
        const OldStream::Columns terms = {{Term::AtOnce, {60 * Share, 100 * Share}}, {Term::ShortDebt, {40 * Share}},
            {Term::Advance, {100 * gross}}, {Term::ShortRepayment, {0, 300 * gross}}};
        OldStream file(*plan, version);
        writePartners(file, terms);
        file.readInto({plan->family(Family::Partners)});

        const TPartnersFamily &partners = TPartnersFamily::of(*plan);
        EXPECT_EQ(partners.record(North)->INN, u"7701000001"_s);
        EXPECT_EQ(partners.FindItem({0, North})->GetName(), u"Север"_s);
        EXPECT_TRUE(holds(*partners.FindItem({0, North}), CashLine::Received, {700 * 1.18, 2300 * 1.18}));
        EXPECT_TRUE(holds(northIn(*plan), TermsCode::ShortDebt, {400, 100}));
        EXPECT_TRUE(holds(northIn(*plan), TermsCode::percent(Term::ShortRepayment), {0, 75}));
        EXPECT_EQ(problemsIn(partners.errors), Problems());
    }
}

// Only the computed VAT tells that the user has not corrected the one that is paid.
TEST_F(OldPartnerFiles, TheComputedVatStoodWhereTheExciseIsNow)
{
    for (int version : {11, 14, 26, 27}) {
        SCOPED_TRACE(version);
        const TestPlan plan = planWithSales({10, 18});
        const int computed = version < 27 ? TermsCode::excise(Term::AtOnce) : TermsCode::computedVat(Term::AtOnce);
        OldStream file(*plan, version);
        writePartners(file,
            {{Term::AtOnce, Numbers(2, 100 * Share)}, {TermsCode::vat(Term::AtOnce), {200, 500}},
                {computed, {200, 560}}});
        file.readInto({plan->family(Family::Partners)});
        EXPECT_TRUE(holds(northIn(*plan), TermsCode::vat(Term::AtOnce), {280, 500}));
        EXPECT_TRUE(holds(northIn(*plan), TermsCode::excise(Term::AtOnce), {}));
    }
}

TEST_F(OldPartnerFiles, ThePlannedPaymentsHeldTheTermsOfAllAndAdvancesAndRepaymentsWithVat)
{
    for (const auto &[version, atOnce, advance, repaid] : {std::tuple{8, 250.0, 100.0, 500.0}, {9, 1000, 0, 0}}) {
        SCOPED_TRACE(version);
        TestPlan sales({PeriodKind::Quarter, 2, QDate(2010, 1, 1)});
        sales.sell(sales.addProduct("Стол"), {10}, {10}, {100});
        OldStream file(*sales, version);
        file.familyHead(Family::PlannedPayments);
        const OldStream::Columns lines = {
            {1100, {25 * Share, 100 * Share}}, {1310, {75 * Share}}, {2000, {118}}, {3100, {0, 590}}};
        file.list(int(lines.size()), [&] {
            for (const auto &[ident, values] : lines) {
                file.out.WriteInteger(StatementGroup::PlannedPayments);
                file.out.WriteInteger(ident);
                file.rowHead(ItemId::of(StatementGroup::PlannedPayments, ident), 0, 1, {{0, values}});
            }
        });
        file.readInto({sales->family(Family::PlannedPayments)});

        const TPartnerItem &others = otherPartners(*sales);
        EXPECT_TRUE(holds(others, TermsCode::amount(Term::AtOnce), {atOnce}));
        EXPECT_TRUE(holds(others, TermsCode::ShortDebt, {1000 - atOnce, 1000 - atOnce - repaid}));
        EXPECT_TRUE(holds(others, TermsCode::amount(Term::Advance), {advance}));
        EXPECT_EQ(problemsIn(TPartnersFamily::of(*sales).errors), Problems())
            << "purchases have no terms, and need none";
    }
}

TEST_F(OldPartnerFiles, CustomersAndSuppliersKeepTheirAmountsMarksAndMoneyUnits)
{
    const struct {
        const char *rowClass;
        int version, columns, storedCurrency, currency;
        int dutyColumn, dutyCode; // -1: it had none yet
    } cases[] = {
        {"TProductCustomerItem", 10, 4, 1, 840, -1, CustomerCode::ExportDuty},
        {"TProductCustomerItem", 11, 6, 199, 978, 4, CustomerCode::ExportDuty},
        {"TGoodsCustomerItem", 23, 6, 2, 810, 3, CustomerCode::ExportDuty},
        {"TMatResSupplierItem", 24, 7, 392, 392, 3, SupplierCode::CustomsDuty},
        {"TGoodsSupplierItem", 10, 7, -1, 810, 4, SupplierCode::CustomsDuty},
        {"TGoodsSupplierItem", 27, 7, 840, 840, 4, SupplierCode::CustomsDuty},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(&c - cases);
        const TestPlan plan({PeriodKind::Quarter, 2});
        TCustomerItem &row = addTraded(*plan, c.rowClass, 18).row();
        OldStream file(*plan, c.version);
        writePartnerRow(
            file, row, c.columns, {{0, {0, 600}}, {1, {0, 20}}, {2, {0, 30}}, {c.dutyColumn, {5}}}, c.storedCurrency);
        file.readInto({&row});

        EXPECT_EQ(row.moneyUnit(), (MoneyUnit{c.currency, 1000}));
        EXPECT_TRUE(holds(row, c.dutyCode, {c.dutyColumn < 0 ? 0.0 : 5.0}));
        EXPECT_TRUE(holds(*row.partner(), CashLine::PaidAtOnce, {0, 600})); // abroad, so without VAT
    }
}

TEST_F(OldPartnerFiles, SuppliersOfGoodsLoseTheColumnsThatMeanNothingNow)
{
    const TestPlan plan({PeriodKind::Quarter, 2});
    TCustomerItem &row = addTraded(*plan, "TGoodsSupplierItem", 18).row();
    OldStream file(*plan, 10);
    writePartnerRow(file, row, 7, {{3, {1, 2}}, {5, {3, 4}}}, 2);
    file.readInto({&row});
    EXPECT_EQ(row.value(2, 3) + row.value(2, 5), Fixed());
}

} // namespace
