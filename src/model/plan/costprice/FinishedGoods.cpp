#include "CostSteps.h"

// Finished goods are valued at their average cost: what was there plus what was made.
namespace Costing {
namespace {

void keepShareOfValue(Product &product, double share)
{
    product.cost.stock *= share;
    product.stockOverheads *= share;
    product.stockDirect = product.stockDirect * share;
}

// What is overdrawn is not there, so it has no part in the average. It waits until later output makes it good.
void setOverdrawnAside(Product &product)
{
    product.overdrawn.emplace(product.cost.stock, product.stockOverheads, product.stockDirect, product.stock);
    keepShareOfValue(product, 0);
    product.stock.shared = 0;
    product.stock.direct = 0;
}

void takeOverdrawnBack(Product &product)
{
    product.cost.stock += product.overdrawn->value;
    product.stockOverheads += product.overdrawn->overheads;
    product.stockDirect += product.overdrawn->direct;
    product.stock.shared += product.overdrawn->parts.shared;
    product.stock.direct += product.overdrawn->parts.direct;
    product.overdrawn.reset();
}

// What later output has cost more or less than was expected of it stays with the stock, until that is empty.
void sellRestOfValue(Model &model, Product &product)
{
    product.cost.sales += product.cost.stock;
    product.cost.salesOverheads += product.stockOverheads;
    addToTotals(model.sold, product, product.stock, 1);
    keepShareOfValue(product, 0);
    product.stock.shared = 0;
    product.stock.direct = 0;
}

double usedAsSemi(const Model &model, const Product &product)
{
    return product.semi ? model.usedAsSemi(std::size_t(&product - model.products.data()), product.period.number) : 0;
}

// Of what is there; below zero where customers bring back what they had, though nothing is left.
double perUnitOf(double available) { return available != 0 ? 1 / available : 0; }

// The stock will owe it.
void lend(const Model &model, Product &product, double quantity)
{
    product.isMissedBefore |= !product.hasBeenThere;
    if (!product.lastUnit)
        return;
    const UnitCost &unit = *product.lastUnit;
    const double overheads = overheadsIn(model, unit.parts.shared) * quantity;
    product.period.lent = quantity;
    product.cost.stock += unit.full * quantity;
    product.stockOverheads += overheads;
    product.stockDirect += unit.direct * quantity;
    product.stock.shared += unit.parts.shared * quantity;
    product.stock.direct += unit.parts.direct * quantity;

    Product::Overdrawn &owed = *product.overdrawn;
    owed.value -= unit.full * quantity;
    owed.overheads -= overheads;
    owed.direct += unit.direct * -quantity;
    owed.parts.shared -= unit.parts.shared * quantity;
    owed.parts.direct -= unit.parts.direct * quantity;
}

// Only where more may leave before the next output comes.
void keepUnit(Product &product, double perUnit)
{
    const std::span<const Fixed> made = product.plan.made;
    const auto now = std::size_t(product.period.number), next = now + 1;
    const bool isFirst = product.isMissedBefore && !product.hasBeenThere;
    const bool runsOut = next < made.size() && product.plan.stock[now] <= Fixed() && made[next] <= Fixed();
    product.hasBeenThere = true;
    if (!isFirst && !runsOut)
        return;
    product.lastUnit = UnitCost{product.cost.unit, product.cost.unitDirect,
        {(product.stock.shared + product.output.shared) * perUnit,
            (product.stock.direct + product.output.direct) * perUnit}};
    if (isFirst)
        product.firstUnit = product.lastUnit;
}

// Each expense enters with the output and leaves with the sales.
void turnPartsOver(Totals &sales, Product &product, Shares shares)
{
    const int period = product.period.number;
    Amounts &sharedSales = sales.shared[std::size_t(period)];
    for (std::size_t i = 0; i < sharedSales.size(); ++i)
        shares.turnOver(product.stock.shared[i], product.output.shared[i], sharedSales[i]);
    for (std::size_t i = 0; i < product.resources.size(); ++i)
        shares.turnOver(product.stock.direct[i], product.output.direct[i], sales.direct(product.resources[i], period));
}

// What the selling costs are shared by: the direct costs of what was sold, the output or the revenue.
double sellingBase(int sharing, const Product &product, DirectCosts sold)
{
    if (!isSharedByCosts(sharing))
        return sharing == CostSharing::Output ? product.cost.share : std::max(product.period.revenue, 0.0);
    sold.total -= sold.contributions;
    return baseOfKind(sharing, sold);
}

void sellShare(Model &model, Product &product, Shares shares)
{
    product.cost.sales = product.cost.stock * shares.sold;
    product.cost.salesOverheads = product.stockOverheads * shares.sold;
    product.cost.sellingBase = sellingBase(model.sharing, product, product.stockDirect * shares.sold);
    keepShareOfValue(product, shares.kept);
    turnPartsOver(model.sold, product, shares);
}

// Revenue without a quantity, as of a job: the period's output is its cost.
void sellOutput(Model &model, Product &product)
{
    product.cost.sales = product.cost.output;
    product.cost.salesOverheads = product.outputOverheads;
    product.cost.sellingBase = sellingBase(model.sharing, product, product.finished);
    addToTotals(model.sold, product, product.output, 1);

    product.cost.stock -= product.cost.output;
    product.stockOverheads -= product.outputOverheads;
    product.stockDirect += product.finished * -1;
    product.stock.shared -= product.output.shared;
    product.stock.direct -= product.output.direct;
}

// Customers bring back exactly what others buy. Without a stock to bear the overheads of that, they are cost of sales.
bool evensOutInStock(const Product &product)
{
    return std::ranges::binary_search(product.plan.evenSales, product.period.number)
        && (product.available() != 0 || product.spent.total > 0);
}

} // namespace

void openStock(const Model &model, Product &product)
{
    if (product.isInFirstPeriod()) {
        splitOpeningStock(model, product);
        product.stockOverheads = overheadsIn(model, product.stock.shared);
    }
    const double leaving = product.period.sold + product.period.toMaterials + usedAsSemi(model, product);
    const bool isMissing = product.available() <= 0 && leaving != 0;
    if (product.period.stockBefore < 0 || isMissing)
        setOverdrawnAside(product);
    if (isMissing)
        lend(model, product, leaving);

    const double perUnit = perUnitOf(product.available());
    product.stockDirect += product.finished;
    DirectCosts &direct = product.cost.unitDirect = product.stockDirect * perUnit;
    if (product.semi && product.valuation == Valuation::Materials) // whatever else was entered for it
        direct = {.total = direct.total, .materials = direct.total};
    if (product.units.empty())
        return;
    UnitCost &unit = product.unitIn(product.period.number);
    unit.direct = direct;
    unit.parts.direct = (product.stock.direct + product.output.direct) * perUnit;
}

void closeStock(Model &model, Product &product)
{
    const Product::Period &period = product.period;
    const double available = product.available(), perUnit = perUnitOf(available);
    product.cost.stock += product.cost.output;
    product.stockOverheads += product.outputOverheads;
    product.cost.unit = product.cost.stock * perUnit;
    if (!product.units.empty()) {
        UnitCost &unit = product.unitIn(period.number);
        unit.full = product.cost.unit;
        unit.parts.shared = (product.stock.shared + product.output.shared) * perUnit;
    }

    const bool hasValue = product.cost.unit > 0;
    const double sold = hasValue ? period.sold : 0, toMaterials = hasValue ? period.toMaterials : 0;
    const double asSemi = usedAsSemi(model, product), rest = available - sold - toMaterials - asSemi;
    if (hasValue && period.lent == 0)
        keepUnit(product, perUnit);
    if (toMaterials != 0) {
        addToTotals(model.toMaterials, product, product.stock, toMaterials * perUnit);
        addToTotals(model.toMaterials, product, product.output, toMaterials * perUnit);
    }
    sellShare(model, product, {sold * perUnit, perUnit != 0 ? rest * perUnit : 1});
    if (sold == 0 && period.revenue > 0 && !evensOutInStock(product))
        sellOutput(model, product);
    const bool hadShortage = product.overdrawn || product.cost.stock < 0;
    if (product.overdrawn)
        takeOverdrawnBack(product);
    if (hadShortage && product.plan.stock[std::size_t(period.number)] == Fixed())
        sellRestOfValue(model, product);
    model.expenses[std::size_t(period.number)].sellingBase += product.cost.sellingBase;
}

} // namespace Costing
