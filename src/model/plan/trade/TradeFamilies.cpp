#include "TradeFamilies.h"

#include "OldTradeFiles.h"
#include "PlanGoodsItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/PeriodText.h"
#include "model/economy/RowSeries.h"
#include "model/economy/Stock.h"
#include "model/names/StatementRows.h"
#include "model/objects/ClassRegistry.h"
#include "model/problems/ProblemTable.h"
#include "model/rows/CopyPeriods.h"
#include "model/variant/TemplateRow.h"

namespace {

// A first row of the user's, whose number depends on those that the file has.
constexpr StdRow staffRow(ItemId id, ItemId parent, const char16_t *name)
{
    return {.className = "TCostItem",
        .id = id,
        .parent = parent,
        .flags = {EcoFlag::Leaf, EcoFlag::Staff, EcoFlag::OutsideVatBase, EcoFlag::AtEndOfInterval,
            EcoFlag::CommonUnit},
        .name = name};
}

void collectStockedGoods(const TVyrItem &group, QStringList &names)
{
    forRowsBelow(group, [&names](const TVyrItem &goods) {
        if (hasRowsBelow(goods))
            collectStockedGoods(goods, names);
        else if (goods.GetData(0, PlanGoodsCode::StockValue) > Fixed())
            names << u'"' + goods.GetName() + u'"';
    });
}

} // namespace

void registerTrade()
{
    registerPlanGoodsRows();
    ClassRegistry::add<TGoodsFamily>();
    ClassRegistry::add<TExpensesFamily>();
}

// TGoodsFamily

void TGoodsFamily::Parse()
{
    if (!dynamic_cast<TCustomPlanGoodsItem *>(GetRootItem()))
        throw EReadError();
    ensureRows(goodsResultRows("TPlanEcoItem"));
    TTreeFamily::Parse();
}

void TGoodsFamily::Evaluate(int from, int to)
{
    const auto isPricedLater = [from](const TVyrItem *row) {
        const auto *goods = dynamic_cast<const TGoodsItem *>(row);
        return goods && goods->isPricedLater(from);
    };
    if (from > 1 && std::ranges::any_of(rows(), isPricedLater))
        from = 1;
    TVyrItem &total = *GetRootItem(), &markup = *FindItem(GoodsRow::Markup), &cost = *FindItem(GoodsRow::PurchaseCost);
    total.evaluate({from, to});
    for (int period : PeriodRange{std::max(from, 1), to}) {
        const Fixed sum = total.GetData(period, GoodsCode::CostOfSales),
                    sold = total.GetData(period, EcoCode::Quantity);
        markup.SetData(period, EcoCode::Sum, total.GetData(period, GoodsCode::Markup));
        cost.SetData(period, EcoCode::Sum, sum);
        cost.SetData(period, EcoCode::Quantity, sold);
        cost.SetData(period, EcoCode::Price, sum / sold);
    }
    if (from == 0)
        checkOpeningGoods();
}

// A plan of trade has nothing else in that line of the balance sheet, so what the goods lack would stay there for good.
void TGoodsFamily::checkOpeningGoods()
{
    errors.DeleteAll({Problem::GoodsStocksNotEntered, Problem::GoodsStocksNotInBalance,
        Problem::GoodsStocksBelowBalance, Problem::GoodsStocksAboveBalance});
    const RowKey line = StockLine::on(variant()->periods().GetDate(0), StockLine::FinishedGoods);
    const Fixed balance = RowSeries(*this, line)[0];
    QStringList stocked;
    collectStockedGoods(*GetRootItem(), stocked);
    if (balance == Fixed() && !stocked.isEmpty())
        AddError(0, Problem::GoodsStocksNotInBalance, stocked.join(QStringLiteral(", ")));
    else if (balance > Fixed() && stocked.isEmpty())
        AddError(0, Problem::GoodsStocksNotEntered, balance.inUnits(variant()->GetScaleValue()),
            variant()->GetMoneyUnitCaption().toLower());
    else
        compareOpening(*this, GetRootItem()->GetData(0, PlanGoodsCode::StockValue), balance,
            Problem::GoodsStocksBelowBalance, Problem::GoodsStocksAboveBalance);
}

// TExpensesFamily

void TExpensesFamily::Parse()
{
    ownRow(CostRow::TradeCosts);
    ensureTemplateRow(*this, CostRow::Total, {.order = 0});
    const EcoSet sumAlone = {EcoFlag::SumOnly}; // in old files these two bear no VAT, and can be deleted
    ensureTemplateRow(*this, CostRow::Packaging, {.order = 12, .flags = sumAlone});
    ensureTemplateRow(*this, CostRow::Storage, {.order = 13, .flags = sumAlone});
    ensureTemplateRow(*this, CostRow::Leasing);
    if (TVyrItem *other = FindItem(CostRow::OtherCosts))
        other->SetEcoFlags({EcoFlag::Derived}, true);
    ensureStaff();
    TVyrItem &total = ownRow(CostRow::Total);
    setAddends(total, {&requireRow(*this, GoodsRow::PurchaseCost)});
    PeriodCostsFamily::Parse();
}

// Old files have the wages of management alone, and no row below them.
void TExpensesFamily::ensureStaff()
{
    TVyrItem &management = ownRow(CostRow::OverheadWages), &contributions = ownRow(CostRow::OverheadContributions);
    management.SetName(QStringLiteral("Управленческий и вспомогательный персонал"));
    if (FindItem(CostRow::Wages))
        return;
    ensureTemplateRow(*this, CostRow::Wages, {.order = 0});
    ensureTemplateRow(*this, CostRow::DirectWages, {.order = 0});
    ensureRow(staffRow(NextIdentNo(RowGroup::DirectCosts), CostRow::DirectWages, u"Сотрудники 1"));
    management.setParentId(CostRow::Wages);
    contributions.CreateParam({.source = CostRow::Wages.in(0)});
    if (std::ranges::count(rows(), CostRow::OverheadWages.id(), &TVyrItem::parentId) == 0) {
        const ItemId id = NextIdentNo(RowGroup::Overheads);
        copyPeriods(management, *ensureRow(staffRow(id, CostRow::OverheadWages, u"Персонал")));
    }
}

void TExpensesFamily::Evaluate(int from, int to)
{
    PeriodCostsFamily::Evaluate(from, to);
    checkCostsOfSales();
}

void TExpensesFamily::checkCostsOfSales()
{
    errors.DeleteAll({Problem::SalesWithoutTradeCosts});
    const RowSeries costs(FindItem(CostRow::TradeCosts)), revenue(*this, GoodsRow::Total);
    TPeriodList gaps;
    for (int period : PeriodRange{1, variant()->periods().lastIndex()}) {
        if (costs[period] == Fixed() && revenue[period] != Fixed())
            gaps.Add(period);
    }
    if (!gaps.isEmpty())
        AddError(gaps.first(), Problem::SalesWithoutTradeCosts,
            gaps.DoErrorDateText(variant()->periods(), MonthCase::Nominative));
}

QString TExpensesFamily::MapClassName(const QString &stored) const
{
    return stored == u"TPlanEcoItem" ? QStringLiteral("TCostItem") : stored;
}

void TExpensesFamily::LoadTailFromStream(TagReader &reader)
{
    PeriodCostsFamily::LoadTailFromStream(reader);
    convertOldPlanOfTrade(*this);
}
