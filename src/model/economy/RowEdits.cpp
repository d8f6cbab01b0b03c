#include "RowEdits.h"

#include "CustomEcoItem.h"

#include "model/families/Family.h"
#include "model/names/Groups.h"

namespace {

void removeUserRowsBelow(TVyrItem &row)
{
    const std::vector<TVyrItem *> branches(row.branches().begin(), row.branches().end());
    for (TVyrItem *branch : branches) {
        removeUserRowsBelow(*branch);
        if (!branch->IsStandard())
            branch->GetFamily()->Remove(*branch);
    }
}

// It is entered itself from now on, so no evaluation would take away what it has added up.
void clearSums(TVyrItem &row)
{
    if (dynamic_cast<TCustomEcoItem *>(&row) && !row.HasChildren() && !row.HasEcoFlag(EcoFlag::OwnValue))
        row.ClearAllData();
}

} // namespace

TVyrItem &insertRow(TVyrItem &parent, const QString &className, ItemParams params)
{
    TFamily &family = *parent.GetFamily();
    if (!params.id) // the totals of trade costs hold overheads
        params.id =
            family.NextIdentNo(parent.GetGroupNo() == RowGroup::Costs ? RowGroup::Overheads : parent.GetGroupNo());
    params.parent = parent.id();
    if (!params.order) // behind the others, also when the family is parsed later
        params.order = std::max(family.Count(), parent.branches().empty() ? 0 : parent.branches().back()->Order()) + 1;
    TVyrItem &row = family.addRow(className, params);
    row.SetParent(&parent);
    row.Init();
    return row;
}

DeletedData dataIfDeleted(const TVyrItem &row)
{
    if (const auto *economic = dynamic_cast<const TCustomEcoItem *>(&row))
        return economic->hasEntries() ? economic->placeOfData() : DeletedData::None;
    return holdsAmounts(row) ? DeletedData::Go : DeletedData::None;
}

void deleteRow(TVyrItem &row, DeletedData answer)
{
    TVyrItem *const above = row.parent();
    const bool leavesBlankGroup = above && !above->IsStandard() && isMadeAround(row, *above);
    auto *economic = dynamic_cast<TCustomEcoItem *>(&row);
    const DeletedData place = economic ? economic->placeOfData() : DeletedData::Go;
    const bool staysAbove = (place == DeletedData::Choice ? answer : place) == DeletedData::Stay;
    removeUserRowsBelow(row);
    if (staysAbove)
        economic->returnData();
    row.SetDeleted(true);
    if (!row.IsStandard())
        row.GetFamily()->Remove(row);
    if (!above || above->LiveChildCount() > 0)
        return;
    if (!staysAbove)
        clearSums(*above);
    if (leavesBlankGroup)
        above->Init();
}
