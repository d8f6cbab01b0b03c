#pragma once

#include "CostModel.h"

#include <numeric>

// The steps of `costPeriods`, for its own files. Each works on the period that the product is in.
namespace Costing {

// ProductSteps.cpp: a period begins with the direct costs; the others follow once the base of all products is known
void costDirectly(Model &model, Product &product, int period);
void costFully(Model &model, Product &product);
double sharingBase(int sharing, const Product &product);
void addToSharingBase(Model &model, Product &product, PeriodRange periods); // before they begin; semi-products aside

// Opening.cpp: what the balances at the start of the plan are made of
void splitOpeningStock(const Model &model, Product &product);
void splitOpeningWip(Model &model, Product &product);

// Progress.cpp: what leaves work in progress
void finishDirectCosts(const Model &model, Product &product);
double finishIndirectCosts(const Model &model, Product &product);
void addPartsInProgress(Totals &totals, int period, const Product &product);

// FinishedGoods.cpp: finished goods
void openStock(const Model &model, Product &product);
void closeStock(Model &model, Product &product);

// What is sold and what is kept, of the opening stock and the output together.
struct Shares {
    double sold, kept;

    // Of one expense. Most of a calculation's time is spent here.
    void turnOver(double &inStock, double inOutput, double &inSales) const
    {
        const double available = inStock + inOutput;
        inSales += available * sold;
        inStock = available * kept;
    }
};

inline double quotient(double dividend, double divisor) { return divisor > 0 ? dividend / divisor : 0; }

// A negative norm costs a product nothing.
inline double moneyOf(double quantity, double price) { return std::max(quantity * price, 0.0); }

inline DirectCosts costsOfKind(Resource::Kind kind, double money)
{
    return {.total = money,
        .materials = kind == Resource::Kind::Material ? money : 0,
        .wages = kind == Resource::Kind::Wages ? money : 0};
}

inline const Expenses &expensesOf(const Model &model, const Product &product)
{
    return model.expenses[std::size_t(product.period.number)];
}

inline const UnitCost &unitCostOf(const Model &model, const SemiProductUse &use, const Product &user)
{
    return model.products[use.source].unitIn(user.period.number);
}

inline double overheadsIn(const Model &model, const Amounts &shared)
{
    return std::reduce(&shared[0], &shared[0] + model.overheadCount);
}

// to[places[i]] += from[i] × factor
inline void addAt(Amounts &to, std::span<const std::size_t> places, const Amounts &from, double factor)
{
    for (std::size_t i = 0; i < places.size(); ++i)
        to[places[i]] += from[i] * factor;
}

inline void addToTotals(Totals &totals, const Product &product, const Parts &parts, double factor)
{
    const int period = product.period.number;
    totals.shared[std::size_t(period)] += parts.shared * factor;
    for (std::size_t slot = 0; slot < product.resources.size(); ++slot)
        totals.direct(product.resources[slot], period) += parts.direct[slot] * factor;
}

inline bool isSharedByCosts(int sharing)
{
    return sharing != CostSharing::Revenue && sharing != CostSharing::OutputAtPrice && sharing != CostSharing::Output;
}

inline double baseOfKind(int sharing, const DirectCosts &costs)
{
    return sharing == CostSharing::Materials ? costs.materials
        : sharing == CostSharing::Wages      ? costs.wages
                                             : costs.total;
}

// What customers return bears no costs.
inline double baseByPlan(int sharing, const Product::Plan &plan, int period)
{
    const auto at = std::size_t(period);
    if (sharing == CostSharing::Revenue)
        return std::max(realOf(plan.revenue[at]), 0.0);
    return realOf(plan.made[at]) * (sharing == CostSharing::OutputAtPrice ? realOf(plan.price[at]) : 1);
}

} // namespace Costing
