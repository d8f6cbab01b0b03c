#include "EcoIndices.h"
#include "Queries.h"
#include "SeriesCaptions.h"

#include "model/fact/FactGoodsItem.h"
#include "model/names/CostRows.h"
#include "model/plan/trade/PlanGoodsItems.h"
#include "model/rows/ItemSums.h"

// Goods are asked for a caption with a table or a chart of the analysis in the place of the code, and its line in that
// of the period.

namespace {

Fixed fullUnitCost(const TCustomGoodsItem &goods, PeriodRange periods)
{
    const VariantContext &variant = *goods.variant();
    const TVyrItem *costs = variant.findRow(CostRow::TradeCosts), *revenue = variant.GainTotalItem();
    if (!costs || !revenue)
        return {};
    const auto shown = [periods](
                           const TVyrItem &row) { return GetWeightedSum(row, EcoCode::Sum, periods.from, periods.to); };
    return Fixed::muldiv(shown(goods), shown(*costs), shown(*revenue))
        / goods.GetSum(EcoCode::Quantity, periods.from, periods.to);
}

Fixed costIndex(const TCustomGoodsItem &goods, int code, Compared periods)
{
    return goods.GetData(periods.current, code) / goods.GetData(periods.base, code);
}

Fixed unitCostIndex(const TCustomGoodsItem &goods, Compared periods)
{
    if (goods.sumsRows() && !goods.HasEcoFlag(EcoFlag::CommonUnit))
        return costIndex(goods, GoodsCode::ShownCostOfSales, periods) / volumeIndex(goods, periods);
    return costIndex(goods, GoodsCode::ShownUnitCost, periods);
}

// In the charts of turnover.
QString turnoverCaption(const TCustomGoodsItem &goods, int line, const QString &ofRevenue)
{
    const bool isPurchase = line > EcoCode::Price;
    if (goods.HasEcoFlag(EcoFlag::Total))
        return isPurchase ? QStringLiteral("Закупочная стоимость реализованных товаров") : ofRevenue;
    return goods.GetName() + (isPurchase ? QStringLiteral(" (закупка)") : QStringLiteral(" (продажа)"));
}

} // namespace

std::optional<Param> TCustomGoodsItem::GetParam(int question, int period, int code) const
{
    const Compared periods{.current = code, .base = period};
    switch (question) {
    case RowQuery::Name: return captionOfSeries(*this, code == PlannedGoodsVolumes ? GoodsVolumes : code, period);
    case GoodsQuery::FullUnitCost: return fullUnitCost(*this, {code, period});
    case GoodsQuery::CostIndex: return costIndex(*this, GoodsCode::ShownCostOfSales, periods);
    case GoodsQuery::UnitCostIndex: return unitCostIndex(*this, periods);
    default: return TPlanEcoItem::GetParam(question, period, code);
    }
}

std::optional<Param> TFactGoodsItem::GetParam(int question, int period, int code) const
{
    constexpr int ShownTurnover = 370, Turnover = 372; // charts
    if (question != RowQuery::Name || (code != ShownTurnover && code != Turnover))
        return InNewRoubles::GetParam(question, period, code);
    const int line = code == ShownTurnover ? period % EcoCode::ShownReportedSum : period;
    if (line == EcoCode::Quantity && !HasEcoFlag(EcoFlag::Total))
        return QString();
    return turnoverCaption(*this, line, QStringLiteral("Выручка от реализации"));
}

std::optional<Param> TCustomPlanGoodsItem::GetParam(int question, int period, int code) const
{
    constexpr int ShownTurnover = 120, Turnover = 221; // charts
    const int line = code == ShownTurnover ? period % EcoCode::ShownReportedSum : period;
    if (question != RowQuery::Name || (code != ShownTurnover && code != Turnover) || line == EcoCode::Quantity)
        return TCustomGoodsItem::GetParam(question, period, code);
    return turnoverCaption(*this, line, QStringLiteral("Выручка от реализации товаров"));
}
