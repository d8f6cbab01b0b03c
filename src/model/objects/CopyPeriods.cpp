#include "CopyPeriods.h"

#include "VyrItem.h"

namespace {

struct SamePeriod {
    int source, target;
};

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

} // namespace

void copyPeriods(const TVyrItem &source, TVyrItem &target)
{
    if (!source.variant() || !target.variant())
        return;
    const UpdateLock lock(target);
    const std::vector<SamePeriod> periods = samePeriods(source, target);
    for (const ValueColumn &column : target.rowClass().columns) {
        const ValueColumn *const known = source.columnOf(column.code);
        if (!known || !column.stored || known->real != column.real)
            continue;
        for (const SamePeriod &same : periods)
            target.store(same.target, column.column, source.value(same.source, known->column));
    }
}
