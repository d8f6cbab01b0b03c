#pragma once

#include "base/money/Fixed.h"

#include <span>
#include <vector>

// How the costs of an investment become the initial cost of an asset. Lists are indexed by period; entry 0 is unused.

struct InvestmentCosts {
    Fixed invested; // acquisition and other costs, without VAT
    Fixed duty, fees;
};

// The interest on investment loans goes into the objects under construction, in proportion to what is spent on them.
struct ConstructionInterest {
    std::vector<Fixed> interest, unfinished; // of all objects together

    Fixed shareOf(Fixed unfinishedOfOne, int period) const;
};

// What is spent on an object so far, in each period before it is commissioned. Commissioned in 0: never.
std::vector<Fixed> unfinishedInvestments(std::span<const InvestmentCosts> costs, int commissioned);

// VAT is charged on the price and the customs duty, not on the fees.
Fixed vatBaseOf(std::span<const InvestmentCosts> costs, int commissioned);

// Costs, customs and the interest of the periods before. `vatInCost` is the rate, as a fraction, for an enterprise
// that can't deduct VAT; else 0.
Fixed initialCost(
    std::span<const InvestmentCosts> costs, int commissioned, const ConstructionInterest &interest, Fixed vatInCost);

// Interest is deducted from the taxed profit when it is paid, not with the depreciation or the sale of the asset, so
// the share of it in each such part of the cost is taken back.
Fixed interestWithin(Fixed part, Fixed initialCost, Fixed costWithoutInterest);
