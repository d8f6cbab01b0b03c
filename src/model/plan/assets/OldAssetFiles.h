#pragma once

#include "model/partners/CustomerItem.h"

class TNewFundsItem;

// What older file versions kept differently. Each function does nothing for a version that doesn't need it.
namespace OldAssetFiles {

struct Supplier {
    bool imports = false;
    std::optional<MoneyUnit> moneyUnit;
};
// At the end of an investment's head.
std::optional<Supplier> readSupplier(const TVyrItem &investment, TagReader &reader);
void applySupplier(const Supplier &stored, TCustomerItem &row); // that has taken over the investment's values

void moveWriteOff(TNewFundsItem &asset); // once its head is read

void convertRows(TFamily &assets, TFamily &investments); // once both are read, before either is parsed
void dropEmptyPlots(TFamily &assets); // after both are parsed

} // namespace OldAssetFiles
