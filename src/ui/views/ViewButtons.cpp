#include "ViewButtons.h"

#include "PrimaryGridForm.h"

#include "base/Shell.h"
#include "model/session/ViewManager.h"

using namespace Qt::StringLiterals;

bool onEntry(const TPrimaryGridForm &form) { return form.table().canEdit(form.current()); }

bool isWritable(const TPrimaryGridForm &form) { return !form.table().readOnly; }

ViewButton::Test onRowThat(std::function<bool(const TVyrItem &)> test)
{
    return [test](const TPrimaryGridForm &form) { return form.currentRow() && test(*form.currentRow()); };
}

ViewButton::Test changesRowThat(std::function<bool(const TVyrItem &)> test)
{
    return [fits = onRowThat(std::move(test))](const TPrimaryGridForm &form) { return isWritable(form) && fits(form); };
}

ViewButton gap() { return {}; }

ViewButton toggle(const QString &name, const QString &text, const QString &hint, const Toggles &pressed)
{
    return {.text = text,
        .hint = hint,
        .run = [name](TPrimaryGridForm &form) { form.press(name); },
        .pressed = pressed.contains(name)};
}

ViewButton opens(int viewKind, const QString &text, const QString &hint)
{
    return {
        .text = text, .hint = hint, .run = [viewKind](TPrimaryGridForm &form) { form.ViewLink()->ShowView(viewKind); }};
}

ViewButton opensAtPeriod(int viewKind, const QString &text, const QString &hint)
{
    return {.text = text, .hint = hint, .run = [viewKind](TPrimaryGridForm &form) {
                IView *const opened = form.ViewLink()->ShowView(viewKind);
                if (opened && opened->CommitEdit()) // a refused text stays in its period
                    opened->ShowPeriod(form.period());
            }};
}

ViewButton opensOfRow(int viewKind, const QString &text, const QString &hint, RowBool which)
{
    return {.text = text,
        .hint = hint,
        .run = [viewKind](TPrimaryGridForm &form) { form.ViewLink()->ShowItemView(viewKind, *form.currentRow()); },
        .enabled =
            [which](const TPrimaryGridForm &form) {
                return form.currentRow() && which(*form.currentRow(), form.table().cellAt(form.current()));
            }};
}

ViewButton goesTo(ItemId row, const QString &text, const QString &hint)
{
    return {
        .text = text, .hint = hint, .run = [row](TPrimaryGridForm &form) {
            if (const TVyrItem *item = form.GetProject().findRow({form.table().spec().family, row.group, row.ident}))
                form.goTo(*item);
        }};
}

// Whether a command of a window that shows one period takes typed numbers away, in whatever period.
static bool replacesEntries(const TPrimaryGridForm &form, const VariantCommand &command)
{
    const TableSpec &table = form.table().spec();
    if (!table.hasOnePeriod())
        return false;
    const auto ofFamily = form.GetProject().family(table.family)->rows();
    std::vector<const TVyrItem *> rows{ofFamily.begin(), ofFamily.end()};
    std::ranges::copy(form.table().items(), std::back_inserter(rows)); // some are of another family
    return !lossesBy(form.GetProject(), command, rows).empty();
}

void fillPeriods(TPrimaryGridForm &form, const VariantCommand &command, std::optional<int> target)
{
    const QString question = target == form.period() ? u"Заменить ранее введенные данные?"_s
                                                     : u"Заменить ранее введенные данные других периодов?"_s;
    if (!replacesEntries(form, command) || form.shell().ConfirmLoss(question))
        form.GetProject().command([&] { command(form.GetProject()); });
}

bool confirmsRowCopy(const TPrimaryGridForm &form, const RowCommand &copy)
{
    const TVyrItem &row = *form.table().at(form.current()).held.row;
    const bool emptiesLater = form.table().emptiesLater(form.current());
    if (form.table().spec().hasOnePeriod() ? !replacesEntries(form, onRow(row, copy)) : !emptiesLater)
        return true;
    return form.shell().ConfirmLoss(emptiesLater ? u"Ячейка пуста. Удалить последующие данные по текущей строке?"_s
                                                 : u"Заменить последующие данные по текущей строке?"_s);
}

