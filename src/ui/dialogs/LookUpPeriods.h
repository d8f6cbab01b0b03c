#pragma once

#include "base/periods/DateManager.h"

#include <QString>

#include <vector>

// A period that windows can show: one of the variant's own, or several that make up a quarter or a year.
struct ShownPeriod {
    int last; // number of the variant's period with which it ends; behind its last one when the variant ends within
    QString caption;
};

std::vector<ShownPeriod> shownPeriods(const TDateManager &periods, PeriodKind kind);
