#include "NormResults.h"

#include "model/plan/costprice/WorkInProgress.h"
#include "model/plan/products/PlanProductItem.h"

#include <cmath>

namespace {

using Result = Norm::Result;

bool differ(double a, double b)
{
    constexpr double Rounding = 1e-9;
    return std::abs(a - b) > Rounding * std::max(1.0, std::abs(a));
}

bool opensWithWork(const TPlanProductItem &product) { return product.GetData(0, ProductCode::InProgress) > Fixed(); }

Costing::WipRule ruleIn(const TPlanProductItem &product, int period)
{
    return {.percent = realOf(product.GetData(period, ProductCode::WipPercent)),
        .produces = product.GetPNValue(period) > Fixed()};
}

Result resultOf(const Norm &norm, const TPlanProductItem &product)
{
    if (!product.hasWipByPercent() || !norm.HasWIP())
        return Result::None;
    return norm.resource().HasEcoFlag(EcoFlag::EntersWorkInProgress) ? Result::Norm : Result::Consumption;
}

// The estimate of the opening balance depends on what follows. If the new one would be another, the old one stays.
void keepOpening(Norm &norm, const Costing::WipRule &first)
{
    if (norm.openingInProgress && !norm.keepsOpening)
        return;
    const double shown = norm.GetValue(0, NormValue::OpeningInProgress);
    const auto estimate = norm.result() == Result::Consumption
        ? openingByPercent(first, norm.consumed[1], norm.forOutput(1))
        : std::nullopt;
    norm.keepsOpening = !estimate || differ(*estimate, shown);
    norm.openingInProgress = norm.keepsOpening ? std::optional(shown) : std::nullopt;
}

// What follows is no entry any more, even if a file or the former way of planning has it as one. But the norm of period
// 1 stays if the opening balance and the consumption, which are both entered, would make it another.
void dropNorms(Norm &norm, const TPlanProductItem &product)
{
    const double finished = norm.norm[1] * (norm.list().entry() == Entry::Unit ? norm.volume(1) : 1);
    const auto contradicts = [&](const Costing::WipRule &rule) {
        return norm.openingInProgress && opensWithWork(product)
            && firstFlowThroughWip(rule, *norm.openingInProgress, norm.consumed[1], finished).openingDisagrees;
    };
    for (int period = 1; period <= product.lastPeriod(); ++period) {
        const Costing::WipRule rule = ruleIn(product, period);
        if (rule.produces && !rule.keepsAll() && !(period == 1 && contradicts(rule)))
            norm.norm.set(period, 0, product.lastPeriod());
    }
}

void dropConsumption(Norm &norm, const TPlanProductItem &product)
{
    for (int period = 1; period <= product.lastPeriod(); ++period) {
        const Costing::WipRule rule = ruleIn(product, period);
        const double finished = norm.forOutput(period);
        if (rule.keepsAll() || (!rule.produces && finished == 0))
            continue;
        if (period == 1 && !opensWithWork(product)) // it waits until the plan does
            norm.entersFirstConsumption &= differ(norm.consumed[1], flowThroughWip(rule, 0, 0, finished).consumed);
        if (period > 1 || !norm.entersFirstConsumption)
            norm.consumed.set(period, 0, product.lastPeriod());
    }
}

// What is made, and how much of it stays in progress. How much there is at the start is only an estimate's business.
std::vector<Fixed> outputOf(const TPlanProductItem &product)
{
    std::vector<Fixed> output{Fixed::whole(opensWithWork(product))};
    for (int period = 1; period <= product.lastPeriod(); ++period) {
        output.push_back(product.GetPNValue(period));
        output.push_back(product.GetData(period, ProductCode::WipPercent));
    }
    return output;
}

} // namespace

void chooseResult(Norm &norm, const TPlanProductItem &product)
{
    const Result before = norm.result(), result = resultOf(norm, product);
    if (result == before)
        return;
    const bool isSwitched = before != Result::None && result != Result::None;
    if (isSwitched && norm.takeBack(result, outputOf(product)))
        return;
    const double ofOpeningStock = norm.normOfOpeningStock();
    if (isSwitched)
        norm.switchResult(result, outputOf(product));
    else
        norm.setResult(result);
    if (isSwitched && opensWithWork(product) && !ruleIn(product, 1).keepsAll())
        keepOpening(norm, ruleIn(product, 1));
    if (result == Result::Norm) {
        if (isSwitched && norm.list().entry() == Entry::Volume)
            norm.openingNorm = ofOpeningStock;
        dropNorms(norm, product);
    } else if (result == Result::Consumption) {
        if (isSwitched && opensWithWork(product))
            norm.entersFirstConsumption |= differ(norm.consumed[1], firstConsumption(norm, product));
        dropConsumption(norm, product);
    }
}

double firstConsumption(const Norm &norm, const TPlanProductItem &product)
{
    const Costing::WipRule rule = ruleIn(product, 1);
    if (norm.entersFirstConsumption || rule.keepsAll())
        return norm.consumed[1];
    return flowThroughWip(rule, norm.openingInProgress.value_or(0), 0, norm.forOutput(1)).consumed;
}
