#include "tests/model/TestPlan.h"
#include "tests/model/forecast/Seeds.h"

#include "model/loans/LoansFamily.h"
#include "model/names/LoanRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/queries/Queries.h"
#include "model/session/LostEntries.h"

#include <random>

using namespace Qt::StringLiterals;
using Loan = TLoanItem;

namespace {

TLoansFamily &loansOf(const TProject &plan) { return familyOf<TLoansFamily>(plan, Family::Loans); }

struct Agreed {
    int from, to, interestFrom;
    double rate;
};

Loan &addLoan(TProject &plan, LoanItemCreateStruct terms)
{
    Loan *loan = nullptr;
    terms.number = loansOf(plan).NextAgreementIdent(terms.isNewAgreement);
    plan.command([&] { loan = &loansOf(plan).addLoan(terms); });
    return *loan;
}

Loan &addAgreement(TProject &plan, const Agreed &agreed, LoanItemCreateStruct terms = {})
{
    terms.term = {plan.periods().GetDate(agreed.from), plan.periods().GetDate(agreed.to)};
    terms.interestStart = plan.periods().GetDate(agreed.interestFrom);
    terms.annualRate = number(agreed.rate);
    return addLoan(plan, terms);
}

Loan &addDebt(TProject &plan, double amount, LoanItemCreateStruct terms = {})
{
    terms.isNewAgreement = false;
    Loan &debt = addLoan(plan, terms);
    TestPlan::enter(debt, Loan::Balance, {amount}, 0);
    return debt;
}

template<class Change> void change(TProject &plan, Loan &loan, Change how)
{
    LoanItemCreateStruct terms = loan.terms();
    how(terms);
    plan.command([&] { loan.setTerms(terms); });
}

std::vector<int> problemsOf(const TProject &plan, int family = Family::Loans)
{
    std::vector<int> ids;
    for (const TErrorList *list : {&plan.family(family)->errors, &plan.family(family)->warnings})
        std::ranges::transform(*list, std::back_inserter(ids), &TErrorItem::MessageID);
    return ids;
}

Loan &addCompoundLoan(TProject &plan)
{
    Loan &loan = addAgreement(
        plan, {1, 6, 3, 14}, {.kind = LoanKind::Loan, .name = u"Заем"_s, .creditor = u"Банк"_s, .compound = true});
    TestPlan::enter(loan, Loan::Obtained, {800000, 400000});
    TestPlan::enter(loan, Loan::Repaid, {300000, 400000, 500000}, 4);
    return loan;
}

} // namespace

TEST(Loan, AnAnnuityHasTheInterestOfASpreadsheet)
{
    const TestPlan plan({PeriodKind::Month, 6});
    Loan &loan = addAgreement(*plan, {1, 6, 1, 12});
    plan.enter(loan, Loan::Obtained, {600000});
    plan.enter(loan, Loan::Repaid, {97529.02, 98504.31, 99489.35, 100484.25, 101489.09, 102503.98});
    EXPECT_TRUE(holds(loan, Loan::Balance, {502470.98, 403966.67, 304477.32, 203993.07, 102503.98}));
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, {6000, 5024.71, 4039.67, 3044.77, 2039.93, 1025.04}));
    EXPECT_FALSE(loan.isLongTerm());
    EXPECT_TRUE(problemsOf(*plan).empty());
}

TEST(Loan, AllInterestSoFarFallsDueWhenItsPaymentsStart)
{
    for (const auto &[compound, first] : {std::pair(false, 24999.0), {true, 25207.90}}) {
        const TestPlan plan({PeriodKind::Month, 6});
        Loan &loan = addAgreement(*plan, {1, 6, 3, 10}, {.compound = compound});
        plan.enter(loan, Loan::Obtained, {1000000, 0, 0, 200000});
        plan.enter(loan, Loan::Repaid, {300000, 450000, 450000}, 4);
        EXPECT_TRUE(holds(loan, Loan::InterestAccrued, {first, 9999.60, 7499.70, 3749.85}, 3));
        EXPECT_TRUE(holds(loan, Loan::InterestRest, {}));
    }
}

