#include "FactGainFamily.h"

#include "model/economy/GoodsItem.h"
#include "model/economy/RowSeries.h"
#include "model/names/StatementRows.h"

namespace {

constexpr StdRow revenueChecks[] = {
    {.className = "TFactImportItem",
        .id = FactRevenueRow::ByReport,
        .flags = {EcoFlag::Computed, EcoFlag::Permanent},
        .source = PeriodReportRow::Revenue,
        .name = u"Чистая выручка по отчету",
        .listed = false},
    {.className = "TFactDifferenceItem",
        .id = FactRevenueRow::Difference,
        .flags = {EcoFlag::Computed, EcoFlag::Permanent},
        .source = FactRevenueRow::Total.in(0),
        .name = u"Разница",
        .listed = false},
};

constexpr StdRow goodsResults[] = {
    {.className = "TOneDataEcoItem",
        .id = GoodsRow::Markup,
        .flags = {EcoFlag::Total},
        .name = u"Торговая надбавка",
        .listed = false},
    {.className = "TFactOneDataCostItem",
        .id = GoodsRow::PurchaseCost,
        .flags = {EcoFlag::Total, EcoFlag::Computed, EcoFlag::SumOnly},
        .name = u"Закупочная стоимость реализованных товаров",
        .listed = false},
};

} // namespace

void TFactGainFamily::Parse()
{
    requireRow(*this, FactRevenueRow::Total.in(GetFamilyNo()));
    ensureRows(revenueChecks);
    TTreeFamily::Parse();
}

void TFactGainFamily::Evaluate(int from, int to)
{
    for (ItemId id : {FactRevenueRow::ByReport, FactRevenueRow::Total, FactRevenueRow::Difference})
        FindItem(id)->evaluate({from, to});
}

void TFactGoodsFamily::Parse()
{
    ensureRows(goodsResults);
    TFactGainFamily::Parse();
}

void TFactGoodsFamily::Evaluate(int from, int to)
{
    TFactGainFamily::Evaluate(from, to);
    SeriesSum(*this).plus(GetRootItem(), GoodsCode::Markup).storeIn(FindItem(GoodsRow::Markup), {from, to});
    SeriesSum(*this).plus(GetRootItem(), GoodsCode::PurchaseSum).storeIn(FindItem(GoodsRow::PurchaseCost), {from, to});
}
