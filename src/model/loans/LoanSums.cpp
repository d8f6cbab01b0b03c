#include "LoanSums.h"

std::vector<TLoanItem *> LoanFilter::select(std::span<TLoanItem *const> loans) const
{
    const auto fits = [](const auto &wanted, auto actual) { return !wanted || *wanted == actual; };
    std::vector<TLoanItem *> selected;
    std::copy_if(loans.begin(), loans.end(), std::back_inserter(selected), [&](const TLoanItem *loan) {
        return fits(kind, loan->kind()) && fits(longTerm, loan->isLongTerm())
            && fits(newAgreement, loan->IsNewAgreement()) && fits(forInvestments, loan->isForInvestments())
            && fits(newInvestment, loan->IsNewAgreement() && loan->isForInvestments())
            && fits(national, loan->IsNationalCurrency()) && fits(budget, loan->budget());
    });
    return selected;
}

Fixed sumOfLoans(std::span<TLoanItem *const> loans, int period, int code)
{
    Fixed sum;
    for (const TLoanItem *loan : loans)
        sum += loan->GetData(period, code);
    return sum;
}

ColumnSum sumOfLoans(std::span<TLoanItem *const> loans, PeriodRange periods, TLoanItem::LoanSeriesCode column)
{
    ColumnSum sum(periods);
    for (const TLoanItem *loan : loans)
        sum.add(*loan, column);
    return sum;
}

ColumnSum sumOfDebts(std::span<TLoanItem *const> loans, PeriodRange periods)
{
    ColumnSum sum(periods);
    for (const TLoanItem *loan : loans) {
        const PeriodRange term = loan->term();
        for (int period : periods)
            sum.addIn(period, loan->owed(period, term));
    }
    return sum;
}
