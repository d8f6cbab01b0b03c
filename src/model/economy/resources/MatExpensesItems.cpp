#include "MatExpensesItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/PeriodText.h"
#include "model/rows/ItemSums.h"

using namespace Qt::StringLiterals;

namespace {

struct PriceOfAmount {
    int price, sum, quantity;
};
constexpr PriceOfAmount materialPrices[] = {
    {Material::UsedPrice, Material::UsedSum, Material::UsedQuantity},
    {Material::BoughtPrice, Material::BoughtSum, Material::BoughtQuantity},
    {Material::SoldPrice, Material::SoldAtCost, Material::SoldQuantity},
    {Material::ReceivedPrice, Material::ReceivedSum, Material::ReceivedQuantity},
};

// Each column of an amount once, by the code that names it in all classes of materials.
bool isSummedColumn(const ValueColumn &column)
{
    const bool isSecondName = column.code == EcoCode::Sum || column.code == EcoCode::Quantity;
    return !isSecondName && (column.role == Role::Sum || column.role == Role::Quantity);
}

} // namespace

bool TCustomMatExpensesItem::NormsInMoney() const
{
    const auto *above = dynamic_cast<const TCustomMatExpensesItem *>(parent());
    return above && above->NormsInMoney();
}

bool TCustomMatExpensesItem::IsQuantityFixed() const
{
    return TExpensesItem::IsQuantityFixed() || (goesByNorms() && !NormsInMoney());
}

bool TCustomMatExpensesItem::IsCompatible(const TVyrItem &other) const
{
    const auto *material = dynamic_cast<const TCustomMatExpensesItem *>(&other);
    return GetInTotal() == other.GetInTotal()
        && (!material || GetInTotal() == Entry::Whole || NormsInMoney() == material->NormsInMoney());
}

Fixed TCustomMatExpensesItem::GetRestPriceValue(int period) const
{
    const Fixed sum = ofCode(period, Material::StockSum), quantity = ofCode(period, Material::StockQuantity);
    return sum > Fixed() && quantity > Fixed() ? sum / quantity : Fixed();
}

Fixed TCustomMatExpensesItem::customsPayments(int period) const
{
    using namespace Material;
    return ofCode(period, ImportDuty) + ofCode(period, CustomsFee) + ofCode(period, ImportVat)
        + ofCode(period, ImportExcise);
}

Fixed TCustomMatExpensesItem::shownPurchases(int period, int code) const
{
    if (code == Material::ShownBoughtSum)
        return GetYearWeightedSum(*this, Material::BoughtSum, period);
    if (IsStandard() && !HasEcoFlag(EcoFlag::CommonUnit))
        return {};
    const Fixed quantity = GetYearSum(*this, Material::BoughtQuantity, period);
    return code == Material::ShownBoughtQuantity ? quantity
                                                 : shownPurchases(period, Material::ShownBoughtSum) / quantity;
}

Fixed TCustomMatExpensesItem::GetData(int period, int code) const
{
    using namespace Material;
    switch (code) {
    case SoldPrice:
        return columnOf(code) ? ofCode(period, code) : ofCode(period, SoldAtCost) / ofCode(period, SoldQuantity);
    case StockPrice: return GetRestPriceValue(period);
    case ClosingSum: return GetData(period, StockSum);
    case ClosingQuantity: return GetData(period, StockQuantity);
    case ClosingPrice: return GetData(period, StockPrice);
    case SoldWithTaxes: return sumBelow(*this, period, code);
    case ShownBoughtSum:
    case ShownBoughtQuantity:
    case ShownBoughtPrice: return shownPurchases(period, code);
    case EcoCode::ReportedPrice:
        if (period == 0) {
            const Fixed price = GetRestPriceValue(0);
            return price != Fixed() ? price : ofCode(1, BoughtPrice);
        }
        [[fallthrough]];
    default: return TExpensesItem::GetData(period, code);
    }
}

Kind TCustomMatExpensesItem::GetValueKind(int code) const
{
    using namespace Material;
    if (code == InProgressQuantity || code == ShownOpeningQuantity || code == ShownStockQuantity)
        return Kind::Quantity;
    switch (code % 100) { // reported and shown values end in the digits of the plain ones
    case EcoCode::Quantity:
    case BoughtQuantity:
    case SoldQuantity:
    case IssuedQuantity:
    case UsedQuantity:
    case StockQuantity:
    case ReceivedQuantity:
    case OnlySupplierQuantity: return Kind::Quantity;
    case EcoCode::Price:
    case EcoCode::SpentPrice:
    case BoughtPrice:
    case SuppliersPrice:
    case SoldPrice:
    case UsedPrice:
    case StockPrice:
    case ReceivedPrice:
    case OnlySupplierPrice: return Kind::Price;
    default: return Kind::Money;
    }
}

