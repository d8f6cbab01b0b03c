#pragma once

#include "EcoTables.h"

// The staff of a variant: wage fund, head count and average wage, for the period or for a month of it. A plan that
// begins within a year also asks for the wages paid since the year's start.
struct StaffClasses { // of new rows
    const char *direct, *overhead;
};
TableSpec staffTable(const ViewContext &context, StaffClasses classes);

// Where products or services have norms of labour: their window, and how the wages of direct workers are entered.
void addLabourNorms(TableSpec &table, const TProject &project);
