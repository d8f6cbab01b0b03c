#include "CopyPeriods.h"

#include "VyrItem.h"

std::vector<SamePeriod> samePeriods(const TVyrItem &source, const TVyrItem &target)
{
    std::vector<SamePeriod> same;
    const TDateManager &periods = target.variant()->periods();
    for (int period = 0; period <= target.lastPeriod(); ++period) {
        const std::optional<int> found = source.variant()->periods().IndexOf(periods.GetDate(period));
        if (found && *found >= 0 && *found <= source.lastPeriod())
            same.push_back({*found, period});
    }
    return same;
}

PeriodRange addedPeriods(const TVyrItem &source, const TVyrItem &target)
{
    const std::vector<SamePeriod> same = samePeriods(source, target);
    const bool goesOn = !same.empty() && same.back().source == source.lastPeriod();
    return {(goesOn ? same.back().target : target.lastPeriod()) + 1, target.lastPeriod()};
}

int laterStart(const VariantContext &source, const VariantContext &target)
{
    const TDateManager &periods = source.periods();
    const QDate start = target.periods().GetDate(0);
    return start > periods.GetMaxDate() ? periods.lastIndex() : std::max(periods.IndexOf(start).value_or(0), 0);
}

// So have rates and statements, but theirs belong to their date.
bool isStock(const ValueColumn &column)
{
    return column.firstPeriod == 0 && (column.role == Role::Quantity || column.role == Role::Sum);
}

namespace {

void copyValues(const TVyrItem &source, TVyrItem &target, std::span<const SamePeriod> periods)
{
    const UpdateLock lock(target);
    for (const ValueColumn &column : target.rowClass().columns) {
        const ValueColumn *const known = source.columnOf(column.code);
        if (!known || !column.stored || known->real != column.real)
            continue;
        for (const SamePeriod &same : periods) {
            // The price of what was there at the start is another than that of what was bought or sold in a period.
            const bool isOtherPrice = known->role == Role::Price && (same.source == 0) != (same.target == 0);
            if (same.source >= known->firstPeriod && !isOtherPrice) // else the target keeps what a new row has
                target.store(same.target, column.column, source.value(same.source, known->column));
        }
    }
}

// Nothing has moved before the source begins, nor since it has ended.
void carryStocksToOtherStart(const TVyrItem &source, TVyrItem &target)
{
    const UpdateLock lock(target);
    for (const ValueColumn &column : target.rowClass().columns) {
        const ValueColumn *const known = source.columnOf(column.code);
        if (!known || !column.stored || !isStock(column))
            continue;
        const TDateManager &periods = target.variant()->periods();
        const QDate start = source.variant()->periods().GetDate(0);
        for (int period = 0; period <= target.lastPeriod() && periods.GetDate(period) < start; ++period)
            target.store(period, column.column, source.value(0, known->column));
        if (periods.GetDate(0) > source.variant()->periods().GetMaxDate())
            target.store(0, column.column, source.value(source.lastPeriod(), known->column));
    }
}

// Neither a shortage nor a negative rest of rounding is a stock that a later variant could open with.
void dropOpeningShortage(TVyrItem &row)
{
    const auto columns = row.rowClass().columns;
    if (std::ranges::none_of(columns, isStock))
        return;
    const UpdateLock lock(row);
    for (const ValueColumn &column : columns) {
        if (column.firstPeriod == 0 && !column.real && row.value(0, column.column) < Fixed())
            row.store(0, column.column, Fixed());
    }
}

} // namespace

void copyPeriods(const TVyrItem &source, TVyrItem &target)
{
    if (!source.variant() || !target.variant())
        return;
    copyValues(source, target, samePeriods(source, target));
    carryStocksToOtherStart(source, target);
    if (laterStart(*source.variant(), *target.variant()) > 0)
        dropOpeningShortage(target);
}

void copyPeriods(const TVyrItem &source, TVyrItem &target, std::span<const QDate> dates)
{
    if (!source.variant() || !target.variant())
        return;
    std::vector<SamePeriod> periods = samePeriods(source, target);
    std::erase_if(periods, [&](const SamePeriod &same) {
        return std::find(dates.begin(), dates.end(), target.variant()->periods().GetDate(same.target)) == dates.end();
    });
    copyValues(source, target, periods);
}
