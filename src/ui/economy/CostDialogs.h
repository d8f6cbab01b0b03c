#pragma once

#include "ItemDialog.h"

// The characteristics of costs.

DialogSpec expenseDialog(const ItemEdit &edit); // of a planned overhead: name, delivery, VAT
DialogSpec expenseGroupDialog(const ItemEdit &edit); // how the costs of a group of variable costs are entered
DialogSpec serviceMaterialDialog(const ItemEdit &edit); // of a material used for services, in facts and plans
