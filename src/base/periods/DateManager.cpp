#include "DateManager.h"

#include <algorithm>

QDate startOfPeriod(PeriodKind kind, QDate date)
{
    const int months = monthsPerPeriod(kind);
    return QDate(date.year(), (date.month() - 1) / months * months + 1, 1);
}

void TDateManager::Setup(PeriodKind kind, QDate first, QDate last)
{
    if (kind == PeriodKind::None || kind > PeriodKind::Month || !first.isValid() || !last.isValid())
        throw EDateOutOfRange(QStringLiteral("Некорректный период"));
    const int months = monthsPerPeriod(kind);
    std::vector<QDate> dates;
    for (QDate date = startOfPeriod(kind, std::min(first, last)).addMonths(-months); date <= last;
        date = date.addMonths(months)) {
        if (dates.size() > MostPeriods)
            throw EDateOutOfRange(QStringLiteral("Некорректный период"));
        dates.push_back(date);
    }
    m_kind = kind;
    m_dates = std::move(dates);
}

QDate TDateManager::GetDate(int index) const
{
    const int nearest = std::clamp(index, 0, lastIndex());
    return m_dates.at(std::size_t(nearest)).addMonths((index - nearest) * monthsPerPeriod(m_kind));
}

std::optional<int> TDateManager::IndexOf(QDate date) const
{
    const auto found = std::lower_bound(m_dates.begin(), m_dates.end(), date);
    if (found != m_dates.end() && *found == date)
        return int(found - m_dates.begin());
    if (!m_dates.empty() && date == GetDate(-1))
        return -1;
    return std::nullopt;
}

std::optional<int> TDateManager::IndexOfDate(QDate date) const
{
    if (m_dates.empty() || date <= GetMaxDate())
        return IndexOf(date);
    const int index = lastIndex() + monthsBetween(GetMaxDate(), date) / monthsPerPeriod(m_kind);
    return GetDate(index) == date ? std::optional(index) : std::nullopt;
}

std::optional<int> TDateManager::GetPeriodIndex(QDate date) const
{
    if (m_dates.empty() || date < m_dates.front() || date > m_dates.back())
        return std::nullopt;
    return int(std::lower_bound(m_dates.begin(), m_dates.end(), date) - m_dates.begin());
}

int TDateManager::GetYearStartIndex(QDate end) const
{
    return IndexOf(QDate(end.addMonths(-1).year(), 1, 1)).value_or(0) + 1;
}
