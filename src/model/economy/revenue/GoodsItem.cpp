#include "GoodsItem.h"

#include "model/economy/EcoIndices.h"
#include "model/economy/PeriodText.h"
#include "model/economy/SeriesCaption.h"
#include "model/economy/Stock.h"
#include "model/names/CostRows.h"
#include "model/names/Queries.h"
#include "model/names/RevenueRows.h"
#include "model/objects/ItemSums.h"
#include "model/objects/LoadScope.h"

namespace {

constexpr int GoodsStockNegative = 14171;
constexpr int PlannedGoodsVolumes = 121, GoodsVolumes = 374, GoodsProfitability = 375; // tables of the analysis

// The lines of those tables that are no value codes of all goods.
namespace GoodsLine {
enum Line : int {
    StockValue = 17,
    TradeCosts = 49,
    AcquisitionCost = 52,
    Profit = 54,
    ProfitRate = 55,
    MarkupToRevenue = 58,
    MarkupToCost = 59,
    OpeningStock = 267,
    OpeningStockValue = 277,
};
} // namespace GoodsLine

constexpr SeriesCaption goodsCaptions[] = {
    {GoodsVolumes, EcoCode::Quantity, u"Реализовано"},
    {GoodsVolumes, GoodsCode::BoughtQuantity, u"Закуплено"},
    {GoodsVolumes, GoodsCode::Stock, u"Остаток на конец периода"},
    {GoodsVolumes, GoodsLine::StockValue, u"Остаток на конец периода"},
    {GoodsVolumes, GoodsCode::Lost, u"Потери"},
    {GoodsVolumes, GoodsCode::CostOfSales, u"Себестоимость реализованных товаров"},
    {GoodsVolumes, GoodsLine::AcquisitionCost, u"Затраты на приобретение"},
    {GoodsVolumes, GoodsLine::OpeningStock, u"Остаток на начало периода"},
    {GoodsVolumes, GoodsLine::OpeningStockValue, u"Остаток на начало периода"},
    {GoodsProfitability, EcoCode::Price, u"Цена реализации"},
    {GoodsProfitability, GoodsCode::PurchasePrice, u"Закупочная стоимость"},
    {GoodsProfitability, GoodsLine::TradeCosts, u"Издержки обращения"},
    {GoodsProfitability, GoodsCode::Markup, u"Торговая надбавка"},
    {GoodsProfitability, GoodsLine::Profit, u"Прибыль (убыток)"},
    {GoodsProfitability, GoodsLine::ProfitRate, u"Рентабельность"},
    {GoodsProfitability, GoodsLine::MarkupToRevenue, u"Надбавка/Выручка"},
    {GoodsProfitability, GoodsLine::MarkupToCost, u"Надбавка/Закупочная стоимость"},
};

} // namespace

std::array<StdRow, 2> goodsResultRows(const char *costClass)
{
    return {{
        {.className = "TOneDataEcoItem",
            .id = GoodsRow::Markup,
            .flags = {EcoFlag::Total},
            .name = u"Торговая надбавка",
            .listed = false},
        {.className = costClass,
            .id = GoodsRow::PurchaseCost,
            .flags = {EcoFlag::Total, EcoFlag::Computed, EcoFlag::SumOnly},
            .name = u"Закупочная стоимость реализованных товаров",
            .listed = false},
    }};
}

Fixed TCustomGoodsItem::GetData(int period, int code) const
{
    using namespace GoodsCode;
    switch (code) {
    case CostOfSales: return GetGoodsSumValue(period);
    case Markup: return GetSValue(period) - GetGoodsSumValue(period);
    case ShownPurchaseSum: return GetYearWeightedSum(*this, PurchaseSum, period);
    case ShownCostOfSales: return GetYearWeightedSum(*this, CostOfSales, period);
    case ShownMarkup: return GetYearWeightedSum(*this, Markup, period);
    case ShownUnitCost: return GetData(period, ShownCostOfSales) / GetYearSum(*this, EcoCode::Quantity, period);
    default: return TPlanEcoItem::GetData(period, code);
    }
}

