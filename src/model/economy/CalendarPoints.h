#pragma once

#include "base/periods/DateManager.h"

// Where a period stands in the tax year. A period is given by its end, the first day after it.

inline bool closesQuarter(QDate end) { return end.month() % 3 == 1; }
inline bool closesHalfYear(QDate end) { return end.month() % 6 == 1; }
inline bool closesYear(QDate end) { return end.month() == 1; }

inline int yearOfPeriod(const TDateManager &periods, int period) { return periods.GetDate(period - 1).year(); }

constexpr int periodsPerYear(PeriodKind kind) { return kind == PeriodKind::None ? 0 : 12 / monthsPerPeriod(kind); }

// By the calendar alone. What the reports of a variant count is another question: ReportYears.h.
inline bool startsYear(const TDateManager &periods, int period)
{
    return periods.kind() == PeriodKind::Year || closesYear(periods.GetDate(period - 1));
}

// How many periods of its first year lie before the start of a variant.
inline int periodsBeforeStart(const TDateManager &periods)
{
    return (periods.GetDate(0).month() - 1) / monthsPerPeriod(periods.kind());
}
