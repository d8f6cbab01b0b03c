#pragma once

#include "TableSpec.h"

// Buttons and commands that many windows share, ready for a TableSpec.

ViewButton gap();
ViewButton toggle(const QString &name, const QString &text, const QString &hint, const Toggles &pressed); // stays down; describe hears of it
ViewButton opens(int viewKind, const QString &text, const QString &hint);                         // another window of the variant
ViewButton opensOfRow(int viewKind, const QString &text, const QString &hint, RowBool which = always); // that of the current row
ViewButton goesTo(ItemId row, const QString &text, const QString &hint);

ViewButton copiesRow();
ViewButton clearsRow();
ViewButton copiesPeriod();
ViewButton clearsPeriod();
QList<ViewButton> dataCommands(); // these four
