#include "GoodsFlow.h"

namespace {

// Customers may bring back what is then written off as lost, so that nothing leaves in the end.
Fixed costOfSales(const GoodsFlow &flow, Amount used)
{
    if (used.quantity != Fixed())
        return Fixed::muldiv(used.value, flow.sold.quantity, used.quantity);
    if (flow.lost == Fixed())
        return used.value;
    return carryStock(flow.opening, flow.bought, flow.sold.quantity, flow.nearestPrice).used.value;
}

} // namespace

GoodsResult moveGoods(const GoodsFlow &flow)
{
    const bool hasQuantities = flow.sold.quantity != Fixed() || flow.lost != Fixed() || flow.salesEvenOut;

    // Sales that are planned without quantities use up the period's purchases, or else the whole stock.
    if (!hasQuantities && flow.sold.value > Fixed()) {
        const Fixed cost = flow.bought.value != Fixed() ? flow.bought.value : flow.opening.value;
        return {cost, flow.opening + flow.bought - Amount{.value = cost}};
    }

    const StockStep step = carryStock(flow.opening, flow.bought, flow.sold.quantity + flow.lost, flow.nearestPrice);
    return {costOfSales(flow, step.used), step.rest};
}
