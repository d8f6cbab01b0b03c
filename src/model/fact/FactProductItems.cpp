#include "FactProductItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/EcoFamily.h"
#include "model/economy/expenses/SharedCosts.h"

// What all products share in one period.
struct PeriodCosts {
    CostPool pool = {};
    int method = CostSharing::None;
    Fixed base = {}; // of all products, where the method goes by revenue or by output
    bool canBeShared = true;
};

namespace {

constexpr double SmallestCoefficient = 0.00001;

constexpr SumColumn outputCostSum[] = {{ProductCode::OutputCost}};

template<class Visit> void forFactProducts(const TVyrItem &group, Visit visit)
{
    for (TVyrItem *branch : group.branches()) {
        if (auto *product = dynamic_cast<TFactProductItem *>(branch))
            visit(*product);
    }
}

// A product that is not sold has no unit to bear a share.
Fixed outputOfSoldProducts(const TVyrItem &row, int period)
{
    if (hasRowsBelow(row))
        return sumBelow(row, [period](const TVyrItem &product) { return outputOfSoldProducts(product, period); });
    return row.GetData(period, EcoCode::Quantity) != Fixed() ? row.GetData(period, ProductCode::Produced) : Fixed();
}

int baseCodeOf(int method)
{
    return method == CostSharing::Output       ? ProductCode::Produced
        : method == CostSharing::OutputAtPrice ? ProductCode::OutputAtPrice
                                               : int(EcoCode::Sum);
}

bool isCostOfSales(int code) { return code == ProductCode::CostOfSales || code == ProductCode::SoldWithoutOverheads; }

} // namespace

double TFactProductItem::outputShare(int period, const PeriodCosts &costs) const
{
    return costs.method == CostSharing::None
        ? 0
        : fractionOf(double(GetData(period, baseCodeOf(costs.method)).toReal()), costs.base);
}

void TFactProductItem::CalcCostProduct(PeriodRange periods, std::span<const PeriodCosts> costs)
{
    using namespace ProductCode;
    if (sumsRows()) {
        static constexpr SumColumn sums[] = {{OutputCost}, {DirectCosts}, {IndirectCosts}, {WageContributions}};
        forFactProducts(*this, [&](TFactProductItem &product) { product.CalcCostProduct(periods, costs); });
        for (int period : periods)
            SetCostShare(period, IndirectShare, 0);
        return sumChildren(*this, periods, sums);
    }
    const std::vector<NormCosts> byNorms = normCostsOf(*this, periods, NormValue::FinishedMoney);
    for (int period : periods) {
        const PeriodCosts &all = costs[std::size_t(period)];
        const NormCosts &own = byNorms[std::size_t(period)];
        const double share = own.share(all.method, all.pool).value_or(outputShare(period, all));
        const Fixed contributions = toFixed(own.contributions(all.pool));
        const Fixed direct = toFixed(own.all) + contributions;
        const Fixed indirect = (all.pool.sharedDirect + all.pool.overheads).times(share);
        SetCostShare(period, IndirectShare, share);
        SetData(period, WageContributions, contributions);
        SetData(period, DirectCosts, direct);
        SetData(period, IndirectCosts, indirect);
        SetData(period, OutputCost, direct + indirect);
    }
}

// The share of one unit sold.
double TFactProductItem::unitShare(int period, const PeriodCosts &costs) const
{
    if (costs.method == CostSharing::None)
        return 0;
    const Fixed base = costs.method == CostSharing::Output ? GetPNValue(period) : GetSValue(period);
    return fractionOf(fractionOf(double(base.toReal()), GetNValue(period)), costs.base);
}

