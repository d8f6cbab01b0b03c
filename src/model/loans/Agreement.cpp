#include "Agreement.h"

#include "base/periods/DayNumber.h"
#include "model/rows/VyrItem.h"

int periodOfDate(const TDateManager &periods, QDate date)
{
    return periods.GetPeriodIndex(date).value_or(date > periods.GetMaxDate() ? periods.lastIndex() : 0);
}

PeriodRange AgreementTerm::in(const TDateManager &periods) const
{
    return {std::max(periodOfDate(periods, start), 1), periodOfDate(periods, end)};
}

bool AgreementTerm::overlaps(const TDateManager &periods) const
{
    return start <= periods.GetMaxDate() && end > periods.GetDate(0);
}

AgreementTerm AgreementTerm::cutTo(const TDateManager &periods) const
{
    return {start, std::min(end, periods.GetMaxDate())};
}

void writeDate(TagWriter &writer, QDate date) { writer.WriteInteger(int(DayNumber::fromDate(date))); }

QDate readDate(TagReader &reader) { return DayNumber::toDate(reader.ReadInteger()); }

double readScale(TagReader &reader)
{
    const double scale = reader.ReadFloat();
    return scale >= 1 && scale <= Currency::scales().back().value ? scale : 1;
}

int lastPeriodBefore(const TDateManager &source, const TDateManager &target)
{
    const int period = periodOfDate(source, target.GetDate(0));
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
