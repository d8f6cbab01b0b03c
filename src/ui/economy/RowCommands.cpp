#include "RowCommands.h"

#include "DialogSections.h"

#include "base/Shell.h"
#include "model/economy/RowEdits.h"
#include "model/names/Views.h"
#include "model/partners/PartnerItem.h"
#include "model/session/ViewManager.h"
#include "ui/dialogs/AskDeletion.h"
#include "ui/dialogs/Losses.h"
#include "ui/views/PrimaryGridForm.h"

using namespace Qt::StringLiterals;

namespace {

using DescribeDialog = std::function<DialogSpec(const ItemEdit &)>;

TVyrItem &addAsked(const TCustomChangedDialog &dialog, const RowCommands &commands)
{
    if (TVyrItem *restored = dialog.edit().restored) {
        restored->SetDeleted(false);
        dialog.apply(*restored);
        return *restored;
    }
    TVyrItem &parent = *dialog.edit().parent;
    const NewRow kind = commands.newRow(parent);
    const ItemParams params = dialog.params(kind.flags);
    TVyrItem &row = commands.build ? commands.build(parent, kind, params) : BuildNewItem(parent, kind, params);
    dialog.finish(row);
    return row;
}

void RenameCurrentItem(TPrimaryGridForm &form, const RowCommands &commands)
{
    TVyrItem &row = *form.currentRow();
    ItemParams before;
    row.AskParam(before);
    if (changeRow(form, row, commands.dialog) && commands.changed)
        commands.changed(form, row, before);
}

// Payment terms that were entered go with the last thing that is traded with a counterparty.
QString lostTerms(TProject &project, const TVyrItem &row, DeletedData data)
{
    if (project.GetIsFact())
        return {};
    const auto partners = project.family(Family::Partners)->rows();
    const VariantCommand deletion = onRow(row, [data](TVyrItem &copy) { deleteRow(copy, data); });
    std::vector<Loss> losses = lossesBy(project, deletion, {partners.begin(), partners.end()});
    std::erase_if(losses, [](const Loss &loss) {
        const auto *partner = dynamic_cast<const TPartnerItem *>(loss.row);
        return !partner || partner->tradedRows().size() > 1; // what is still traded keeps the terms
    });
    return textOf(losses);
}

void deleteCurrent(TPrimaryGridForm &form, DeletedData data)
{
    TVyrItem &row = *form.currentRow();
    const std::optional<DeletedData> answer = confirmsDeletion(form, row, data);
    if (!answer)
        return;
    form.ViewLink()->CloseItemViews(&row);
    form.GetProject().command([&] { deleteRow(row, *answer); });
    SendCommand(form.ViewLink(), {.id = Vm::UpdateView});
}

void closeNeedlessNorms(TViewManager &link, const TVyrItem &row)
{
    for (const TVyrItem *below : row.rowsBelow())
        closeNeedlessNorms(link, *below);
    if (row.goesByNorms())
        return;
    link.CloseItemViews(&row, View::MaterialNorms);
    link.CloseItemViews(&row, View::VariableCostNorms);
}

// Standard headings take the first row; a row of the user gets others beside it until it has some below.
bool addsUpNewRows(const RowCommands &commands, TVyrItem &row)
{
    const bool isHeading = row.IsStandard() || row.LiveChildCount() > 0 || row.HasEcoFlag(EcoFlag::Section);
    return isHeading && row.parent() && commands.newRow && (!commands.canInsert || commands.canInsert(row))
        && commands.parentFor(row) == &row;
}

void switchCommonUnit(TPrimaryGridForm &form, TVyrItem &row)
{
    form.GetProject().command([&] { row.SetEcoFlags({EcoFlag::CommonUnit}, !row.HasEcoFlag(EcoFlag::CommonUnit)); });
}

bool takesRows(const RowCommands &commands, const TVyrItem &row)
{
    return !commands.canInsert || commands.canInsert(row);
}

RowsBeforeNew rowsBeforeNew(const TPrimaryGridForm &form, const RowCommands &commands)
{
    return form.rowsBeforeNew(
        [&](TVyrItem &filled) { return takesRows(commands, filled) && !addsUpNewRows(commands, filled); },
        [&](TVyrItem &line) { return addsUpNewRows(commands, line); });
}

// The group of the other row that may be meant, if new ones can go there and are asked for by the same dialog.
TVyrItem *otherGroup(const RowCommands &commands, TVyrItem &row, const ItemEdit &edit)
{
    const std::vector<TVyrItem *> places = commands.rules.places(*commands.parentFor(row), &row);
    TVyrItem *const group = places.front() != &row ? places.front() : places.size() > 1 ? places[1] : nullptr;
    if (!group || !takesRows(commands, row) || commands.rules.proposeName(*group).isEmpty())
        return nullptr;
    ItemEdit there = edit;
    there.parent = group;
    return commands.dialog(there).caption == commands.dialog(edit).caption ? group : nullptr;
}

} // namespace

