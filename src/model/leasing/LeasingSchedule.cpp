#include "LeasingSchedule.h"

#include "LeasingPropertyTax.h"

#include "base/money/Percent.h"

namespace {

constexpr Fixed WholePercent = Fixed::whole(100);

void EvaluateAutomaticNorm(LeasingSeries &series)
{
    for (int period : series.term)
        series[period].norm = automaticNorm(series.term, period);
}

// Straight-line, and never more than the object is still worth.
void EvaluateDepreciation(LeasingSeries &series, Fixed cost)
{
    Fixed residual = cost;
    for (int period : series.term) {
        LeasingPeriod &now = series[period];
        now.cost = cost;
        now.depreciation = std::max(std::min(percentOf(cost, now.norm), residual), Fixed());
        now.startValue = residual;
        residual = residual - now.depreciation;
        now.endValue = residual;
        now.averageValue = (now.startValue + now.endValue) / Fixed::whole(2);
    }
}

void EvaluateCreditRest(LeasingSeries &series, Fixed credit)
{
    Fixed rest = credit;
    for (int period : series.term) {
        LeasingPeriod &now = series[period];
        now.creditRest = rest;
        now.creditReturn = std::max(std::min(now.creditReturn, rest), Fixed());
        rest = rest - now.creditReturn;
    }
}

Fixed EvaluateCreditFee(const LeasingPeriod &now, CreditFeeMethod method)
{
    if (method == CreditFeeMethod::CreditRest)
        return percentOf(now.creditRest, now.creditRate);
    const long double factor = now.borrowedShare.toReal() / 100 * now.creditRate.toReal() / 100;
    return Fixed::nearest(static_cast<long double>(now.averageValue.raw()) * factor);
}

Fixed EvaluateCommission(const LeasingPeriod &now, CommissionMethod method)
{
    switch (method) {
    case CommissionMethod::AverageValue: return percentOf(now.averageValue, now.commissionRate);
    case CommissionMethod::EndValue: return percentOf(now.endValue, now.commissionRate);
    default: return percentOf(now.cost, now.commissionRate);
    }
}

void EvaluateAccruedPayments(LeasingSeries &series, const LeasingTerms &terms)
{
    for (int period : series.term) {
        LeasingPeriod &now = series[period];
        now.creditFee = EvaluateCreditFee(now, terms.creditFee);
        now.commission = EvaluateCommission(now, terms.commission);
        now.accrued = now.depreciation + now.creditFee + now.commission + now.services;
        if (terms.propertyTax)
            now.accrued += now.propertyTax;
    }
}

void EvaluateVat(LeasingSeries &series)
{
    const Fixed rate = series.value(series.term.from, &LeasingPeriod::vatRate);
    for (int period : series.term) {
        LeasingPeriod &now = series[period];
        now.vatRate = rate;
        now.vat = percentOf(now.toPay, rate);
        if (!now.vatTyped)
            now.vatToPay = now.vat;
        now.withVat = now.toPay + now.vatToPay;
    }
}

} // namespace

Fixed LeasingSeries::sum(PeriodRange periods, Fixed LeasingPeriod::*field) const
{
    Fixed total;
    for (int period : periods)
        total += value(period, field);
    return total;
}

Fixed automaticNorm(PeriodRange term, int period)
{
    const int others = term.to - term.from;
    const Fixed norm = WholePercent / Fixed::whole(others + 1);
    return period < term.to ? norm : WholePercent - norm * Fixed::whole(others);
}

void runLeasing(LeasingSeries &series, const LeasingTerms &terms, const TDateManager &calendar)
{
    if (!terms.manualNorm)
        EvaluateAutomaticNorm(series);
    EvaluateDepreciation(series, terms.cost);
    EvaluateCreditRest(series, terms.credit);
    evaluateLeasingPropertyTax(series, terms, calendar);
    EvaluateAccruedPayments(series, terms);
    EvaluateVat(series);
}
