#pragma once

#include "model/rows/DeletedData.h"
#include "model/rows/VyrItem.h"

// Adding and deleting economic rows, as the windows and the import do it. Both belong inside a command.

// A row of the user, last under its parent and in its group. The first one under a leaf takes over from it.
TVyrItem &insertRow(TVyrItem &parent, const QString &className, ItemParams params);

// Whether the group was made to hold a row that stood there before. It has never been entered itself: it hands nothing
// over to that row, and gets nothing back from it.
inline bool isMadeAround(const TVyrItem &row, const TVyrItem &group) { return row.GetIdentNo() < group.GetIdentNo(); }

DeletedData dataIfDeleted(const TVyrItem &row);

// With the user's rows below it. A standard row is only hidden; a row of the user no longer exists afterwards.
// The answer counts where the user has a choice: Stay or Go.
void deleteRow(TVyrItem &row, DeletedData answer = DeletedData::Go);
