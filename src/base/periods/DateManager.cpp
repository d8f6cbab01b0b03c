#include "DateManager.h"

#include <algorithm>
#include <ranges>

namespace {

QString boundText(QDate date) { return date.toString(QStringLiteral("dd.MM.yyyy")); }

} // namespace

QDate startOfPeriod(PeriodKind kind, QDate date)
{
    const int months = monthsPerPeriod(kind);
    return QDate(date.year(), (date.month() - 1) / months * months + 1, 1);
}

void TDateManager::Setup(PeriodKind kind, QDate first, QDate last)
{
    TDateManager built; // after a failure this one is as before
    built.SetMinDate(first);
    built.SetMaxDate(last);
    built.Build(kind);
    *this = std::move(built);
}

void TDateManager::SetMinDate(QDate date)
{
    if (std::ranges::any_of(m_dates | std::views::drop(1), [date](QDate entry) { return entry < date; }))
        throw EDateOutOfRange(QStringLiteral("Невозможно установить новое значение минимума. \n"
                                             "В списке содержатся значения меньше, чем %1.")
                .arg(boundText(date)));
    m_min = date;
    m_max = std::max(m_max, date);
}

void TDateManager::SetMaxDate(QDate date)
{
    if (std::ranges::any_of(m_dates, [date](QDate entry) { return entry > date; }))
        throw EDateOutOfRange(QStringLiteral("Невозможно установить новое значение максимума. \n"
                                             "В списке содержатся значения больше, чем %1.")
                .arg(boundText(date)));
    m_max = date;
    m_min = std::min(m_min, date);
}

void TDateManager::Build(PeriodKind kind)
{
    if (kind == PeriodKind::None || kind > PeriodKind::Month || !m_min.isValid() || !m_max.isValid())
        throw EDateOutOfRange(QStringLiteral("Некорректный период"));
    const int months = monthsPerPeriod(kind);
    std::vector<QDate> dates;
    for (QDate date = startOfPeriod(kind, m_min).addMonths(-months); date <= m_max; date = date.addMonths(months)) {
        if (dates.size() > MostPeriods)
            throw EDateOutOfRange(QStringLiteral("Некорректный период"));
        dates.push_back(date);
    }
    m_kind = kind;
    m_dates = std::move(dates);
    m_min = GetDate(1);
    m_max = m_dates.back();
}

QDate TDateManager::checked(QDate date) const
{
    if (m_min != m_max && (date < m_min || date > m_max))
        throw EDateOutOfRange(
            QStringLiteral("Значение должно лежать в диапазоне от %1 до %2.").arg(boundText(m_min), boundText(m_max)));
    return date;
}

void TDateManager::Put(int index, QDate date) { m_dates.at(std::size_t(index)) = checked(date); }

void TDateManager::Insert(int index, QDate date) { ListEdits::insert(m_dates, index, checked(date)); }

int TDateManager::Add(QDate date)
{
    Insert(lastIndex() + 1, date);
    return lastIndex();
}

void TDateManager::AddList(const TDateManager &source)
{
    for (QDate date : std::vector(source.m_dates)) // a copy: the source may be this list
        Add(date);
}

QDate TDateManager::Items(int index) const
{
    if (index < -1 || index > lastIndex() || m_dates.empty())
        throw EDateOutOfRange(QStringLiteral("Индекс даты %1 выходит за допустимый диапазон!").arg(index));
    return GetDate(index);
}

QDate TDateManager::GetDate(int index) const
{
    const int nearest = std::clamp(index, 0, lastIndex());
    return m_dates.at(std::size_t(nearest)).addMonths((index - nearest) * monthsPerPeriod(m_kind));
}

std::optional<int> TDateManager::IndexOf(QDate date) const
{
    if (const ListEdits::Place place = Find(date); place.found)
        return place.index;
    if (const auto found = std::ranges::find(m_dates, date); found != m_dates.end()) // the entries are out of order
        return int(found - m_dates.begin());
    if (!m_dates.empty() && date == GetDate(-1))
        return -1;
    return std::nullopt;
}

std::optional<int> TDateManager::IndexOfDate(QDate date) const
{
    if (m_dates.empty() || m_kind == PeriodKind::None || date <= m_dates.back())
        return IndexOf(date);
    const int index = lastIndex() + monthsBetween(m_dates.back(), date) / monthsPerPeriod(m_kind);
    return GetDate(index) == date ? std::optional(index) : std::nullopt;
}

std::optional<int> TDateManager::GetPeriodIndex(QDate date) const
{
    if (m_dates.empty() || date < m_dates.front() || date > m_dates.back())
        return std::nullopt;
    return Find(date).index;
}

int TDateManager::GetYearStartIndex(QDate end) const
{
    return IndexOf(QDate(end.addMonths(-1).year(), 1, 1)).value_or(0) + 1;
}
