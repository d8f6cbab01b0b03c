#include "ContinuedRates.h"

void continueOverAddedPeriods(const TVyrItem &source, TVyrItem &target, int code, LawfulValue lawful, QDate earliest)
{
    const TDateManager &known = source.variant()->periods(), &periods = target.variant()->periods();
    for (int period = 1; period <= target.lastPeriod(); ++period) {
        const QDate end = periods.GetDate(period);
        if (end < earliest || known.IndexOf(end).value_or(0) > 0)
            continue;
        const int nearest = known.GetPeriodIndex(std::clamp(end, known.GetMinDate(), known.GetMaxDate())).value_or(1);
        const Fixed value = source.GetData(nearest, code);
        const bool isLawful = lawful && lawful(source, nearest) == value;
        target.SetData(period, code, isLawful ? lawful(target, period).value_or(value) : value);
    }
}
