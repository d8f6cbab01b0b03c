#include "ProductItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/EcoIndices.h"
#include "model/economy/SeriesCaption.h"
#include "model/names/Queries.h"
#include "model/objects/ItemSums.h"

// What the charts and tables of the analysis ask a product: captions of their series, and the growth of the output.

namespace {

// The tables in which a product is asked for a caption, and the lines that only they have.
enum ProductTable { Volumes = 103, StockRatios = 209, Profitability = 215, OutputStructure = 217 };
enum ProductLine {
    Profit = 54,
    ProfitRate,
    Margin,
    MarginRate,
    StockToOutput = 80,
    StockToSales,
    SalesRate,
    OutputSalesRate
};

constexpr SeriesCaption productCaptions[] = {
    {Volumes, ProductCode::Stock, u"Остаток на конец периода"},
    {Volumes, ProductCode::ShownCalculatedStock, u"Остаток на конец периода"},
    {Volumes, EcoCode::ShownReportedQuantity, u"Реализовано"},
    {Volumes, ProductCode::ShownProduced, u"Произведено"},
    {Volumes, ProductCode::ShownUsed, u"Использовано"},
    {Volumes, ProductCode::ShownOpeningStock, u"Остаток на начало периода"},
    {Profitability, Profit, u"Прибыль (убыток)"},
    {Profitability, ProfitRate, u"Рентабельность"},
    {Profitability, Margin, u"Коммерческая маржа"},
    {Profitability, MarginRate, u"Уровень коммерческой маржи"},
    {Profitability, ProductCode::UnitCostOfSales, u"Себестоимость"},
    {Profitability, EcoCode::ShownReportedPrice, u"Цена"},
    {StockRatios, StockToOutput, u"Запас продукции к производству"},
    {StockRatios, StockToSales, u"Запас продукции к реализации"},
    {StockRatios, SalesRate, u"Коэффициент реализации"},
    {StockRatios, OutputSalesRate, u"Коэффициент реализации произведенной продукции"},
};

long double shownTotal(const TVyrItem &row, int code, int period) { return GetYearSum(row, code, period).toReal(); }

// Adds up what `valueOf` answers for the products and groups that have one unit.
template<class Value> long double overProducts(const TVyrItem &row, Value valueOf)
{
    if (row.HasEcoFlag(EcoFlag::CommonUnit))
        return valueOf(row);
    long double sum = 0;
    forRowsBelow(row, [&](const TVyrItem &part) {
        sum += part.HasAnyEcoFlag({EcoFlag::SumOnly, EcoFlag::OutsideIndices}) ? 0 : overProducts(part, valueOf);
    });
    return sum;
}

// The revenue of what was sold in both periods, against the same sales at the old prices.
long double productPriceLevel(const TVyrItem &group, Compared periods)
{
    long double revenue = 0, atOldPrices = 0;
    forRowsBelow(group, [&](const TVyrItem &part) {
        if (shownTotal(part, EcoCode::Sum, periods.base) == 0 || shownTotal(part, EcoCode::Sum, periods.current) == 0)
            return;
        revenue += shownTotal(part, EcoCode::Sum, periods.current);
        atOldPrices += overProducts(part, [periods](const TVyrItem &one) {
            const Fixed price =
                GetYearSum(one, EcoCode::Sum, periods.base) / GetYearSum(one, EcoCode::Quantity, periods.base);
            return shownTotal(one, EcoCode::Quantity, periods.current) * price.toReal();
        });
    });
    return revenue != 0 && atOldPrices != 0 ? revenue / atOldPrices : 1;
}

// The output of one period at the prices of the earlier of the two; a missing price follows from the later one.
long double outputAtEarlierPrices(const TVyrItem &group, int period, int other, long double level)
{
    return overProducts(group, [=](const TVyrItem &one) {
        long double price = one.GetData(std::min(period, other), EcoCode::Price).toReal();
        if (price == 0) {
            const long double later = one.GetData(std::max(period, other), EcoCode::Price).toReal();
            price = other < period ? later / level : later * level;
        }
        return shownTotal(one, ProductCode::Produced, period) * price;
    });
}

Fixed productionIndex(const TVyrItem &row, Compared periods)
{
    const Fixed plain =
        row.GetData(periods.current, ProductCode::Produced) / row.GetData(periods.base, ProductCode::Produced);
    if (row.HasEcoFlag(EcoFlag::CommonUnit)) {
        const Fixed shown = row.GetData(periods.current, ProductCode::ShownProduced)
            / row.GetData(periods.base, ProductCode::ShownProduced);
        return shown != Fixed() ? shown : plain;
    }
    if (row.branches().size() == 1)
        return productionIndex(*row.branches().front(), periods);
    const long double level = productPriceLevel(row, periods);
    const long double before = outputAtEarlierPrices(row, periods.base, periods.current, level);
    const long double now = outputAtEarlierPrices(row, periods.current, periods.base, level);
    return before != 0 ? Fixed::nearest(now / before * Fixed::Scale) : plain;
}

} // namespace

std::optional<Param> TCustomProductItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case RowQuery::Name: return captionOfSeries(GetName(), productCaptions, code, period);
    case EcoQuery::GroupCaption: return code == OutputStructure ? GetName() : QString();
    case ProductQuery::ProductionIndex: return productionIndex(*this, {.current = code, .base = period});
    default: return TGainItem::GetParam(question, period, code);
    }
}
