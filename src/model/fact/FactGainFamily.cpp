#include "FactGainFamily.h"

#include "FactJoin.h"
#include "OldFactFiles.h"

#include "model/economy/RowSeries.h"
#include "model/economy/revenue/GoodsItem.h"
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

JoinAs joinOfRevenue(const TVyrItem &row)
{
    return row.GetGroupNo() == RowGroup::Revenue && !row.HasEcoFlag(EcoFlag::Total) ? JoinAs::MappedRow
                                                                                    : JoinAs::Nothing;
}

} // namespace

void TFactGainFamily::Parse()
{
    completeOldRevenue(*this);
    requireRow(*this, FactRevenueRow::Total.in(GetFamilyNo()));
    ensureRows(revenueChecks);
    TTreeFamily::Parse();
}

void TFactGainFamily::Evaluate(int from, int to)
{
    for (ItemId id : {FactRevenueRow::ByReport, FactRevenueRow::Total, FactRevenueRow::Difference})
        FindItem(id)->evaluate({from, to});
}

void TFactGainFamily::LoadTailFromStream(TagReader &reader)
{
    TTreeFamily::LoadTailFromStream(reader);
    convertOldRevenue(*this);
}

void TFactGainFamily::JoinTo(TFamily &target, const JoinRecord &what) const
{
    m_joined = joinRows(*this, target, what, joinOfRevenue);
}

void TFactGoodsFamily::Parse()
{
    ensureRows(goodsResultRows("TFactOneDataCostItem"));
    TFactGainFamily::Parse();
}

void TFactGoodsFamily::Evaluate(int from, int to)
{
    TFactGainFamily::Evaluate(from, to);
    SeriesSum(*this).plus(GetRootItem(), GoodsCode::Markup).storeIn(FindItem(GoodsRow::Markup), {from, to});
    SeriesSum(*this).plus(GetRootItem(), GoodsCode::PurchaseSum).storeIn(FindItem(GoodsRow::PurchaseCost), {from, to});
}
