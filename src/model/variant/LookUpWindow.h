#pragma once

#include "base/periods/DateManager.h"

// The display settings of a variant: which periods are shown, how many as one, and in which money unit. Not saved.
struct LookUpWindow {
    PeriodKind kind = PeriodKind::None; // length of a shown period; None: the variant's own
    int from = 1, to = 1; // periods of the variant
    double scale = 1; // one shown unit of money: 1, 1000 ...
    int scaleId = 0; // the same as a power of ten

    int ratio(PeriodKind own) const // periods of the variant in a shown one
    {
        return kind == PeriodKind::None || monthsPerPeriod(kind) < monthsPerPeriod(own)
            ? 1
            : monthsPerPeriod(kind) / monthsPerPeriod(own);
    }
    int count(PeriodKind own) const { return to - from < ratio(own) ? 1 : (to - from) / ratio(own) + 1; }
    // The same in a variant with other periods of the same length: what was shown stays, as far as it is still there.
    // Where the first or the last period was shown, the new first or last one is.
    LookUpWindow movedTo(const TDateManager &target, const TDateManager &source) const;
};
