#pragma once

#include "TableSpec.h"

#include "model/names/Views.h"
#include "ui/dialogs/Losses.h"

// Buttons and commands that many windows share, ready for a TableSpec.

// When a command is enabled, offered or ticked
bool onEntry(const TPrimaryGridForm &form); // the current cell can be edited
bool isWritable(const TPrimaryGridForm &form);
ViewButton::Test onRowThat(std::function<bool(const TVyrItem &)> test); // there is a current row, and it passes
ViewButton::Test changesRowThat(std::function<bool(const TVyrItem &)> test); // the same in a writable window

ViewButton gap();
// Stays down; describe hears of it.
ViewButton toggle(const QString &name, const QString &text, const QString &hint, const Toggles &pressed);
ViewButton opens(int viewKind, const QString &text, const QString &hint); // another window of the variant
// One that shows a single period: it turns to the one shown here.
ViewButton opensAtPeriod(int viewKind, const QString &text, const QString &hint);
// That of the current row.
ViewButton opensOfRow(int viewKind, const QString &text, const QString &hint, RowBool which = always);
ViewButton goesTo(ItemId row, const QString &text, const QString &hint);

// A command of the window's own class.
template<class Form>
ViewButton command(const QString &text, void (Form::*run)(), std::function<bool(const TPrimaryGridForm &)> enabled = {},
    QKeySequence keys = {})
{
    return {.text = text,
        .run = [run](TPrimaryGridForm &form) { (static_cast<Form &>(form).*run)(); },
        .enabled = std::move(enabled),
        .keys = std::move(keys)};
}

ViewButton copiesRow();
ViewButton clearsRow();
// In all rows, or in those cells. What holds for the whole plan isn't of a period.
ViewButton copiesPeriod(const RowBool &which = always);
ViewButton clearsPeriod(
    const RowBool &which = always, const QString &question = QStringLiteral("Удалить данные по текущему периоду?"));
QList<ViewButton> dataCommands(); // these four

// A window that shows one period asks before a command replaces typed numbers, since it doesn't show the others.
// Tables of all periods ask only before an empty cell is copied over later numbers.
bool confirmsRowCopy(const TPrimaryGridForm &form, const RowCommand &copy); // of the current cell, to later periods
// The target is the only period that it fills; without one it leaves the period shown alone.
void fillPeriods(TPrimaryGridForm &form, const VariantCommand &command, std::optional<int> target = {});

ViewButton changesActiveFactor(); // which of sum and price an edit works out
ViewButton changesChartColumn();
QList<ViewButton> clipboardCommands();
