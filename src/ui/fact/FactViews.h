#pragma once

#include "ui/views/TableSpec.h"

// The windows of the economic data of fact variants.
void registerFactRevenueViews(); // what is made, bought and sold
void registerFactCostViews(); // costs, staff and the use of profit

// Below the revenue or the costs: what the profit and loss report says, and in red the difference.
// These are rows of the table's family.
void addReportLines(TableSpec &table, const TProject &project, std::initializer_list<RowKey> rows);
