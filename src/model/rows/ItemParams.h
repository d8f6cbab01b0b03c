#pragma once

#include "EcoSet.h"
#include "ItemStub.h"
#include "StdRow.h"

#include "base/money/Fixed.h"

#include <optional>

// What a dialog asks about a row, and what one row hands to another. A field that is not set is left as it is.
struct ItemParams {
    std::optional<ItemId> id = {}, parent = {};
    std::optional<int> order = {}, helpContext = {};
    std::optional<QString> name = {}, code = {};
    std::optional<EcoSet> flags = {};
    std::optional<ImportKey> source = {};
    std::optional<Entry> entry = {};
    std::optional<int> unit = {}; // of measure
    std::optional<std::uint32_t> options = {}; // of a product, material or goods: excise, norms in money
    std::optional<int> valuation = {}; // a Valuation: of a product's work in progress, and of a semi-product
    std::optional<Fixed> vatRate = {}; // per cent
};
