#pragma once

#include "model/objects/RowPointer.h"

struct RowRule;

// One line of a table.
struct TReflector {
    RowPointer row;
    const RowRule &rule; // that lists it
    int depth; // below the rows with which the table begins
    bool hasBox;
    bool isDetail = false; // one of the further lines of a row
};