void TFactProductItem::CalcUnitCosts(PeriodRange periods, std::span<const PeriodCosts> costs)
{
    using namespace ProductCode;
    if (sumsRows()) {
        forFactProducts(*this, [&](TFactProductItem &product) { product.CalcUnitCosts(periods, costs); });
        return averageUnitCosts(periods);
    }
    const std::vector<NormCosts> byNorms = normCostsOf(*this, periods, NormValue::StockUnitMoney);
    for (int period : periods) {
        const PeriodCosts &all = costs[std::size_t(period)];
        const bool hasCost = all.canBeShared && GetNValue(period) != Fixed();
        const NormCosts own = hasCost ? byNorms[std::size_t(period)] : NormCosts();
        const double share = hasCost ? own.share(all.method, all.pool).value_or(unitShare(period, all)) : 0;
        const double direct = own.all + own.contributions(all.pool);
        const double indirect = share * double((all.pool.sharedDirect + all.pool.overheads).toReal());
        SetCostShare(period, BaseShare, share);
        SetCostShare(period, UnitCostOfSales, direct + indirect);
        SetData(period, UnitDirectCosts, toFixed(direct));
        SetData(period, UnitIndirectCosts, toFixed(indirect));
        SetData(period, UnitCostWithoutOverheads, toFixed(direct) + all.pool.sharedDirect.times(share));
    }
}

void TFactProductItem::averageUnitCosts(PeriodRange periods)
{
    using namespace ProductCode;
    for (int period : periods) {
        SetCostShare(period, BaseShare, 0);
        SetCostShare(
            period, UnitCostOfSales, fractionOf(double(GetData(period, CostOfSales).toReal()), GetNValue(period)));
        SetData(period, UnitDirectCosts, {});
        SetData(period, UnitIndirectCosts, {});
        SetData(period, UnitCostWithoutOverheads, GetData(period, SoldWithoutOverheads) / GetNValue(period));
    }
}

// Unlike products have costs together, although they have no unit.
Fixed TFactProductItem::GetData(int period, int code) const
{
    return isCostOfSales(code) && sumsRows() ? sumBelow(*this, period, code) : InNewRoubles::GetData(period, code);
}

void TFactProductItem::CloneTo(TVyrItem &target) const
{
    InNewRoubles::CloneTo(target);
    openWithClosingStocks(*this, target, {{ProductCode::Stock, ProductCode::ClosingStock}});
}

void TFactGainItem::CalcCostProduct(PeriodRange periods)
{
    const int method = variant()->GetCostSharing();
    std::vector<PeriodCosts> costs(std::size_t(lastPeriod() + 1));
    for (int period : periods)
        costs[std::size_t(period)] = {
            costPool(*variant(), period, CostView::Spent), method, GetData(period, baseCodeOf(method))};
    forFactProducts(*this, [&](TFactProductItem &product) { product.CalcCostProduct(periods, costs); });
    sumChildren(*this, periods, outputCostSum);
}

void TFactGainItem::CalcCostOneRealize(PeriodRange periods)
{
    const auto &family = dynamic_cast<const TEcoFamily &>(*variant()->family(Family::FactCosts));
    const int method = variant()->GetCostSharing();
    std::vector<PeriodCosts> costs(std::size_t(lastPeriod() + 1));
    for (int period : periods) {
        costs[std::size_t(period)] = {.pool = costPool(*variant(), period, CostView::Reported),
            .method = method,
            .base = method == CostSharing::Output ? outputOfSoldProducts(*this, period) : GetSValue(period),
            .canBeShared = family.costCoefficient(period) > SmallestCoefficient};
    }
    forFactProducts(*this, [&](TFactProductItem &product) { product.CalcUnitCosts(periods, costs); });
}

Fixed TFactGainItem::GetData(int period, int code) const
{
    return isCostOfSales(code) ? sumBelow(*this, period, code) : InNewRoubles::GetData(period, code);
}

void TFactGainItem::AssignEcoFlags(EcoSet flags)
{
    const bool losesUnit = HasEcoFlag(EcoFlag::CommonUnit) && !flags.has(EcoFlag::CommonUnit);
    InNewRoubles::AssignEcoFlags(flags);
    if (losesUnit)
        CheckCostSharingMethod(GetIdentNo());
}
