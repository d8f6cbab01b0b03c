#include "OldStream.h"

#include "base/periods/DayNumber.h"
#include "model/leasing/LeasingFamily.h"
#include "model/loans/LoansFamily.h"
#include "model/names/LoanRows.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int OldDollar = 1, OldRouble = 2;

void writeEndsOf(OldStream &file, const TProject &plan, std::initializer_list<int> periods)
{
    for (int period : periods)
        file.out.WriteInteger(int(DayNumber::fromDate(plan.periods().GetDate(period))));
}

struct OldLeasingRow {
    int kind;
    Numbers values = {};
    std::vector<OldLeasingRow> below = {};
};

void writeLeasingRows(OldStream &file, const std::vector<OldLeasingRow> &rows)
{
    if (rows.empty())
        return file.out.WriteInteger(0);
    file.list(int(rows.size()), [&] {
        for (const OldLeasingRow &row : rows) {
            const LeasingKindInfo &info = leasingKind(row.kind);
            const bool hasValues = info.role != LeasingRole::Mirror && info.role != LeasingRole::Total;
            file.out.WriteString(info.className);
            file.rowHead(ItemId::of(1, row.kind), 0, hasValues ? 1 : 0, {{0, row.values}});
            file.name(u"НДС");
            writeLeasingRows(file, row.below);
        }
    });
}

// An object of 1000 over two years, with a commission of 10 % on its mean value. It has neither a row for the property
// tax nor one for the VAT to pay.
void writeLease(OldStream &file, const TProject &plan, std::uint32_t flags = 0)
{
    using namespace LeasingKind;
    TagWriter &out = file.out;
    out.WriteString("TLeasingItem");
    file.rowHead(ItemId::of(1, Agreement), flags, 1);
    file.name(u"Станок");
    out.WriteString(u"Лизингодатель");
    out.WriteString(u"Пресс");
    out.WriteInteger(file.version < 24 ? OldDollar : 840);
    if (file.version < 10)
        out.WriteBoolean(true);
    else
        out.WriteInteger(1);
    writeEndsOf(file, plan, {1, 2});
    out.WriteFloat(1);
    out.WriteInteger(OldDollar);
    out.WriteFloat(1000);
    if (file.version >= 12)
        out.WriteFloat(0);
    out.WriteBoolean(false);
    if (file.version >= 12)
        out.WriteInteger(0);
    const OldLeasingRow creditFee{
        CreditFee, {}, {{BorrowedShare, {100, 100}}, {CreditRate, {20, 20}}, {mirrorOf(CreditRate)}}};
    writeLeasingRows(file,
        {{Accrued, {}, {creditFee, {CommissionRate, {10, 10}}, {Services, {}, {{Insurance, {5}}}}}},
            {ToPay, {700, 600}}, {VatRate, {20}}, {Vat, {140, 120}}});
}

// Files hold the family's total with a copy of each agreement's own below it.
void writeLeasingTotal(OldStream &file)
{
    file.out.WriteString("TRootTotalWithNDS");
    file.rowHead(LeasingRow::TotalWithVat.id());
    file.name();
    writeLeasingRows(file, {{LeasingKind::TotalWithVat}});
}

} // namespace

TEST(OldAgreementFiles, ALoanKeepsItsBudgetAndItsCurrency)
{
    for (const auto &[version, stored, currency] :
        {std::tuple{9, OldRouble, 810}, {23, OldRouble, 810}, {23, OldDollar, 840}, {26, 810, 810}, {31, 840, 840}}) {
        SCOPED_TRACE(version);
        const TestPlan plan({PeriodKind::Year, 2});
        OldStream file(*plan, version);
        file.familyHead(Family::Loans);
        file.list(1, [&, code = stored] {
            constexpr int BudgetLoan = 6, RegionalLongTermAndCompound = 0x105;
            file.out.WriteString("TLoanItem");
            file.rowHead(ItemId::of(BudgetLoan, 1), RegionalLongTermAndCompound, 8, {{1, {1000}}, {2, {0, 1000}}});
            file.name(u"Кредит 1");
            file.out.WriteString(u"Банк");
            writeEndsOf(file, *plan, {1, 2, 2});
            file.out.WriteInteger(1);
            file.out.WriteFloat(1);
            file.out.WriteInteger(INT32_MIN);
            file.out.WriteInteger(code);
            file.out.WriteFloat(10);
            file.out.WriteInteger(1);
        });
        file.readInto({plan->family(Family::Loans)});

        EXPECT_EQ(familyOf<TLoansFamily>(*plan, Family::Loans).loans().at(0)->terms().unit.currency, currency);
        const RowKey interest =
            currency == 810 ? LoanServiceRow::NationalOtherInterest : LoanServiceRow::ForeignOtherInterest;
        EXPECT_TRUE(holds(requireRow(*plan, interest), 0, {0, 210}));
        for (RowKey obtained : {LoanServiceRow::LongBudgetLoansObtained, LoanServiceRow::RegionalObtained})
            EXPECT_TRUE(holds(requireRow(*plan, obtained), 0, {1000}));
    }
}

TEST(OldAgreementFiles, ALeaseGetsTheRowsThatCameLater)
{
    for (int version : {9, 10, 11, 12, 23, 24, 27}) {
        SCOPED_TRACE(version);
        const TestPlan plan({PeriodKind::Year, 2});
        OldStream file(*plan, version);
        file.familyHead(Family::Leasing);
        file.list(2, [&] {
            writeLeasingTotal(file);
            writeLease(file, *plan);
        });
        file.readInto({plan->family(Family::Leasing)});

        const TestPlan today = plan.reopened();
        for (const TestPlan *variant : {&plan, &today}) {
            const TLeasingItem &lease = *familyOf<TLeasingFamily>(**variant, Family::Leasing).agreements().at(0);
            EXPECT_EQ(lease.unit().currency, 840);
            EXPECT_TRUE(holds(lease.GetAgreementRow(LeasingKind::Accrued), 0, {500 + 150 + 75 + 5, 500 + 50 + 25}));
            EXPECT_TRUE(holds(lease, TLeasingItem::WithVat, {840, 720}));
            EXPECT_TRUE(holds(variant->row(LeasingRow::TotalWithVat), 0, {840, 720}));
            EXPECT_TRUE(lease.GetAgreementRow(LeasingKind::PropertyTax).isHidden());
            EXPECT_EQ(lease.GetAgreementRow(LeasingKind::Vat).GetName(), u"Начисленный НДС"_s);
        }
    }
}

TEST(OldAgreementFiles, ALeaseKeepsItsPropertyTax)
{
    const TestPlan plan({PeriodKind::Year, 2});
    OldStream file(*plan, 15);
    file.familyHead(Family::Leasing);
    file.list(1, [&] { writeLease(file, *plan, LeasingFlag::WithPropertyTax); });
    file.readInto({plan->family(Family::Leasing)});
    EXPECT_TRUE(familyOf<TLeasingFamily>(*plan, Family::Leasing).agreements().at(0)->terms().charges.propertyTax);
}