TEST(Loan, UnpaidCompoundInterestIsCarriedAndEarlyPaymentsCountOnce)
{
    const TestPlan plan({PeriodKind::Quarter, 6});
    Loan &loan = addCompoundLoan(*plan);
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, {115464.30, 42000, 31500, 17500}, 3));
    plan.enter(loan, Loan::InterestToPay, {0, 20000, 0, 0, 150000, 44910.83});
    EXPECT_TRUE(holds(loan, Loan::InterestAccrued, {114764.30, 45316.75, 36402.84, 18426.94}, 3));
    EXPECT_TRUE(holds(loan, Loan::InterestRest, {-20000, 94764.30, 140081.05, 26483.89}, 2));
    EXPECT_FALSE(loan.hasTypedRate());
}

TEST(Loan, ACopiedRateOutlivesTheEvaluationUntilTheAnnualOneIsRestored)
{
    const TestPlan plan({PeriodKind::Year, 4});
    Loan &loan = addAgreement(*plan, {1, 3, 1, 10});
    plan.enter(loan, Loan::Obtained, {1000});
    plan.enter(loan, Loan::PeriodRate, {20}, 2);
    plan->command([&] { loan.CopyPeriodData(Loan::PeriodRate, 2, 4); });
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, {100, 200, 200}));
    EXPECT_TRUE(holds(loan, Loan::InterestRest, {}));
    EXPECT_TRUE(loan.hasTypedRate());
    plan->command([&] { loan.RevertRate(); });
    EXPECT_TRUE(holds(loan, Loan::PeriodRate, {10, 10, 10}));
    EXPECT_TRUE(holds(loan, Loan::InterestRest, {}));
}

TEST(Loan, EachPeriodPaysWhatFallsDueUntilAnotherAmountIsTypedThere)
{
    const TestPlan plan;
    Loan &loan = addAgreement(*plan, {1, 4, 1, 8});
    plan.enter(loan, Loan::Obtained, {1000000});
    plan.enter(loan, Loan::PeriodRate, {5}, 2);
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, {20000, 50000, 20000, 20000}));
    plan.enter(loan, Loan::Obtained, {500000}, 3);
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, {20000, 50000, 30000, 30000}));
    plan.enter(loan, Loan::InterestToPay, {10000, 0}, 2);
    plan->command([&] { loan.RevertRate(); });
    EXPECT_TRUE(holds(loan, Loan::PeriodRate, Numbers(4, 2)));
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, {20000, 10000, 0, 30000}));
    plan.enter(loan, Loan::InterestToPay, {20000, 30000}, 2); // what falls due
    plan.enter(loan, Loan::Obtained, {2000000});
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, {40000, 40000, 50000, 50000}));

    plan->command([&] { // as a paste does
        loan.SetData(1, Loan::InterestToPay, Fixed::whole(60000));
        loan.SetData(1, Loan::Obtained, Fixed::whole(3000000));
    });
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, Numbers{60000, 60000, 70000, 70000}));
    Loan &another = addAgreement(*plan, {1, 4, 1, 8});
    plan->command([&] {
        another.SetData(1, Loan::InterestToPay, {});
        another.SetData(1, Loan::Obtained, Fixed::whole(1000));
    });
    EXPECT_TRUE(holds(another, Loan::InterestToPay, {0, 20, 20, 20}));
}

