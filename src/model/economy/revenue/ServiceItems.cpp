#include "ServiceItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/expenses/SharedCosts.h"

void TServiceGainItem::CalcCostOneRealize(PeriodRange periods)
{
    periods.from = std::max(periods.from, 1);
    std::vector<CostPool> pools(std::size_t(lastPeriod() + 1));
    for (int period : periods)
        pools[std::size_t(period)] = costPool(*variant(), period, CostView::Spent);
    bearCosts(periods, pools, *variant()->GainTotalItem());
}

void TServiceGainItem::bearCosts(PeriodRange periods, std::span<const CostPool> pools, const TVyrItem &revenue)
{
    using namespace ProductCode;
    if (sumsRows()) {
        static constexpr SumColumn costs[] = {{CostOfSales}, {SoldWithoutOverheads}, {WageContributions}};
        for (TVyrItem *branch : branches()) {
            if (auto *service = dynamic_cast<TServiceGainItem *>(branch))
                service->bearCosts(periods, pools, revenue);
        }
        for (int period : periods)
            TVyrItem::SetData(period, IndirectShare, {});
        return sumChildren(*this, periods, costs);
    }
    const int method = variant()->GetCostSharing();
    const bool goesByRevenue = method == CostSharing::Revenue || method == CostSharing::OutputAtPrice;
    const std::vector<NormCosts> byNorms = normCostsOf(*this, periods, NormValue::FinishedMoney);
    for (int period : periods) {
        const CostPool &pool = pools[std::size_t(period)];
        const bool isRendered = GetSValue(period) != Fixed() || GetNValue(period) != Fixed();
        const NormCosts own = isRendered ? byNorms[std::size_t(period)] : NormCosts();
        const double share = goesByRevenue
            ? fractionOf(double(GetSValue(period).toReal()), revenue.GetData(period, EcoCode::Sum))
            : own.share(method, pool).value_or(0);
        const Fixed contributions = toFixed(own.contributions(pool));
        const Fixed direct = toFixed(own.all) + contributions + pool.sharedDirect.times(share);
        storeReal(period, columnOf(IndirectShare)->column, share);
        TVyrItem::SetData(period, WageContributions, contributions);
        TVyrItem::SetData(period, SoldWithoutOverheads, direct);
        TVyrItem::SetData(period, CostOfSales, direct + pool.overheads.times(share));
    }
}

Fixed TServiceGainItem::GetData(int period, int code) const
{
    using namespace ProductCode;
    switch (code) {
    case Produced: return GetNValue(period);
    case OutputCost: return GetData(period, CostOfSales);
    case UnitCostOfSales: return GetData(period, CostOfSales) / GetNValue(period);
    case UnitCostWithoutOverheads: return GetData(period, SoldWithoutOverheads) / GetNValue(period);
    default: return TGainItem::GetData(period, code);
    }
}
