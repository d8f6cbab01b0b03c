#pragma once

#include "Fixed.h"

inline Fixed percentOf(Fixed amount, Fixed percent) { return Fixed::muldiv(amount, percent, Fixed::whole(100)); }

inline Fixed asPercent(Fixed part, Fixed whole) // 0 of nothing
{
    return Fixed::muldiv(part, Fixed::whole(100), whole);
}