TEST(Loan, PaysWhatFallsDueAgainOnceItIsTypedAsTheWindowShowsIt)
{
    const struct {
        MoneyUnit unit;
        double accrued, shown;
    } cases[] = {
        {{Currency::Rouble, 1}, 33.33, 33.33},
        {{Currency::Rouble, 1e3}, 33333.25, 33333},
        {{840, 1e3}, 33333.25, 33333},
        {{Currency::Rouble, 1e6}, 33333250, 33333000},
    };
    for (const auto &[unit, accrued, shown] : cases) { // the first period accrues what the window shows
        const TestPlan plan;
        Loan &loan = addAgreement(*plan, {1, 4, 1, 10}, {.unit = unit});
        const double higher = unit.scale;
        plan.enter(loan, Loan::Obtained, {1333.33 * unit.scale});
        plan.enter(loan, Loan::InterestToPay, {shown + higher, shown + higher}, 2);
        plan.enter(loan, Loan::InterestToPay, {shown}, 2);
        EXPECT_TRUE(holds(loan, Loan::InterestToPay, {shown, accrued, shown + higher, accrued}));

        plan.enter(loan, Loan::Obtained, {1373.33 * unit.scale}); // now the other one is what the window shows
        const Numbers paid = {shown + higher, accrued + higher, shown + higher, accrued + higher};
        EXPECT_TRUE(holds(loan, Loan::InterestToPay, paid));
        EXPECT_TRUE(holds(*loansOf(*plan.reopened()).loans().at(0), Loan::InterestToPay, paid));
    }
}

// Beside the loan the test keeps what was typed, by the end of its period.
TEST(Loan, TypedInterestOutlivesFilesAndOtherPlansAndAllElseFollows)
{
    for (std::uint32_t round : seeds(12)) {
        std::mt19937 random(round);
        const auto between = [&](int least, int most) {
            return least + int(random() % std::uint32_t(most - least + 1));
        };
        PlanShape shape{round % 2 ? PeriodKind::Month : PeriodKind::Quarter, 6, QDate(2026, 1, 1)};
        const int months = monthsPerPeriod(shape.kind);
        TestPlan plan(shape);
        addAgreement(*plan, {1, 6, between(1, 3), 12}, {.compound = round % 3 == 0});
        std::map<QDate, Fixed> typed;
        std::string done = "round " + std::to_string(round);
        for (int step = 0; step < 12; ++step) {
            Loan &loan = *loansOf(*plan).loans().at(0);
            const PeriodRange term = loan.term();
            const int period = between(term.from, term.to);
            const auto fallsDue = [&](int when) { return toKopecks(loan.GetData(when, Loan::InterestAccrued)); };
            const int what = between(0, 8);
            done += ", " + std::to_string(what) + " in " + std::to_string(period);
            if (what <= 2) {
                const int code = std::array{Loan::Obtained, Loan::Repaid, Loan::PeriodRate}[std::size_t(what)];
                plan.enter(loan, code, {code == Loan::PeriodRate ? between(0, 4) : between(0, 9) * 1000.0}, period);
            } else if (what <= 5) {
                const Fixed amount = Fixed::whole(between(0, 1) * between(1, 90));
                plan->command([&] { loan.SetData(period, Loan::InterestToPay, amount); });
                typed[plan->periods().GetDate(period)] = amount;
                if (amount == fallsDue(period))
                    typed.erase(plan->periods().GetDate(period));
            } else if (what == 6) {
                plan->command([&] { loan.RevertRate(); });
            } else if (what == 7) {
                plan = plan.reopened();
            } else {
                shape.start = shape.start.addMonths(months * between(0, 1));
                shape.periods = std::max(shape.periods + between(-1, 1), 3);
                plan = plan.changedTo(shape);
                const QDate start = plan->periods().GetDate(0), end = plan->periods().GetMaxDate();
                std::erase_if(typed, [&](const auto &entry) { return entry.first <= start || entry.first > end; });
                if (loansOf(*plan).loans().empty())
                    break; // it has ended
            }
            const Loan &now = *loansOf(*plan).loans().at(0);
            for (int p : now.term()) {
                const auto entry = typed.find(plan->periods().GetDate(p));
                const Fixed due = toKopecks(now.GetData(p, Loan::InterestAccrued));
                ASSERT_EQ(now.GetData(p, Loan::InterestToPay), entry == typed.end() ? due : entry->second)
                    << done << ", period " << p;
            }
        }
    }
}

