#include "GoodsItem.h"

#include "model/economy/ChildSums.h"
#include "model/economy/PeriodText.h"
#include "model/economy/Stock.h"
#include "model/names/RevenueRows.h"
#include "model/problems/ProblemTable.h"
#include "model/rows/ItemSums.h"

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
    case ClosingStock: return GetClosingStock(period);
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

Fixed TCustomGoodsItem::GetClosingStock(int period) const
{
    const Fixed stock = GetGRValue(period);
    if (!variant()->GetIsFact() || period == 0)
        return stock;
    if (sumsRows())
        return unitOf(*this) == Unit::Mixed ? Fixed() : sumBelow(*this, period, GoodsCode::ClosingStock);
    return closingStock(*this, period, {.quantity = expectedStock(period)}, {.quantity = stock}).quantity;
}

void TCustomGoodsItem::checkStocks(PeriodRange periods)
{
    for (int period : periods) {
        if (period == 0)
            continue;
        const auto isReported = variant()->GetIsFact() ? shortageBegins : shortageGrows;
        if (isReported(GetGRValue(period - 1), GetClosingStock(period), {}))
            AddError(period, Problem::GoodsStockNegative, PeriodText(*this, period), QString(u'"' + GetName() + u'"'));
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
    if (!HasEcoFlag(EcoFlag::Total) && !isFromBefore(UnitAdded))
        loadUnit(reader);
}
