#pragma once

#include "CostModel.h"

// The steps of `costPeriod`, for its own files.
namespace Costing {

// Opening.cpp: what the balances at the start of the plan are made of
void splitOpeningStock(const Model &model, Product &product);
void splitOpeningWip(Model &model, Product &product);

// Progress.cpp: what leaves work in progress
void finishDirectCosts(const Model &model, Product &product);
double finishIndirectCosts(const Model &model, Product &product);

// Stock.cpp: finished goods
void openStock(const Model &model, Product &product);
void averageDirectCosts(Product &product);
void closeStock(Model &model, Product &product);
void shareSellingCosts(Model &model);

inline double quotient(double dividend, double divisor) { return divisor > 0 ? dividend / divisor : 0; }

// A negative norm costs a product nothing.
inline double moneyOf(double quantity, double price) { return std::max(quantity * price, 0.0); }

inline DirectCosts costsOfKind(Resource::Kind kind, double money)
{
    return {.total = money,
        .materials = kind == Resource::Kind::Material ? money : 0,
        .wages = kind == Resource::Kind::Wages ? money : 0};
}

// to[places[i]] += from[i] × factor
inline void addAt(Amounts &to, std::span<const std::size_t> places, const Amounts &from, double factor)
{
    for (std::size_t i = 0; i < places.size(); ++i)
        to[places[i]] += from[i] * factor;
}

inline void addToTotals(Parts &totals, const Product &product, const Parts &parts, double factor)
{
    totals.shared += parts.shared * factor;
    addAt(totals.direct, product.resources, parts.direct, factor);
}

inline double baseOfKind(int sharing, const DirectCosts &costs)
{
    return sharing == CostSharing::Materials ? costs.materials
        : sharing == CostSharing::Wages      ? costs.wages
                                             : costs.total;
}

} // namespace Costing
