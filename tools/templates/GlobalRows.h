#pragma once

#include "model/families/GlobalInfo.h"

#include <QDir>

// Fills the global families from the tables of data/seed/global, one for each family of a variant. Throws Error for a
// table that does not fit together.
void fillGlobalInfo(GlobalInfo &info, const QDir &seed);

// Where the rows of a statement stand.
struct Statement {
    int number; // of the variant's family
    int globalFamily, group;
    const char *rowClass;
};
std::span<const Statement> statements();
