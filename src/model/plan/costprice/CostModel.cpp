#include "CostSteps.h"

#include <algorithm>

// The order of the work. The overheads of a period are shared by a base to which all products add, but only the
// semi-products must be costed to know it. So they go period by period; then each final product goes through all these
// periods at once, which is several times faster, as its numbers lie side by side in memory.
namespace Costing {
namespace {

constexpr int PeriodsInBatch = 12; // where there are semi-products, whose unit costs are kept for so many

// `slotOf` has a place for each resource. It may hold anything, so that it need not be cleared for each product.
void giveSlots(const Model &model, Product &product, std::span<std::size_t> slotOf)
{
    std::vector<std::size_t> &resources = product.resources;
    const auto slotFor = [&](std::size_t resource) {
        std::size_t &slot = slotOf[resource];
        if (slot >= resources.size() || resources[slot] != resource) {
            slot = resources.size();
            resources.push_back(resource);
        }
        return slot;
    };
    resources.reserve(FirstResource + product.uses.size());
    slotFor(Unexplained);
    slotFor(Contributions);
    for (ResourceUse &use : product.uses) // no resource has two norms for one product
        use.slot = slotFor(use.source);
    for (SemiProductUse &use : product.semiUses) {
        const std::vector<std::size_t> &inSemi = model.products[use.source].resources;
        use.slots.resize(inSemi.size());
        std::ranges::transform(inSemi, use.slots.begin(), slotFor);
        use.heldParts.resize(inSemi.size());
    }
}

void giveUnitCosts(Model &model)
{
    const auto needsThem = [&model](const Product &product) { return product.semi || model.wantsDetails; };
    model.units.resize(std::size_t(std::ranges::count_if(model.products, needsThem)) * PeriodsInBatch);
    std::span<UnitCost> free = model.units;
    for (Product &product : model.products) {
        if (needsThem(product)) {
            product.units = free.first(PeriodsInBatch);
            free = free.subspan(PeriodsInBatch);
        }
    }
}

void clearTotals(Totals &totals, PeriodRange periods)
{
    for (int period : periods)
        totals.shared[std::size_t(period)] = 0;
    totals.direct.clear(periods);
}

void beginPeriods(Model &model, PeriodRange periods)
{
    clearTotals(model.toMaterials, periods);
    if (model.outputDiffers) {
        clearTotals(model.finished, periods);
        clearTotals(model.inProgress, {periods.from == 1 ? 0 : periods.from, periods.to});
        model.finishedByOwnNorms.clear(periods);
        model.finishedQuantity.clear(periods);
    }
    for (std::size_t resource = 0; resource < model.resources.size(); ++resource) {
        for (int period : periods)
            model.sold.direct(resource, period) = model.spent(resource, period);
    }
    for (int period : periods) {
        Expenses &expenses = model.expenses[std::size_t(period)];
        expenses.allShared = expenses.shared.sum();
        expenses.overheads = overheadsIn(model, expenses.shared);
        expenses.sharingBase = expenses.sellingBase = 0;
    }
}

// A semi-product at production cost has borne its share already, so it does not count in the base of its users.
double baseInFinalProducts(const Model &model, std::size_t index, int period)
{
    const Product &semi = model.products[index];
    if (!isSharedByCosts(model.sharing) || semi.valuation == Valuation::ProductionCost)
        return 0;
    return baseOfKind(model.sharing, semi.cost.unitDirect) * model.usedByFinalProducts(index, period);
}

void costSemiProducts(Model &model, std::span<const std::size_t> semis, int period, CostObserver *observer)
{
    Expenses &expenses = model.expenses[std::size_t(period)];
    for (std::size_t index : semis) {
        Product &semi = model.products[index];
        costDirectly(model, semi, period);
        expenses.sharingBase += sharingBase(model.sharing, semi) + baseInFinalProducts(model, index, period);
    }
    Amounts &sold = model.sold.shared[std::size_t(period)];
    if (expenses.sharingBase > 0)
        sold = 0;
    else
        sold = expenses.shared;
    for (std::size_t index : semis) {
        costFully(model, model.products[index]);
        if (observer)
            observer->costed(index);
    }
}

void costFinalProduct(Model &model, std::size_t index, PeriodRange periods, CostObserver *observer)
{
    Product &product = model.products[index];
    for (int period : periods) {
        costDirectly(model, product, period);
        costFully(model, product);
        if (observer)
            observer->costed(index);
    }
}

} // namespace

void PeriodTable::clear(PeriodRange periods)
{
    for (std::size_t line = 0; line * m_width < m_cells.size(); ++line) {
        for (int period : periods)
            (*this)(line, period) = 0;
    }
}

void layOut(Model &model, int lastPeriod)
{
    std::vector<std::size_t> slotOf(model.resources.size());
    for (Product &product : model.products) {
        giveSlots(model, product, slotOf);
        model.outputDiffers |= product.semi || product.plansWip;
        for (Parts *parts : {&product.output, &product.stock}) {
            parts->shared.resize(model.sharedCount);
            parts->direct.resize(product.resources.size());
        }
        if (product.plansWip)
            product.wipShared.resize(model.sharedCount);
    }
    giveUnitCosts(model);

    const std::size_t periodCount = std::size_t(lastPeriod) + 1;
    const PeriodTable byResource(model.resources.size(), lastPeriod);
    model.expenses.assign(periodCount, {.shared = Amounts(model.sharedCount)});
    model.consumed = model.spent = model.price = model.contributionBase = byResource;
    model.sold = model.toMaterials = {std::vector(periodCount, Amounts(model.sharedCount)), byResource};
    if (!model.outputDiffers)
        return;
    model.finished = model.inProgress = model.sold;
    model.finishedByOwnNorms = model.finishedQuantity = byResource;
    model.usedAsSemi = model.usedByFinalProducts = PeriodTable(model.products.size(), lastPeriod);
}

void addUpConsumption(Model &model, PeriodRange periods)
{
    enum Factor : std::size_t { Made, Once, FactorCount }; // a loop without a choice in it is twice as fast
    PeriodTable factors(FactorCount, periods.to);
    for (int period : periods)
        factors(Once, period) = 1;
    for (const Product &product : model.products) {
        for (int period : periods)
            factors(Made, period) = realOf(product.plan.made[std::size_t(period)]);
        for (const ResourceUse &use : product.uses) {
            const std::span<const double> amounts = use.passesWip ? use.consumption : use.norms;
            const Factor factor = use.perUnit && !use.passesWip ? Made : Once;
            for (int period : periods)
                model.consumed(use.source, period) += amounts[std::size_t(period)] * factors(factor, period);
        }
        for (const SemiProductUse &use : product.semiUses) {
            for (int period : periods) {
                const double consumed = std::max(use.consumedIn(period, factors(Made, period)), 0.0);
                model.usedAsSemi(use.source, period) += consumed;
                model.usedByFinalProducts(use.source, period) += product.semi ? 0 : consumed;
            }
        }
    }
}

void costPeriods(Model &model, PeriodRange periods, CostObserver *observer)
{
    std::vector<std::size_t> semis, finals;
    for (std::size_t index = 0; index < model.products.size(); ++index)
        (model.products[index].semi ? semis : finals).push_back(index);

    beginPeriods(model, periods);
    for (std::size_t index : finals)
        addToSharingBase(model, model.products[index], periods);
    const int length = semis.empty() ? periods.to : PeriodsInBatch;
    for (int first = periods.from; first <= periods.to; first += length) {
        const PeriodRange batch{first, std::min(first + length - 1, periods.to)};
        for (int period : batch)
            costSemiProducts(model, semis, period, observer);
        for (std::size_t index : finals)
            costFinalProduct(model, index, batch, observer);
    }
}

bool lacksSharingBase(const Model &model, int period)
{
    constexpr double Kopeck = 0.01;
    const Expenses &expenses = model.expenses[std::size_t(period)];
    return expenses.allShared >= Kopeck && expenses.sharingBase <= 0
        && std::ranges::any_of(model.products, [period](const Product &product) {
               return product.bearsOverheads() && product.plan.made[std::size_t(period)] > Fixed();
           });
}

} // namespace Costing
