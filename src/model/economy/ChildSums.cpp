#include "ChildSums.h"

#include "model/names/EcoFlag.h"

void ColumnSum::add(const TVyrItem &row, int column)
{
    if (row.isBlank(column))
        return;
    const std::span<const Fixed> values = row.values(column);
    const std::span<Fixed> sums = m_sums;
    for (int period : m_periods)
        sums[std::size_t(period)] += values[std::size_t(period)];
}

void ColumnSum::addData(const TVyrItem &row, int code)
{
    for (int period : m_periods)
        addIn(period, row.GetData(period, code));
}

void setAddends(TVyrItem &total, std::initializer_list<TVyrItem *> rows)
{
    total.giveBackAddends();
    for (TVyrItem *row : rows) {
        if (row)
            total.borrow(*row);
    }
}

Unit unitOf(const TVyrItem &total) { return total.HasEcoFlag(EcoFlag::CommonUnit) ? Unit::Common : Unit::Mixed; }

void sumChildren(TVyrItem &total, PeriodRange periods, std::span<const SumColumn> columns, Sign sign, Unit unit)
{
    std::vector<const TVyrItem *> added, subtracted;
    forRowsBelow(total, [&](const TVyrItem &row) {
        (sign == Sign::ByFlag && row.HasEcoFlag(EcoFlag::Subtracted) ? subtracted : added).push_back(&row);
    });
    const auto sumOf = [](const std::vector<const TVyrItem *> &rows, int period, int code) {
        Fixed sum;
        for (const TVyrItem *row : rows)
            sum += row->GetData(period, code);
        return sum;
    };
    for (const SumColumn &column : columns) {
        const ValueColumn &target = *total.columnOf(column.target);
        const bool isPrice = column.per >= 0;
        const bool isMeaningless = unit == Unit::Mixed && (isPrice || target.role == Role::Quantity);
        for (int period : PeriodRange{std::max(periods.from, target.firstPeriod), periods.to}) {
            Fixed value;
            if (isPrice && !isMeaningless)
                value = total.TVyrItem::GetData(period, column.source) / total.TVyrItem::GetData(period, column.per);
            else if (!isMeaningless)
                value = sumOf(added, period, column.source) - sumOf(subtracted, period, column.source);
            total.store(period, target.column, value);
        }
    }
}
