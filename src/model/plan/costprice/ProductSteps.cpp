#include "CostSteps.h"

// What one product spends in one period, and what its output costs.
namespace Costing {
namespace {

void enterPeriod(Product &product, int number)
{
    const Product::Plan &plan = product.plan;
    const auto at = std::size_t(number);
    Product::Period &period = product.period;
    period.number = number;
    period.stockBefore = realOf(plan.stock[at - 1]);
    period.made = realOf(plan.made[at]);
    period.sold = realOf(plan.sold[at]);
    period.revenue = realOf(plan.revenue[at]);
    period.lent = 0;
    if (!plan.toMaterials.empty())
        period.toMaterials = realOf(plan.toMaterials[at]);
    if (!plan.wipPercent.empty())
        period.wipPercent = realOf(plan.wipPercent[at]);
    if (product.mineralTax)
        period.tax = plan.taxes[at];
}

// Resources by their norms, and the contributions on the wages among them.
DirectCosts spendResources(const Model &model, Product &product)
{
    const int period = product.period.number;
    const double made = product.period.made;
    double materials = 0, wages = 0, other = 0, wageBase = 0;
    for (ResourceUse &use : product.uses) {
        use.consumed = use.consumedIn(period, made);
        const double money = product.output.direct[use.slot] = moneyOf(use.consumed, model.price(use.source, period));
        switch (model.resources[use.source].kind) {
        case Resource::Kind::Material: materials += money; break;
        case Resource::Kind::Other: other += money; break;
        case Resource::Kind::Wages: wages += money; wageBase += money * model.contributionBase(use.source, period);
        }
    }
    const double contributions = std::max(wageBase, 0.0) * expensesOf(model, product).contributionRate;
    return {materials + wages + other + contributions, materials, wages, contributions};
}

// A semi-product at production cost has borne its share already, so it does not count in the base once more.
void spendSemiProducts(const Model &model, Product &product)
{
    for (std::size_t slot = FirstResource + product.uses.size(); slot < product.resources.size(); ++slot)
        product.output.direct[slot] = 0;
    product.output.direct[Unexplained] = 0;
    for (SemiProductUse &use : product.semiUses) {
        const UnitCost &unit = unitCostOf(model, use, product);
        use.consumed = use.consumedIn(product.period.number, product.period.made);
        const double quantity = std::max(use.consumed, 0.0);
        const DirectCosts costs = unit.direct * quantity;
        product.spent += {.total = costs.total, .materials = costs.materials};
        if (model.products[use.source].valuation != Valuation::ProductionCost)
            product.cost.base += costs;
        if (!product.plansWip)
            addAt(product.output.direct, use.slots, unit.parts.direct, quantity);
    }
}

void passOnDirectCosts(Model &model, Product &product)
{
    if (!product.plansWip) {
        product.finished = product.spent;
        return;
    }
    if (product.isInFirstPeriod())
        splitOpeningWip(model, product);
    finishDirectCosts(model, product);
}

// Without revenue a mineral is taxed on its cost, the tax included.
void taxTheCost(Product &product)
{
    const double rate = *product.period.tax.rateOnCost, cost = product.cost.direct + product.outputOverheads;
    product.taxBase = rate < 1 ? cost / (1 - rate) : cost;
    product.period.tax.amount = rate < 1 ? product.taxBase * rate : 0;
}

void takeOwnShare(const Model &model, Product &product)
{
    const Expenses &expenses = expensesOf(model, product);
    const double share = quotient(sharingBase(model.sharing, product), expenses.sharingBase);
    product.cost.share = share;
    product.cost.indirect = expenses.allShared * share;
    product.output.shared = expenses.shared * share;
    product.outputOverheads = expenses.overheads * share;
    if (!product.mineralTax)
        return;
    if (product.period.tax.rateOnCost)
        taxTheCost(product);
    product.output.shared[*product.mineralTax] = product.period.tax.amount;
    product.cost.indirect += product.period.tax.amount;
}

void takeSharesOfSemiProducts(const Model &model, Product &product)
{
    for (const SemiProductUse &use : product.semiUses) {
        const UnitCost &unit = unitCostOf(model, use, product);
        const double quantity = std::max(use.consumed, 0.0);
        product.cost.indirect += (unit.full - unit.direct.total) * quantity;
        product.output.shared += unit.parts.shared * quantity;
    }
}

// Where the output differs from what is spent, the expenses are told what is finished and what is in progress.
void reportOutput(Model &model, const Product &product)
{
    const int period = product.period.number;
    if (!product.semi)
        addToTotals(model.finished, product, product.output, 1);
    if (product.plansWip)
        addPartsInProgress(model.inProgress, period, product);
    for (const ResourceUse &use : product.uses) {
        model.finishedByOwnNorms(use.source, period) +=
            use.passesWip ? use.passed : use.consumed * model.price(use.source, period);
        model.finishedQuantity(use.source, period) += use.passesWip ? use.flow.finished : use.consumed;
    }
}

} // namespace

double sharingBase(int sharing, const Product &product)
{
    if (!product.bearsOverheads())
        return 0;
    return isSharedByCosts(sharing) ? baseOfKind(sharing, product.cost.base)
                                    : baseByPlan(sharing, product.plan, product.period.number);
}

void addToSharingBase(Model &model, Product &product, PeriodRange periods)
{
    for (int period : periods) {
        double &base = model.expenses[std::size_t(period)].sharingBase;
        if (isSharedByCosts(model.sharing)) {
            enterPeriod(product, period);
            base += baseOfKind(model.sharing, spendResources(model, product));
        } else {
            base += baseByPlan(model.sharing, product.plan, period);
        }
    }
}

// The products that use a semi-product need its direct costs for their base, before any overheads are shared.
void costDirectly(Model &model, Product &product, int period)
{
    enterPeriod(product, period);
    const DirectCosts spent = product.spent = product.cost.base = spendResources(model, product);
    for (const ResourceUse &use : product.uses) // they keep what no product takes
        model.sold.direct(use.source, period) -= product.output.direct[use.slot];
    model.sold.direct(Contributions, period) -= spent.contributions;
    product.output.direct[Contributions] = product.plansWip ? 0 : spent.contributions;
    spendSemiProducts(model, product);
    product.cost.direct = product.spent.total;
    if (!product.semi)
        return;
    if (!product.bearsOverheads())
        product.cost.base = {};
    passOnDirectCosts(model, product);
    openStock(model, product);
}

void costFully(Model &model, Product &product)
{
    takeOwnShare(model, product);
    if (!product.semi)
        passOnDirectCosts(model, product);
    takeSharesOfSemiProducts(model, product);
    product.cost.output = product.finished.total + finishIndirectCosts(model, product);
    if (product.mineralTax || product.plansWip || !product.semiUses.empty()) // it is more than its own share
        product.outputOverheads = overheadsIn(model, product.output.shared);
    if (!product.semi)
        openStock(model, product);
    if (model.outputDiffers)
        reportOutput(model, product);
    closeStock(model, product);
    if (!product.values.empty())
        product.values[std::size_t(product.period.number)] = product.cost.value();
}

} // namespace Costing
