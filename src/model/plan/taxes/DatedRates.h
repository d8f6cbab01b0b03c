#pragma once

#include "base/money/Fixed.h"
#include "model/names/RowKey.h"

// The rate that the law sets for a tax in that year, as a tax row keeps it; nothing for a tax that has none.
// The table is data/tax-rates.inc.
std::optional<Fixed> lawfulRate(ItemId tax, int year, int activity);