TEST(Loan, WhatWasTypedForAMonthHoldsForItsQuarter)
{
    const TestPlan plan({PeriodKind::Month, 6});
    Loan &loan = addAgreement(*plan, {1, 6, 1, 12});
    plan.enter(loan, Loan::Obtained, {1000});
    plan.enter(loan, Loan::InterestToPay, {0}, 2);
    const TestPlan byQuarters = plan.changedTo({PeriodKind::Quarter, 2});
    EXPECT_TRUE(holds(*loansOf(*byQuarters).loans().at(0), Loan::InterestToPay, {20, 30}));
    const TestPlan byMonths = byQuarters.changedTo({PeriodKind::Month, 6});
    EXPECT_TRUE(holds(*loansOf(*byMonths).loans().at(0), Loan::InterestToPay, {0, 0, 20, 10, 10, 10}));
}

TEST(Loan, NewTermsReplaceTheOldOnesWhole)
{
    const TestPlan plan({PeriodKind::Quarter, 6});
    Loan &loan = addAgreement(*plan, {1, 6, 1, 8}, {.kind = LoanKind::BudgetLoan, .budget = LendingBudget::Regional});
    plan.enter(loan, Loan::Obtained, {1000});
    plan.enter(loan, Loan::InterestToPay, {0, 0, 0});
    EXPECT_TRUE(loan.isLongTerm());
    change(*plan, loan, [&](auto &terms) {
        terms.term.end = plan->periods().GetDate(2);
        terms.budget = LendingBudget::Federal;
    });
    EXPECT_FALSE(loan.isLongTerm());
    EXPECT_TRUE(holds(loan, Loan::InterestRest, {20, 40}));
    EXPECT_TRUE(holds(plan.row(LoanServiceRow::FederalObtained), 0, {1000}));
    EXPECT_TRUE(holds(loan, Loan::Balance, {1000, 1000}));
    // It is still owed.
    EXPECT_TRUE(holds(plan.row(LoanRow::Total), LoanTotalValue::Balance, Numbers(6, 1000)));
}

TEST(Loan, WhatIsLeftOrOverpaidIsAProblem)
{
    const struct {
        bool isNew;
        Numbers repaid;
        std::vector<int> problems;
    } cases[] = {
        {false, {600, 400}, {}},
        {false, {600, 300}, {20011}},
        {false, {600, 500}, {11441}},
        {true, {600, 400}, {}},
        {true, {600, 300}, {20021}},
        {true, {600, 500}, {11451}},
    };
    for (const auto &c : cases) {
        const TestPlan plan({PeriodKind::Year, 2});
        Loan &loan = c.isNew ? addAgreement(*plan, {1, 2, 1, 10}) : addDebt(*plan, 1000);
        if (c.isNew)
            plan.enter(loan, Loan::Obtained, {1000});
        plan.enter(loan, Loan::Repaid, c.repaid);
        EXPECT_EQ(problemsOf(*plan), c.problems);
        for (const TErrorItem &error : plan->family(Family::Loans)->errors)
            EXPECT_TRUE(error.Text.contains(u" 100"_s)) << qPrintable(error.Text);
    }
}

TEST(Loan, NoMoreIsPaidThanIsOwedAtThatTime)
{
    const TestPlan plan({PeriodKind::Year, 3});
    Loan &loan = addAgreement(*plan, {1, 3, 1, 10});
    plan.enter(loan, Loan::Obtained, {1000, 0, 200});
    plan.enter(loan, Loan::Repaid, {0, 1200});
    const auto problems = [&] {
        std::vector<std::pair<int, int>> found;
        for (const TErrorItem &error : plan->family(Family::Loans)->errors)
            found.emplace_back(error.MessageID, error.DateIndex);
        return found;
    };
    using Found = std::vector<std::pair<int, int>>;
    EXPECT_EQ(problems(), (Found{{11451, 2}}));
    plan.enter(loan, Loan::Repaid, {0, 1000, 200});
    EXPECT_EQ(problems(), Found());
    plan.enter(loan, Loan::InterestToPay, {250});
    EXPECT_EQ(problems(), (Found{{11461, 3}}));
}

