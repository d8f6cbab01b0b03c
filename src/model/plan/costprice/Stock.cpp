#include "CostSteps.h"

#include <numeric>

// Finished goods are valued at their average cost: what was there plus what was made.
namespace Costing {
namespace {

double overheadsIn(const Model &model, const Parts &parts)
{
    return std::reduce(&parts.shared[0], &parts.shared[0] + model.overheadCount);
}

// Revenue without a quantity, as of a job: the period's output is its cost.
void sellOutput(Model &model, Product &product)
{
    product.cost.sales = product.cost.output;
    product.cost.salesOverheads = overheadsIn(model, product.output);
    product.soldDirect = product.finished;
    addToTotals(model.sold, product, product.output, 1);

    product.cost.stock -= product.cost.output;
    product.stockDirect += product.finished * -1;
    product.stock.shared -= product.output.shared;
    product.stock.direct -= product.output.direct;
}

void sellShare(Model &model, Product &product, double share)
{
    product.cost.sales = product.cost.stock * share;
    product.cost.salesOverheads = overheadsIn(model, product.stock) * share;
    product.soldDirect = product.stockDirect * share;
    addToTotals(model.sold, product, product.stock, share);
}

void keepShare(Product &product, double share)
{
    product.cost.stock *= share;
    product.stockDirect = product.stockDirect * share;
    product.stock.shared *= share;
    product.stock.direct *= share;
}

// What the selling costs are shared by: the direct costs of what was sold, the output or the revenue.
double sellingBase(int sharing, const Product &product)
{
    DirectCosts byNorms = product.soldDirect;
    byNorms.total -= byNorms.contributions;
    switch (sharing) {
    case CostSharing::Revenue:
    case CostSharing::OutputAtPrice: return product.period.revenue;
    case CostSharing::Output: return product.cost.share;
    default: return baseOfKind(sharing, byNorms);
    }
}

} // namespace

// An overdrawn stock is an error of the plan; the next period starts from nothing.
void openStock(const Model &model, Product &product)
{
    if (model.isFirst)
        splitOpeningStock(model, product);
    if (product.period.stockBefore < 0)
        keepShare(product, 0);
}

void averageDirectCosts(Product &product)
{
    const double perUnit = quotient(1, product.available());
    product.stockDirect += product.finished;
    product.stock.direct += product.output.direct;
    DirectCosts &unit = product.cost.unitDirect;
    unit = product.stockDirect * perUnit;
    if (!product.semi)
        return;
    product.unit.direct = product.stock.direct * perUnit;
    if (product.valuation == Valuation::Materials) // whatever else was entered for it
        unit = {.total = unit.total, .materials = unit.total};
}

void closeStock(Model &model, Product &product)
{
    const Product::Period &period = product.period;
    const double perUnit = quotient(1, product.available());
    product.cost.stock += product.cost.output;
    product.stock.shared += product.output.shared;
    product.cost.unit = product.cost.stock * perUnit;
    if (product.semi || model.keepsUnitParts) {
        product.unit.shared = product.stock.shared * perUnit;
        product.unit.direct = product.stock.direct * perUnit;
    }

    const bool hasValue = product.cost.unit > 0;
    const double sold = hasValue ? std::max(period.sold, 0.0) : 0, toMaterials = hasValue ? period.toMaterials : 0;
    sellShare(model, product, sold * perUnit);
    if (toMaterials != 0)
        addToTotals(model.toMaterials, product, product.stock, toMaterials * perUnit);
    if (perUnit > 0)
        keepShare(product, (product.available() - sold - toMaterials - product.usedAsSemi) * perUnit);
    if (sold == 0 && period.revenue > 0)
        sellOutput(model, product);
}

void shareSellingCosts(Model &model)
{
    double total = 0;
    for (const Product &product : model.products)
        total += model.sellingCosts > 0 ? sellingBase(model.sharing, product) : 0;
    for (Product &product : model.products)
        product.cost.selling = total > 0 ? model.sellingCosts * sellingBase(model.sharing, product) / total : 0;
}

} // namespace Costing
