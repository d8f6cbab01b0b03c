#include "VariantPeriods.h"

using namespace Qt::StringLiterals;

VariantPeriods VariantPeriods::usual(PeriodKind kind, bool isFact, QDate today)
{
    const QDate thisYear(today.year(), 1, 1);
    if (!isFact)
        return {kind, thisYear, thisYear.addYears(1)};
    const QDate lastOver = startOfPeriod(kind, today).addMonths(-monthsPerPeriod(kind));
    return {kind, thisYear.addYears(kind == PeriodKind::Year ? -2 : -1), lastOver};
}

VariantPeriods VariantPeriods::of(const ProjectCreateStruct &params)
{
    const int months = monthsPerPeriod(params.TimeType);
    return {params.TimeType, params.FromTime.addMonths(-months), params.ToTime.addMonths(-months)};
}

void VariantPeriods::store(ProjectCreateStruct &params) const
{
    params.TimeType = kind;
    params.FromTime = first.addMonths(monthsPerPeriod(kind));
    params.ToTime = last.addMonths(monthsPerPeriod(kind));
}

QString VariantPeriods::problem(bool isFact) const
{
    const int months = monthsBetween(first, last);
    if (months < 0)
        return u"Период заканчивается раньше, чем начинается."_s;
    if (months == 0 && !isFact)
        return u"Плановый вариант должен охватывать не меньше двух периодов."_s;
    if (months / monthsPerPeriod(kind) >= TDateManager::MostPeriods)
        return u"В варианте может быть не больше %1 периодов."_s.arg(TDateManager::MostPeriods);
    return {};
}
