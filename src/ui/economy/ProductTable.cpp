#include "ProductTable.h"

#include "Aggregation.h"
#include "DialogSections.h"
#include "EcoCharts.h"

#include "model/economy/revenue/GoodsItem.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/names/Options.h"
#include "model/variant/Project.h"

using namespace Qt::StringLiterals;

namespace {

bool hasQuantities(const TVyrItem &row, const Cell &) { return row.HasEcoFlag(EcoFlag::CommonUnit); }

bool hasOwnStock(const TVyrItem &row, const Cell &cell)
{
    return hasQuantities(row, cell) && !row.HasEcoFlag(EcoFlag::Total);
}

RowBool flagged(int element)
{
    return [element](const TVyrItem &row, const Cell &) { return row.HasEcoFlag(element); };
}

// Plans take their opening stocks from another window. Facts have them typed: that of the first period always, the
// others while they are not worked out.
bool isTypedStock(const TVyrItem &row, const Cell &cell)
{
    const VariantContext &variant = *row.variant();
    return variant.GetIsFact() && leaf(row, cell)
        && (cell.period == 0 || !variant.hasOption(Option::CalculatedProductStocks));
}

TableSpec movements(TVyrItem &root, const QString &nameCaption, const QString &total, std::vector<SubColumn> columns)
{
    TableSpec t = quantities(root, nameCaption, total, std::move(columns));
    addStockBand(t,
        {.opening = {ProductCode::Stock, Cell::Name, Cell::Name},
            .closing = {Cell::Name, ProductCode::ClosingStock, Cell::Name}, // goods have the same codes
            .editable = isTypedStock});
    t.features |= Feature::Charts;
    t.chart.complete = chartQuantities;
    t.chart.takesWholeRow = true;
    t.dragging = betweenGroups();
    t.exported.titleSuffix = u" (количество)"_s;
    t.exported.linesAlone = true;
    return t;
}

int ownUseCode(const TVyrItem &product)
{
    if (product.HasEcoFlag(EcoFlag::UsedAsMaterial))
        return ProductCode::ToMaterials;
    return product.HasEcoFlag(EcoFlag::SemiProduct) ? ProductCode::UsedAsSemi : ProductCode::UsedInProduction;
}

// What has to be made for nothing to be taken from stock.
Fixed demand(const TVyrItem &product, int period)
{
    const bool isUsed = product.HasAnyEcoFlag({EcoFlag::UsedAsMaterial, EcoFlag::SemiProduct});
    return product.GetData(period, EcoCode::Quantity)
        + (isUsed ? product.GetData(period, ProductCode::UsedInProduction) : Fixed());
}

} // namespace

TableSpec productQuantities(const ViewContext &c)
{
    TVyrItem &root = requireRow(c.project, TotalRow::Revenue);
    const bool isFact = c.project.isFact;
    const int sold = isFact ? int(EcoCode::Quantity) : int(ProductCode::OnlyCustomerQuantity);
    std::vector columns{
        quantityColumn(u"Произведено"_s, ProductCode::Produced), quantityColumn(u"Реализовано"_s, sold)};
    if (!isFact && c.project.GetOptionF())
        columns.push_back(quantityColumn(u"Направлено в производство"_s, ownUseCode));

    TableSpec t = movements(root, u"Виды продукции"_s, u"Объем продукции в количественном выражении"_s, columns);
    t.menu = QList{sumsQuantities(root), sumsGroupQuantities(u"Однородная группа продукции"_s), gap(),
                 transfers(u"Перенос данных в производство"_s, sold, ProductCode::Produced, demand),
                 transfers(u"Перенос данных в реализацию"_s, ProductCode::Produced, sold), gap()}
        + t.menu;
    t.exported.choices = {u"Остаток на начало периода"_s, u"Произведено"_s, u"Реализовано"_s};
    t.exported.lines = {{u"- остаток на начало периода"_s, {ProductCode::Stock}, -1, hasOwnStock, 0},
        {u"- произведено"_s, {ProductCode::Produced}, 0, hasQuantities, 1},
        {u"- реализовано"_s, {EcoCode::Quantity}, 0, hasQuantities, 2}};
    if (isFact)
        return t;
    t.exported.choices << u"Направлено в производство"_s << u"Остаток на конец периода"_s;
    t.exported.lines.insert(t.exported.lines.end(),
        {{u"- списано на материальные ресурсы"_s, {ownUseCode}, 0, flagged(EcoFlag::UsedAsMaterial), 3},
            {u"- израсходовано как полуфабрикат"_s, {ownUseCode}, 0, flagged(EcoFlag::SemiProduct), 3},
            {u"- остаток на конец периода"_s, {ProductCode::Stock}, 0, hasOwnStock, 4}});
    return t;
}

