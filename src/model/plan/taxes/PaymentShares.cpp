#include "PaymentShares.h"

#include "model/economy/CalendarPoints.h"

#include <algorithm>

namespace {

constexpr double WholeShare = 100;

// A part is paid at once, the rest in the next period.
PaymentShares paidInTwoSteps(double atOnce, int period)
{
    return {.atOnce = atOnce, .later = WholeShare - atOnce, .repaid = period > 1 ? WholeShare : 0};
}

// Nothing is accrued between the closing dates, so those periods have no shares.
PaymentShares paidAfterClosing(bool closes, bool isDue, int period)
{
    return {.later = closes ? WholeShare : 0, .repaid = isDue && period > 1 ? WholeShare : 0};
}

double shareBeforeLastMonth(PeriodKind kind)
{
    switch (kind) {
    case PeriodKind::Year: return 91.6667;
    case PeriodKind::Quarter: return 66.6667;
    default: return 0;
    }
}

bool isHalfYearTaxDue(PeriodKind kind, QDate end)
{
    constexpr int AfterMarch = 4, AfterJuly = 8, AfterThirdQuarter = 10;
    return end.month() == AfterMarch || end.month() == (kind == PeriodKind::Month ? AfterJuly : AfterThirdQuarter);
}

} // namespace

bool PaymentShares::coverAccrual() const
{
    constexpr Fixed Least = Fixed::fromRaw(99'9980), Most = Fixed::fromRaw(100'0010);
    Fixed sum;
    for (double share : {atOnce, fromAdvance, later})
        sum += Fixed::fromReal(share).value_or(Fixed());
    return sum >= Least && sum <= Most;
}

Fixed amountOfPercent(Fixed amount, double share)
{
    return Fixed::fromReal(amount.toReal() * share / WholeShare).value_or(Fixed());
}

double percentOfAmount(Fixed part, Fixed amount)
{
    return amount == Fixed() ? 0 : double(part.toReal() / amount.toReal() * WholeShare);
}

PaymentShares presetShares(PaymentPreset preset, const TDateManager &periods, int period)
{
    const PeriodKind kind = periods.kind();
    const QDate end = periods.GetDate(period);
    switch (preset) {
    case PaymentPreset::SamePeriod: break;
    case PaymentPreset::NextMonth: return paidInTwoSteps(shareBeforeLastMonth(kind), period);
    case PaymentPreset::NextQuarter:
        if (kind == PeriodKind::Month)
            return paidAfterClosing(closesQuarter(end), closesQuarter(periods.GetDate(period - 1)), period);
        return paidInTwoSteps(kind == PeriodKind::Year ? 75 : 0, period);
    case PaymentPreset::AfterHalfYear:
        if (kind == PeriodKind::Year)
            return paidInTwoSteps(50, period);
        return paidAfterClosing(closesHalfYear(end), isHalfYearTaxDue(kind, end), period);
    }
    return {.atOnce = WholeShare};
}

Fixed payablesAfter(Fixed payablesBefore, Fixed repayment, Fixed leftForLater)
{
    return std::max(payablesBefore - repayment, Fixed()) + leftForLater;
}
