#pragma once

#include "ui/economy/CostTable.h"

// What the windows of planned costs share, whatever the activity.

TableSpec plannedCosts(TVyrItem &total, const QString &caption = {});

// Overheads get the dialog with VAT and delivery, variable costs a name alone.
RowCommands plannedCostCommands(const std::function<const char *(const TVyrItem &parent)> &classOf);

bool takesPlannedCosts(const TVyrItem &row); // a row can be added while the cursor stands on it

void registerPlanCostViews();
