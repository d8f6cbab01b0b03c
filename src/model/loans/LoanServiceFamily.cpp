#include "LoanServiceFamily.h"

#include "LoanSums.h"
#include "LoansFamily.h"

#include "model/economy/RowSeries.h"
#include "model/names/LoanRows.h"
#include "model/names/TaxRows.h"
#include "model/problems/ProblemTable.h"
#include "model/rates/RateFamily.h"
#include "model/statements/FinLocalItems.h"

namespace {

namespace Series = LoanServiceRow;

constexpr LoanFilter ofKind(LoanKind kind, bool longTerm) { return {.kind = kind, .longTerm = longTerm}; }

constexpr LoanFilter ofBudget(LendingBudget budget) { return {.kind = LoanKind::BudgetLoan, .budget = budget}; }

constexpr bool LongTerm = true, ShortTerm = false;

constexpr struct {
    RowKey row;
    TLoanItem::LoanSeriesCode code;
    LoanFilter filter;
} loanSums[] = {
    {Series::LongCreditsObtained, TLoanItem::Obtained, ofKind(LoanKind::Credit, LongTerm)},
    {Series::LongLoansObtained, TLoanItem::Obtained, ofKind(LoanKind::Loan, LongTerm)},
    {Series::LongBudgetLoansObtained, TLoanItem::Obtained, ofKind(LoanKind::BudgetLoan, LongTerm)},
    {Series::ShortCreditsObtained, TLoanItem::Obtained, ofKind(LoanKind::Credit, ShortTerm)},
    {Series::ShortLoansObtained, TLoanItem::Obtained, ofKind(LoanKind::Loan, ShortTerm)},
    {Series::ShortBudgetLoansObtained, TLoanItem::Obtained, ofKind(LoanKind::BudgetLoan, ShortTerm)},
    {Series::Obtained, TLoanItem::Obtained, {}},

    {Series::LongCreditsRepaid, TLoanItem::Repaid, ofKind(LoanKind::Credit, LongTerm)},
    {Series::LongLoansRepaid, TLoanItem::Repaid, ofKind(LoanKind::Loan, LongTerm)},
    {Series::LongBudgetLoansRepaid, TLoanItem::Repaid, ofKind(LoanKind::BudgetLoan, LongTerm)},
    {Series::ShortCreditsRepaid, TLoanItem::Repaid, ofKind(LoanKind::Credit, ShortTerm)},
    {Series::ShortLoansRepaid, TLoanItem::Repaid, ofKind(LoanKind::Loan, ShortTerm)},
    {Series::ShortBudgetLoansRepaid, TLoanItem::Repaid, ofKind(LoanKind::BudgetLoan, ShortTerm)},
    {Series::Repaid, TLoanItem::Repaid, {}},

    {Series::Interest, TLoanItem::InterestToPay, {}},
    {Series::InvestmentInterest, TLoanItem::InterestToPay, {.forInvestments = true}},
    {Series::NewInvestmentInterest, TLoanItem::InterestToPay, {.newInvestment = true}},
    {Series::NationalNewInvestmentInterest, TLoanItem::InterestToPay, {.newInvestment = true, .national = true}},
    {Series::ForeignNewInvestmentInterest, TLoanItem::InterestToPay, {.newInvestment = true, .national = false}},
    {Series::NationalOtherInterest, TLoanItem::InterestToPay, {.newInvestment = false, .national = true}},
    {Series::ForeignOtherInterest, TLoanItem::InterestToPay, {.newInvestment = false, .national = false}},

    {Series::FederalObtained, TLoanItem::Obtained, ofBudget(LendingBudget::Federal)},
    {Series::RegionalObtained, TLoanItem::Obtained, ofBudget(LendingBudget::Regional)},
    {Series::LocalObtained, TLoanItem::Obtained, ofBudget(LendingBudget::Local)},
    {Series::FederalRepaid, TLoanItem::Repaid, ofBudget(LendingBudget::Federal)},
    {Series::RegionalRepaid, TLoanItem::Repaid, ofBudget(LendingBudget::Regional)},
    {Series::LocalRepaid, TLoanItem::Repaid, ofBudget(LendingBudget::Local)},
    {Series::FederalInterest, TLoanItem::InterestToPay, ofBudget(LendingBudget::Federal)},
    {Series::RegionalInterest, TLoanItem::InterestToPay, ofBudget(LendingBudget::Regional)},
    {Series::LocalInterest, TLoanItem::InterestToPay, ofBudget(LendingBudget::Local)},
};

// The interest that the profit tax allows: at most the period's norm, in per cent, of each loan's debt before the
// period's repayment. Where no norm is given, all interest counts.
template<class NormOf>
ColumnSum interestWithinNorm(std::span<TLoanItem *const> loans, PeriodRange periods, NormOf normOf)
{
    std::vector<long double> norms(std::size_t(periods.to + 1));
    for (int period : periods)
        norms[std::size_t(period)] = normOf(period);
    ColumnSum sum(periods);
    for (const TLoanItem *loan : loans) {
        const PeriodRange term = loan->term();
        for (int period : periods) {
            const long double norm = norms[std::size_t(period)];
            const Fixed interest = loan->value(period, TLoanItem::InterestToPay);
            const Fixed debt = loan->owed(period, term) + loan->value(period, TLoanItem::Repaid);
            const Fixed allowed = Fixed::nearest(static_cast<long double>(debt.raw()) * norm / 100);
            sum.addIn(period, norm == 0 ? interest : std::min(std::max(allowed, Fixed()), interest));
        }
    }
    return sum;
}

// The borrowings of one term in the balance sheet, and the problems of debts that exceed them.
struct BorrowingLines {
    bool longTerm;
    RowKey total, credits, loans;
    ProblemWith<Fixed, QString> creditsExceed, loansExceed;
};

constexpr BorrowingLines borrowingLines[] = {
    {LongTerm, BorrowingLine::LongTermBorrowings, BorrowingLine::LongTermCredits, BorrowingLine::LongTermLoans,
        Problem::LongTermCreditsAboveBalance, Problem::LongTermLoansAboveBalance},
    {ShortTerm, BorrowingLine::ShortTermBorrowings, BorrowingLine::ShortTermCredits, BorrowingLine::ShortTermLoans,
        Problem::ShortTermCreditsAboveBalance, Problem::ShortTermLoansAboveBalance},
};

bool isHiddenByView(const TVyrItem &line)
{
    const bool isStandardView = line.variant()->GetBalanceViewType() == 0;
    return isStandardView && dynamic_cast<const TFinLocalInpItem &>(line).GetFinItemFlags(0).has(FinFlag::Extended);
}

} // namespace

