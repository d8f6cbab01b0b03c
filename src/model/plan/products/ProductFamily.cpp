#include "ProductFamily.h"

#include "PlanProductItem.h"

#include "model/economy/RowSeries.h"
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

// The animals of the balance sheet become products. What the products hold beyond their own line may be theirs.
void TProductFamily::checkOpeningStocks()
{
    errors.DeleteIf([](const TErrorItem &error) { return error.DateIndex == 0 && error.GroupNo == 0; });
    warnings.DeleteAll({Problem::WorkInProgressNotPlanned, Problem::AnimalsNotInProducts});
    const VariantContext &context = *variant();
    if (context.GetPlanKind() == ProjectCreateStruct::NewEnterpriseProject)
        return;
    const QDate opening = context.periods().GetDate(0);
    Fixed animals = std::max(RowSeries(*this, StockLine::Animals)[0], Fixed());
    checkFinishedGoods(RowSeries(*this, StockLine::on(opening, StockLine::FinishedGoods))[0], animals);

    const auto staysInStocks = [&](Fixed amount, ProblemFor<Fixed, QString> problem) {
        if (const Fixed shown = amount.inUnits(context.GetScaleValue()); shown > Fixed())
            AddWarning(0, problem, shown, context.GetMoneyUnitCaption());
    };
    const Fixed inProgress = RowSeries(*this, StockLine::on(opening, StockLine::WorkInProgress))[0];
    if (context.GetOptionZ() || context.GetOptionH())
        compareWithBalance(GainTotalItem().GetData(0, ProductCode::Unfinished), inProgress, animals,
            Problem::WorkInProgressBelowBalance, Problem::WorkInProgressAboveBalance);
    else
        staysInStocks(inProgress, Problem::WorkInProgressNotPlanned);
    staysInStocks(animals, Problem::AnimalsNotInProducts);
}

void TProductFamily::checkFinishedGoods(Fixed balance, Fixed &animals)
{
    QStringList inStock;
    for (const TPlanProductItem *product : productsBelow(GainTotalItem())) {
        if (!product->IsSemiProduct() && product->GetQValue(0) > Fixed())
            inStock << u'"' + product->GetName() + u'"';
    }
    const Fixed shown = balance.inUnits(variant()->GetScaleValue()), own = GainTotalItem().GetQSValue(0);
    if (inStock.isEmpty() && shown > Fixed())
        AddError(0, Problem::ProductStocksNotEntered, shown, variant()->GetMoneyUnitCaption().toLower());
    else if (!inStock.isEmpty() && shown == Fixed() && animals == Fixed())
        AddError(0, Problem::ProductStocksNotInBalance, inStock.join(QStringLiteral(", ")));
    else if (!inStock.isEmpty()) {
        constexpr OpeningProblem less = Problem::ProductStocksBelowBalance;
        const bool hasValue = own != Fixed(); // a stock without one has its own warning
        compareWithBalance(
            own, balance, animals, hasValue ? less : OpeningProblem(), Problem::ProductStocksAboveBalance);
    }
}

// Takes from the animals what the products have beyond their line.
void TProductFamily::compareWithBalance(
    Fixed own, Fixed balance, Fixed &animals, OpeningProblem less, OpeningProblem more)
{
    const Fixed taken = std::clamp(own - balance, Fixed(), animals);
    animals = animals - taken;
    compareOpening(*this, own, balance + taken, less, more);
}

void registerProducts()
{
    registerRows({&TPlanProductItem::Class, 1});
    registerRows({&TTotalGainItem::Class, 1});
    ClassRegistry::add<TProductFamily>();
}
