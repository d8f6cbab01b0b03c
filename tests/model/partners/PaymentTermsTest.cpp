#include "PartnerPlan.h"

#include "tests/model/forecast/Seeds.h"

#include "model/names/StatementRows.h"
#include "model/partners/DebtItems.h"

#include <random>

namespace {

using namespace Term;
using TermsCode::amount, TermsCode::computedVat, TermsCode::excise, TermsCode::percent, TermsCode::vat;

Problems errorsOf(const TProject &plan) { return problemsIn(TPartnersFamily::of(plan).errors); }

TEST(PaymentTerms, ACustomerPaysAcrossTheEndOfTheYear)
{
    const TestPlan plan({PeriodKind::Month, 4, QDate(2010, 11, 1)});
    TPartnerItem &terms = otherPartners(*plan);
    plan.enter(addSold(*plan, 18).row(), CustomerCode::Sum, {0, 100000, 200000});
    plan.enter(terms, amount(Advance), {30000});
    enterShares(*plan, terms, 2, {20, 30, 40, 10});
    enterShares(*plan, terms, 3, {50, 0, 50, 0});
    plan.enter(terms, percent(ShortRepayment), {75, 100}, 3);
    plan.enter(terms, percent(LongRepayment), {50}, 4);
    plan.enter(DebtRow::ShortByPartner, DebtCode::Own, {11800});

    for (const TVyrItem *row : {static_cast<TVyrItem *>(&terms), &plan.row(PartnerRow::Sales)}) {
        EXPECT_TRUE(holds(*row, TermsCode::ShortDebt, {0, 40000, 110000}));
        EXPECT_TRUE(holds(*row, TermsCode::VatInShortDebt, {0, 7200, 19800}));
        EXPECT_TRUE(holds(*row, TermsCode::LongDebt, {0, 10000, 10000, 5000}));
        EXPECT_TRUE(holds(*row, CashLine::Received, {47200, 23600, 153400, 135700}));
    }
    EXPECT_TRUE(holds(plan.row(PartnerRow::All), CashLine::Balance, {47200, 23600, 153400, 135700}));
    EXPECT_TRUE(holds(plan.row({Family::PlannedPayments, 6, 3100}), 0, {0, 0, 30000, 110000}));
    EXPECT_EQ(errorsOf(*plan), Problems());
}

TEST(PaymentTerms, ADebtKeepsItsOwnMixOfVatRatesAndExcise)
{
    const TestPlan plan({PeriodKind::Quarter, 4});
    TPartnerItem &terms = otherPartners(*plan);
    plan.enter(addSold(*plan, 10).row(), CustomerCode::Sum, {1000, 3000});
    TradedItem &wine = addSold(*plan, 18);
    wine.setExcisable(true);
    plan.enter(wine.row(), CustomerCode::Sum, {2000, 1000});
    plan.enter(wine.row(), CustomerCode::Excise, {500, 250});
    for (int period : {1, 2, 3, 4})
        enterShares(*plan, terms, period, {40, 0, 60, 0});
    plan.enter(terms, percent(ShortRepayment), {50, 50, 100}, 2);

    EXPECT_TRUE(holds(terms, computedVat(Whole), {550, 525}));
    EXPECT_TRUE(holds(terms, amount(ShortRepayment), {0, 900, 1650, 1650}));
    EXPECT_TRUE(holds(terms, excise(ShortRepayment), {0, 150, 150, 150}));
    EXPECT_TRUE(holds(terms, vat(ShortRepayment), {0, 165, 240, 240}));
    EXPECT_TRUE(holds(terms, CashLine::Received, {1620, 3125, 2040, 2040}));
    for (int code : {TermsCode::ShortDebt, TermsCode::VatInShortDebt, TermsCode::ExciseInShortDebt})
        EXPECT_EQ(terms.GetData(4, code), Fixed());
    EXPECT_EQ(errorsOf(*plan), Problems());
}

TEST(PaymentTerms, ExemptSalesThatAreAddedLeaveTheVatAsItWas)
{
    const TestPlan plan({PeriodKind::Year, 1});
    plan.enter(addSold(*plan, 20).row(), CustomerCode::Sum, {1000});
    plan.enter(addSold(*plan, 0).row(), CustomerCode::Sum, {1000});
    EXPECT_TRUE(holds(otherPartners(*plan), vat(AtOnce), {200}));
    EXPECT_EQ(errorsOf(*plan), Problems());
}

TEST(PaymentTerms, AnAdvanceBearsTheVatOfWhatIsSoldOrBoughtLater)
{
    for (const bool sells : {true, false}) {
        const TestPlan plan;
        const int sumCode = sells ? int(CustomerCode::Sum) : SupplierCode::Sum;
        const auto addRow = [&](int rate) { return &(sells ? addSold(*plan, rate) : addBought(*plan, rate)).row(); };
        TPartnerItem &terms = otherPartners(*plan, sells ? TPartnerRecord::Buyer : TPartnerRecord::ResourceSupplier);
        plan.enter(terms, amount(Advance), {1000});
        plan.enter(*addRow(20), sumCode, {1000}, 2);

        TCustomerItem &other = *addRow(10);
        EXPECT_TRUE(holds(terms, vat(Advance), {200})) << "the other one is never traded";
        EXPECT_FALSE(terms.CanStoreValue(1, vat(Advance)));
        plan.enter(other, sumCode, {3000}, 2);
        EXPECT_TRUE(holds(terms, vat(Advance), {125}));
        EXPECT_TRUE(terms.CanStoreValue(1, vat(Advance)));

        // What is corrected stays while a sale is cleared.
        plan.enter(terms, vat(Advance), {150});
        for (double amount : {0, 3000}) {
            plan.enter(other, sumCode, {amount}, 2);
            EXPECT_TRUE(holds(terms, vat(Advance), {150}));
        }
    }
}

TEST(PaymentTerms, AnEditInTheLastPeriodCountsLikeAnyOther)
{
    const TestPlan plan({PeriodKind::Year, 1});
    plan.enter(addSold(*plan, 20).row(), CustomerCode::Sum, {1000});
    enterShares(*plan, otherPartners(*plan), 1, {60, 0, 40, 0});
    EXPECT_TRUE(holds(otherPartners(*plan), TermsCode::ShortDebt, {400}));
}

class Deferred : public testing::Test {
protected:
    Deferred()
    {
        plan.enter(sold.row(), CustomerCode::Sum, {1000});
        enterShares(*plan, terms, 1, {0, 0, 100, 0});
    }
    const TestPlan plan{{PeriodKind::Quarter, 4}};
    TradedItem &sold = addSold(*plan, 20);
    TPartnerItem &terms = otherPartners(*plan);
};

TEST_F(Deferred, AmountsOfOneCommandAllStayAndThenKeepTheirPercentages)
{
    plan.enter(terms, amount(ShortRepayment), {100, 500, 250, 250});
    EXPECT_TRUE(holds(terms, amount(ShortRepayment), {0, 500, 250, 250})); // at first there is nothing to repay
    EXPECT_TRUE(holds(terms, percent(ShortRepayment), {0, 50, 50, 100}));
    plan.enter(sold.row(), CustomerCode::Sum, {2000});
    EXPECT_TRUE(holds(terms, amount(ShortRepayment), {0, 1000, 500, 500}));
}

TEST_F(Deferred, WithoutThePercentOptionRepaymentsKeepTheirAmounts)
{
    SendCommand(&TPartnersFamily::of(*plan), {.id = Vm::SetPercentMode, .sub = 0, .arg = int(RowGroup::Customers)});
    plan.enter(terms, percent(ShortRepayment), {50}, 2);
    plan.enter(sold.row(), CustomerCode::Sum, {2000});
    EXPECT_TRUE(holds(terms, amount(ShortRepayment), {0, 500}));
    EXPECT_TRUE(holds(terms, percent(ShortRepayment), {0, 25}));
}

TEST_F(Deferred, RepayingMoreThanTheDebtIsReportedAndStaysAsTyped)
{
    plan.enter(terms, amount(ShortRepayment), {1100, 50}, 2);
    plan.enter(terms, amount(LongRepayment), {10}, 4);
    plan->EvaluateAll();
    EXPECT_TRUE(holds(terms, amount(ShortRepayment), {0, 1100, 50}));
    EXPECT_TRUE(holds(terms, percent(ShortRepayment), {0, 110, 100}));
    EXPECT_EQ(errorsOf(*plan), (Problems{{11191, 4}, {11211, 2}, {11211, 3}}));
}

TEST_F(Deferred, AnAmountThatWasTypedForAnOverpaidDebtStaysOnceThereIsADebtAgain)
{
    plan.enter(terms, amount(ShortRepayment), {1100, 50}, 2);
    plan.enter(terms, amount(ShortRepayment), {800}, 2);
    EXPECT_TRUE(holds(terms, amount(ShortRepayment), {0, 800, 50}));
    EXPECT_TRUE(holds(terms, percent(ShortRepayment), {0, 80, 25}));
    EXPECT_EQ(errorsOf(*plan), Problems());
}

// Files once kept such an amount as 100 % of the debt, like a percentage.
TEST_F(Deferred, AnAmountForAnOverpaidDebtOutlivesOldFiles)
{
    plan.enter(terms, amount(ShortRepayment), {1100, 50}, 2);
    TagWriter file;
    terms.SaveToStream(file);
    const auto bytesOf = [](double percent) {
        return QByteArray(reinterpret_cast<const char *>(&percent), sizeof percent);
    };
    const QByteArray old = QByteArray(file.bytes()).replace(bytesOf(std::nextafter(100, 101)), bytesOf(100));
    ASSERT_NE(old, file.bytes());
    plan->bulk([&] {
        TagReader reader(old);
        terms.LoadFromStream(reader);
    });
    EXPECT_TRUE(holds(terms, amount(ShortRepayment), {0, 1100, 50}));
    EXPECT_TRUE(holds(terms, TermsCode::ShortDebt, {1000, -100, -150, -150}));
}

TEST_F(Deferred, WhoeverReturnsMoreThanHeOwesIsRepaidByTheSamePercentage)
{
    plan.enter(terms, percent(ShortRepayment), {100}, 2);
    plan.enter(sold.row(), CustomerCode::Sum, {-1000});
    EXPECT_TRUE(holds(terms, amount(ShortRepayment), {0, -1000}));
    EXPECT_TRUE(holds(terms, TermsCode::ShortDebt, {-1000, 0}));
}

TEST_F(Deferred, NobodyIsHiddenByWhatOthersOwe)
{
    TPartnerItem &north = addPartner(*plan, 1, TPartnerRecord::Buyer);
    plan.enter(sold.links.add(north), CustomerCode::Sum, {200, 100});
    enterShares(*plan, north, 1, {0, 0, 100, 0});
    enterShares(*plan, north, 2, {0, 0, 100, 0});
    plan.enter(north, amount(ShortRepayment), {500, 100}, 2);
    const TErrorList &errors = TPartnersFamily::of(*plan).errors;
    EXPECT_EQ(problemsIn(errors), (Problems{{11211, 2}}));
    EXPECT_EQ(errors[0].Text.toStdString(),
        "2 кв. 2013 г., \"Север\": погашение краткосрочной дебиторской задолженности больше самой задолженности на 360 "
        "руб.");
}

TEST_F(Deferred, OnlyAdvancesThatWerePaidCanBeSetOff)
{
    enterShares(*plan, terms, 2, {0, 100, 0, 0});
    plan.enter(sold.row(), CustomerCode::Sum, {1000, 500, 500});
    enterShares(*plan, terms, 3, {0, 100, 0, 0});
    plan.enter(terms, amount(Advance), {100, 0, 500});
    const TErrorList &errors = TPartnersFamily::of(*plan).errors;
    EXPECT_EQ(problemsIn(errors), (Problems{{15171, 2}}));
    EXPECT_EQ(errors[0].Text.toStdString(),
        "2 кв. 2013 г., \"Прочие покупатели\": зачтено больше полученных авансов на 480 руб.");

    plan.enter(BalanceLine::key(BalanceLine::AdvancesReceived), 0, {479.5}, 0);
    EXPECT_EQ(problemsIn(errors), Problems()); // it can come from rounding
}

// What suppliers were paid before the plan may be set off too, unless it is split among others.
TEST(PaymentTerms, SuppliersAreHeldToTheirDebtsAndAdvancesToo)
{
    const TestPlan plan({PeriodKind::Quarter, 3});
    TPartnerItem &terms = otherPartners(*plan, TPartnerRecord::ResourceSupplier);
    plan.enter(addBought(*plan, 20).row(), SupplierCode::Sum, {600, 1000, 1000});
    enterShares(*plan, terms, 1, {50, 0, 0, 50});
    enterShares(*plan, terms, 3, {0, 40, 60, 0});
    plan.enter(terms, amount(LongRepayment), {900}, 2);
    plan.enter(terms, amount(Advance), {100});
    plan.enter(terms, amount(LongAdvance), {100});
    const TErrorList &errors = TPartnersFamily::of(*plan).errors;
    EXPECT_EQ(problemsIn(errors), (Problems{{11221, 2}, {15175, 3}}));
    EXPECT_EQ(errors[0].Text.toStdString(),
        "2 кв. 2013 г., \"Прочие поставщики\": погашение задолженности за ресурсы больше самой задолженности на 720 "
        "руб.");
    EXPECT_EQ(errors[1].Text.toStdString(),
        "3 кв. 2013 г., \"Прочие поставщики\": в оплату за ресурсы зачтено больше выданных авансов на 960 руб.");

    plan.enter(terms, amount(LongRepayment), {300}, 2);
    plan.enter(*plan.row(DebtRow::AdvancesPaid).GetImportItem(), 0, {500}, 0);
    plan.enter(BalanceLine::key(BalanceLine::LongTermAdvancesPaid), 0, {460}, 0);
    EXPECT_EQ(problemsIn(errors), Problems());
    TCustomerItem &north = partnerLinksOf(plan.row(DebtRow::AdvancesByPartner), RowGroup::Debts)
                               ->add(addPartner(*plan, 1, TPartnerRecord::Debtor));
    plan.enter(north, DebtCode::OfPartners, {200}, 0);
    EXPECT_EQ(problemsIn(errors), (Problems{{15175, 3}}));
    plan.enter(north, DebtCode::OfPartners, {0}, 0);
    EXPECT_EQ(problemsIn(errors), Problems());
    plan.enter(north, DebtCode::OfPartners, {10}, 2); // returned in money
    EXPECT_EQ(problemsIn(errors), (Problems{{15175, 3}}));
}

TEST_F(Deferred, SharesMayMissTheWholeByAThousandthOfAPercent)
{
    enterShares(*plan, terms, 2, {99.999, 0, 0, 0});
    enterShares(*plan, terms, 3, {100, 0.001, 0, 0});
    enterShares(*plan, terms, 4, {99.998, 0, 0, 0});
    EXPECT_EQ(errorsOf(*plan), (Problems{{15011, 4}}));
    plan->command([&] { TPartnersFamily::of(*plan).AutoPrognose(TPartnersFamily::AllGroups); });
    EXPECT_EQ(errorsOf(*plan), Problems());
    EXPECT_TRUE(holds(terms, CashLine::Received, {1200}));
}

TEST_F(Deferred, AnAmountSetsItsShareUnlessNothingIsSold)
{
    plan.enter(terms, amount(AtOnce), {250, 250});
    EXPECT_TRUE(holds(terms, percent(AtOnce), {25, 100, 100, 100}));
}

TEST_F(Deferred, CorrectedVatStaysUntilItIsReset)
{
    EXPECT_FALSE(terms.CanStoreValue(1, vat(ShortDebt)));
    plan.enter(addSold(*plan, 10).row(), CustomerCode::Sum, {1000});
    ASSERT_TRUE(terms.CanStoreValue(1, vat(ShortDebt)));
    plan.enter(terms, vat(ShortDebt), {280});
    plan.enter(terms, percent(ShortRepayment), {50, 100}, 2);
    EXPECT_TRUE(holds(terms, vat(ShortRepayment), {0, 140, 140}));
    EXPECT_EQ(errorsOf(*plan), (Problems{{15111, 1}}));
    plan->command([&] { terms.resetVat(); });
    EXPECT_TRUE(holds(terms, vat(ShortRepayment), {0, 150, 150}));
    EXPECT_EQ(errorsOf(*plan), Problems());
}

// VAT and excise that were corrected, and repayments in money, wait for the sale to come back. So they do while more is
// returned than sold.
TEST_F(Deferred, WhatWasTypedForPaymentsOutlivesASaleThatIsClearedAndTypedAgain)
{
    sold.setExcisable(true);
    TCustomerItem &other = addSold(*plan, 10).row();
    for (const bool inPercent : {true, false}) {
        SendCommand(
            &TPartnersFamily::of(*plan), {.id = Vm::SetPercentMode, .sub = inPercent, .arg = int(RowGroup::Customers)});
        const auto sell = [&](double amount) {
            plan->command([&] {
                for (TVyrItem *row : {static_cast<TVyrItem *>(&sold.row()), static_cast<TVyrItem *>(&other)})
                    row->SetData(1, CustomerCode::Sum, number(amount));
                sold.row().SetData(1, CustomerCode::Excise, number(amount / 10));
            });
        };
        sell(1000);
        enterShares(*plan, terms, 1, {50, 0, 50, 0});
        plan->command([&] { terms.SetExciseByPercent(false); });
        plan.enter(terms, excise(AtOnce), {70});
        plan.enter(terms, excise(ShortDebt), {30});
        plan.enter(terms, vat(AtOnce), {190});
        plan.enter(terms, amount(ShortRepayment), {400}, 2);
        plan.enter(terms, percent(ShortRepayment), {100}, 3);
        plan.enter(terms, vat(ShortRepayment), {0}, 2);
        const auto received = [&] {
            std::vector<Fixed> money;
            for (int period = 1; period <= 4; ++period)
                money.push_back(terms.GetData(period, CashLine::Received));
            return money;
        };
        const std::vector<Fixed> before = received();
        sell(0);
        EXPECT_TRUE(holds(terms, vat(AtOnce), {}));
        EXPECT_TRUE(holds(terms, computedVat(AtOnce), {}));
        EXPECT_TRUE(holds(terms, excise(ShortDebt), {}));
        for (double meanwhile : {0, -1000, 0}) {
            sell(meanwhile);
            EXPECT_EQ(terms.GetData(1, vat(AtOnce)), terms.GetData(1, computedVat(AtOnce)));
            sell(1000);
            EXPECT_TRUE(holds(terms, excise(AtOnce), {70}));
            EXPECT_TRUE(holds(terms, vat(AtOnce), {190}));
            EXPECT_EQ(received(), before) << "after " << meanwhile;
        }
    }
}

TEST_F(Deferred, ExciseCountsWithTheSaleAlone)
{
    sold.setExcisable(true);
    plan.enter(sold.row(), CustomerCode::Excise, {100});
    for (double amount : {1000, 0, 1000}) {
        plan.enter(sold.row(), CustomerCode::Sum, {amount});
        EXPECT_TRUE(holds(terms, excise(Whole), {amount / 10}));
    }
}

TEST_F(Deferred, ExciseOfReturnsIsSplitAlsoByHand)
{
    sold.setExcisable(true);
    plan.enter(sold.row(), CustomerCode::Sum, {1000, -200});
    plan.enter(sold.row(), CustomerCode::Excise, {100, -20});
    for (int period : {1, 2})
        enterShares(*plan, terms, period, {50, 0, 50, 0});
    plan.enter(terms, percent(ShortRepayment), {100, 100}, 2);
    plan->command([&] { terms.SetExciseByPercent(false); });
    EXPECT_TRUE(holds(terms, excise(AtOnce), {50, -10}));
    EXPECT_TRUE(holds(terms, excise(ShortDebt), {50, -10}));
    EXPECT_EQ(errorsOf(*plan), Problems());
    plan.enter(terms, excise(AtOnce), {-15}, 2);
    plan.enter(terms, excise(ShortDebt), {-5}, 2);
    plan.enter(terms, excise(ShortRepayment), {-5}, 3);
    EXPECT_TRUE(holds(terms, excise(AtOnce), {50, -15}));
    EXPECT_TRUE(holds(terms, TermsCode::ExciseInShortDebt, {50, -5}));
    EXPECT_EQ(errorsOf(*plan), Problems());
}

TEST_F(Deferred, AnAdvanceThatIsClearedTakesItsExciseWithIt)
{
    sold.setExcisable(true);
    plan->command([&] { terms.SetExciseByPercent(false); });
    plan.enter(terms, amount(Advance), {500});
    plan.enter(terms, excise(Advance), {50});
    EXPECT_TRUE(holds(terms, CashLine::Received, {660}));
    plan.enter(terms, amount(Advance), {0});
    EXPECT_TRUE(holds(terms, CashLine::Received, {}));
}

TEST_F(Deferred, ExciseByHandIsCheckedAgainstTheWholeAndTheDebt)
{
    sold.setExcisable(true);
    plan.enter(sold.row(), CustomerCode::Excise, {100});
    EXPECT_FALSE(terms.CanStoreValue(1, excise(ShortDebt)));
    plan->command([&] { terms.SetExciseByPercent(false); });
    plan.enter(terms, excise(ShortDebt), {80});
    plan.enter(terms, amount(ShortRepayment), {1000}, 2);
    plan.enter(terms, excise(ShortRepayment), {90}, 2);
    EXPECT_EQ(errorsOf(*plan), (Problems{{11211, 2}, {15111, 1}, {15311, 1}, {15375, 2}}));
    plan->command([&] { sold.setExcisable(false); });
    EXPECT_TRUE(holds(terms, CashLine::Received, {0, 1200}));
    EXPECT_EQ(errorsOf(*plan), Problems());
}

TEST(PaymentTerms, OnlyVatOfAdvancesSinceTheReformWasDeductedBefore)
{
    const TestPlan plan({PeriodKind::Quarter, 10, QDate(2008, 7, 1)});
    TPartnerItem &terms = otherPartners(*plan, TPartnerRecord::ResourceSupplier);
    plan.enter(addBought(*plan, 20).row(), SupplierCode::Sum, Numbers(10, 1000));
    plan.enter(terms, amount(Advance), {5000, 0, 300});
    plan.enter(terms, amount(LongAdvance), {5000, 0, 100});
    for (int period : {4, 8})
        enterShares(*plan, terms, period, {0, 50, 50, 0});
    const TVyrItem &total = plan.row(PartnerRow::Purchases);
    EXPECT_TRUE(holds(total, TermsCode::ShortAdvanceVat, {0, 0, 0, 60, 0, 0, 0, 100}));
    EXPECT_TRUE(holds(total, TermsCode::LongAdvanceVat, {0, 0, 0, 0, 0, 0, 0, 20}));
}

// As when the plan is opened again. Repayments are typed as amounts or in per cent, also beyond the debt.
TEST(PaymentTerms, SettledAgainStayTheSame)
{
    std::mt19937 random(1);
    const auto oneOf = [&random](std::initializer_list<int> amounts) {
        return Fixed::whole(std::vector(amounts)[random() % amounts.size()]);
    };
    for (int plan = 0; plan < 3000; ++plan) {
        const TermsRules rules{.keepsPercent = oneOf({0, 1}) == Fixed(), .vatRate = std::nullopt};
        std::array<PaymentTerms, 5> periods;
        std::array<Turnover, 5> sales;
        const auto settleAll = [&] {
            for (std::size_t i = 0; i < periods.size(); ++i)
                settle(periods[i], i > 0 ? &periods[i - 1] : nullptr, sales[i], rules);
        };
        for (std::size_t i = 0; i < periods.size(); ++i) {
            const Fixed first = oneOf({0, 0, 100, 700}), second = oneOf({0, 100, 300});
            sales[i] = {.amount = first + second,
                .vatBase = first + second,
                .vat = first * Fixed::fromRaw(1000) + second * Fixed::fromRaw(1800)};
            periods[i].shares = {};
            periods[i].shares[ShortDebt] = Term::WholeShare;
        }
        settleAll();
        std::map<std::size_t, Fixed> typedWithoutDebt; // amounts, which stay until there is one
        for (int edit = 0; edit < 4; ++edit) {
            const std::size_t at = random() % periods.size();
            PaymentTerms &terms = periods[at];
            const bool inPercent = oneOf({0, 1}) == Fixed();
            terms.shortDebt.repaidPercent.reset();
            terms.lines[ShortRepayment].amount = {};
            if (inPercent)
                terms.shortDebt.repaidPercent = double(oneOf({0, 50, 100}).toReal());
            else
                terms.lines[ShortRepayment].amount = oneOf({0, 50, 400, 900});
            typedWithoutDebt.erase(at);
            if (at > 0 && terms.lines[ShortRepayment].amount > Fixed())
                typedWithoutDebt[at] = terms.lines[ShortRepayment].amount;
            settleAll();
            for (const auto &[period, typed] : typedWithoutDebt)
                ASSERT_EQ(periods[period].lines[ShortRepayment].amount, typed) << plan;
            std::erase_if(typedWithoutDebt,
                [&](const auto &typed) { return periods[typed.first - 1].shortDebt.amount > Fixed(); });
            if (oneOf({0, 1, 2}) == Fixed())
                terms.lines[ShortRepayment].correctedVat = oneOf({10, 60});
            settleAll();
        }
        const auto vat = [&] {
            std::vector<Fixed> amounts;
            for (const PaymentTerms &terms : periods)
                amounts.insert(amounts.end(),
                    {terms.lines[ShortRepayment].amount, terms.lines[ShortRepayment].vat(), terms.shortDebt.vat});
            return amounts;
        };
        const std::vector<Fixed> before = vat();
        settleAll();
        ASSERT_EQ(vat(), before) << plan << " keeps " << rules.keepsPercent;
    }
}

// Whether a debt or the advances fall below zero when they are repaid or set off.
bool paysMoreThanItMay(const TPartnerItem *terms)
{
    const bool buys = terms->GetGroupNo() != RowGroup::Customers;
    Fixed advances;
    for (int period = 1; period <= terms->lastPeriod(); ++period) {
        const auto rest = [&](std::initializer_list<int> debt, int repayment) {
            Fixed owed;
            for (int code : debt)
                owed += terms->GetData(period - 1, code);
            return owed - terms->paidBy(period, repayment);
        };
        const Fixed longRest =
            rest({TermsCode::LongDebt, TermsCode::VatInLongDebt, TermsCode::ExciseInLongDebt}, LongRepayment);
        const Fixed shortRest = buys
            ? Fixed()
            : rest({TermsCode::ShortDebt, TermsCode::VatInShortDebt, TermsCode::ExciseInShortDebt}, ShortRepayment);
        advances += terms->paidBy(period, Advance) - terms->paidBy(period, AgainstAdvance);
        if (buys)
            advances += terms->paidBy(period, LongAdvance) - terms->paidBy(period, AgainstLongAdvance);
        if (std::min({longRest, shortRest, advances}) < Fixed::whole(-1))
            return true;
    }
    return false;
}

// All that is sold or bought, with VAT and excise, is paid or owed; advances count until they are set off. In every
// third plan more may be repaid than is owed, and more set off than was paid in advance, which is reported.
TEST(PaymentTerms, RandomTermsLoseNoMoney)
{
    const auto all = seeds(61);
    int overpaid = 0;
    for (std::uint32_t seed : all) {
        const bool mayOverpay = seed % 3 == 0;
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        const auto upTo = [&](int most) { return int(random() % unsigned(most + 1)); };
        const bool sells = seed % 2 == 0;
        const int last = 1 + upTo(9), role = sells ? TPartnerRecord::Buyer : TPartnerRecord::ResourceSupplier;
        const TestPlan plan({PeriodKind::Month, last});
        TPartnerItem *const partners[] = {&otherPartners(*plan, role), &addPartner(*plan, 1, role)};

        std::vector<TCustomerItem *> rows;
        for (int count = 1 + upTo(2); count > 0; --count) {
            const int rate = std::array{0, 10, 18, 18}[std::size_t(upTo(3))];
            TradedItem &item = sells ? addSold(*plan, rate) : addBought(*plan, rate);
            item.setExcisable(upTo(1) == 0);
            rows.insert(rows.end(), {&item.row(), &item.links.add(*partners[1])});
        }
        partners[1]->setForeign(upTo(3) == 0);
        const double leastAdvance = mayOverpay ? 0 : 20'000'000; // enough for all that is set off
        for (TPartnerItem *terms : partners)
            plan.enter(*terms, amount(Advance), {leastAdvance});
        const int sumCode = sells ? int(CustomerCode::Sum) : SupplierCode::Sum;
        const int exciseCode = sells ? int(CustomerCode::Excise) : SupplierCode::Excise;

        for (int edit = 0; edit < 12 * last; ++edit) {
            const int period = 1 + upTo(last - 1);
            TPartnerItem &terms = *partners[upTo(1)];
            TCustomerItem &row = *rows[std::size_t(upTo(int(rows.size()) - 1))];
            const int first = upTo(100), second = upTo(100 - first), third = upTo(100 - first - second);
            switch (upTo(mayOverpay ? 7 : 5)) {
            case 6:
            case 7:
                plan.enter(terms, amount(ShortRepayment + (sells ? upTo(1) : 1)), {upTo(60'000'000) / 100.0}, period);
                break;
            case 0: plan.enter(row, sumCode, {upTo(100'000'000) / 100.0}, period); break;
            case 1: plan.enter(row, exciseCode, {upTo(1'000'000) / 100.0}, period); break;
            case 2:
                enterShares(
                    *plan, terms, period, {1.0 * first, 1.0 * second, 1.0 * third, 100.0 - first - second - third});
                break;
            case 3:
                plan.enter(
                    terms, amount(sells || upTo(1) ? Advance : LongAdvance), {leastAdvance + upTo(50000)}, period);
                break;
            default: plan.enter(terms, percent(ShortRepayment + (sells ? upTo(1) : 1)), {1.0 * first}, period);
            }
        }

        const TVyrItem &total = plan.row(sells ? PartnerRow::Sales : PartnerRow::Purchases);
        const auto gross = [&](int term) {
            return total.GetSum(amount(term), 1, last) + total.GetSum(vat(term), 1, last)
                + total.GetSum(excise(term), 1, last);
        };
        Fixed invoiced, owed;
        for (const TCustomerItem *row : rows)
            invoiced +=
                row->GetSum(sumCode, 1, last) + row->GetSum(exciseCode, 1, last) + row->GetSum(LinkCode::Vat, 1, last);
        for (int code : {73, 78, 83, 84, 88, 89})
            owed += total.GetData(last, code);
        Fixed unusedAdvances = gross(Advance) - gross(AgainstAdvance);
        if (!sells)
            unusedAdvances += gross(LongAdvance) - gross(AgainstLongAdvance);
        const Fixed paid = total.GetSum(sells ? CashLine::Received : CashLine::Paid, 1, last);
        EXPECT_NEAR(double(invoiced.toReal()), double((paid + owed - unusedAdvances).toReal()), 0.01);
        const bool isOverpaid = std::ranges::any_of(partners, paysMoreThanItMay);
        EXPECT_EQ(!errorsOf(*plan).empty(), isOverpaid);
        EXPECT_TRUE(mayOverpay || !isOverpaid);
        overpaid += isOverpaid;

        // Edits evaluate from their period on; that must be all that an evaluation of everything finds.
        const Numbers before = TestPlan::amounts(total, sells ? CashLine::Received : CashLine::Paid);
        plan->EvaluateAll();
        EXPECT_EQ(TestPlan::amounts(total, sells ? CashLine::Received : CashLine::Paid), before);
        if (mayOverpay)
            continue;

        for (TPartnerItem *terms : partners) {
            enterShares(*plan, *terms, last, {100, 0, 0, 0});
            plan.enter(*terms, percent(LongRepayment), {100}, last);
        }
        for (int code : {TermsCode::LongDebt, TermsCode::VatInLongDebt, TermsCode::ExciseInLongDebt})
            EXPECT_EQ(total.GetData(last, code), Fixed());
    }
    EXPECT_GE(overpaid, int(all.size()) / 6);
}

} // namespace
