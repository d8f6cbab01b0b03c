#include "RemakeRow.h"

#include "Family.h"

#include "model/rows/CopyPeriods.h"

TVyrItem &remakeRow(TVyrItem &old, TFamily &family, const char *className, const ItemParams &changes)
{
    ItemParams params;
    old.AskParam(params);
    TVyrItem &row = family.addRow(className, params);
    row.CreateParam(changes);
    copyPeriods(old, row);
    old.GetFamily()->Remove(old);
    return row;
}

TVyrItem &changeClass(TVyrItem &row, const char *className, const ItemParams &changes)
{
    return row.isOfClass(className) ? row : remakeRow(row, *row.GetFamily(), className, changes);
}

void renumberRow(TVyrItem &row, ItemId id)
{
    for (TVyrItem *other : row.GetFamily()->rows()) {
        if (other->parentId() == row.id())
            other->setParentId(id);
    }
    row.setId(id);
}

void removeRows(TFamily &family, std::span<const ItemId> ids)
{
    for (ItemId id : ids) {
        if (TVyrItem *row = family.FindItem(id))
            family.Remove(*row);
    }
}
