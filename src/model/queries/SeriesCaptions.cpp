#include "SeriesCaptions.h"

#include "model/economy/revenue/GoodsItem.h"
#include "model/economy/revenue/ProductCode.h"

namespace {

// The lines that are no value codes.
namespace AnalysisLine {
enum Line : int {
    StockValue = 17,
    TradeCosts = 49,
    AcquisitionCost = 52,
    Profit = 54,
    ProfitRate = 55,
    Margin = 56,
    MarginRate = 57,
    MarkupToRevenue = 58,
    MarkupToCost = 59,
    StockToOutput = 80,
    StockToSales = 81,
    SalesRate = 82,
    OutputSalesRate = 83,
    OpeningStock = 267,
    OpeningStockValue = 277,
};
} // namespace AnalysisLine

constexpr struct {
    int table, line;
    const char16_t *text;
} seriesCaptions[] = {
    {ProductVolumes, ProductCode::Stock, u"Остаток на конец периода"},
    {ProductVolumes, ProductCode::ShownCalculatedStock, u"Остаток на конец периода"},
    {ProductVolumes, EcoCode::ShownReportedQuantity, u"Реализовано"},
    {ProductVolumes, ProductCode::ShownProduced, u"Произведено"},
    {ProductVolumes, ProductCode::ShownUsed, u"Использовано"},
    {ProductVolumes, ProductCode::ShownOpeningStock, u"Остаток на начало периода"},
    {ProductProfitability, AnalysisLine::Profit, u"Прибыль (убыток)"},
    {ProductProfitability, AnalysisLine::ProfitRate, u"Рентабельность"},
    {ProductProfitability, AnalysisLine::Margin, u"Коммерческая маржа"},
    {ProductProfitability, AnalysisLine::MarginRate, u"Уровень коммерческой маржи"},
    {ProductProfitability, ProductCode::UnitCostOfSales, u"Себестоимость"},
    {ProductProfitability, EcoCode::ShownReportedPrice, u"Цена"},
    {StockRatios, AnalysisLine::StockToOutput, u"Запас продукции к производству"},
    {StockRatios, AnalysisLine::StockToSales, u"Запас продукции к реализации"},
    {StockRatios, AnalysisLine::SalesRate, u"Коэффициент реализации"},
    {StockRatios, AnalysisLine::OutputSalesRate, u"Коэффициент реализации произведенной продукции"},
    {ServiceProfitability, AnalysisLine::Profit, u"Прибыль (убыток)"},
    {ServiceProfitability, AnalysisLine::ProfitRate, u"Рентабельность"},
    {ServiceProfitability, AnalysisLine::Margin, u"Коммерческая маржа"},
    {ServiceProfitability, AnalysisLine::MarginRate, u"Уровень коммерческой маржи"},
    {ServiceProfitability, ProductCode::UnitCostOfSales, u"Себестоимость"},
    {ServiceProfitability, EcoCode::ShownReportedPrice, u"Цена"},
    {GoodsVolumes, EcoCode::Quantity, u"Реализовано"},
    {GoodsVolumes, GoodsCode::BoughtQuantity, u"Закуплено"},
    {GoodsVolumes, GoodsCode::Stock, u"Остаток на конец периода"},
    {GoodsVolumes, AnalysisLine::StockValue, u"Остаток на конец периода"},
    {GoodsVolumes, GoodsCode::Lost, u"Потери"},
    {GoodsVolumes, GoodsCode::CostOfSales, u"Себестоимость реализованных товаров"},
    {GoodsVolumes, AnalysisLine::AcquisitionCost, u"Затраты на приобретение"},
    {GoodsVolumes, AnalysisLine::OpeningStock, u"Остаток на начало периода"},
    {GoodsVolumes, AnalysisLine::OpeningStockValue, u"Остаток на начало периода"},
    {GoodsProfitability, EcoCode::Price, u"Цена реализации"},
    {GoodsProfitability, GoodsCode::PurchasePrice, u"Закупочная стоимость"},
    {GoodsProfitability, AnalysisLine::TradeCosts, u"Издержки обращения"},
    {GoodsProfitability, GoodsCode::Markup, u"Торговая надбавка"},
    {GoodsProfitability, AnalysisLine::Profit, u"Прибыль (убыток)"},
    {GoodsProfitability, AnalysisLine::ProfitRate, u"Рентабельность"},
    {GoodsProfitability, AnalysisLine::MarkupToRevenue, u"Надбавка/Выручка"},
    {GoodsProfitability, AnalysisLine::MarkupToCost, u"Надбавка/Закупочная стоимость"},
};

} // namespace

QString captionOfSeries(const TVyrItem &row, int table, int line)
{
    for (const auto &caption : seriesCaptions) {
        if (caption.table == table && caption.line == line)
            return QStringLiteral("%1 (%2)").arg(row.GetName(), QString::fromUtf16(caption.text).toLower());
    }
    return row.GetName();
}
