#include "FinCalendar.h"

#include "DayNumber.h"

#include <algorithm>

QDate TFinCalendar::GetDate(int index) const { return DayNumber::toDate(m_dates[index]); }

int TFinCalendar::IndexOfDate(QDate date) const
{
    return int(std::upper_bound(m_dates.begin(), m_dates.end(), int(DayNumber::fromDate(date))) - m_dates.begin()) - 1;
}

int TFinCalendar::GetValue(QDate date) const
{
    const int index = IndexOfDate(date);
    if (index < 0 || index >= Values.Count())
        throw EOutOfRange(QStringLiteral("List index out of bounds (%1)").arg(index));
    return Values[index];
}

void TFinCalendar::Add(QDate start)
{
    m_dates.Sorted = true;
    m_dates.Add(int(DayNumber::fromDate(start)));
}

void TFinCalendar::LoadFromStream(TagReader &reader)
{
    TIntegerList dates;
    dates.LoadFromStream(reader);
    if (!std::is_sorted(dates.begin(), dates.end()))
        throw EReadError();
    m_dates = std::move(dates);
}