TVyrItem *GetItemParent(TVyrItem &current) { return current.CanInsertChild() ? &current : current.parent(); }

TVyrItem &BuildNewItem(TVyrItem &parent, const NewRow &kind, const ItemParams &params)
{
    ItemParams whole = params;
    whole.id.reset(); // they may be those of another row
    whole.order.reset();
    whole.flags = params.flags.value_or(kind.flags);
    if (kind.helpShift != 0)
        whole.helpContext = parent.GetHelpContext() + kind.helpShift;
    return insertRow(parent, QString::fromLatin1(kind.className), whole);
}

void placeAt(TVyrItem &row, const TVyrItem &sibling, int offset)
{
    const auto place = [siblings = row.parent()->branches()](const TVyrItem &branch) {
        return int(std::ranges::find(siblings, &branch) - siblings.begin());
    };
    const int from = place(row), to = place(sibling) + offset;
    row.parent()->moveBranch(from, from < to ? to - 1 : to);
}

void showNewRow(TPrimaryGridForm &form, TVyrItem &row)
{
    for (TVyrItem *above = row.parent(); above; above = above->parent())
        above->SetMark(form.ViewKind(), true);
    SendCommand(form.ViewLink(), {.id = Vm::UpdateView});
    form.goToNew(row);
}

void InsertNewItem(TPrimaryGridForm &form, const RowCommands &commands)
{
    const auto [current, other] = rowsBeforeNew(form, commands);
    TVyrItem *const first = current ? commands.parentFor(*current) : nullptr;
    ItemEdit edit{.parent = first ? first : form.table().spec().rows.front().from,
        .current = current,
        .rules = commands.rules,
        .shell = &form.shell()};
    if (current != other)
        edit.otherGroup = otherGroup(commands, *other, edit);
    TCustomChangedDialog dialog(commands.dialog(edit), edit, &form);
    if (!dialog.run())
        return;
    const TVyrItem &parent = *dialog.edit().parent;
    if (parent.LiveChildCount() == 0) // it becomes a sum, and has no norms or partners of its own any more
        form.ViewLink()->CloseItemViews(&parent);
    TVyrItem *row = nullptr;
    form.GetProject().command([&] {
        row = &addAsked(dialog, commands);
        const TVyrItem *const before = current && current->parent() == row->parent() ? current : other;
        if (before && before->parent() == row->parent())
            placeAt(*row, *before, 1);
    });
    showNewRow(form, *row);
    if (commands.added)
        commands.added(form, *row);
}

bool changeRow(TPrimaryGridForm &form, TVyrItem &row, const DescribeDialog &describeDialog)
{
    const ItemEdit edit{.row = &row, .parent = row.parent(), .current = &row, .shell = &form.shell()};
    TCustomChangedDialog dialog(describeDialog(edit), edit, &form);
    if (!dialog.run())
        return false;
    form.GetProject().command([&] {
        dialog.apply(row);
        closeNeedlessNorms(*form.ViewLink(), row);
    });
    SendCommand(form.ViewLink(), {.id = Vm::UpdateView});
    return true;
}

std::optional<DeletedData> confirmsDeletion(const TPrimaryGridForm &form, const TVyrItem &row, DeletedData data)
{
    IShell &shell = form.shell();
    if (form.ViewLink()->IsItemUsedInCharts(row))
        shell.ShowWarning(
            u"Статья \"%1\" не может быть удалена, так как используется в графиках!"_s.arg(row.GetName()));
    else if (!row.CanDelete())
        shell.ShowWarning(u"Статья \"%1\" не может быть удалена!"_s.arg(row.GetName()));
    else if (row.LiveChildCount() > 0)
        shell.ShowWarning(
            u"Для удаления статьи \"%1\" сначала должны быть удалены все ее подстатьи!"_s.arg(row.GetName()));
    else
        return askDeletion(shell,
            {row.GetName(), data, {row.parent() ? row.parent()->GetName() : QString()},
                lostTerms(form.GetProject(), row, data)});
    return std::nullopt;
}