TSubLoansFamily::TSubLoansFamily() : TFamily(Family::LoanService) { }

void TSubLoansFamily::Parse()
{
    for (int ident = 1; ident <= Series::ShortLoansExchangeDifferences.ident; ++ident)
        ensureRow({.className = "TStorageItem", .id = ItemId::of(0, ident), .listed = false});
}

void TSubLoansFamily::Evaluate(int from, int to)
{
    const std::vector<TLoanItem *> loans = dynamic_cast<TLoansFamily &>(*variant()->family(Family::Loans)).loans();
    CheckOldLoans(loans);
    evaluateSums(loans, {std::max(from, 1), to});
    evaluateInterestWithinNorm(loans, {std::max(from, 1), to});
}

void TSubLoansFamily::evaluateSums(Loans loans, PeriodRange periods)
{
    for (const auto &sum : loanSums)
        sumOfLoans(sum.filter.select(loans), periods, sum.code).storeIn(*FindItem(sum.row), EcoColumn::Sum);
}

// The norm is a multiple of the refinancing rate; loans in other currencies have a rate of their own.
void TSubLoansFamily::evaluateInterestWithinNorm(Loans loans, PeriodRange periods)
{
    const RowSeries refinancing(*this, RateRow::Refinancing), multiples(*this, RateRow::InterestNorm);
    const RowSeries foreignNorm(*this, RateRow::CurrencyLoans);
    interestWithinNorm(LoanFilter{.national = true}.select(loans), periods, [&](int period) {
        const long double multiple = multiples[period].toReal();
        return refinancing[period].toReal() * (multiple != 0 ? multiple : TServiceFamily::UsualInterestNorm.toReal());
    }).storeIn(*FindItem(Series::NationalInterestWithinNorm), EcoColumn::Sum);
    interestWithinNorm(LoanFilter{.national = false}.select(loans), periods, [&](int period) {
        return foreignNorm[period].toReal();
    }).storeIn(*FindItem(Series::ForeignInterestWithinNorm), EcoColumn::Sum);
}

// Budget loans stand in the line of the credits. While the balance sheet shows only the total, so do all debts.
void TSubLoansFamily::CheckOldLoans(Loans loans)
{
    const auto inBalance = [this](RowKey line) { return requireRow(*this, line).GetData(0, 0); };
    const auto compare = [this](Fixed debt, Fixed line, ProblemWith<Fixed, QString> problem) {
        constexpr Fixed Negligible = Fixed::fromRaw(5);
        const long double scale = variant()->GetScaleValue();
        const Fixed excess = debt.inUnits(scale) - line.inUnits(scale);
        if (debt != Fixed() && excess > Negligible)
            AddError(0, problem, excess, variant()->GetMoneyUnitCaption().toLower());
    };
    errors.Clear();
    for (const BorrowingLines &lines : borrowingLines) {
        const auto debts = LoanFilter{.longTerm = lines.longTerm, .newAgreement = false}.select(loans);
        if (debts.empty())
            continue;
        const Fixed all = sumOfLoans(debts, 0, TLoanItem::Balance);
        if (isHiddenByView(requireRow(*this, lines.loans))) {
            compare(all, inBalance(lines.total), lines.creditsExceed);
            continue;
        }
        const Fixed ofLoans = sumOfLoans(LoanFilter{.kind = LoanKind::Loan}.select(debts), 0, TLoanItem::Balance);
        const bool onlyTotal = inBalance(lines.credits) == Fixed() && inBalance(lines.loans) == Fixed();
        compare(all - ofLoans, inBalance(onlyTotal ? lines.total : lines.credits), lines.creditsExceed);
        compare(ofLoans, inBalance(lines.loans), lines.loansExceed);
    }
}
