#include "MaterialStock.h"

#include <algorithm>

Fixed availableOf(Fixed opening, Fixed bought) { return std::max(opening, Fixed()) + bought; }

Amount averageLot(Amount opening, Amount bought, Fixed nearestPrice)
{
    const Amount available = opening.quantity < Fixed() ? bought : opening + bought;
    return available.quantity > Fixed() ? available : Amount{Fixed::whole(1), nearestPrice};
}

ExciseShares shareExcise(Fixed excise, Fixed available, Fixed sold, Fixed used)
{
    if (excise == Fixed() || available <= Fixed())
        return {.rest = excise};
    const Fixed ofSold = std::min(Fixed::muldiv(excise, sold, available), excise);
    const Fixed ofUsed = std::min(Fixed::muldiv(excise, used, available), excise - ofSold);
    return {ofSold, ofUsed, excise - ofSold - ofUsed};
}

Fixed excisePaid(std::span<const ExciseTerms> periods)
{
    const auto part = [](Fixed amount, double share) {
        return share > 0 ? Fixed::nearest(static_cast<long double>(amount.raw()) * share) : Fixed();
    };
    Fixed deferred, paid;
    for (const ExciseTerms &period : periods) {
        const Fixed repaid = part(deferred, period.repaidShare);
        paid = part(period.excise, period.paidShare) + repaid;
        deferred = deferred - repaid + part(period.excise, period.deferredShare);
    }
    return paid;
}

Fixed ownMaterialPrice(Amount opening, Fixed used, Fixed receivedPrice)
{
    Amount taken = opening.quantity < Fixed() ? Amount() : Amount{opening.quantity, std::max(opening.value, Fixed())};
    if (used > taken.quantity)
        taken = {used, taken.value + (used - taken.quantity) * receivedPrice};
    return taken.value > Fixed() ? taken.value / taken.quantity : Fixed();
}