TableSpec goodsQuantities(const ViewContext &c)
{
    TVyrItem &root = requireRow(c.project, TotalRow::Revenue);
    const bool isFact = c.project.isFact;
    const int bought = isFact ? GoodsCode::BoughtQuantity : GoodsCode::OnlySupplierQuantity;
    const int sold = isFact ? int(EcoCode::Quantity) : int(GoodsCode::OnlyCustomerQuantity);

    TableSpec t = movements(root, u"Виды товаров"_s, u"Объем товаров в количественном выражении"_s,
        {quantityColumn(u"Закуплено"_s, bought), quantityColumn(u"Реализовано"_s, sold)});
    t.buttons << opens(View::GoodsLosses, u"Потери"_s, u"Потери при хранении"_s);
    t.menu = QList{sumsQuantities(root), sumsGroupQuantities(u"Однородная группа товаров"_s), gap(),
                 transfers(u"Перенос данных в колонку \"закупка\""_s, sold, bought),
                 transfers(u"Перенос данных в колонку \"реализация\""_s, bought, sold), gap()}
        + t.menu;
    t.exported.choices = {u"остаток на начало периода"_s, u"закупка"_s, u"реализация"_s};
    t.exported.lines = {{u"- остаток на начало периода"_s, {GoodsCode::Stock}, -1, hasOwnStock, 0},
        {u"- закуплено"_s, {GoodsCode::BoughtQuantity}, 0, hasQuantities, 1},
        {u"- реализовано"_s, {EcoCode::Quantity}, 0, hasQuantities, 2}};
    if (!isFact) {
        t.exported.choices << u"остаток на конец периода"_s;
        t.exported.lines.push_back({u"- остаток на конец периода"_s, {GoodsCode::Stock}, 0, hasOwnStock, 3});
    }
    return t;
}

RowCommands gainCommands(const char *className, const QString &change, const QString &insert, const QString &remove)
{
    return {.newRow = [className](const TVyrItem &) { return NewRow{className, {EcoFlag::CommonUnit}}; },
        .dialog = gainDialog,
        .rules = gainRules(),
        .change = change,
        .insert = insert,
        .remove = remove};
}

ViewButton aggregatesProducts(const std::function<TVyrItem &(TVyrItem &parent, const ItemParams &params)> &build)
{
    constexpr int Levels = 5;
    const auto buildSum = [build](TVyrItem &parent, ItemParams params) -> TVyrItem & {
        params.flags =
            params.flags->without({EcoFlag::WorkInProgressByPercent, EcoFlag::UsedAsMaterial, EcoFlag::SemiProduct});
        return build(parent, params);
    };
    return aggregates({.caption = u"Агрегирование видов продукции"_s, .maxDepth = Levels, .build = buildSum});
}

TableSpec simpleRevenue(const ViewContext &c, const char *className, const QString &total)
{
    TableSpec t = oneColumn(requireRow(c.project, TotalRow::Revenue), u"Статьи"_s, total);
    t.dragging = betweenGroups();
    addRowCommands(t,
        {.newRow = [className](const TVyrItem &) { return NewRow{className, {EcoFlag::SumOnly, EcoFlag::CommonUnit}}; },
            .rules = {.nameOf = gainRules().nameOf}});
    return t;
}
