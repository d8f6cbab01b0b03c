#include "FinLocalInFamily.h"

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

void TFinLocalInFamily::RemoveUserRow(TFinLocalInpItem &row)
{
    TFinLocalInpItem *parent = row.parentRow();
    if (parent)
        handOver(row, *parent, [&](int period) { return parent->subRows(period) == std::vector{&row}; });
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
    const Fixed now = Fixed::whole(variant()->GetDenominationFactor(targetPeriod));
    const Fixed then = Fixed::whole(variant()->GetDenominationFactor(sourcePeriod));
    std::vector<std::pair<TVyrItem *, Fixed>> copies; // before the first is stored: totals are read from their parts
    for (TVyrItem *row : rows())
        copies.emplace_back(row, static_cast<TFinLocalInpItem *>(row)->currentValue(sourcePeriod, sourceColumn));
    for (const auto &[row, value] : copies)
        row->store(targetPeriod, targetColumn, Fixed::muldiv(value, now, then));
    adopt(variant()->editionAt(sourcePeriod), variant()->editionAt(targetPeriod), targetPeriod, targetColumn);
}

void TFinLocalInFamily::changeForm(int first, PeriodRange periods)
{
    const UpdateLock lock(*this);
    for (int period : periods) {
        const bool isNew = variant()->editionAt(period) >= first;
        for (int column = 0; column < 3; ++column)
            adopt(isNew ? first - 1 : first, isNew ? first : first - 1, period, column);
    }
}

void TFinLocalInFamily::compare(int period, int earlier, const std::function<void(TFinLocalInpItem &)> &differs)
{
    constexpr int own = 0, comparison = 1;
    if (earlier < 1 || isEmpty(period, comparison) || isEmpty(earlier, own))
        return;
    const Fixed now = Fixed::whole(variant()->GetDenominationFactor(period)),
                then = Fixed::whole(variant()->GetDenominationFactor(earlier));
    for (TVyrItem *item : rows()) {
        auto &row = *static_cast<TFinLocalInpItem *>(item);
        const EcoSet flags = row.GetFinItemFlags(period);
        if (!flags.has(FinFlag::Entered) || flags.hasAny({FinFlag::Extended, FinFlag::Additional, FinFlag::H}))
            continue;
        // A form may put more or less into the same row than the one before.
        const bool isSame = !row.GetFinItemName(earlier).isEmpty() && row.isComputed(period) == row.isComputed(earlier)
            && &row.master().GetFormula(row.edition(period)) == &row.master().GetFormula(row.edition(earlier));
        if (isSame && row.value(period, comparison) != Fixed::muldiv(row.value(earlier, own), now, then))
            differs(row);
    }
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