void DeleteCurrentItem(TPrimaryGridForm &form) { deleteCurrent(form, dataIfDeleted(*form.currentRow())); }

void addRowCommands(TableSpec &table, RowCommands described)
{
    if (!described.dialog)
        described.dialog = plainDialog;
    if (!described.canChange)
        described.canChange = [](const TVyrItem &row) { return !row.IsStandard(); };
    const auto commands = std::make_shared<const RowCommands>(std::move(described));
    const auto canInsert = [commands](const TPrimaryGridForm &form) {
        const TVyrItem *before = rowsBeforeNew(form, *commands).first;
        return isWritable(form) && (!before || takesRows(*commands, *before));
    };
    const auto canRemove = [commands](const TPrimaryGridForm &form) {
        const TVyrItem *row = form.currentRow();
        const bool isOnlyRow = form.table().rowCount() == form.table().fixedRows() + 1;
        return isWritable(form) && row && !isOnlyRow && row->CanDelete()
            && (!commands->canRemove || commands->canRemove(*row));
    };
    QList<ViewButton> menu = {
        {.text = commands->change,
            .hint = commands->changeHint,
            .run = [commands](TPrimaryGridForm &form) { RenameCurrentItem(form, *commands); },
            .enabled = changesRowThat(commands->canChange),
            .keys = Qt::CTRL | Qt::Key_E},
        {.text = commands->newRow ? commands->insert : QString(),
            .hint = commands->insertHint,
            .run = [commands](TPrimaryGridForm &form) { InsertNewItem(form, *commands); },
            .enabled = canInsert,
            .keys = Qt::CTRL | Qt::Key_Insert},
        {.text = commands->remove,
            .hint = commands->removeHint,
            .run =
                [commands](TPrimaryGridForm &form) {
                    const TVyrItem &row = *form.currentRow();
                    const bool holdsMore = commands->holdsMore && commands->holdsMore(row);
                    deleteCurrent(form, std::max(dataIfDeleted(row), holdsMore ? DeletedData::Go : DeletedData::None));
                },
            .enabled = canRemove,
            .keys = Qt::CTRL | Qt::Key_Delete},
    };
    menu.removeIf([](const ViewButton &command) { return command.text.isEmpty(); });
    table.menu = menu << gap() << table.menu;
    table.entry.addsUpNewRows = [commands](TVyrItem &row) { return addsUpNewRows(*commands, row); };
}

Dragging betweenGroups()
{
    const auto fits = [](const TVyrItem &row, const TVyrItem &) {
        return row.branches().empty() && row.parent()->LiveChildCount() > 1;
    };
    return {.fitsUnder = fits};
}

ViewButton sumsQuantities(TVyrItem &root)
{
    return {.text = u"Сложение по количественному показателю"_s,
        .run = [&root](TPrimaryGridForm &form) { switchCommonUnit(form, root); },
        .enabled = [&root](const TPrimaryGridForm &form) { return isWritable(form) && root.HasCommonUnit(); },
        .ticked = [&root](const TPrimaryGridForm &) { return root.HasEcoFlag(EcoFlag::CommonUnit); }};
}

ViewButton sumsGroupQuantities(const QString &text)
{
    return {.text = text,
        .run = [](TPrimaryGridForm &form) { switchCommonUnit(form, *form.currentRow()); },
        .enabled = changesRowThat(&TVyrItem::HasCommonUnit),
        .offered = onRowThat([](const TVyrItem &row) { return !row.branches().empty(); }),
        .ticked = onRowThat([](const TVyrItem &row) { return row.HasEcoFlag(EcoFlag::CommonUnit); })};
}

ViewButton transfers(const QString &text, RowInt from, RowInt to, PeriodAmount amount)
{
    const auto run = [from, to, amount](TPrimaryGridForm &form) {
        TVyrItem &row = *form.currentRow();
        form.GetProject().command([&] {
            for (int period : PeriodRange{form.table().periodAt(form.current().column), row.lastPeriod()})
                row.SetData(period, to(row), amount ? amount(row, period) : row.GetData(period, from(row)));
        });
    };
    const auto enabled = [from, to](const TPrimaryGridForm &form) {
        const TVyrItem *row = form.currentRow();
        const Cell cell = form.table().cellAt(form.current());
        return isWritable(form) && row && cell.code == from(*row) && row->CanStoreValue(cell.period, to(*row));
    };
    return {.text = text, .run = run, .enabled = enabled};
}
