#include "ProductFamily.h"

#include "PlanProductItem.h"

#include "model/economy/RowSeries.h"
#include "model/economy/Stock.h"
#include "model/families/RemakeRow.h"
#include "model/names/StatementRows.h"
#include "model/objects/ClassRegistry.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr int ProductClassAdded = 4; // format version

constexpr StdRow revenueWithVatRow{.className = "TOneDataEcoItem",
    .id = RevenueRow::WithVat,
    .flags = {EcoFlag::Total},
    .source = RevenueRow::Total.in(0),
    .name = u"Выручка от реализации продукции (с НДС)",
    .listed = false};

} // namespace

TTotalGainItem &TProductFamily::GainTotalItem() const
{
    auto *total = dynamic_cast<TTotalGainItem *>(GetRootItem());
    if (!total)
        throw EReadError();
    return *total;
}

void TProductFamily::LoadTailFromStream(TagReader &reader)
{
    TTreeFamily::LoadTailFromStream(reader);
    if (!isFromBefore(ProductClassAdded))
        return;
    for (TVyrItem *row : rows()) {
        if (!row->IsStandard())
            changeClass(*row, TPlanProductItem::ClassName);
    }
}

void TProductFamily::Parse()
{
    const TTotalGainItem &total = GainTotalItem();
    ensureRow(revenueWithVatRow);
    TTreeFamily::Parse();
    for (TVyrItem *row : rows())
        row->SetEcoFlags({EcoFlag::QuantityFixed}, false);
    followProductOptions(total);
}

void TProductFamily::Evaluate(int from, int to)
{
    TTotalGainItem &total = GainTotalItem();
    total.evaluate({from, to});
    SeriesSum(*this)
        .plus(&total)
        .plus(&total, EcoCode::Vat)
        .storeIn(FindItem(RevenueRow::WithVat), {std::max(from, 1), to});
    if (from == 0)
        checkOpeningStocks();
}

void TProductFamily::checkOpeningStocks()
{
    errors.DeleteIf([](const TErrorItem &error) { return error.DateIndex == 0 && error.GroupNo == 0; });
    warnings.DeleteAll({Problem::WorkInProgressNotPlanned});
    const VariantContext &context = *variant();
    if (context.GetPlanKind() == ProjectCreateStruct::NewEnterpriseProject)
        return;
    const QDate opening = context.periods().GetDate(0);
    checkFinishedGoods(RowSeries(*this, StockLine::on(opening, StockLine::FinishedGoods))[0]);
    const Fixed inProgress = RowSeries(*this, StockLine::on(opening, StockLine::WorkInProgress))[0];
    if (context.GetOptionZ() || context.GetOptionH())
        compareOpening(*this, GainTotalItem().GetData(0, ProductCode::Unfinished), inProgress,
            Problem::WorkInProgressBelowBalance, Problem::WorkInProgressAboveBalance);
    else if (const Fixed shown = inProgress.inUnits(context.GetScaleValue()); shown > Fixed())
        AddWarning(0, Problem::WorkInProgressNotPlanned, shown, context.GetMoneyUnitCaption());
}

void TProductFamily::checkFinishedGoods(Fixed balance)
{
    QStringList inStock;
    for (const TPlanProductItem *product : productsBelow(GainTotalItem())) {
        if (!product->IsSemiProduct() && product->GetQValue(0) > Fixed())
            inStock << u'"' + product->GetName() + u'"';
    }
    const Fixed shown = balance.inUnits(variant()->GetScaleValue()), own = GainTotalItem().GetQSValue(0);
    if (inStock.isEmpty() && shown > Fixed())
        AddError(0, Problem::ProductStocksNotEntered, shown, variant()->GetMoneyUnitCaption());
    else if (!inStock.isEmpty() && shown == Fixed())
        AddError(0, Problem::ProductStocksNotInBalance, inStock.join(QStringLiteral(", ")));
    else if (!inStock.isEmpty()) {
        constexpr OpeningProblem less = Problem::ProductStocksBelowBalance;
        const bool hasValue = own != Fixed(); // a stock without one has its own warning
        compareOpening(*this, own, balance, hasValue ? less : OpeningProblem(), Problem::ProductStocksAboveBalance);
    }
}

void registerProducts()
{
    registerRows({&TPlanProductItem::Class, 1});
    registerRows({&TTotalGainItem::Class, 1});
    ClassRegistry::add<TProductFamily>();
}
