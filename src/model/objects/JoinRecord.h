#pragma once

#include "ItemStub.h"

#include <QDate>

#include <optional>

// Where the rows of one table go in another.
struct TTwoItemStruct {
    ItemId source, destination; // a negative destination: nowhere
};
std::optional<ItemId> SearchInList(std::span<const TTwoItemStruct> list, ItemId source);

// Which values go into a variant that unites several, and which of its rows the user's own rows stand for.
struct JoinRecord {
    std::vector<QDate> dates;
    std::vector<TTwoItemStruct> rows = {};
};
