#pragma once

#include "EcoCode.h"

#include "model/rows/VyrItem.h"

// The rows below a total are its branches and its addends. Deleted ones never count.

inline bool hasRowsBelow(const TVyrItem &total) { return !total.branches().empty() || !total.addends().empty(); }

template<class Visit> void forRowsBelow(const TVyrItem &total, Visit visit)
{
    for (TVyrItem *branch : total.branches()) {
        if (!branch->IsDeleted())
            visit(*branch);
    }
    for (const Addend &addend : total.addends()) {
        if (!addend.row->IsDeleted())
            visit(*addend.row);
    }
}

template<class Value> Fixed sumBelow(const TVyrItem &total, Value valueOf)
{
    Fixed sum;
    forRowsBelow(total, [&](const TVyrItem &row) { sum += valueOf(row); });
    return sum;
}

inline Fixed sumBelow(const TVyrItem &total, int period, int code)
{
    return sumBelow(total, [=](const TVyrItem &row) { return row.GetData(period, code); });
}

// A sum for each period, to which whole columns are added. That is much faster than asking all rows period by period.
class ColumnSum {
public:
    explicit ColumnSum(PeriodRange periods) : m_periods(periods), m_sums(std::size_t(std::max(periods.to + 1, 0))) { }

    PeriodRange periods() const { return m_periods; }
    void add(const TVyrItem &row, int column);
    void addData(const TVyrItem &row, int code); // what it answers period by period: for values without a column
    void addIn(int period, Fixed amount) { m_sums[std::size_t(period)] += amount; }

    std::span<const Fixed> values() const { return m_sums; } // from period 0 on
    Fixed operator()(int period) const { return m_sums[std::size_t(period)]; }
    void storeIn(TVyrItem &total, int column) const { total.storeEach(m_periods, column, std::cref(*this)); }

private:
    PeriodRange m_periods;
    std::vector<Fixed> m_sums;
};

// Instead of those it had; null ones are left out.
void setAddends(TVyrItem &total, std::initializer_list<TVyrItem *> rows);

// One column of a total, named by a code of its class's table.
struct SumColumn {
    int source; // the code that the rows below are asked for
    int target = source;
    int per = -1; // for a price: it is the total's own `source` divided by this code; list it after those two
};
enum class Sign { Plus, ByFlag }; // ByFlag: rows marked Subtracted are subtracted
enum class Unit { Common, Mixed }; // Mixed: quantities do not add up, so they and the prices become 0

inline constexpr SumColumn tripleSums[] = {
    {EcoCode::Sum},
    {EcoCode::Quantity},
    {.source = EcoCode::Sum, .target = EcoCode::Price, .per = EcoCode::Quantity},
};

// Stores the sums; it evaluates nothing. Period 0 counts in the columns that have one: the opening stocks.
void sumChildren(TVyrItem &total, PeriodRange periods, std::span<const SumColumn> columns, Sign sign = Sign::Plus,
    Unit unit = Unit::Common);
Unit unitOf(const TVyrItem &total); // by its flag CommonUnit
