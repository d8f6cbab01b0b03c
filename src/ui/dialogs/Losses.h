#pragma once

#include "base/periods/DateManager.h"

#include <QStringList>

#include <functional>
#include <vector>

class IShell;
class TProject;
class TVyrItem;

// A change that would drop what the user has entered says so first, in such sentences, and a "no" leaves everything as
// it was. Empty sentences stand for nothing to lose.
bool mayLose(IShell &shell, QStringList losses); // asks only if there are any

// Of all that is entered in a row and those below it.
QString lossOfRow(const TVyrItem &row);
bool holdsAny(const TVyrItem &row, std::initializer_list<int> codes); // in any period

// Whether the action would put other numbers in place of some in these rows or below. It runs, and is taken back.
bool replacesEntries(TProject &project, const std::vector<TVyrItem *> &rows, const std::function<void()> &action);

// Of the entries before and behind the periods that are kept; those are named by their ends. Empty: there are none.
// `where` these periods will be missing: "варианте".
QString lossOfPeriods(const TDateManager &periods, QDate firstKept, QDate lastKept,
    const std::function<bool(int period)> &hasEntries, const QString &where);
