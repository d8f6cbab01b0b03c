#pragma once

#include "model/plan/assets/AssetCodes.h"
#include "ui/economy/EcoTables.h"

// What the tables of fixed assets share.

// The groups and their assets in an outline, without columns and totals.
TableSpec assetTable(const TProject &plan);

// Rows that hang in groups with that flag.
RowBool inGroups(int flag);

// The same for a table that lists assets of all origins: each says where it comes from.
RowLook lookWithOrigin(const TVyrItem &row, const Cell &cell);

// Lists only the assets of one origin, and lets the user add, change, delete and move them and their groups.
void editAssets(TableSpec &table, AssetOrigin::Group origin);

// The period in which an asset is put into operation, picked from a list once the asset has costs.
SubColumn commissioningColumn(const TProject &plan);

bool isAsset(const TVyrItem &row, const Cell & = {}); // no group
