#include "tests/model/OldPlainRows.h"
#include "tests/model/TestPlan.h"

#include "model/names/CostRows.h"
#include "model/names/ProfitRows.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/plan/taxes/TaxCodes.h"

// Taxes, their terms, other operations and profit from the bytes of older files, in a plan of one year.

namespace {

constexpr RowKey TaxOfTheUser{Family::Taxes, 48, FirstUserRowIdent};

TestPlan planOf2003() { return TestPlan({.kind = PeriodKind::Year, .periods = 1, .start = QDate(2003, 1, 1)}); }

std::vector<OldRow> oldTaxes(int columns)
{
    return {{"TTaxesItem", {6, 9}, {}, {EcoFlag::Tax}, 0, columns},
        {"TTaxesItem", {48, 11}, {}, {EcoFlag::Tax, EcoFlag::SumOnly}, 120, columns}};
}

// No share is entered; 20 are paid in advance.
OldPlainRow oldTerms(const char *rowClass, ItemId id, EcoSet flags, int sourceFamily)
{
    constexpr int Advance = 4;
    return {rowClass, id, {}, flags, 8, {{Advance, {0, 20}}}, nullptr,
        [=](TagWriter &out) { out.WriteInteger(sourceFamily), out.WriteBoolean(true); }};
}

} // namespace

TEST(OldTaxFiles, GetTheLaterTaxesAndASplitBetweenTheBudgets)
{
    for (const auto &[version, columns] : {std::pair(10, 3), {24, 7}}) {
        SCOPED_TRACE(version);
        const TestPlan read = planOf2003();
        readOldFamilies(*read, version, {{Family::Taxes, oldTaxes(columns)}});
        const TestPlan plan = read.reopened();
        EXPECT_STREQ(plan.row(TaxRow::LandTax).className(), "TLandTaxItem");
        EXPECT_EQ(plan.row(TaxRow::Contributions).branches().size(), 4u);
        EXPECT_EQ(plan.row(TaxRow::Contributions).GetName(), u"Статья (страховые взносы)");
        EXPECT_EQ(plan.amounts(TaxRow::InOtherExpenses), Numbers{120});
        EXPECT_EQ(plan.amounts(TaxOfTheUser, TaxCode::Paid), Numbers{120});
        EXPECT_EQ(plan.amounts(TaxOfTheUser, TaxCode::LocalShare), Numbers{100});
        EXPECT_EQ(plan.amounts(TaxRow::Contributions, TaxCode::LocalShare), Numbers{version == 10 ? 7.6923 : 0});
    }
}

TEST(OldTaxFiles, TermsOfPaymentAreTheUsualOnesUntilVersion13)
{
    for (const auto &[version, atOnce, advance] : {std::tuple(13, 91.6667, 0.0), {14, 0, 20}}) {
        SCOPED_TRACE(version);
        const TestPlan plan = planOf2003();
        readOldPlainFamilies(*plan, version,
            {{Family::Payments,
                {oldTerms("TSalaryPaymentItem", PaymentRow::Wages, {EcoFlag::Staff}, Family::Costs),
                    oldTerms("TTaxPaymentItem", {48, 11}, {EcoFlag::Tax}, Family::Taxes)}}},
            {{Family::Taxes, oldTaxes(7)}});
        EXPECT_TRUE(plan.row(PaymentRow::Wages).HasEcoFlag(EcoFlag::Staff));
        EXPECT_EQ(plan.amounts(PaymentRow::Wages, Payment::AtOnceShare), Numbers{atOnce});
        EXPECT_EQ(plan.amounts(TaxOfTheUser.in(Family::Payments), Payment::Advance), Numbers{advance});
    }
}

TEST(OldProfitFiles, KeepWhatWasEnteredAndLoseWhatIsWorkedOut)
{
    for (int version : {2, 24}) {
        SCOPED_TRACE(version);
        const TestPlan plan = planOf2003();
        readOldPlainFamilies(*plan, version,
            {{Family::Profit,
                {{nullptr, ProfitRow::Taxable, {}, {}, 1, {{0, {0, 999}}}},
                    {nullptr, {64, 77}, {}, {}, 1, {{0, {0, 5}}}, nullptr},
                    {nullptr, ProfitRow::BaseIncrease, {}, {}, 1, {{0, {0, 30}}}, nullptr}}}});
        EXPECT_EQ(plan.amounts(ProfitRow::TaxBase), Numbers{30});
    }
}

TEST(OldOperationFiles, Version10GetsTheRowsOfTodayAndTheBankChargesOfTheCosts)
{
    constexpr const char *OneValue = "TOneDataEcoItem";
    constexpr RowKey ChargesInCosts{Family::Costs, 4, 19};
    const TestPlan read = planOf2003();
    read.enter(read.add(CostRow::Overheads, "TExpensesItem", {.id = ChargesInCosts}), 0, {7});
    readOldFamilies(*read, 10,
        {{Family::OtherOperations,
            {{OneValue, {48, 0}, {}, {EcoFlag::Total}}, {OneValue, {16, 0}, {48, 0}, {EcoFlag::Section}},
                {OneValue, {32, 0}, {48, 0}, {EcoFlag::Section, EcoFlag::Subtracted}},
                {OneValue, {16, 4}, {16, 100}, {}, 100}, {OneValue, {16, 11}, {16, 0}, {}, 20},
                {OneValue, {32, 14}, {32, 0}, {}, 3}, {OneValue, {16, 12}, {16, 0}, {}, 1000}}}});
    const TestPlan plan = read.reopened();
    EXPECT_EQ(plan->findRow(ChargesInCosts), nullptr);
    EXPECT_EQ(plan.amounts(OperationRow::BankCharges), Numbers{7});
    EXPECT_EQ(plan.amounts(OperationRow::ExchangeGainsOnCash), Numbers{20});
    EXPECT_EQ(plan.amounts(OperationRow::ExchangeLossesOnCash), Numbers{3});
    EXPECT_FALSE(plan.row({Family::OtherOperations, 16, FirstUserRowIdent}).IsStandard());
    EXPECT_EQ(plan.amounts(OperationRow::Result), Numbers{1110});
    EXPECT_EQ(plan.row(OperationRow::Result).GetName(), u"Результат от прочей деятельности");
}
