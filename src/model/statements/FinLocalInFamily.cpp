#include "FinLocalInFamily.h"

#include "StatementColumn.h"

#include "base/periods/PeriodCaption.h"
#include "model/problems/ProblemTable.h"

namespace {

bool isUserIdent(int ident) { return ident >= TFinGlobalInpItem::FirstUserIdent; }

// What takes a value from one row to another, in every column of the periods for which it is wanted.
template<class Wanted> void handOver(const TFinLocalInpItem &from, TFinLocalInpItem &to, Wanted wanted)
{
    for (int period = 0; period <= from.lastPeriod(); ++period) {
        for (int column = 0; wanted(period) && column < from.rowClass().columnCount(); ++column)
            to.store(period, column, from.currentValue(period, column));
    }
}

// Then the line above it is entered itself again once it is gone.
bool isLastPart(const TFinLocalInpItem &row, int period)
{
    const TFinLocalInpItem *line = row.parentRow();
    return line && std::ranges::equal(line->subRows(period), std::array{&row});
}

bool holdsAmountsIn(int period, const TFinLocalInpItem &row)
{
    return std::ranges::any_of(
        row.rowClass().columns, [&](const ValueColumn &column) { return row.value(period, column.column) != Fixed(); });
}

// Rows of the user stand in the order in which this variant got them, whatever their masters say.
void hangLast(TVyrItem &row, TVyrItem &parent)
{
    int order = parent.Order();
    for (const TVyrItem *sibling : parent.branches())
        order = std::max(order, sibling->Order());
    row.setOrder(order);
    row.SetParent(&parent);
}

} // namespace

TFinGlobalInpFamily &TFinLocalInFamily::templates() const
{
    return dynamic_cast<TFinGlobalInpFamily &>(*variant()->family(TFinGlobalInpFamily::Number));
}

TFinLocalInpItem *TFinLocalInFamily::FindFamilyItemEx(int group, int lineCode, int period) const
{
    for (TVyrItem *item : rows()) {
        auto *row = static_cast<TFinLocalInpItem *>(item);
        if (row->GetGroupNo() == group && row->GetFinItemRowCode(period) == lineCode
            && !row->GetFinItemName(period).isEmpty())
            return row;
    }
    return nullptr;
}

TFinLocalInpItem &TFinLocalInFamily::AddUserRow(TFinLocalInpItem &parent, TFinGlobalInpItem &master)
{
    if (TVyrItem *present = FindItem(master.id()))
        return static_cast<TFinLocalInpItem &>(*present);
    auto &row = static_cast<TFinLocalInpItem &>(createItem(master));
    handOver(parent, row,
        [&](int period) { return parent.subRows(period).empty() && !row.GetFinItemName(period).isEmpty(); });
    hangLast(row, parent);
    return row;
}

DeletedData TFinLocalInFamily::dataIfDeleted(const TFinLocalInpItem &row) const
{
    for (int period : PeriodRange{0, row.lastPeriod()}) {
        if (holdsAmountsIn(period, row) && isLastPart(row, period))
            return DeletedData::Choice;
    }
    return holdsAmounts(row) ? DeletedData::Go : DeletedData::None;
}

void TFinLocalInFamily::RemoveUserRow(TFinLocalInpItem &row, DeletedData answer)
{
    const auto isLast = [&row](int period) { return isLastPart(row, period); };
    if (TFinLocalInpItem *parent = row.parentRow()) {
        if (answer != DeletedData::Stay)
            row.ClearAllData();
        handOver(row, *parent, isLast);
    }
    Remove(row);
}

bool TFinLocalInFamily::RenameUserRow(TFinLocalInpItem &row, const QString &name)
{
    TFinGlobalInpItem &master = templates().GetNewGlobalUserInpItem(row.parentRow()->master(), name);
    const TVyrItem *present = FindItem(master.id());
    if (present)
        return present == &row;
    row.SetMasterItem(master);
    variant()->SetDataChanged(true);
    return true;
}

bool TFinLocalInFamily::hasUserRows() const
{
    const auto all = rows();
    return std::any_of(all.begin(), all.end(), [](const TVyrItem *row) { return isUserIdent(row->GetIdentNo()); });
}

void TFinLocalInFamily::ClearSubCol(int column, int from, int to)
{
    for (TVyrItem *row : rows()) {
        for (int period : PeriodRange{from, to})
            row->store(period, column, Fixed());
    }
}

void TFinLocalInFamily::CopyColToLaterPeriods(int sourceColumn, int targetColumn, int sourcePeriod, int lastPeriod)
{
    for (int period : PeriodRange{sourcePeriod + 1, lastPeriod})
        CopyAnyColToAnyCol(sourceColumn, targetColumn, sourcePeriod, period);
}

void TFinLocalInFamily::CopyAnyColToAnyCol(int sourceColumn, int targetColumn, int sourcePeriod, int targetPeriod)
{
    storeColumn(inFormOf(targetPeriod, sourcePeriod, sourceColumn), targetPeriod, targetColumn);
}

void TFinLocalInFamily::storeColumn(const StatementColumn &figures, int period, int column)
{
    for (TVyrItem *row : rows())
        row->store(period, column, figures[static_cast<TFinLocalInpItem &>(*row)]);
}

