#pragma once

#include "base/periods/DateManager.h"

#include <QString>

#include <functional>

// A change that would drop what the user has entered says so first, in such sentences, and a "no" leaves everything as
// it was.

// Of the entries before and behind the periods that are kept; those are named by their ends. Empty: there are none.
// `where` these periods will be missing: "варианте".
QString lossOfPeriods(const TDateManager &periods, QDate firstKept, QDate lastKept,
    const std::function<bool(int period)> &hasEntries, const QString &where);
