#pragma once

#include "model/objects/VyrItem.h"

// What the law sets for a row in a period, as the row keeps it; nothing if it leaves that row alone.
using LawfulValue = std::optional<Fixed> (*)(const TVyrItem &row, int period);

// For a plan that is made longer. An added period takes the lawful value of its own year where the nearest period of
// the source had that of its year; else it goes on with what was typed there. Periods that end before `earliest` stay.
void continueOverAddedPeriods(
    const TVyrItem &source, TVyrItem &target, int code, LawfulValue lawful = nullptr, QDate earliest = {});