StatementColumn TFinLocalInFamily::inFormOf(int period, int source, int column) const
{
    const Fixed now = Fixed::whole(variant()->GetDenominationFactor(period)),
                then = Fixed::whole(variant()->GetDenominationFactor(source));
    StatementColumn figures(*this, variant()->editionAt(source), [=](const TFinLocalInpItem &row) {
        const Fixed value = row.value(source, column);
        return now == then || row.GetValueKind(column) == Kind::Quantity ? value : Fixed::muldiv(value, now, then);
    });
    figures.restate(variant()->editionAt(period));
    return figures;
}

void TFinLocalInFamily::periodsMoved(const TDateManager &before)
{
    const UpdateLock lock(*this);
    const int last = variant()->GetIsFact() ? std::min(before.lastIndex(), variant()->periods().lastIndex()) : 0,
              columns = Count() == 0 ? 0 : rows().front()->rowClass().columnCount();
    for (int period : PeriodRange{0, last}) {
        const int formBefore = variant()->GetDateId(before.GetDate(period)), form = variant()->editionAt(period);
        for (int column = 0; form != formBefore && column < columns; ++column) {
            StatementColumn figures(
                *this, formBefore, [=](const TFinLocalInpItem &row) { return row.value(period, column); });
            figures.restate(form);
            storeColumn(figures, period, column);
        }
    }
}

void TFinLocalInFamily::compare(int period, int earlier, const std::function<void(TFinLocalInpItem &)> &differs)
{
    constexpr int own = 0, comparison = 1;
    if (isEmpty(period, comparison) || isEmpty(earlier, own))
        return;
    const StatementColumn expected = inFormOf(period, earlier, own);
    // The new form may spread one line of the old one over several. They are compared as one.
    StatementColumn entered = inFormOf(period, period, comparison);
    entered.restate(variant()->editionAt(earlier));
    entered.restate(variant()->editionAt(period));
    const auto difference = [&](const TFinLocalInpItem &row) {
        if (!row.isPrintedEntry(period))
            return Fixed();
        Fixed sum = entered[row] - expected[row];
        for (const auto &[ident, line] : countedRows()) { // the official form has one line for them
            const TFinLocalInpItem *counted = line == row.GetIdentNo() ? inputRow(ident) : nullptr;
            if (!counted || counted->isPrintedEntry(period))
                continue;
            const Fixed amount = entered[*counted] - expected[*counted];
            sum = counted->isDeduction(period) ? sum - amount : sum + amount;
        }
        return sum;
    };
    for (TVyrItem *item : rows()) {
        auto &row = *static_cast<TFinLocalInpItem *>(item);
        Fixed ofParts; // reported for these
        for (const TFinLocalInpItem *part : row.subRows(period))
            ofParts += difference(*part);
        if (difference(row) != Fixed() && difference(row) != ofParts)
            differs(row);
    }
}

void TFinLocalInFamily::compareSides(TFinLocalInpItem &assets, const TFinLocalInpItem &liabilities, int period)
{
    const Fixed difference = assets.value(period, 0) - liabilities.value(period, 0);
    if (difference == Fixed())
        return;
    const Fixed shown = std::max(difference, Fixed() - difference).inUnits(variant()->GetScaleValue());
    assets.AddError(period, Problem::BalanceSidesDiffer, DateToText(variant()->periods().GetDate(period)), shown,
        variant()->GetMoneyUnitCaption());
}

void TFinLocalInFamily::Evaluate(int from, int to)
{
    TFinLocalBaseFamily::Evaluate(from, variant()->GetIsFact() ? to : std::min(to, 0));
}

bool TFinLocalInFamily::handle(VmMessage &message)
{
    if (message.id != Vm::SetInputItem)
        return false;
    m_inputItem.point(dynamic_cast<TVyrItem *>(message.object<TVyrObject>()));
    return true;
}

void TFinLocalInFamily::saveExtra(const TVyrItem &row, TagWriter &writer) const
{
    if (isUserIdent(row.GetIdentNo()))
        writer.WriteString(static_cast<const TFinLocalInpItem &>(row).master().GetItemName(FormEdition::Form2000));
}

void TFinLocalInFamily::loadRow(ItemId id, TagReader &reader)
{
    if (!isUserIdent(id.ident)) {
        TFinLocalBaseFamily::loadRow(id, reader);
        return;
    }
    const QString name = reader.ReadString();
    auto &row = static_cast<TFinLocalInpItem &>(CreateObjectByClassName(QString::fromLatin1(rowClass())));
    row.LoadFromStream(reader);
    auto *parent = static_cast<TFinLocalInpItem *>(FindItem(row.parentId()));
    if (!parent || !parent->source() || parent->isUserRow() || name.isEmpty()) { // only a damaged file has such a row
        Remove(row);
        return;
    }
    row.SetMasterItem(templates().GetNewGlobalUserInpItem(parent->master(), name));
    if (FindItem(row.id()) == &row)
        hangLast(row, *parent);
    else
        Remove(row);
}

void TFinLocalInFamily::CloneTo(TFamily &target) const
{
    auto &copy = static_cast<TFinLocalInFamily &>(target);
    for (TVyrItem *item : displayOrder()) {
        auto *row = static_cast<TFinLocalInpItem *>(item);
        auto *parent =
            row->parentRow() ? static_cast<TFinLocalInpItem *>(copy.FindItem(row->parentRow()->id())) : nullptr;
        if (parent && isUserIdent(row->GetIdentNo()) && !copy.FindItem(row->id())) {
            auto &made = copy.createItem(row->master());
            hangLast(made, *parent);
        }
    }
    TFinLocalBaseFamily::CloneTo(target);
}
