#include "FactMaterialItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/PeriodText.h"
#include "model/economy/ShownValues.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr Fixed RoundingOfStocks = Fixed::fromRaw(-10); // a quantity that is not below this is no shortage

bool isShownStock(int code) { return code == Material::ShownStockQuantity || code == Material::ShownStockSum; }

// Where stocks are entered: what the stock should be by the movements of the displayed period.
Fixed shownMaterialStock(const TVyrItem &row, int period, int code)
{
    using namespace Material;
    const bool isMoney = code == ShownStockSum;
    const int stock = isMoney ? StockSum : StockQuantity;
    if (row.variant()->hasOption(Option::CalculatedMaterialStocks))
        return row.GetData(period, stock);
    const PeriodRange shown = shownPeriods(row, period);
    const auto total = [&](int money, int quantity) {
        return row.GetSum(isMoney ? money : quantity, shown.from, shown.to);
    };
    const Fixed in = total(BoughtSum, BoughtQuantity),
                out = total(UsedSum, UsedQuantity) + total(SoldAtCost, SoldQuantity);
    return in == Fixed() && out == Fixed() ? Fixed() : row.GetData(shown.from - 1, stock) + in - out;
}

bool isClosingStock(int code) { return code >= Material::ClosingSum && code <= Material::ClosingPrice; }

Fixed partOf(Amount stock, int code)
{
    const bool hasPrice = stock.value > Fixed() && stock.quantity > Fixed();
    switch (code) {
    case Material::ClosingSum: return stock.value;
    case Material::ClosingQuantity: return stock.quantity;
    default: return hasPrice ? stock.value / stock.quantity : Fixed();
    }
}

// Unlike materials have no quantity together.
Amount closingStocksBelow(const TVyrItem &group, int period)
{
    const bool inOneUnit = group.HasEcoFlag(EcoFlag::CommonUnit);
    return {inOneUnit ? sumBelow(group, period, Material::ClosingQuantity) : Fixed(),
        sumBelow(group, period, Material::ClosingSum)};
}

} // namespace

Amount TFactMaterialExpensesItem::stock(int period) const
{
    return {value(period, MaterialColumn::StockQuantity), value(period, MaterialColumn::StockSum)};
}

Amount TFactMaterialExpensesItem::expectedStock(int period) const
{
    const Amount bought{value(period, MaterialColumn::BoughtQuantity), value(period, MaterialColumn::BoughtSum)};
    const Amount used{value(period, EcoColumn::Quantity), value(period, EcoColumn::Sum)};
    const Amount sold{value(period, FactMaterialColumn::SoldQuantity), value(period, FactMaterialColumn::SoldAtCost)};
    return stock(period - 1) + bought - used - sold;
}

// The quantities of a material that is kept in money alone may be incomplete.
Amount TFactMaterialExpensesItem::accounted(Amount stock) const
{
    return NormsInMoney() ? Amount{.value = stock.value} : stock;
}

Amount TFactMaterialExpensesItem::closingStock(int period) const
{
    if (sumsRows())
        return closingStocksBelow(*this, period);
    if (IsRestCalculated() || period == 0)
        return stock(period);
    const Amount expected = expectedStock(period), typed = stock(period);
    return {::closingStock(*this, period, expected, typed).quantity,
        ::closingStock(*this, period, expected, accounted(typed)).value};
}

void TFactMaterialExpensesItem::storeStock(int period, Amount stock)
{
    store(period, MaterialColumn::StockQuantity, stock.quantity);
    store(period, MaterialColumn::StockSum, stock.value);
}

void TFactMaterialExpensesItem::evaluateLeaf(PeriodRange periods)
{
    EvaluateFromNorms(periods);
    const bool isCalculated = IsRestCalculated();
    const PeriodRange checked{isCalculated ? periods.from : 1, periods.to};
    DeleteProblems(checked);
    for (int period : checked) {
        if (isCalculated)
            storeStock(period, expectedStock(period));
        else
            checkEnteredStock(period);
        checkShortage(period);
    }
}

void TFactMaterialExpensesItem::RecalcStocks(int from)
{
    if (sumsRows())
        return TCustomMatResItem::RecalcStocks(from);
    const UpdateLock lock(*this);
    for (int period : PeriodRange{std::max(from, 1), lastPeriod()})
        storeStock(period, expectedStock(period));
    if (!IsRestCalculated())
        storeStock(lastPeriod(), {}); // nobody can type that one
}

