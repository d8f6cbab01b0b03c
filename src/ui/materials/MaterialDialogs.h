#pragma once

#include "ui/economy/ItemDialog.h"

// The characteristics of materials, in facts and plans.

DialogSpec materialDialog(const ItemEdit &edit); // of a new one, a bought one or an own one
DialogSpec materialGroupDialog(const ItemEdit &edit); // of a standard group

bool isOwnMaterial(const TVyrItem &row); // or their group
bool isKeptInMoney(const TVyrItem &row);
