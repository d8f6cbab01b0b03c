#pragma once

#include "model/rows/ItemStub.h"

#include <QDate>

#include <functional>
#include <optional>

// Maps a row of one variant to a row of another.
struct TTwoItemStruct {
    ItemId source, destination; // a negative destination: nowhere
};
std::optional<ItemId> SearchInList(std::span<const TTwoItemStruct> list, ItemId source);

// Loose: the data can be converted to the way in which the target keeps them. Strict: both keep them in the same way.
enum class JoinCheck { Loose, Strict };

// What to copy into a consolidated variant: the dates, and where user rows go.
struct JoinRecord {
    std::vector<QDate> dates;
    std::vector<TTwoItemStruct> rows = {};
    // Without a target variant: gets each row of the balance sheet and the report, in the periods of these dates.
    std::function<void(const TVyrItem &row, int period)> receive = {};
};