// A shortage is reported in the period in which it begins.
void TFactMaterialExpensesItem::checkShortage(int period)
{
    const Amount before = accounted(stock(period - 1)), rest = accounted(closingStock(period));
    if (before.quantity < RoundingOfStocks)
        return;
    const bool lacksQuantity = rest.quantity < Fixed();
    if (lacksQuantity && value(period, FactMaterialColumn::SoldQuantity) > Fixed())
        AddError(period, Problem::ReportedSaleBeyondStock, GetName(), PeriodText(*this, period, MonthCase::Nominative));
    else if (lacksQuantity)
        reportShortage(Problem::ReportedUseBeyondStock, period, GetNValue(period), rest.quantity);
    else if (rest.value < Fixed() && before.value >= Fixed())
        AddError(period, Problem::MaterialStockNegative, GetName(), PeriodText(*this, period, MonthCase::Nominative));
}

void TFactMaterialExpensesItem::checkEnteredStock(int period)
{
    const Amount expected = accounted(expectedStock(period)), entered = accounted(stock(period));
    if (!isWrongStock(*this, period, expected, entered))
        return;
    if (expected.quantity != entered.quantity)
        AddError(period, Problem::MaterialStockDiffers, GetName(), PeriodText(*this, period), expected.quantity,
            entered.quantity);
    const auto shown = [this](Amount amount) { return amount.value.inUnits(variant()->GetScaleValue()); };
    if (shown(expected) != shown(entered)) {
        const QString unit = variant()->GetMoneyUnitCaption().toLower();
        AddError(period, Problem::MaterialStockValueDiffers, GetName(),
            PeriodText(*this, period, MonthCase::Nominative), shown(expected), unit, shown(entered), unit);
    }
}

// What is sold keeps its price, once it has one.
void TFactMaterialExpensesItem::stored(int period, int column)
{
    using namespace FactMaterialColumn;
    if (column >= SoldAtCost && column <= SoldPrice)
        followTriple(
            period, {SoldAtCost, SoldQuantity, SoldPrice}, column, NormsInMoney() ? Role::Price : Role::Sum, true);
    else
        TCustomMatResItem::stored(period, column);
}

// What the norms put into the products sold is in today's roubles already.
Fixed TFactMaterialExpensesItem::GetSRValue(int period) const
{
    if (sumsRows())
        return sumBelow(*this, period, EcoCode::ReportedSum);
    const Fixed sum = TCustomMatResItem::GetSRValue(period);
    return goesByNorms() ? sum : toNewRoubles(period, sum);
}

Fixed TFactMaterialExpensesItem::GetData(int period, int code) const
{
    if (isClosingStock(code))
        return partOf(closingStock(period), code);
    return isShownStock(code) ? shownMaterialStock(*this, period, code) : TCustomMatResItem::GetData(period, code);
}

void TFactMaterialExpensesItem::CloneTo(TVyrItem &target) const
{
    TCustomMatResItem::CloneTo(target);
    openWithClosingStocks(*this, target,
        {{Material::StockQuantity, Material::ClosingQuantity}, {Material::StockSum, Material::ClosingSum}});
}

bool TFactMaterialExpensesItem::CanStoreValue(int period, int code) const
{
    const bool isStock = code == Material::StockSum || code == Material::StockQuantity || code == Material::StockPrice;
    return (!isStock || takesTypedStock(*this, period, IsRestCalculated()))
        && TCustomMatResItem::CanStoreValue(period, code);
}

// Neither norms nor quantities can be made up where the source has none.
bool TFactMaterialExpensesItem::CanJoinInto(const TCustomEcoItem &target, JoinCheck check) const
{
    const auto *material = dynamic_cast<const TFactMaterialExpensesItem *>(&target);
    if (!material || !TCustomMatResItem::CanJoinInto(target, check))
        return false;
    if (check == JoinCheck::Strict)
        return GetInTotal() == target.GetInTotal() && NormsInMoney() == material->NormsInMoney();
    return (goesByNorms() || !target.goesByNorms()) && (material->NormsInMoney() || !NormsInMoney());
}

Fixed TFactSumMatExpensesItem::GetSRValue(int period) const { return sumBelow(*this, period, EcoCode::ReportedSum); }

Fixed TFactSumMatExpensesItem::GetData(int period, int code) const
{
    if (isClosingStock(code))
        return partOf(closingStocksBelow(*this, period), code);
    return isShownStock(code) ? shownMaterialStock(*this, period, code)
                              : TCustomSumMatExpensesItem::GetData(period, code);
}
