#include "FactGoodsItem.h"

#include "model/economy/ChildSums.h"
#include "model/economy/Stock.h"
#include "model/rows/ItemSums.h"

void TFactGoodsItem::evaluate(PeriodRange periods)
{
    if (sumsRows()) {
        DeleteProblems({0, lastPeriod()}); // of the time when it was a single kind of goods
        return InNewRoubles::evaluate(periods);
    }
    const PeriodRange checked{KeepsRests() ? std::max(periods.from, 1) : 1, periods.to};
    DeleteProblems(checked);
    if (KeepsRests())
        RecalcStocks(periods.from);
    for (int period : checked)
        compareTypedStock(*this, period, expectedStock(period), GetGRValue(period));
    checkStocks(checked);
}

void TFactGoodsItem::RecalcStocks(int from)
{
    if (sumsRows())
        return InNewRoubles::RecalcStocks(from);
    for (int period : PeriodRange{std::max(from, 1), lastPeriod()})
        store(period, GoodsColumn::Stock, expectedStock(period));
    if (!KeepsRests())
        store(lastPeriod(), GoodsColumn::Stock, {}); // nobody can type that one
}

void TFactGoodsItem::sumUp(PeriodRange periods)
{
    using namespace GoodsCode;
    static constexpr SumColumn purchases[] = {{PurchaseSum}, {BoughtQuantity}, {Stock}, {Lost},
        {.source = PurchaseSum, .target = PurchasePrice, .per = EcoCode::Quantity}};
    sumChildren(*this, periods, tripleSums, Sign::Plus, unitOf(*this));
    sumChildren(*this, periods, purchases, Sign::Plus, unitOf(*this));
}

void TFactGoodsItem::stored(int period, int column)
{
    if (period == 0)
        return;
    const Role computed = activeFactor() == Role::Sum ? Role::Sum : Role::Price;
    if (column <= EcoColumn::Price)
        followTriple(period, {}, column, computed, true);
    if (column == EcoColumn::Quantity || column == GoodsColumn::PurchaseSum || column == GoodsColumn::PurchasePrice)
        followTriple(period, {GoodsColumn::PurchaseSum, EcoColumn::Quantity, GoodsColumn::PurchasePrice}, column,
            computed, true);
}

Fixed TFactGoodsItem::GetData(int period, int code) const
{
    using namespace GoodsCode;
    switch (code) {
    case Markup: return GetSValue(period) - GetData(period, PurchaseSum);
    case ShownPurchasePrice:
    case ShownUnitCost: return GetData(period, ShownPurchaseSum) / GetYearSum(*this, EcoCode::Quantity, period);
    default: return InNewRoubles::GetData(period, code);
    }
}

void TFactGoodsItem::CloneTo(TVyrItem &target) const
{
    InNewRoubles::CloneTo(target);
    openWithClosingStocks(*this, target, {{GoodsCode::Stock, GoodsCode::ClosingStock}});
}

bool TFactGoodsItem::CanStoreValue(int period, int code) const
{
    return (code != GoodsCode::Stock || takesTypedStock(*this, period, KeepsRests()))
        && InNewRoubles::CanStoreValue(period, code);
}
