#pragma once

#include "ItemDialog.h"

#include "model/rows/DeletedData.h"
#include "ui/views/ViewButtons.h"

// The commands that change which rows an economic table has. Each asks first, then runs as one command of the variant
// and has all windows list their rows anew.

struct NewRow {
    const char *className;
    EcoSet flags = {}; // the dialog's sections add to them
    int helpShift = 0; // its help topic lies this far behind its parent's
};

TVyrItem *GetItemParent(TVyrItem &current); // the row itself when it can take children, else its parent

struct RowCommands {
    std::function<NewRow(const TVyrItem &parent)> newRow = {}; // nothing: rows can't be added
    // For adding and for changing. Without it the user is asked for the name alone, and where the row goes.
    std::function<DialogSpec(const ItemEdit &edit)> dialog = {};
    std::function<TVyrItem *(TVyrItem &current)> parentFor = GetItemParent; // the first place offered
    InsertRules rules = {}; // further places, the proposed name, which deleted rows can come back

    // In place of BuildNewItem. The params hold the flags of newRow and what the dialog has saved.
    std::function<TVyrItem &(TVyrItem &parent, const NewRow &kind, const ItemParams &params)> build = {};
    // After a row was added or changed, outside the command; `before` is what it was.
    std::function<void(TPrimaryGridForm &form, TVyrItem &row)> added = {};
    std::function<void(TPrimaryGridForm &form, TVyrItem &row, const ItemParams &before)> changed = {};

    // Of the current row. In an empty table rows can always be added, under its root.
    RowTest canInsert = {}; // else always
    RowTest canChange = {}; // else rows of the user
    RowTest canRemove = {}; // besides the row's own CanDelete
    RowTest holdsMore = {}; // whether something that other rows hold goes with it

    // Texts of the menu; an empty one leaves the command out.
    QString change = QStringLiteral("Переименование статьи ...");
    QString insert = QStringLiteral("Добавление статьи ...");
    QString remove = QStringLiteral("Удаление статьи ...");
    QString changeHint = {}, insertHint = {}, removeHint = {};
};

// Puts the three commands at the top of the table's menu: Ctrl+E, Ctrl+Ins, Ctrl+Del.
void addRowCommands(TableSpec &table, RowCommands commands);

// Makes a row of the user under the parent, within a command. It gets numbers of its own.
TVyrItem &BuildNewItem(TVyrItem &parent, const NewRow &kind, const ItemParams &params);

void InsertNewItem(TPrimaryGridForm &form, const RowCommands &commands); // for a table with a second kind of rows
// Says why the row must stay, or asks about it and its data as askDeletion does.
std::optional<DeletedData> confirmsDeletion(const TPrimaryGridForm &form, const TVyrItem &row, DeletedData data);
void DeleteCurrentItem(TPrimaryGridForm &form); // after that

// Runs the dialog for a row and applies it as one command. False: cancelled.
// Rows whose costs are now entered as a whole lose their windows of norms.
bool changeRow(TPrimaryGridForm &form, TVyrItem &row, const std::function<DialogSpec(const ItemEdit &)> &dialog);

// Dragging that also takes a row without children to another group, unless it is the last of its own.
Dragging betweenGroups();

// Commands with a tick, by which the quantities of a group's rows are added up.
ViewButton sumsQuantities(TVyrItem &root); // of the whole table
ViewButton sumsGroupQuantities(const QString &text); // of the current row

// Copies the current row's values from one code to another, from the current period on; offered in that column.
// `amount` stands in for the values of the first code.
using PeriodAmount = std::function<Fixed(const TVyrItem &row, int period)>;
ViewButton transfers(const QString &text, RowInt from, RowInt to, PeriodAmount amount = {});

void placeAt(TVyrItem &row, const TVyrItem &sibling, int offset); // 0: before it, 1: behind it
// After the command: all windows list anew, the cursor goes there.
void showNewRow(TPrimaryGridForm &form, TVyrItem &row);