// Unlike goods have no quantities together.
Kind TCustomGoodsItem::GetValueKind(int code) const
{
    const Kind kind = code == GoodsCode::ShownUnitCost ? Kind::Price : TPlanEcoItem::GetValueKind(code);
    const bool needsUnit = kind == Kind::Quantity || kind == Kind::Price;
    return needsUnit && sumsRows() && !HasEcoFlag(EcoFlag::CommonUnit) ? Kind::None : kind;
}

Fixed TCustomGoodsItem::GetIntervalValue(int code, int from, int to) const
{
    return code == GoodsCode::Stock ? GetGRValue(to) : TPlanEcoItem::GetIntervalValue(code, from, to);
}

Fixed TCustomGoodsItem::expectedStock(int period) const
{
    return GetGRValue(period - 1) + value(period, GoodsColumn::BoughtQuantity) - GetNValue(period)
        - GetData(period, GoodsCode::Lost);
}

void TCustomGoodsItem::checkStocks(PeriodRange periods)
{
    DeleteErrorsWithId(GoodsStockNegative, periods);
    for (int period : periods) {
        if (period == 0)
            continue;
        const bool cannotBeTyped = variant()->GetIsFact() && period == lastPeriod();
        const Fixed closing = cannotBeTyped ? expectedStock(period) : GetGRValue(period);
        const auto isReported = variant()->GetIsFact() ? shortageBegins : shortageGrows;
        if (isReported(GetGRValue(period - 1), closing, {}))
            AddError(period, GoodsStockNegative, PeriodText(*this, period), QString(u'"' + GetName() + u'"'));
    }
}

Fixed TCustomGoodsItem::fullUnitCost(PeriodRange periods) const
{
    const TVyrItem *costs = variant()->findRow(CostRow::TradeCosts), *revenue = variant()->GainTotalItem();
    if (!costs || !revenue)
        return {};
    const auto shown = [periods](
                           const TVyrItem &row) { return GetWeightedSum(row, EcoCode::Sum, periods.from, periods.to); };
    return Fixed::muldiv(shown(*this), shown(*costs), shown(*revenue))
        / GetSum(EcoCode::Quantity, periods.from, periods.to);
}

Fixed TCustomGoodsItem::unitCostIndex(int current, int base) const
{
    const auto indexOf = [&](int code) { return GetData(current, code) / GetData(base, code); };
    if (sumsRows() && !HasEcoFlag(EcoFlag::CommonUnit))
        return indexOf(GoodsCode::ShownCostOfSales) / volumeIndex(*this, {current, base});
    return indexOf(GoodsCode::ShownUnitCost);
}

// A caption is asked for with a line in the place of the period, and a table in that of the code.
std::optional<Param> TCustomGoodsItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case RowQuery::Name:
        return captionOfSeries(GetName(), goodsCaptions, code == PlannedGoodsVolumes ? GoodsVolumes : code, period);
    case GoodsQuery::FullUnitCost: return fullUnitCost({code, period});
    case GoodsQuery::CostIndex:
        return GetData(code, GoodsCode::ShownCostOfSales) / GetData(period, GoodsCode::ShownCostOfSales);
    case GoodsQuery::UnitCostIndex: return unitCostIndex(code, period);
    default: return TPlanEcoItem::GetParam(question, period, code);
    }
}

void TCustomGoodsItem::SaveHeadToStream(TagWriter &writer) const
{
    TPlanEcoItem::SaveHeadToStream(writer);
    if (!HasEcoFlag(EcoFlag::Total))
        writer.WriteInteger(GetUnitCode());
}

void TCustomGoodsItem::LoadHeadFromStream(TagReader &reader)
{
    constexpr int UnitAdded = 12;
    TPlanEcoItem::LoadHeadFromStream(reader);
    if (!HasEcoFlag(EcoFlag::Total) && !LoadScope::isBelow(UnitAdded))
        loadUnit(reader);
}
