#pragma once

#include "EcoCode.h"

// The value codes of goods, beside those of EcoCode: there the sum is the revenue and the quantity what was sold.
// Quantities are in the unit of the goods.
namespace GoodsCode {

enum Code : int {
    PurchaseSum = 4, // money: in plans of what was bought, in facts of what was sold
    Bought = 5,
    PurchasePrice = 6, // money for one unit of the same
    Stock = 7, // quantity at the end of the period; period 0: the opening stock
    Lost = 8, // quantity

    // Of planned goods: read as the codes without 40, written to the only customer or supplier
    OnlyCustomerSum = 40,
    OnlyCustomerQuantity = 41,
    OnlyCustomerPrice = 42,
    OnlySupplierSum = 44,
    OnlySupplierQuantity = 45,
    OnlySupplierPrice = 46,
};

} // namespace GoodsCode
