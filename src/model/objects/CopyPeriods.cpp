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

namespace {

void copyValues(const TVyrItem &source, TVyrItem &target, std::span<const SamePeriod> periods)
{
    const UpdateLock lock(target);
    for (const ValueColumn &column : target.rowClass().columns) {
        const ValueColumn *const known = source.columnOf(column.code);
        if (!known || !column.stored || known->real != column.real)
            continue;
        for (const SamePeriod &same : periods) {
            if (same.source >= known->firstPeriod) // else the target keeps what a new row has
                target.store(same.target, column.column, source.value(same.source, known->column));
        }
    }
}

} // namespace

void copyPeriods(const TVyrItem &source, TVyrItem &target)
{
    if (source.variant() && target.variant())
        copyValues(source, target, samePeriods(source, target));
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