TEST(Loan, WhoseInterestIsNotPaidByItsEndIsAProblem)
{
    const TestPlan plan({PeriodKind::Quarter, 4, QDate(2026, 1, 1)});
    Loan &loan = addAgreement(*plan, {1, 4, 1, 10}, {.unit = {Currency::Rouble, 1000}});
    plan.enter(loan, Loan::Obtained, {1333330});
    plan.enter(loan, Loan::Repaid, {1333330}, 4);
    ASSERT_TRUE(holds(loan, Loan::InterestAccrued, {33333, 33333.25, 33333.25, 33333.25}));
    plan.enter(loan, Loan::InterestToPay, Numbers(4, 33333)); // as exactly as its window takes it
    EXPECT_EQ(problemsOf(*plan), std::vector<int>());
    plan.enter(loan, Loan::InterestToPay, {30000}, 2);
    EXPECT_EQ(problemsOf(*plan), std::vector{20025});
    const TestPlan shorter = plan.changedTo({PeriodKind::Quarter, 3, QDate(2026, 1, 1)}),
                   later = plan.changedTo({PeriodKind::Quarter, 2, QDate(2026, 7, 1)});
    EXPECT_EQ(problemsOf(*shorter), std::vector<int>()) << "it isn't due yet";
    EXPECT_EQ(problemsOf(*later), std::vector{20025});
    plan.enter(loan, Loan::InterestToPay, {36666}, 4);
    EXPECT_EQ(problemsOf(*plan), std::vector<int>());
}

TEST(LoanService, GivesThePlanItsSeries)
{
    const TestPlan plan({.kind = PeriodKind::Quarter, .periods = 4, .scaleId = 3});
    const MoneyUnit roubles{Currency::Rouble, 1000}, dollars{840, 1000};
    for (RowKey rate : {RateRow::Refinancing, RateRow::CurrencyLoans})
        plan.enter(rate, 0, Numbers(4, 2));
    Loan &debt = addDebt(*plan, 900e3, {.unit = roubles, .longTerm = true, .forInvestments = false});
    plan.enter(debt, Loan::Repaid, Numbers(4, 200e3));
    plan.enter(debt, Loan::InterestToPay, {27e3, 21e3, 15e3, 9e3});
    Loan &regional = addAgreement(
        *plan, {1, 4, 2, 6}, {.kind = LoanKind::BudgetLoan, .unit = roubles, .budget = LendingBudget::Regional});
    plan.enter(regional, Loan::Obtained, {1000e3});
    plan.enter(regional, Loan::Repaid, {400e3, 600e3}, 3);
    Loan &foreign =
        addAgreement(*plan, {2, 4, 2, 10}, {.kind = LoanKind::Loan, .unit = dollars, .forInvestments = false});
    plan.enter(foreign, Loan::Obtained, {200e3}, 2);
    plan.enter(foreign, Loan::Repaid, {200e3}, 4);

    const Numbers ofRegional = {0, 30e3, 15e3, 9e3}, regionalRepaid = {0, 0, 400e3, 600e3};
    std::map<int, Numbers> expected = {
        {1, ofRegional},
        {6, {0, 200e3}},
        {7, {1000e3}},
        {8, {1000e3, 200e3}},
        {9, Numbers(4, 200e3)},
        {13, {0, 0, 0, 200e3}},
        {14, regionalRepaid},
        {15, {200e3, 200e3, 600e3, 1000e3}},
        {16, {27e3, 56e3, 35e3, 23e3}},
        {17, {19.8e3, 37.4e3, 26e3, 15.6e3}},
        {18, {0, 4e3, 4e3, 4e3}},
        {19, ofRegional},
        {21, {27e3, 21e3, 15e3, 9e3}},
        {22, {0, 5e3, 5e3, 5e3}},
        {23, ofRegional},
        {25, {1000e3}},
        {28, regionalRepaid},
        {31, ofRegional},
    };
    for (int ident = 1; ident <= 37; ++ident)
        EXPECT_TRUE(holds(plan.row({Family::LoanService, 0, ident}), 0, expected[ident])) << ident;
    EXPECT_EQ(problemsOf(*plan), (std::vector{11445, 20011}));
    EXPECT_TRUE(holds(plan.row(LoanRow::NewAgreements), LoanTotalValue::Balance, {1000e3, 1200e3, 800e3}));
    EXPECT_EQ(loansOf(*plan).GetParam(LoanQuery::InterestOnBalance, 1, 0), Param(number(21e3)));

    // A period without a rate has no norm.
    for (RowKey rate : {RateRow::Refinancing, RateRow::CurrencyLoans})
        plan.enter(rate, 0, {0}, 2);
    EXPECT_TRUE(holds(plan.row(LoanServiceRow::NationalInterestWithinNorm), 0, {19.8e3, 51e3, 26e3, 15.6e3}));
    EXPECT_TRUE(holds(plan.row(LoanServiceRow::ForeignInterestWithinNorm), 0, {0, 5e3, 4e3, 4e3}));
}

