#pragma once

#include "model/objects/RowPointer.h"

struct RowRule;

// One line of a table.
struct TReflector {
    RowPointer row;
    const RowRule &rule; // that lists it
    int depth; // below the rows with which the table begins
    bool hasBox;
    int detail = 0; // its place among the further lines of a row, from 1; 0: the row itself
};
