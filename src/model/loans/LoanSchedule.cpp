#include "LoanSchedule.h"

#include "base/money/Percent.h"
#include "model/rows/ItemSums.h"

namespace {

bool isScaled(double scale) { return scale >= 10; }

// To the last digit that the loan's window edits: a kopeck, or a thousandth of a larger unit.
Fixed toLoanDigits(Fixed amount, double scale)
{
    if (!isScaled(scale))
        return toKopecks(amount);
    return Fixed::nearest(static_cast<long double>(RoundFixedToDigits(3, amount.inUnits(scale)).raw()) * scale);
}

struct Interest {
    Fixed ofPeriod, cumulative;
    Fixed dueAtFirst; // if the payments of interest start in this period
};

Interest EvaluateSimpleInterest(const LoanPeriod &before, const LoanPeriod &now, const LoanTerms &terms)
{
    const Fixed interest = percentOf(before.balance + now.obtained, now.rate);
    const Fixed cumulative = toLoanDigits(before.cumulative + interest, terms.scale);
    return {interest, cumulative, cumulative};
}

// Interest that is not paid yet bears interest too.
Interest EvaluateCompoundInterest(const LoanPeriod &before, const LoanPeriod &now, const LoanTerms &terms)
{
    const Fixed unpaid = before.cumulative - before.toPay;
    const Fixed debt = now.obtained + std::max(before.balance, Fixed()) + std::max(unpaid, Fixed());
    const Fixed interest = toLoanDigits(percentOf(debt, now.rate), terms.scale);
    const Fixed cumulative = toLoanDigits(unpaid + interest, terms.scale);
    // Early payments have lowered both the cumulative interest and the rest: they must count once.
    return {interest, cumulative, cumulative - before.interestRest};
}

Fixed interestDue(const Interest &interest, int period, int interestStart)
{
    if (period < interestStart)
        return {};
    return period == interestStart ? interest.dueAtFirst : interest.ofPeriod;
}

void ClearOutsideAgreement(LoanSeries &series, PeriodRange term)
{
    for (std::size_t period = 1; period < series.size(); ++period) {
        if (!term.contains(int(period)))
            series[period] = {};
    }
}

} // namespace

Fixed toKopecks(Fixed amount) { return RoundFixedToDigits(2, amount); }

Fixed agreedRate(const LoanTerms &terms) { return terms.annualRate / Fixed::whole(terms.periodsPerYear); }

void runLoan(LoanSeries &series, const LoanTerms &terms)
{
    ClearOutsideAgreement(series, terms.term);
    const auto regime = terms.compound ? EvaluateCompoundInterest : EvaluateSimpleInterest;
    const int accruedDecimals = isScaled(terms.planScale) ? 3 : 2;
    LoanPeriod before = series.front();
    for (int period : terms.term) {
        LoanPeriod &now = series[std::size_t(period)];
        if (!now.rateTyped)
            now.rate = agreedRate(terms);
        const Interest interest = regime(before, now, terms);
        now.balance = before.balance + now.obtained - now.repaid;
        now.cumulative = interest.cumulative;
        now.accrued = RoundFixedToDigits(accruedDecimals, interestDue(interest, period, terms.interestStart));
        const bool repeatsAccrued = now.interestJustTyped // as exactly as the window shows it
            && toLoanDigits(now.toPay, terms.scale) == toLoanDigits(now.accrued, terms.scale);
        if (!now.interestTyped || repeatsAccrued)
            now.toPay = toKopecks(now.accrued);
        now.interestRest = toKopecks(before.interestRest + now.accrued - now.toPay);
        before = now;
    }
}

void EvaluateExistingDebt(LoanSeries &series)
{
    for (std::size_t period = 1; period < series.size(); ++period)
        series[period].balance = series[period - 1].balance - series[period].repaid;
}