TEST(LoanService, ComparesTheDebtsWithTheLinesThatTheBalanceSheetShows)
{
    constexpr int Standard = 0, Extended = 1;
    const TestPlan plan({PeriodKind::Year, 2});
    const auto errorsIn = [&](int view) {
        plan->SetBalanceViewType(view);
        return problemsOf(*plan, Family::LoanService);
    };
    addDebt(*plan, 600, {.kind = LoanKind::BudgetLoan, .longTerm = true});
    addDebt(*plan, 400, {.kind = LoanKind::Loan, .longTerm = true});
    plan.enter(BorrowingLine::LongTermCredits, 0, {900}, 0);
    EXPECT_EQ(errorsIn(Standard), std::vector{11401});
    plan.enter(BorrowingLine::LongTermCredits, 0, {1000}, 0);
    EXPECT_EQ(errorsIn(Standard), std::vector<int>{});
    EXPECT_EQ(errorsIn(Extended), std::vector{11411});
    plan.enter(BorrowingLine::LongTermLoans, 0, {400}, 0);
    addDebt(*plan, 1);
    EXPECT_EQ(errorsIn(Extended), std::vector{11421});
}

TEST(Loan, AnyScheduleAddsUp)
{
    for (std::uint32_t round : seeds(600)) {
        std::mt19937 random(round);
        const auto between = [&](int least, int most) {
            return least + int(random() % std::uint32_t(most - least + 1));
        };
        const int last = between(1, 30), from = between(1, last), to = between(from, last);
        LoanTerms terms{.annualRate = Fixed::fromRaw(between(0, 300000)),
            .term = {from, to},
            .interestStart = between(from, to),
            .periodsPerYear = std::array{1, 4, 12}[std::size_t(round % 3)],
            .compound = round % 2 == 0};
        LoanSeries series(std::size_t(last + 1));
        for (LoanPeriod &period : std::span(series).subspan(1)) {
            period.obtained = Fixed::whole(between(5000, 100000));
            period.repaid = Fixed::whole(between(0, 5000));
            period.rate = Fixed::whole(between(0, 5));
            period.toPay = Fixed::whole(between(0, 3000));
            period.rateTyped = between(0, 3) == 0;
            period.interestTyped = round % 5 == 0 && between(0, 1) == 0;
        }
        LoanSeries paidAtOnce = series;
        runLoan(series, terms);
        Fixed owed, unpaid, accrued, accruedAtOnce;
        terms.interestStart = from;
        runLoan(paidAtOnce, terms);
        for (int p = 1; p <= last; ++p) {
            const LoanPeriod &now = series[std::size_t(p)];
            owed += now.obtained - now.repaid;
            unpaid += now.accrued - now.toPay;
            accrued += now.accrued;
            accruedAtOnce += paidAtOnce[std::size_t(p)].accrued;
            ASSERT_EQ(now.balance, terms.term.contains(p) ? owed : Fixed()) << round;
            ASSERT_EQ(now.interestRest, terms.term.contains(p) ? unpaid : Fixed()) << round;
            ASSERT_TRUE(now.interestTyped || now.toPay == toKopecks(now.accrued)) << round;
            ASSERT_TRUE(round % 5 == 0 || unpaid == Fixed()) << round;
        }
        if (!terms.compound) {
            ASSERT_NEAR(double(accrued.toReal()), double(accruedAtOnce.toReal()), 0.01 * last) << round;
        }
    }
}

