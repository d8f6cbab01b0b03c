#pragma once

#include "base/money/Fixed.h"
#include "base/periods/DateManager.h"
#include "model/rows/PeriodRange.h"

#include <map>

// The periods of an agreement in which an amount or a rate was typed. In all others it follows what the agreement
// gives.
class TypedPeriods {
public:
    bool contains(int period) const { return m_periods.contains(period); }
    bool isNew(int period) const { return contains(period) && m_periods.at(period) == New; }
    bool empty() const { return m_periods.empty(); }
    void clear() { m_periods.clear(); }

    void enter(int period) { m_periods[period] = New; }
    // To be called after each calculation. An entry that repeats what is given anyway is none, but it stays one when
    // the two agree later: a typed 0 must outlive the time in which nothing is owed.
    template<class Repeats> void settle(PeriodRange term, Repeats repeats)
    {
        for (auto typed = m_periods.begin(); typed != m_periods.end();) {
            const bool isSettled = std::exchange(typed->second, Settled) == Settled;
            const bool counts = term.contains(typed->first) && (isSettled || !repeats(typed->first));
            typed = counts ? std::next(typed) : m_periods.erase(typed);
        }
    }

    // Into a plan with other periods: what was typed for a quarter holds for its months, and the other way round.
    void copyTo(TypedPeriods &copy, const TDateManager &own, const TDateManager &other) const;

    // Files have no place for marks, but the value of period 0 has no meaning of its own: each of its bits stands for a
    // period. Later ones are known by an amount that differs from what is given.
    Fixed asValue() const;
    void read(Fixed value, PeriodRange periods); // all count as entered, so that the next calculation settles them

private:
    static constexpr int MostBits = 62;

    enum State { New, Read, Settled }; // Read: from a file, which may not tell whether it was typed
    std::map<int, State> m_periods;
};
