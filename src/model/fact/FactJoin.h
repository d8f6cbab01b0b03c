#pragma once

#include "model/families/Family.h"

// Taking the rows of one fact variant, and their values of some periods, into a variant that unites several.

enum class JoinAs {
    Nothing, // a total: the target works it out
    SameRow, // the row of the same number
    MappedRow, // the row that the record names, else a new one
};

// Answers where each row that was joined has gone.
std::vector<TTwoItemStruct> joinRows(
    const TFamily &source, TFamily &target, const JoinRecord &what, JoinAs (*ruleOf)(const TVyrItem &));

// After the costs: their norms, for the products that have been joined.
void joinNorms(const TFamily &source, TFamily &target, std::span<const QDate> dates,
    std::span<const TTwoItemStruct> costs, std::span<const TTwoItemStruct> products);
