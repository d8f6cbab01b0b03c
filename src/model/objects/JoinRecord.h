#pragma once

#include "ItemStub.h"

#include <QDate>

#include <optional>

// Maps a row of one variant to a row of another.
struct TTwoItemStruct {
    ItemId source, destination; // a negative destination: nowhere
};
std::optional<ItemId> SearchInList(std::span<const TTwoItemStruct> list, ItemId source);

// What to copy into a consolidated variant: the dates, and where user rows go.
struct JoinRecord {
    std::vector<QDate> dates;
    std::vector<TTwoItemStruct> rows = {};
};