static bool confirmsRowClearing(const TPrimaryGridForm &form)
{
    const auto &[row, cell] = form.table().at(form.current()).held;
    const auto clearLater = [cell](TVyrItem &cleared) {
        cleared.ClearPeriodData(cell.code, cell.period + 1, cleared.lastPeriod());
    };
    return replacesEntries(form, onRow(*row, clearLater))
        ? form.shell().ConfirmLoss(u"Удалить данные по текущей строке, включая последующие периоды?"_s)
        : form.shell().ConfirmYesNo(u"Удалить данные по текущей строке?"_s);
}

// Copies or clears from the current cell on.
static ViewButton dataCommand(const QString &text, std::function<void(TableModel &, GridCell)> edit,
    std::function<bool(TPrimaryGridForm &)> confirms = {}, QKeySequence keys = {})
{
    const auto run = [edit, confirms](TPrimaryGridForm &form) {
        if (!confirms || confirms(form))
            edit(form.table(), form.current());
    };
    return {.text = text, .run = run, .enabled = onEntry, .keys = std::move(keys)};
}

ViewButton copiesRow()
{
    const auto confirms = [](const TPrimaryGridForm &form) {
        return confirmsRowCopy(form, [cell = form.table().at(form.current()).held.cell](TVyrItem &row) {
            row.CopyPeriodData(cell.code, cell.period, row.lastPeriod());
        });
    };
    return dataCommand(u"Копирование данных по строке"_s, &TableModel::copyRow, confirms, Qt::CTRL | Qt::Key_K);
}
ViewButton clearsRow()
{
    return dataCommand(u"Удаление данных по строке"_s, &TableModel::clearRow, confirmsRowClearing);
}
ViewButton copiesPeriod(const RowBool &which)
{
    return dataCommand(
        u"Копирование по периоду"_s, [which](TableModel &table, GridCell from) { table.copyPeriod(from, which); });
}
ViewButton clearsPeriod(const RowBool &which, const QString &question)
{
    return dataCommand(
        u"Удаление по периоду"_s, [which](TableModel &table, GridCell from) { table.clearPeriod(from, which); },
        [question](TPrimaryGridForm &form) { return form.shell().ConfirmYesNo(question); });
}

QList<ViewButton> dataCommands() { return {copiesRow(), clearsRow(), copiesPeriod(), clearsPeriod()}; }

ViewButton changesActiveFactor()
{
    return {.text = u"Сменить расчетный показатель"_s,
        .run =
            [](TPrimaryGridForm &form) {
                const int family = form.table().spec().family, factor = form.GetProject().GetActiveFactor(family);
                const int other = form.table().spec().factors->of(form.table().spec().factors->other);
                if (factor == 0 || factor == other)
                    form.ViewLink()->SetActiveFactor(family, other - factor);
            },
        .enabled = isWritable,
        .keys = Qt::Key_F5};
}

ViewButton changesChartColumn()
{
    return {.text = u"Сменить колонку для &графика"_s,
        .run =
            [](TPrimaryGridForm &form) {
                form.table().nextChartColumn();
                form.grid().refresh();
                form.ViewLink()->SelectionChanged();
            },
        .keys = Qt::Key_F6};
}

QList<ViewButton> clipboardCommands()
{
    return {{.text = u"&Копировать"_s,
                .run = [](TPrimaryGridForm &form) { form.grid().CopyGridSelection(); },
                .keys = QKeySequence::Copy},
        {.text = u"&Вставить"_s,
            .run = [](TPrimaryGridForm &form) { form.grid().PasteGridSelection(); },
            .keys = QKeySequence::Paste,
            .offered = [](const TPrimaryGridForm &form) { return form.IsEditable() && isWritable(form); }},
        {.text = u"В&ыделить все"_s,
            .run = [](TPrimaryGridForm &form) { form.grid().selectAll(); },
            .keys = QKeySequence::SelectAll}};
}
