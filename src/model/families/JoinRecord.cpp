#include "JoinRecord.h"

std::optional<ItemId> SearchInList(std::span<const TTwoItemStruct> list, ItemId source)
{
    const auto found =
        std::find_if(list.begin(), list.end(), [&](const TTwoItemStruct &entry) { return entry.source == source; });
    if (found == list.end() || found->destination.group < 0 || found->destination.ident < 0)
        return std::nullopt;
    return found->destination;
}
