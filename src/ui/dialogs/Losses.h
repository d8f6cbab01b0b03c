#pragma once

#include "base/periods/DateManager.h"

#include <QStringList>

#include <functional>
#include <vector>

class IShell;
class TProject;
class TVyrItem;

// A command that may take typed numbers away is tried on a copy of the variant first. If some would be gone or
// replaced, the user is asked; only after a yes the same command runs on the variant itself. That is why a command is
// given the variant, or the row, on which it shall work.
using VariantCommand = std::function<void(TProject &variant)>;
using RowCommand = std::function<void(TVyrItem &row)>;

VariantCommand onRow(const TVyrItem &row, RowCommand command);

// A row of which the command takes typed numbers away.
struct Loss {
    const TVyrItem *row; // of the variant itself
    bool isGone; // else another number would stand in their place
    bool isPart = false; // others stay
};

// Replaced numbers are a loss only in the rows that the command works out anew, and below them. Elsewhere they merely
// follow, as quantities do another unit.
std::vector<Loss> lossesBy(
    TProject &variant, const VariantCommand &command, const std::vector<const TVyrItem *> &workedOut = {});
QString textOf(const std::vector<Loss> &losses); // a sentence for each row

// Asks if there is anything to lose: by that question, or else by naming the rows. False: nothing has happened.
bool runUnlessRefused(IShell &shell, TProject &variant, const VariantCommand &command,
    const std::vector<const TVyrItem *> &workedOut = {}, const QString &question = {});

// Of the entries before and behind the periods that are kept; those are named by their ends. Empty: there are none.
QString lossOfPeriods(
    const TDateManager &periods, QDate firstKept, QDate lastKept, const std::function<bool(int period)> &hasEntries);
