#pragma once

#include "base/money/Fixed.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

// The cost price is worked out in real numbers; a value is rounded once, when a row takes it.
inline double realOf(Fixed value) { return double(value.raw()) / Fixed::Scale; }
inline Fixed roundedMoney(double value)
{
    const double raw = value * Fixed::Scale;
    return std::abs(raw) < 0x1p62 ? Fixed::fromRaw(std::llrint(raw)) : Fixed::nearest(raw);
}

// Which costs stay in a product's work in progress, and at which a semi-product goes into other products.
enum class Valuation : std::uint8_t { None = 0, Materials = 1, DirectCosts = 2, ProductionCost = 3 };

// The costs that follow norms, and the kinds among them by which overheads can be shared.
struct DirectCosts {
    double total = 0, materials = 0, wages = 0, contributions = 0;

    constexpr DirectCosts operator*(double factor) const
    {
        return {total * factor, materials * factor, wages * factor, contributions * factor};
    }
    constexpr DirectCosts operator+(const DirectCosts &other) const
    {
        return {
            total + other.total, materials + other.materials, wages + other.wages, contributions + other.contributions};
    }
    constexpr DirectCosts &operator+=(const DirectCosts &other) { return *this = *this + other; }
};

// What the cost price finds for one product and period, in units of the currency and not yet rounded.
struct ProductValue {
    double output = 0, inProgress = 0, stock = 0, unit = 0; // as in ProductCost; the last is never negative
};

// The same with all its details, which only analyses ask for.
struct ProductCost {
    double direct = 0; // spent in the period by norms, with the direct costs of the semi-products used
    double indirect = 0; // its share of all other costs, with those of the semi-products used
    double share = 0; // of those costs: 0 to 1
    double passedShare = 0; // of the indirect costs in progress that went into the output
    bool isIdle = false; // neither made nor consumes anything: only the period's own indirect costs do that
    DirectCosts base = {}; // by which costs are shared: without semi-products that bore a share themselves

    double output = 0; // cost of what was finished
    double inProgress = 0; // work in progress at the end
    double stock = 0; // finished goods at the end
    double unit = 0; // average cost of one unit of the opening stock and the output
    DirectCosts unitDirect = {};

    double sales = 0; // cost of sales
    double salesOverheads = 0; // of it: overheads
    double selling = 0; // its share of the expenses that never enter a product, such as delivery
    double sellingBase = 0; // by which they are shared

    ProductValue value() const { return {output, inProgress, stock, std::max(unit, 0.0)}; }
};