TEST(Loan, KeepsItsTermsAndTypedValuesInAFile)
{
    const TestPlan plan({PeriodKind::Quarter, 6});
    Loan &loan = addCompoundLoan(*plan);
    plan.enter(loan, Loan::PeriodRate, {5}, 2);
    addDebt(*plan, 700);
    const TestPlan opened = plan.reopened();
    const std::vector<Loan *> read = loansOf(*opened).loans();
    ASSERT_EQ(read.size(), 2u);
    EXPECT_EQ(read[0]->terms(), loan.terms());
    EXPECT_EQ(TestPlan::amounts(*read[0], Loan::InterestRest), TestPlan::amounts(loan, Loan::InterestRest));
    EXPECT_TRUE(holds(*read[1], Loan::Balance, Numbers(6, 700)));
}

TEST(Loan, RunningWhenAChangedPlanStartsGoesOnAsBefore)
{
    for (int dropped = 1; dropped <= 4; ++dropped) {
        const TestPlan plan({PeriodKind::Quarter, 6});
        Loan &loan = addCompoundLoan(*plan);
        plan.enter(loan, Loan::InterestToPay, {0, 20000, 0, 0, 150000, 44910.83});
        const TestPlan later = plan.changedTo({PeriodKind::Quarter, 6 - dropped, plan->periods().GetDate(dropped)});
        const Loan &copy = *loansOf(*later).loans().at(0);
        for (int code : {Loan::Balance, Loan::InterestAccrued, Loan::InterestRest}) {
            const Numbers before = TestPlan::amounts(loan, code);
            EXPECT_TRUE(holds(copy, code, Numbers(before.begin() + dropped, before.end()))) << dropped << " " << code;
        }
        EXPECT_TRUE(copy.isLongTerm());
        EXPECT_TRUE(problemsOf(*later).empty());
    }
}

TEST(Loan, GoesOnAsAgreedAfterTheEndOfAShorterPlan)
{
    for (const bool compound : {false, true}) {
        const TestPlan plan({PeriodKind::Quarter, 4, QDate(2026, 1, 1)});
        Loan &loan = addAgreement(*plan, {1, 4, 4, 16}, {.compound = compound});
        plan.enter(loan, Loan::Obtained, {1000e3});
        plan.enter(loan, Loan::Repaid, {1000e3}, 4);
        const TestPlan shorter = plan.changedTo({PeriodKind::Quarter, 3, QDate(2026, 1, 1)}).reopened();
        const Loan &cut = *loansOf(*shorter).loans().at(0);
        EXPECT_EQ(cut.terms(), loan.terms());
        EXPECT_TRUE(holds(cut, Loan::Balance, {1000e3, 1000e3, 1000e3}));
        EXPECT_TRUE(holds(cut, Loan::InterestToPay, {}));
        EXPECT_TRUE(problemsOf(*shorter).empty()); // it isn't due yet

        const TestPlan again = shorter.changedTo({PeriodKind::Quarter, 4, QDate(2026, 1, 1)});
        Loan &whole = *loansOf(*again).loans().at(0);
        again.enter(whole, Loan::Repaid, {1000e3}, 4);
        for (int code : {Loan::Balance, Loan::InterestAccrued, Loan::InterestToPay, Loan::InterestRest})
            EXPECT_EQ(TestPlan::amounts(whole, code), TestPlan::amounts(loan, code)) << code;
    }
}

TEST(Loan, WhoseInterestWasTypedGoesOnByTheAgreedRateInAddedPeriods)
{
    const TestPlan plan({PeriodKind::Quarter, 4, QDate(2026, 1, 1)});
    Loan &loan = addAgreement(*plan, {1, 4, 1, 16});
    plan.enter(loan, Loan::Obtained, {1000});
    plan.enter(loan, Loan::InterestToPay, {30, 50});
    const TestPlan shorter = plan.changedTo({PeriodKind::Quarter, 2, QDate(2026, 1, 1)});
    const TestPlan again = shorter.changedTo({PeriodKind::Quarter, 4, QDate(2026, 1, 1)});
    EXPECT_TRUE(holds(*loansOf(*again).loans().at(0), Loan::PeriodRate, {4, 4, 4, 4}));
    EXPECT_TRUE(holds(*loansOf(*again).loans().at(0), Loan::InterestToPay, {30, 50, 40, 40}));
}

