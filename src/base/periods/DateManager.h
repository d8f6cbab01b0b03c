#pragma once

#include "base/Error.h"
#include "base/ListEdits.h"

#include <QDate>

#include <optional>
#include <vector>

enum class PeriodKind : quint8 { None = 0, Year = 1, Quarter = 2, Month = 3 };

constexpr int monthsPerPeriod(PeriodKind kind)
{
    constexpr int months[] = {0, 12, 3, 1};
    return months[int(kind)];
}

inline int monthsBetween(QDate from, QDate to) { return (to.year() - from.year()) * 12 + to.month() - from.month(); }

QDate startOfPeriod(PeriodKind kind, QDate date); // the first day of the period that contains the date

class EDateOutOfRange : public Error {
public:
    using Error::Error;
};

// The periods of a variant. Entry p is the first day after period p; entry 0 is the opening moment.
class TDateManager {
public:
    static constexpr int MostPeriods = 1200; // a century of months; keeps a damaged date from exhausting memory

    // Builds the periods from the one that ends at `first` up to the last one that ends by `last`.
    void Setup(PeriodKind kind, QDate first, QDate last);

    // The steps of Setup. All throw EDateOutOfRange for a date on the wrong side of a bound; equal bounds are none.
    void SetMinDate(QDate date); // entry 0 may lie before it
    void SetMaxDate(QDate date);
    void Build(PeriodKind kind); // replaces the entries, and narrows the bounds to them

    // Edits of single entries, within the same bounds. They may leave the entries out of order until Sort is called.
    void Put(int index, QDate date); // in place of that entry
    void Insert(int index, QDate date);
    int Add(QDate date); // at the end; answers its index
    void AddList(const TDateManager &source);
    void Delete(int index) { ListEdits::erase(m_dates, index); }
    void Exchange(int first, int second) { ListEdits::exchange(m_dates, first, second); }
    void Move(int from, int to) { ListEdits::move(m_dates, from, to); }
    void Clear() { m_dates.clear(); }
    void Sort() { std::ranges::sort(m_dates); }
    ListEdits::Place Find(QDate date) const { return ListEdits::find(m_dates, date); } // among entries in order

    PeriodKind kind() const { return m_kind; }
    int lastIndex() const { return int(m_dates.size()) - 1; }
    QDate GetMinDate() const { return m_min; } // the end of the first period
    QDate GetMaxDate() const { return m_max; }

    QDate Items(int index) const; // throws unless it is an entry or -1
    QDate GetDate(int index) const; // also before the first and after the last entry
    std::optional<int> IndexOf(QDate date) const; // of an entry, or -1 for the one before the first
    std::optional<int> IndexOfDate(QDate date) const; // also after the last entry
    std::optional<int> GetPeriodIndex(QDate date) const; // the first entry that isn't before the day
    int GetYearStartIndex(QDate end) const; // the first period of the year in which one that ends then lies

private:
    QDate checked(QDate date) const;

    QDate m_min, m_max;
    PeriodKind m_kind = PeriodKind::None;
    std::vector<QDate> m_dates;
};
