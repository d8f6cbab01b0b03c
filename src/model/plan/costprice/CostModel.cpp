#include "CostSteps.h"

#include <algorithm>
#include <numeric>

namespace Costing {
namespace {

Parts emptyParts(const Model &model, std::size_t directCount)
{
    return {Amounts(model.shared.size()), Amounts(directCount)};
}

void giveSlots(const Model &model, Product &product)
{
    product.resources = {Unexplained, Contributions};
    const auto slotOf = [&resources = product.resources](std::size_t resource) {
        const auto slot = std::size_t(std::ranges::find(resources, resource) - resources.begin());
        if (slot == resources.size())
            resources.push_back(resource);
        return slot;
    };
    for (ResourceUse &use : product.uses) { // no resource has two norms for one product
        use.slot = product.resources.size();
        product.resources.push_back(use.source);
    }
    for (SemiProductUse &use : product.semiUses) {
        for (std::size_t resource : model.products[use.source].resources)
            use.slots.push_back(slotOf(resource));
        use.heldParts.resize(use.slots.size());
    }
}

// Resources by their norms, and the contributions on the wages among them. Model::sold keeps what no product takes.
void spendResources(Model &model, Product &product)
{
    DirectCosts spent;
    double wageBase = 0;
    for (const ResourceUse &use : product.uses) {
        const Resource &resource = model.resources[use.source];
        const double money = moneyOf(use.consumed, resource.price);
        spent += costsOfKind(resource.kind, money);
        wageBase += money * resource.contributionBase;
        model.sold.direct[use.source] -= money;
        product.output.direct[use.slot] = use.passesWip ? 0 : money;
    }
    spent.contributions = std::max(wageBase, 0.0) * model.contributionRate;
    spent.total += spent.contributions;
    model.sold.direct[Contributions] -= spent.contributions;
    product.output.direct[Contributions] = product.plansWip ? 0 : spent.contributions;
    product.spent = product.cost.base = spent;
}

// A semi-product at production cost has borne its share already, so it does not count in the base once more.
void spendSemiProducts(Model &model, Product &product)
{
    for (const SemiProductUse &use : product.semiUses) {
        Product &semi = model.products[use.source];
        const double quantity = std::max(use.consumed, 0.0);
        const DirectCosts costs = semi.cost.unitDirect * quantity;
        semi.usedAsSemi += quantity;
        product.spent += {.total = costs.total, .materials = costs.materials};
        if (semi.valuation != Valuation::ProductionCost)
            product.cost.base += costs;
        if (!product.plansWip)
            addAt(product.output.direct, use.slots, semi.unit.direct, quantity);
    }
}

void passOnDirectCosts(Model &model, Product &product)
{
    if (!product.plansWip) {
        product.finished = product.spent;
        return;
    }
    if (model.isFirst)
        splitOpeningWip(model, product);
    finishDirectCosts(model, product);
}

// The products that use a semi-product need its direct costs for their base, before any overheads are shared.
void costDirectly(Model &model, Product &product)
{
    product.output.direct = 0;
    product.usedAsSemi = 0;
    spendResources(model, product);
    spendSemiProducts(model, product);
    product.cost.direct = product.spent.total;
    if (!product.bearsOverheads())
        product.cost.base = {};
    if (!product.semi)
        return;
    passOnDirectCosts(model, product);
    openStock(model, product);
    averageDirectCosts(product);
}

double sharingBase(int sharing, const Product &product)
{
    if (!product.bearsOverheads())
        return 0;
    switch (sharing) {
    case CostSharing::Revenue: return product.period.revenue;
    case CostSharing::OutputAtPrice: return product.period.price * product.period.made;
    case CostSharing::Output: return product.period.made;
    default: return baseOfKind(sharing, product.cost.base);
    }
}

struct Pools {
    double all, overheads;
};

// Without revenue a mineral is taxed on its cost, the tax included.
void taxTheCost(Product &product, double overheads)
{
    const double rate = *product.period.taxOnCost, cost = product.cost.direct + overheads;
    product.taxBase = rate < 1 ? cost / (1 - rate) : cost;
    product.period.tax = rate < 1 ? product.taxBase * rate : 0;
}

void takeOwnShare(const Model &model, Product &product, const Pools &pools)
{
    const double share = quotient(sharingBase(model.sharing, product), model.baseTotal);
    product.cost.share = share;
    product.cost.indirect = pools.all * share;
    product.output.shared = model.shared * share;
    if (!product.mineralTax)
        return;
    if (product.period.taxOnCost)
        taxTheCost(product, pools.overheads * share);
    product.output.shared[*product.mineralTax] = product.period.tax;
    product.cost.indirect += product.period.tax;
}

void takeSharesOfSemiProducts(const Model &model, Product &product)
{
    for (const SemiProductUse &use : product.semiUses) {
        const Product &semi = model.products[use.source];
        const double quantity = std::max(use.consumed, 0.0);
        product.cost.indirect += (semi.cost.unit - semi.cost.unitDirect.total) * quantity;
        product.output.shared += semi.unit.shared * quantity;
    }
}

void costFully(Model &model, Product &product, const Pools &pools)
{
    takeOwnShare(model, product, pools);
    if (!product.semi)
        passOnDirectCosts(model, product);
    takeSharesOfSemiProducts(model, product);
    product.cost.output = product.finished.total + finishIndirectCosts(model, product);
    if (!product.semi) {
        openStock(model, product);
        averageDirectCosts(product);
        if (model.outputDiffers)
            addToTotals(model.finished, product, product.output, 1);
    }
    if (product.plansWip)
        addToTotals(model.inProgress, product, partsInProgress(product), 1);
    closeStock(model, product);
}

} // namespace

void layOut(Model &model)
{
    for (Product &product : model.products) {
        giveSlots(model, product);
        model.outputDiffers |= product.semi || product.plansWip;
        product.output = product.stock = emptyParts(model, product.resources.size());
        if (product.plansWip)
            product.wipShared.resize(model.shared.size());
    }
    model.openingInProgress = emptyParts(model, model.resources.size());
}

void costPeriod(Model &model)
{
    model.sold = model.finished = model.toMaterials = model.inProgress = emptyParts(model, model.resources.size());
    std::ranges::transform(model.resources, std::begin(model.sold.direct), &Resource::amount);

    model.baseTotal = 0;
    for (Product &product : model.products) {
        costDirectly(model, product);
        model.baseTotal += sharingBase(model.sharing, product);
    }
    if (!(model.baseTotal > 0))
        model.sold.shared = model.shared;

    const Pools pools{model.shared.sum(), std::reduce(&model.shared[0], &model.shared[0] + model.overheadCount)};
    for (Product &product : model.products)
        costFully(model, product, pools);
    shareSellingCosts(model);
}

} // namespace Costing