TEST(Loan, AShorterPlanLosesWhatWasEnteredOfIt)
{
    const TestPlan plan({PeriodKind::Quarter, 5, QDate(2026, 1, 1)});
    Loan &loan = addAgreement(*plan, {1, 4, 4, 16});
    plan.enter(loan, Loan::Obtained, {1000e3});
    plan.enter(loan, Loan::Repaid, {1000e3}, 4);
    ProjectCreateStruct shorter;
    plan->AskParam(shorter);
    shorter.ToTime = plan->periods().GetDate(3);
    EXPECT_EQ(
        periodsLostWith(shorter, *plan, QStringLiteral(TEMPLATES "/") + templateFor(shorter)), std::vector<int>{4});
}

TEST(Loan, MonthsAddUpToQuarters)
{
    const TestPlan plan({PeriodKind::Month, 12});
    Loan &loan = addAgreement(*plan, {1, 5, 1, 12});
    plan.enter(loan, Loan::Obtained, {1000, 500});
    plan.enter(loan, Loan::Repaid, {100, 100, 100, 600, 600});
    addAgreement(*plan, {8, 12, 8, 12});
    plan.enter(addDebt(*plan, 60), Loan::Repaid, Numbers(6, 10));
    const TestPlan byQuarters = plan.changedTo({.kind = PeriodKind::Quarter, .periods = 2, .scaleId = 3});
    const std::vector<Loan *> copies = loansOf(*byQuarters).loans();
    ASSERT_EQ(copies.size(), 2u); // the second agreement starts too late
    EXPECT_TRUE(holds(*copies[0], Loan::Balance, {1200, 0}));
    EXPECT_TRUE(holds(*copies[0], Loan::InterestToPay, {45, 36}));
    EXPECT_TRUE(holds(*copies[1], Loan::Balance, {30, 0}));
    EXPECT_TRUE(copies[1]->IsNationalCurrency());
}

TEST(Loan, IsFoundAndNamesItsLinesForOtherPrograms)
{
    const TestPlan plan({PeriodKind::Quarter, 6});
    TVyrItem *const loan = &addCompoundLoan(*plan);
    EXPECT_EQ(loansOf(*plan).GetParam(LoanQuery::LoanItem, 5, 1), Param(loan));
    EXPECT_EQ(loan->GetParam(RowQuery::Name, 2), Param(u"Остаток непогашенного займа"_s));
    EXPECT_EQ(addDebt(*plan, 1, {.name = u"Долг"_s}).GetParam(RowQuery::Name, 2), Param(u"Долг"_s));
}

TEST(Loan, MovesWithItsPlan)
{
    const TestPlan plan({PeriodKind::Quarter, 6, QDate(2010, 1, 1)});
    const Loan &loan = addCompoundLoan(*plan);
    plan->ShiftByMonths(15);
    EXPECT_EQ(loan.terms().term.start, QDate(2011, 7, 1));
    EXPECT_TRUE(holds(loan, Loan::InterestToPay, {115464.30, 42000, 31500, 17500}, 3));
}

TEST(Loan, ItsInterestLowersTheProfit)
{
    const TestPlan plan({PeriodKind::Year, 2});
    Loan &loan = addAgreement(*plan, {1, 2, 1, 10}, {.forInvestments = false});
    plan.enter(loan, Loan::Obtained, {1000});
    plan.enter(loan, Loan::Repaid, {400, 600});
    EXPECT_TRUE(holds(plan.row(ProfitRow::BeforeTax), 0, {-100, -60}));
    EXPECT_TRUE(holds(plan.row(ProfitRow::Taxable), 0, {-100, -60}));
    plan->command([&] { loansOf(*plan).Remove(loan); });
    EXPECT_TRUE(holds(plan.row(ProfitRow::BeforeTax), 0, {}));
}
