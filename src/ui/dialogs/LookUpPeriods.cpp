#include "LookUpPeriods.h"

#include "base/periods/PeriodCaption.h"

std::vector<ShownPeriod> shownPeriods(const TDateManager &periods, PeriodKind kind)
{
    std::vector<ShownPeriod> shown;
    const int months = monthsPerPeriod(kind);
    for (int period = 1; months > 0; ++period) {
        const QDate end = periods.GetDate(period);
        if ((end.month() - 1) % months == 0)
            shown.push_back({period, PeriodCaption(kind, end)});
        if (period >= periods.lastIndex() && !shown.empty() && shown.back().last >= periods.lastIndex())
            break;
    }
    return shown;
}
