#include "FinLocalInFamily.h"

#include "model/rows/CopyPeriods.h"

// Taking the statements of some dates into a variant that unites several.

namespace {

bool isAmong(std::span<const QDate> dates, const TVyrItem &row, int period)
{
    return std::ranges::count(dates, row.variant()->periods().GetDate(period)) > 0;
}

// What came before a variant goes along with its first period, but never replaces a period that the target has entered.
// Of a plan only the opening statement is entered.
std::vector<SamePeriod> statementPeriods(const TVyrItem &source, const TVyrItem &target, std::span<const QDate> dates)
{
    const bool areFacts = source.variant()->GetIsFact() && target.variant()->GetIsFact();
    std::vector<SamePeriod> periods = samePeriods(source, target);
    std::erase_if(periods, [&](SamePeriod same) {
        if (same.source == 0 && same.target == 0)
            return !isAmong(dates, source, 0) && !isAmong(dates, source, 1);
        return !areFacts || same.source == 0 || !isAmong(dates, source, same.source);
    });
    return periods;
}

// Adds, since several rows may go to one. A target that has sub-rows passes the amount on to the first of them.
void addEnteredValues(const TFinLocalInpItem &source, TFinLocalInpItem &target, SamePeriod same)
{
    if (source.isComputed(same.source))
        return;
    for (const ValueColumn &column : source.rowClass().columns) {
        const Fixed known = target.currentValue(same.target, column.column);
        target.SetData(same.target, column.code, known + source.value(same.source, column.column));
    }
}

} // namespace

TFinLocalInpItem *TFinLocalInFamily::rowFor(const TFinLocalInpItem &source, const JoinRecord &what)
{
    const std::optional<ItemId> mapped = source.isUserRow() ? SearchInList(what.rows, source.id()) : std::nullopt;
    for (ItemId id : {mapped.value_or(source.id()), source.id()}) {
        if (TFinLocalInpItem *found = id.group == section() ? inputRow(id.ident) : nullptr)
            return found;
    }
    TFinLocalInpItem *const parent = source.isUserRow() ? inputRow(source.parentId().ident) : nullptr;
    return parent ? &AddUserRow(*parent, source.master()) : nullptr;
}

void TFinLocalInFamily::JoinTo(TFamily &target, const JoinRecord &what) const
{
    requireSameClass(target);
    if (Count() == 0 || target.Count() == 0)
        return;
    auto &united = static_cast<TFinLocalInFamily &>(target);
    const std::vector<SamePeriod> periods = statementPeriods(*rows().front(), *target.rows().front(), what.dates);
    if (periods.empty())
        return;
    for (const SamePeriod same : periods) {
        for (const ValueColumn &column : rows().front()->rowClass().columns)
            united.ClearSubCol(column.column, same.target, same.target);
    }
    for (const TVyrItem *item : displayOrder()) {
        const auto &source = static_cast<const TFinLocalInpItem &>(*item);
        TFinLocalInpItem *const joinedRow = united.rowFor(source, what);
        if (!joinedRow)
            continue;
        if (const auto *optional = dynamic_cast<const TFinLocalInpMonoItem *>(&source); optional && optional->isInUse())
            static_cast<TFinLocalInpMonoItem *>(joinedRow)->setInUse(true);
        for (const SamePeriod same : periods)
            addEnteredValues(source, *joinedRow, same);
    }
}
