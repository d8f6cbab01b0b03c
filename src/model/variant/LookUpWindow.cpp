#include "LookUpWindow.h"

LookUpWindow LookUpWindow::movedTo(const TDateManager &target, const TDateManager &source) const
{
    const int months = monthsPerPeriod(kind == PeriodKind::None ? source.kind() : kind);
    // A shown period has the number of the last one that it holds, even if the variant ends before.
    const auto shownWith = [months](const TDateManager &periods, int period) {
        while ((periods.GetDate(period).month() - 1) % months != 0)
            ++period;
        return period;
    };
    const int first = shownWith(target, 1), last = shownWith(target, target.lastIndex());
    const auto placeOf = [&](int period) {
        const int shift = monthsBetween(target.GetDate(0), source.GetDate(0)) / monthsPerPeriod(source.kind());
        return period + shift;
    };
    LookUpWindow window = *this;
    window.from = from <= shownWith(source, 1) ? first : std::max(placeOf(from), first);
    window.to = to >= source.lastIndex() ? last : std::min(placeOf(to), last);
    if (window.from > window.to)
        window.from = first, window.to = last;
    return window;
}
