#pragma once

#include "FinGlobalInpItem.h"

#include <span>

// What becomes of one line of a statement when an edition of the forms begins. The table is data/form-changes.inc.
struct FormChange {
    enum Kind { GoesInto, Ends, WasPartOf, Begins };

    FormEdition::Index edition;
    int statement; // a StatementGroup
    int line; // of the old form for the first two kinds, of the new one for the others
    Kind kind;
    int other = 0; // in the other form; negative: with the opposite sign
};
std::span<const FormChange> formChanges();
bool hasFormChanges(int statement, int edition);

// The line that has this one's figure in the edition before or after; negative: with the opposite sign, 0: none has it.
int lineInNeighbour(const TFinGlobalInpItem &line, int edition, int neighbour);
