#pragma once

#include "RowClass.h"

#include "base/money/Fixed.h"

// Three values of one row and period: sum = quantity × price.
struct Triple {
    Fixed sum = {}, quantity = {}, price = {};
    constexpr bool operator==(const Triple &) const = default;
};

// The same after an edit of one of them: `computed` gives way, where it can, else another one does. A fixed quantity
// never does. `unit` is how many times as high as the price the stored one is: 1, and 100000 for rates.
Triple solveTriple(Triple values, Role edited, Role computed, bool quantityFixed = false, Fixed unit = Fixed::whole(1));
