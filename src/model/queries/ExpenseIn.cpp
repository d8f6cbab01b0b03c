#include "ExpenseIn.h"

#include "model/economy/ChildSums.h"
#include "model/economy/TaxRate.h"
#include "model/economy/expenses/CostCode.h"
#include "model/economy/expenses/SharedCosts.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/plan/costs/CostPriceFamily.h"
#include "model/plan/costs/CostSources.h"

namespace {

using Costing::Parts;

// As the cost price carries it. Nothing keeps that for all products, expenses and periods: it is found by going through
// the periods once more.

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

Fixed carriedExpense(
    const TFamily &costs, ExpenseIn where, const TVyrItem &expense, const TVyrItem &product, int period)
{
    if (period < (where == ExpenseIn::OneUnit ? 0 : 1) || period > product.lastPeriod())
        return {};
    if (!expense.addends().empty()) {
        Fixed sum;
        for (const Addend &addend : expense.addends())
            sum += carriedExpense(costs, where, *addend.row, product, period);
        return sum;
    }
    CostSources sources(costs, CostSources::Details::Wanted);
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

// Without what came with semi-products

// What a product has consumed of an expense in a period, and which share of all that it holds then leaves.
struct WipStep {
    double added, leavingShare;
    bool passesBy = false; // only what was added leaves
};

// Period 0 has the opening balance in place of an output.
template<class StepOf> double passedOnIn(int period, double opening, StepOf stepOf)
{
    double held = opening, passed = opening;
    for (int earlier : PeriodRange{1, period}) {
        const WipStep step = stepOf(earlier);
        passed = step.passesBy ? step.added : (held + step.added) * step.leavingShare;
        held += step.added - passed;
    }
    return passed;
}

// Only at production cost do the shared expenses wait in work in progress. A mineral bears its tax alone.
double ownSharedExpense(const TPlanProductItem &product, const TVyrItem &expense, int period)
{
    const auto borne = [&](int when) {
        const bool isMineralTax = expense.GetGroupNo() == RowGroup::Revenue;
        const double share = isMineralTax ? double(&expense == product.mineralTax()) : product.cost(when).share;
        return realOf(expense.GetData(when, EcoCode::Sum)) * share;
    };
    if (!product.HasWIP() || product.GetWIPMethod() != Valuation::ProductionCost)
        return borne(period);
    const double opening = product.IsSemiProduct() ? 0 : borne(1) * product.cost(0).passedShare;
    return passedOnIn(period, opening, [&](int when) {
        const ProductCost &cost = product.cost(when);
        return WipStep{borne(when), cost.passedShare, cost.isIdle};
    });
}

// Contributions leave work in progress with the wages on which they were due.
double ownContributions(const TPlanProductItem &product, const TVyrItem &contributions, int period)
{
    const auto ofWages = [&product](auto amountOf) {
        double sum = 0;
        for (const Norm *norm : product.norms())
            sum += norm->resource().HasEcoFlag(EcoFlag::Staff) ? amountOf(*norm) : 0;
        return sum;
    };
    const auto wagesAs = [&](int code, int when) {
        return ofWages([=](const Norm &norm) { return norm.GetValue(when, code); });
    };
    const auto rate = [&](int when) {
        return realOf(contributions.GetData(when, EcoCode::Price)) / realOf(TaxRate::Whole);
    };
    const auto due = [&](int when) {
        return rate(when) * ofWages([when](const Norm &norm) {
            const double paid = realOf(norm.resource().GetData(when, EcoCode::Sum));
            const double base = realOf(norm.resource().GetData(when, CostCode::ContributionBase));
            return paid != 0 ? norm.usedMoney(when) * base / paid : 0;
        });
    };
    if (!product.HasWIP())
        return due(period);
    return passedOnIn(period, wagesAs(NormValue::InProgressMoney, 0) * rate(1), [&](int when) {
        const double finished = wagesAs(NormValue::FinishedMoney, when);
        return WipStep{due(when), finished > 0 ? finished / (finished + wagesAs(NormValue::InProgressMoney, when)) : 0};
    });
}

// In the output, or in the opening work in progress; what came with semi-products is left out.
double ownPartOf(const TPlanProductItem &product, const TVyrItem &expense, int period)
{
    if (expense.IsDeleted() || expense.HasEcoFlag(EcoFlag::Delivery))
        return 0;
    if (hasRowsBelow(expense)) {
        double sum = 0;
        forRowsBelow(expense, [&](const TVyrItem &part) { sum += ownPartOf(product, part, period); });
        return sum;
    }
    if (!expense.goesByNorms())
        return ownSharedExpense(product, expense, period);
    if (expense.id() == CostRow::DirectContributions.id())
        return ownContributions(product, expense, period);
    const auto norm = std::ranges::find(product.norms(), &expense, [](const Norm *one) { return &one->resource(); });
    if (norm == product.norms().end())
        return 0;
    return (*norm)->GetValue(period, period == 0 ? NormValue::OpeningMoney : NormValue::FinishedMoney);
}

Fixed ownPartIn(const TVyrItem &products, const TVyrItem &expense, int period)
{
    if (period < 0 || period > products.lastPeriod())
        return {};
    const auto *product = dynamic_cast<const TPlanProductItem *>(&products);
    if (product && !product->isGroup())
        return roundedMoney(ownPartOf(*product, expense, period));
    return sumBelow(products, [&](const TVyrItem &row) { return ownPartIn(row, expense, period); });
}

Fixed ofMineralTax(const TVyrItem &products, const TVyrItem &expense, int period)
{
    const auto *product = dynamic_cast<const TPlanProductItem *>(&products);
    return product && product->mineralTax() == &expense ? expense.GetData(period, EcoCode::Sum) : Fixed();
}

} // namespace

std::optional<Fixed> expenseIn(const TGainItem &sold, ExpenseIn where, const TVyrItem &expense, int period)
{
    const auto *costs = dynamic_cast<const TCostPriceFamily *>(expense.GetFamily());
    if (!costs)
        return where == ExpenseIn::OwnOutput ? std::optional(GetResourceCost(sold, expense, period)) : std::nullopt;
    if (where == ExpenseIn::MineralTax)
        return ofMineralTax(sold, expense, period);
    if (where == ExpenseIn::OwnOutput)
        return period > 0 ? ownPartIn(sold, expense, period) : Fixed();
    if (where == ExpenseIn::WorkInProgress && period == 0)
        return ownPartIn(sold, expense, 0);
    return carriedExpense(*costs, where, expense, sold, period);
}
