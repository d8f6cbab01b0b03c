#pragma once

#include "model/economy/Stock.h"

// One period of one kind of goods.
struct GoodsFlow {
    Amount opening = {}, bought = {}; // at cost
    Amount sold = {}; // its value is the revenue
    Fixed lost = {}; // a quantity
    Fixed nearestPrice = {}; // of a purchase, for a period without one
    bool salesEvenOut = false; // some customers bring back exactly what others buy
};

struct GoodsResult {
    Fixed costOfSales; // without what is lost
    Amount stock;
};

// The opening stock leaves first, then the period's purchases, as `carryStock` has it.
GoodsResult moveGoods(const GoodsFlow &flow);
