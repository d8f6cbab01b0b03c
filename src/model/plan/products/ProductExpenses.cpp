#include "ProductExpenses.h"

#include "PlanProductItem.h"

#include "model/economy/ChildSums.h"
#include "model/economy/expenses/CostCode.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/plan/costs/CostPriceFamily.h"

namespace {

// What a product has consumed of an expense in a period, and which share of all that it holds then leaves.
struct WipStep {
    double added, leavingShare;
};

// Period 0 has the opening balance in place of an output.
template<class StepOf> double passedOnIn(int period, double opening, StepOf stepOf)
{
    double held = opening, passed = opening;
    for (int earlier : PeriodRange{1, period}) {
        const WipStep step = stepOf(earlier);
        passed = (held + step.added) * step.leavingShare;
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
    return passedOnIn(period, opening, [&](int when) { return WipStep{borne(when), product.cost(when).passedShare}; });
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
        return realOf(contributions.GetData(when, EcoCode::Price)) / realOf(TCustomEcoItem::RateUnit);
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

std::optional<Fixed> plannedExpenseIn(const TVyrItem &products, ExpenseIn where, const TVyrItem &expense, int period)
{
    const auto *costs = dynamic_cast<const TCostPriceFamily *>(expense.GetFamily());
    if (!costs)
        return std::nullopt;
    if (where == ExpenseIn::MineralTax)
        return ofMineralTax(products, expense, period);
    if (where == ExpenseIn::OwnOutput)
        return period > 0 ? ownPartIn(products, expense, period) : Fixed();
    if (where == ExpenseIn::WorkInProgress && period == 0)
        return ownPartIn(products, expense, 0);
    return costs->expenseInProduct(where, expense, products, period);
}
