#include "Triple.h"

Triple solveTriple(Triple values, Role edited, Role computed, bool quantityFixed, Fixed unit)
{
    auto &[sum, quantity, price] = values;
    const bool isRate = unit != Fixed::whole(1); // a rate of 0 is a rate, a price of 0 is a missing one
    const bool findsQuantity = edited != Role::Quantity && computed == Role::Quantity && !quantityFixed;
    const bool findsSum =
        edited == Role::Price || (edited == Role::Quantity && computed == Role::Sum && (isRate || price != Fixed()));
    if (findsQuantity)
        quantity = Fixed::muldiv(sum, unit, price);
    else if (findsSum)
        sum = Fixed::muldiv(quantity, price, unit);
    else
        price = Fixed::muldiv(sum, unit, quantity);
    return values;
}
