#include "GoodsFlow.h"

GoodsResult moveGoods(const GoodsFlow &flow)
{
    const Fixed out = flow.sold.quantity + flow.lost;

    // Sales that are planned without quantities use up the period's purchases, or else the whole stock.
    if (out == Fixed() && flow.sold.value != Fixed()) {
        const Fixed cost = flow.bought.value != Fixed() ? flow.bought.value : flow.opening.value;
        return {cost, flow.opening + flow.bought - Amount{.value = cost}};
    }

    const StockStep step = carryStock(flow.opening, flow.bought, out, flow.nearestPrice);
    const Fixed cost = step.used.value;
    return {out != Fixed() ? Fixed::muldiv(cost, flow.sold.quantity, out) : cost, step.rest};
}
