#pragma once

#include "base/money/Fixed.h"
#include "base/periods/DateManager.h"

#include <span>
#include <vector>

// Taxes on what the enterprise owns. Both are yearly taxes with an advance after each of the first three quarters;
// the last period of the year bears the rest, and nothing is refunded.
// All series run from period 0, the start of the plan, to the last one. Rates are those of TaxRate.h.

struct PropertyTaxInput {
    std::span<const Fixed> residualValues; // at the end of each period
    std::span<const Fixed> valuesInNextYear; // the same by the law of the next period's year
    Fixed valueOnFirstOfJanuary; // of the year in which the plan starts
    std::span<const Fixed> rates;
};

struct PropertyTaxPeriod {
    Fixed base = {}, tax = {}; // the tax of period 0 stands for the advances that were due before the start
    bool operator==(const PropertyTaxPeriod &) const = default;
};

// The base is the average of the residual values on 1 January and at the end of each period since.
std::vector<PropertyTaxPeriod> propertyTax(const TDateManager &periods, const PropertyTaxInput &input);

struct LandTaxInput {
    std::span<const Fixed> cadastralValues; // 0 while the plot is not owned
    std::span<const Fixed> rates;
    bool ownedBeforeStart = false; // then a plan that starts inside a quarter bears that whole quarter
};

// The tax on one plot, for the periods in which it is owned.
std::vector<Fixed> landTax(const TDateManager &periods, const LandTaxInput &input);
