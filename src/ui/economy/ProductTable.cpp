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
    const VariantContext &variant = *root.variant();
    const int openingStocks = variant.makesProducts() ? View::ProductStocks : View::GoodsStocks;
    TableSpec t = quantities(root, nameCaption, total, std::move(columns));
    addStockBand(t,
        {.opening = {ProductCode::Stock, Cell::Name, Cell::Name},
            .closing = {Cell::Name, ProductCode::ClosingStock, Cell::Name}, // goods have the same codes
            .editable = isTypedStock,
            .enteredIn = variant.GetIsFact() ? 0 : openingStocks});
    t.features |= Feature::Charts;
    t.chart.complete = chartQuantities;
    t.chart.takesWholeRow = true;
    t.dragging = betweenGroups();
    t.exported.titleSuffix = u" (количество)"_s;
    exportColumnsAsLines(t,
        {.stock = ProductCode::Stock,
            .listed = hasQuantities,
            .hasStock = hasOwnStock,
            .closes = !variant.GetIsFact()});
    for (ExportLine &line : t.exported.lines) {
        t.exported.choices += line.caption;
        line.caption = u"- "_s + line.caption.toLower();
    }
    return t;
}

int ownUseCode(const TVyrItem &product)
{
    if (product.HasEcoFlag(EcoFlag::UsedAsMaterial))
        return ProductCode::ToMaterials;
    return product.HasEcoFlag(EcoFlag::SemiProduct) ? ProductCode::UsedAsSemi : ProductCode::UsedInProduction;
}

// Exports name what it is used for.
void nameOwnUse(std::vector<ExportLine> &lines, int place)
{
    const auto line = lines.begin() + place;
    line->caption = u"- списано на материальные ресурсы"_s;
    line->listed = flagged(EcoFlag::UsedAsMaterial);
    ExportLine ofSemiProducts = *line;
    ofSemiProducts.caption = u"- израсходовано как полуфабрикат"_s;
    ofSemiProducts.listed = flagged(EcoFlag::SemiProduct);
    lines.insert(line + 1, ofSemiProducts);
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
    if (!isFact)
        columns.push_back(quantityColumn(u"Направлено в производство"_s, ownUseCode));

    TableSpec t = movements(root, u"Виды продукции"_s, u"Объем продукции в количественном выражении"_s, columns);
    if (!isFact)
        nameOwnUse(t.exported.lines, int(columns.size()));
    if (!isFact && !c.project.GetOptionF())
        t.columns.pop_back(); // exports offer it all the same
    t.menu = QList{sumsQuantities(root), sumsGroupQuantities(u"Однородная группа продукции"_s), gap(),
                 transfers(u"Перенос данных в производство"_s, sold, ProductCode::Produced, demand),
                 transfers(u"Перенос данных в реализацию"_s, ProductCode::Produced, sold), gap()}
        + t.menu;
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
    for (QString &choice : t.exported.choices)
        choice = choice.toLower().replace(u"закуплено"_s, u"закупка"_s).replace(u"реализовано"_s, u"реализация"_s);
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
