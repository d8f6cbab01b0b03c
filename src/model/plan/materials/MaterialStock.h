#pragma once

#include "model/economy/Stock.h"

#include <array>
#include <span>

// The rules by which a plan carries its stocks of materials from period to period.

// A stock below this is a shortage; above it, it is a rest of rounding.
inline constexpr Fixed MaterialShortage = Fixed::fromRaw(-90);

// Bought materials leave the store at the average price of what was there and what was bought. A shortage is nothing
// that is there. With nothing available the price is the nearest one that is known. It is told as the worth of a lot,
// so that who takes all of it takes all of its value.
Fixed availableOf(Fixed opening, Fixed bought);
Amount averageLot(Amount opening, Amount bought, Fixed nearestPrice);

// The excise paid on a material leaves the store with it: first with what is sold, then with what is used.
struct ExciseShares {
    Fixed sold = {}, used = {}, rest = {};
    bool operator==(const ExciseShares &) const = default;
};
ExciseShares shareExcise(Fixed excise, Fixed available, Fixed sold, Fixed used);

// One period of a supplier's excise; the shares are fractions.
struct ExciseTerms {
    Fixed excise = {};
    double paidShare = 0, deferredShare = 0;
    double repaidShare = 0; // of what was deferred before
};
Fixed excisePaid(std::span<const ExciseTerms> periods); // in the last of them

// Own materials are used from the opening stock first, then from what the period's production brings.
Fixed ownMaterialPrice(Amount opening, Fixed used, Fixed receivedPrice);
