#include "ProductItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/PeriodText.h"
#include "model/economy/ShownValues.h"
#include "model/economy/Stock.h"
#include "model/problems/ProblemTable.h"
#include "model/rows/ItemSums.h"

bool TCustomProductItem::KeepsRests() const
{
    return !variant()->GetIsFact() || variant()->hasOption(Option::CalculatedProductStocks);
}

Fixed TCustomProductItem::GetPNSValue(int period) const
{
    if (sumsRows())
        return sumBelow(*this, period, ProductCode::OutputAtPrice);
    return GetPNValue(period) * GetCValue(period);
}

// Where stocks are entered: what the stock should be by the output and the sales of the displayed period.
Fixed TCustomProductItem::shownStock(int period) const
{
    if (KeepsRests())
        return GetQValue(period);
    const PeriodRange shown = shownPeriods(*this, period);
    const Fixed produced = GetSum(ProductCode::Produced, shown.from, shown.to);
    const Fixed sold = GetSum(EcoCode::Quantity, shown.from, shown.to);
    return produced == Fixed() && sold == Fixed() ? Fixed() : GetQValue(shown.from - 1) + produced - sold;
}

Fixed TCustomProductItem::GetData(int period, int code) const
{
    switch (code) {
    case ProductCode::ShownStock: return GetQValue(period);
    case ProductCode::ClosingStock:
        return KeepsRests() || unitOf(*this) == Unit::Mixed ? GetQValue(period) : sumBelow(*this, period, code);
    case ProductCode::OutputAtPrice: return GetPNSValue(period);
    case ProductCode::UnitCostOfSales: return Fixed::fromReal(GetRSValue(period)).value_or(Fixed());
    case ProductCode::ShownProduced: return GetYearSum(*this, ProductCode::Produced, period);
    case ProductCode::ShownCalculatedStock: return shownStock(period);
    default: return TGainItem::GetData(period, code);
    }
}

// Unlike products have no quantities together.
Kind TCustomProductItem::GetValueKind(int code) const
{
    const Kind kind = TGainItem::GetValueKind(code == ProductCode::ShownCalculatedStock ? ProductCode::Stock : code);
    const bool needsUnit = kind == Kind::Quantity || kind == Kind::Price;
    return needsUnit && sumsRows() && !HasEcoFlag(EcoFlag::CommonUnit) ? Kind::None : kind;
}

bool TCustomProductItem::CanStoreValue(int period, int code) const
{
    return (code != ProductCode::Stock || takesTypedStock(*this, period, KeepsRests()))
        && TGainItem::CanStoreValue(period, code);
}

Fixed TCustomProductItem::GetIntervalValue(int code, int from, int to) const
{
    const bool isState =
        code == ProductCode::Stock || code == ProductCode::StockValue || code == ProductCode::InProgress;
    return isState ? GetData(to, code) : TGainItem::GetIntervalValue(code, from, to);
}

void TCustomProductItem::sumUp(PeriodRange periods)
{
    static constexpr SumColumn quantities[] = {{ProductCode::Produced}, {ProductCode::Stock}};
    sumChildren(*this, {std::max(periods.from, 1), periods.to}, tripleSums, Sign::Plus, unitOf(*this));
    sumChildren(*this, periods, quantities, Sign::Plus, unitOf(*this));
}

void TProductItem::evaluate(PeriodRange periods)
{
    if (!sumsRows())
        return RecalcRests(periods);
    DeleteProblems({0, lastPeriod()}); // of the time when it was a single product
    TCustomProductItem::evaluate(periods);
}

void TProductItem::RecalcRests(PeriodRange periods)
{
    const bool keepsRests = KeepsRests();
    const PeriodRange checked{keepsRests ? std::max(periods.from, 1) : 1, periods.to};
    DeleteProblems(checked);
    if (keepsRests) {
        storeEach(checked, ProductColumn::Stock, [this](int period) { return expectedStock(period); });
    } else {
        for (int period : checked)
            compareTypedStock(*this, period, expectedStock(period), GetQValue(period));
    }
    checkMovements(checked);
}

void TProductItem::CheckRest(int period, StockAt told)
{
    if (sumsRows() || period < 1)
        return;
    DeleteProblems({period, period});
    if (!KeepsRests())
        compareTypedStock(*this, period, expectedStock(period), GetQValue(period), told);
    checkMovements({period, period});
}

void TProductItem::RecalcStocks(int from)
{
    if (sumsRows())
        return TCustomProductItem::RecalcStocks(from);
    for (int period : PeriodRange{std::max(from, 1), lastPeriod()})
        store(period, ProductColumn::Stock, expectedStock(period));
    if (!KeepsRests())
        store(lastPeriod(), ProductColumn::Stock, {}); // nobody can type that one
}

Fixed TProductItem::GetClosingStock(int period) const
{
    const Fixed stock = GetQValue(period);
    return KeepsRests() || period == 0
        ? stock
        : closingStock(*this, period, {.quantity = expectedStock(period)}, {.quantity = stock}).quantity;
}

void TProductItem::checkMovements(PeriodRange periods)
{
    const auto isReported = variant()->GetIsFact() ? shortageBegins : shortageGrows;
    for (int period : periods) {
        if (!isReported(GetQValue(period - 1), GetClosingStock(period), {}) || leftTheStock(period) <= Fixed())
            continue;
        const QString when = PeriodText(*this, period), name = u'"' + GetName() + u'"';
        if (variant()->GetIsFact())
            AddError(period, Problem::ReportedProductStockNegative, when, name);
        else
            AddError(period, Problem::PlannedProductStockNegative, when, name);
    }
}

double TProductItem::GetCostShare(int period, int code) const
{
    const ValueColumn *column = columnOf(code);
    return column && period >= 0 && period <= lastPeriod() ? realValue(period, column->column) : 0;
}

void TProductItem::SetCostShare(int period, int code, double value)
{
    if (const ValueColumn *column = columnOf(code))
        storeReal(period, column->column, value);
}

Fixed TProductItem::GetData(int period, int code) const
{
    switch (code) {
    case ProductCode::ClosingStock:
        return sumsRows() ? TCustomProductItem::GetData(period, code) : GetClosingStock(period);
    case ProductCode::CostOfSales: return GetNValue(period).times(GetRSValue(period));
    case ProductCode::SoldAtUnitCost: return GetNValue(period) * GetData(period, ProductCode::UnitCost);
    case ProductCode::SoldWithoutOverheads:
        return GetNValue(period) * GetData(period, ProductCode::UnitCostWithoutOverheads);
    default: return TCustomProductItem::GetData(period, code);
    }
}

// The revenue stays, so the price follows from the new quantity as it was rounded.
void TProductItem::SetNewUnitValue(int unit, double factor)
{
    const bool converts = unit != GetUnitCode() && factor > 0 && !sumsRows();
    const UpdateLock lock(*this);
    TCustomProductItem::SetNewUnitValue(unit, factor);
    for (int period : PeriodRange{1, converts ? lastPeriod() : 0}) {
        if (GetNValue(period) != Fixed())
            SetCValue(period, GetSValue(period) / GetNValue(period));
    }
}
