#include "Agreement.h"

#include "base/periods/DayNumber.h"
#include "model/rows/VyrItem.h"

int periodOfDate(const TDateManager &periods, QDate date)
{
    const QDate planEnd = periods.GetDate(periods.lastIndex());
    if (date <= planEnd)
        return periods.GetPeriodIndex(date).value_or(0);
    const int months = monthsPerPeriod(periods.kind());
    const int periodsLeft = (monthsBetween(planEnd, date.addDays(-1)) + months) / months;
    return periods.lastIndex() + std::min(periodsLeft, TDateManager::MostPeriods); // the date may be damaged
}

PeriodRange AgreementTerm::in(const TDateManager &periods) const
{
    const PeriodRange whole = wholeIn(periods);
    return {whole.from, std::min(whole.to, periods.lastIndex())};
}

PeriodRange AgreementTerm::wholeIn(const TDateManager &periods) const
{
    return {std::clamp(periodOfDate(periods, start), 1, std::max(periods.lastIndex(), 1)), periodOfDate(periods, end)};
}

bool AgreementTerm::overlaps(const TDateManager &periods) const
{
    return start <= periods.GetMaxDate() && end > periods.GetDate(0);
}

void writeDate(TagWriter &writer, QDate date) { writer.WriteInteger(int(DayNumber::fromDate(date))); }

QDate readDate(TagReader &reader) { return DayNumber::toDate(reader.ReadInteger()); }

double readScale(TagReader &reader)
{
    const double scale = reader.ReadFloat();
    return scale >= 1 && scale <= Currency::scales().back().value ? scale : 1;
}

Fixed roundingOfEntries(const MoneyUnit &unit, PeriodRange periods)
{
    const double lastDigit = unit.scale >= 10 ? unit.scale / 1000 : 0.01;
    return Fixed::fromReal(lastDigit / 2 * (periods.to - periods.from + 1)).value_or(Fixed());
}

int lastPeriodBefore(const TDateManager &source, const TDateManager &target)
{
    const int period = std::min(periodOfDate(source, target.GetDate(0)), source.lastIndex());
    return source.GetDate(period) > target.GetDate(0) ? std::max(period - 1, 0) : period;
}

void regroupColumn(const TVyrItem &source, TVyrItem &target, int column)
{
    const TDateManager &sourcePeriods = source.variant()->periods(), &targetPeriods = target.variant()->periods();
    for (int period : PeriodRange{1, source.lastPeriod()}) {
        const int place = targetPeriods.GetPeriodIndex(sourcePeriods.GetDate(period)).value_or(0);
        if (place > 0)
            target.store(place, column, target.value(place, column) + source.value(period, column));
    }
}