void TCustomMatExpensesItem::sumUp(PeriodRange periods)
{
    const bool inOneUnit = HasEcoFlag(EcoFlag::CommonUnit);
    std::vector<ColumnSum> sums(std::size_t(rowClass().columnCount()), ColumnSum(periods));
    forRowsBelow(*this, [&](const TVyrItem &below) {
        for (const ValueColumn &source : below.rowClass().columns) {
            const ValueColumn *target = isSummedColumn(source) ? columnOf(codeInSum(below, source.code)) : nullptr;
            if (target && (source.role != Role::Quantity || inOneUnit))
                sums[std::size_t(target->column)].add(below, source.column);
        }
    });
    for (const ValueColumn &column : rowClass().columns) {
        if (isSummedColumn(column))
            sums[std::size_t(column.column)].storeIn(*this, column.column);
    }
    averagePrices({std::max(periods.from, 1), periods.to});
}

void TCustomMatExpensesItem::averagePrices(PeriodRange periods)
{
    for (const PriceOfAmount &codes : materialPrices) {
        const ValueColumn *price = columnOf(codes.price);
        if (!price)
            continue;
        const int sum = columnOf(codes.sum)->column, quantity = columnOf(codes.quantity)->column;
        for (int period : periods)
            put(period, price->column, value(period, sum) / value(period, quantity));
    }
}

void TCustomMatExpensesItem::reportShortage(Shortage problem, int period, Fixed used, Fixed rest)
{
    const bool inMoney = NormsInMoney();
    const QString name = inMoney ? variant()->GetMoneyUnitCaption() : GetUnitName();
    const QString unit = name.isEmpty() ? name : u' ' + name;
    const auto shown = [&](Fixed amount) { return inMoney ? amount.inUnits(variant()->GetScaleValue()) : amount; };
    AddError(period, problem, GetName(), PeriodText(*this, period), shown(used), unit, shown(rest + used), unit,
        shown(Fixed() - rest), unit);
}

void TMaterialExpensesItem::EvaluateFromNorms(PeriodRange periods)
{
    settleNorms();
    if (!isByNorms(m_norms.entry()))
        return;
    const int column = m_norms.inMoney() ? EcoColumn::Sum : EcoColumn::Quantity;
    const Role computed = m_norms.inMoney() ? Role::Price : activeFactor();
    const std::vector<Fixed> use = m_norms.workOutUse(periods);
    for (int period : PeriodRange{std::max(periods.from, 1), periods.to}) {
        if (store(period, column, use[std::size_t(period)]) || value(period, EcoColumn::Price) == Fixed())
            followTriple(period, {}, column, computed, true);
        m_norms.valueAt(period, GetCValue(period));
    }
}

void TMaterialExpensesItem::takeUseFromNorms(PeriodRange periods)
{
    if (!isByNorms(m_norms.entry()))
        return;
    const std::vector<Fixed> use = m_norms.workOutUse(periods);
    storeEach(periods, m_norms.inMoney() ? EcoColumn::Sum : EcoColumn::Quantity,
        [&use](int period) { return use[std::size_t(period)]; });
}

// Without an opening stock the first price at which it is used stands in.
Fixed TMaterialExpensesItem::openingPrice() const
{
    const Fixed price = GetRestPriceValue(0);
    return price != Fixed() ? price : valueOrZero(1, EcoColumn::Price);
}

Fixed TMaterialExpensesItem::GetData(int period, int code) const
{
    if (code == Material::InProgressQuantity)
        return variant()->GetOptionZ() ? m_norms.total(period, NormValue::InProgressQuantity) : Fixed();
    return NormedExpense::GetData(period, code);
}

// The quantity that lies in the products sold.
Fixed TMaterialExpensesItem::GetNRValue(int period) const
{
    if (!goesByNorms() || period < 1 || period > lastPeriod())
        return NormedExpense::GetNRValue(period);
    if (sumsRows())
        return sumBelow(*this, period, EcoCode::ReportedQuantity);
    const bool isKept = variant()->GetIsFact(); // plans need it in no evaluation
    long double quantity = 0;
    for (const auto &norm : m_norms) {
        const double inOneUnit = isKept ? norm->stockUnitQuantity[period] : norm->contentAt(period).quantity;
        quantity += inOneUnit * norm->product().value(period, EcoColumn::Quantity).toReal();
    }
    return Fixed::fromReal(quantity).value_or(Fixed());
}

void TMaterialExpensesItem::SetNewUnitValue(int unit, double factor)
{
    if (unit != GetUnitCode())
        m_norms.rescale(factor);
    NormedExpense::SetNewUnitValue(unit, factor);
}
