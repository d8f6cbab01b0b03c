#pragma once

#include "ui/economy/CostTable.h"

// What the windows of planned costs share, whatever the activity.

TableSpec plannedCosts(TVyrItem &total, const QString &caption = {});

// The button and the commands for the norms of the other variable costs.
void addVariableCostNorms(TableSpec &table, const QString &hint);

// Overheads get the dialog with VAT and delivery, variable costs a name alone.
RowCommands plannedCostCommands(const std::function<const char *(const TVyrItem &parent)> &classOf);

bool takesPlannedCosts(const TVyrItem &row); // a row can be added while the cursor stands on it

void registerPlanCostViews();
