#include "CostPriceFamily.h"
#include "CostSources.h"

// How much of an expense a product holds. Nothing keeps that for all products, expenses and periods: it is found by
// going through the periods once more.

namespace {

using Costing::Parts;

Parts scaledParts(const Parts &parts, double factor) { return {parts.shared * factor, parts.direct * factor}; }

Parts consumedParts(const Costing::Model &model, const Costing::Product &product)
{
    const int period = product.period.number;
    Parts parts{
        model.expenses[std::size_t(period)].shared * product.cost.share, Costing::Amounts(product.resources.size())};
    if (product.mineralTax)
        parts.shared[*product.mineralTax] = product.period.tax.amount;
    parts.direct[Costing::Contributions] = product.spent.contributions;
    for (const Costing::ResourceUse &use : product.uses)
        parts.direct[use.slot] = use.consumed * model.price(use.source, period);
    return parts;
}

Parts partsIn(ExpenseIn where, const Costing::Model &model, const Costing::Product &product)
{
    const Parts &unit = product.unitIn(product.period.number).parts;
    switch (where) {
    case ExpenseIn::OneUnit: return unit;
    case ExpenseIn::Sales:
        if (product.period.sold > 0 && product.cost.unit > 0)
            return scaledParts(unit, product.period.sold);
        return scaledParts(product.output, product.period.revenue > 0 ? 1 : 0);
    case ExpenseIn::Consumption: return consumedParts(model, product);
    case ExpenseIn::WorkInProgress: return partsInProgress(product);
    case ExpenseIn::Output: return product.output;
    case ExpenseIn::FinalOutput: return scaledParts(product.output, product.semi ? 0 : 1);
    default: return {}; // the products themselves know
    }
}

double partOf(const TVyrItem &expense, const CostSources &sources, const Costing::Product &product, const Parts &parts)
{
    const auto counts = [&expense](const TVyrItem *row) { return row && row->isWithin(expense); };
    double sum = 0;
    for (std::size_t i = 0; i < parts.shared.size(); ++i)
        sum += counts(sources.shared[i]) ? parts.shared[i] : 0;
    for (std::size_t slot = 0; slot < parts.direct.size(); ++slot)
        sum += counts(sources.resources[product.resources[slot]].row) ? parts.direct[slot] : 0;
    return sum;
}

// After period 1, whose average unit is a mix of the opening stock and that period's output.
double partOfOpeningUnit(const TVyrItem &expense, const CostSources &sources, const Costing::Product &product)
{
    if (!(product.openingQuantity > 0))
        return 0;
    const double available = partOf(expense, sources, product, product.unitIn(1).parts) * product.available();
    return (available - partOf(expense, sources, product, product.output)) / product.openingQuantity;
}

} // namespace

Fixed TCostPriceFamily::expenseInProduct(
    ExpenseIn where, const TVyrItem &expense, const TVyrItem &product, int period) const
{
    if (period < (where == ExpenseIn::OneUnit ? 0 : 1) || period > product.lastPeriod())
        return {};
    if (!expense.addends().empty()) {
        Fixed sum;
        for (const Addend &addend : expense.addends())
            sum += expenseInProduct(where, *addend.row, product, period);
        return sum;
    }
    CostSources sources(*this, CostSources::Details::Wanted);
    const PeriodRange periods{1, std::max(period, 1)};
    sources.read(periods);
    costPeriods(sources.model, periods);
    double sum = 0;
    for (std::size_t i = 0; i < sources.products.size(); ++i) {
        const Costing::Product &one = sources.model.products[i];
        if (!sources.products[i].row->isWithin(product))
            continue;
        sum += period == 0 ? partOfOpeningUnit(expense, sources, one)
                           : partOf(expense, sources, one, partsIn(where, sources.model, one));
    }
    return roundedMoney(sum);
}
