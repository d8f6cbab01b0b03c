#include "model/rows/Triple.h"

#include <gtest/gtest.h>

TEST(Triple, StaysAProductAfterAnEdit)
{
    using enum Role;
    constexpr Fixed one = Fixed::whole(1), rates = Fixed::whole(100000);
    const struct {
        int sum, quantity, price;
        Role edited, computed;
        bool quantityFixed;
        Fixed unit;
        int newSum, newQuantity, newPrice;
    } cases[] = {
        {200, 5, 20, Sum, Sum, false, one, 200, 5, 40},
        {200, 5, 20, Sum, Quantity, false, one, 200, 10, 20},
        {200, 5, 20, Sum, Quantity, true, one, 200, 5, 40},
        {200, 5, 20, Sum, Price, false, one, 200, 5, 40},
        {100, 10, 20, Quantity, Sum, false, one, 200, 10, 20},
        {100, 10, 20, Quantity, Quantity, false, one, 100, 10, 10},
        {100, 10, 20, Quantity, Price, false, one, 100, 10, 10},
        {100, 5, 25, Price, Sum, false, one, 125, 5, 25},
        {100, 5, 25, Price, Quantity, false, one, 100, 4, 25},
        {100, 5, 25, Price, Quantity, true, one, 125, 5, 25},
        {100, 4, 0, Quantity, Sum, false, one, 100, 4, 25}, // without a price the entered sum stays
        {100, 4, 0, Quantity, Sum, false, rates, 0, 4, 0}, // with a rate of 0 it is 0
        {100, 0, 7, Sum, Price, false, one, 100, 0, 0},
        {0, 1000, 20000, Quantity, Sum, false, rates, 200, 1000, 20000}, // 20 %
        {200, 1000, 0, Sum, Price, false, rates, 200, 1000, 20000},
    };
    for (const auto &c : cases) {
        const Triple solved = solveTriple({Fixed::whole(c.sum), Fixed::whole(c.quantity), Fixed::whole(c.price)},
            c.edited, c.computed, c.quantityFixed, c.unit);
        EXPECT_EQ(solved, (Triple{Fixed::whole(c.newSum), Fixed::whole(c.newQuantity), Fixed::whole(c.newPrice)}))
            << "case " << &c - cases;
    }
}
