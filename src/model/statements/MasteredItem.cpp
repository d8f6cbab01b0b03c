#include "MasteredItem.h"

void TMasteredItem::SetMasterItem(TVyrItem &master)
{
    SetSourceItem(&master);
    setId(master.id());
    setParentId(master.parentId());
    setOrder(master.Order());
    SetFlags((master.Flags() & ~ownFlags()) | (Flags() & ownFlags()));
}

EcoSet TMasteredItem::GetEcoFlags() const
{
    if (!source())
        return TDataItem::GetEcoFlags();
    return source()->GetEcoFlags().without(EcoSet::fromWord(ownFlags())).with(EcoSet::fromWord(Flags() & ownFlags()));
}

void TMasteredItem::LoadHeadFromStream(TagReader &reader)
{
    TDataItem::LoadHeadFromStream(reader);
    if (source())
        SetMasterItem(*source()); // the file may come from another edition of the template
}
