#pragma once

#include "model/rows/VyrItem.h"

// The rate that the law sets for a tax in a period, as its row keeps it; nothing if there is none.
std::optional<Fixed> lawfulRate(const TVyrItem &tax, int period);
void fillLawfulRates(TVyrItem &tax);

// Of a figure that is no tax, such as the rate for oil.
std::optional<Fixed> lawfulAmount(const TVyrItem &row, int period);
bool hasLawfulAmount(const TVyrItem &row); // in any planned period

// What the law sets for a row in a period.
using LawfulValue = std::optional<Fixed> (*)(const TVyrItem &row, int period);

// For a plan that is made longer. An added period takes the lawful value of its own year where the nearest period of
// the source had that of its year; else it goes on with what was typed there. Periods that end before `earliest` stay.
void continueOverAddedPeriods(
    const TVyrItem &source, TVyrItem &target, int code, LawfulValue lawful = nullptr, QDate earliest = {});
void continueRates(const TVyrItem &source, TVyrItem &target); // of a tax
