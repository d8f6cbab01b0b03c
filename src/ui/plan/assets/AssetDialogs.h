#pragma once

#include "model/plan/assets/AssetCodes.h"
#include "ui/economy/ItemDialog.h"

// The characteristics of an asset and of a group of assets, for adding one and for changing it.

DialogSpec assetDialog(const ItemEdit &edit, AssetOrigin::Group origin);
DialogSpec assetGroupDialog(const ItemEdit &edit);
