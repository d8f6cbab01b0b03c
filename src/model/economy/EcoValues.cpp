#include "ChildSums.h"
#include "CustomEcoItem.h"
#include "ShownValues.h"
#include "TaxRate.h"

#include "model/economy/expenses/CostCode.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/rows/ItemSums.h"
#include "model/rows/Triple.h"

// The values of an economic row: by code, after an edit, and in an evaluation.

namespace {

bool isContribution(const TVyrItem &row)
{
    return row.id() == CostRow::DirectContributions.id() || row.id() == CostRow::OverheadContributions.id();
}

// The codes of reported and displayed values end in the digits of the plain ones.
int plainCode(int code)
{
    return code >= EcoCode::ShownSum && code < EcoCode::YearSum ? code - EcoCode::ShownSum : code % 100;
}

// All persons count, also those whose wages stay in work in progress.
constexpr SumColumn staffSums[] = {tripleSums[0], {EcoCode::SpentQuantity}, tripleSums[2]};

} // namespace

void TCustomEcoItem::SetNValue(int period, Fixed quantity)
{
    if (m_hasTriple)
        store(period, EcoColumn::Quantity, quantity);
}

void TCustomEcoItem::SetCValue(int period, Fixed price)
{
    if (m_hasTriple)
        store(period, EcoColumn::Price, price);
}

Fixed TCustomEcoItem::toNewRoubles(int period, Fixed money) const
{
    const int factor = variant()->GetDenominationFactor(period);
    return factor == 1 ? money : money / Fixed::whole(factor);
}

Fixed TCustomEcoItem::rateUnit() const
{
    const bool isRate =
        HasAnyEcoFlag({EcoFlag::Tax, EcoFlag::Vat}) && !HasEcoFlag(EcoFlag::CommonUnit) && !variant()->GetIsFact();
    return isRate ? TaxRate::Whole : Fixed::whole(1);
}

Fixed TCustomEcoItem::GetData(int period, int code) const
{
    switch (code) {
    case EcoCode::Sum: return GetSValue(period);
    case EcoCode::Quantity: return GetNValue(period);
    case EcoCode::Price: return GetCValue(period);
    case EcoCode::ReportedSum: return GetSRValue(period);
    default: return columnOf(code) ? THeaderItem::GetData(period, code) : workedOut(period, code);
    }
}

Fixed TCustomEcoItem::workedOut(int period, int code) const
{
    using namespace EcoCode;
    switch (code) {
    case InOutput:
    case Spent:
    case AnalysedSum: return GetSValue(period);
    case SpentQuantity: return GetNValue(period);
    case RateFraction: return GetCValue(period) / rateUnit();
    case ReportedQuantity: return GetNRValue(period);
    case ReportedPrice: return GetCRValue(period);
    case SpentByNorms:
    case SpentAsWhole:
    case ReportedByNorms:
    case ReportedAsWhole:
        if (sumsRows()) // its rows may differ in how they are entered
            return sumBelow(*this, period, code);
        if (goesByNorms() != (code == SpentByNorms || code == ReportedByNorms))
            return {};
        return code == SpentByNorms || code == SpentAsWhole ? GetSValue(period) : GetSRValue(period);
    case ShownReportedSum:
    case ShownReportedQuantity:
    case ShownReportedPrice: return shownValue(*this, ReportedCodes, roleOfCode(code), shownPeriods(*this, period));
    case ShownOutputSum:
    case ShownOutputQuantity:
    case ShownOutputPrice:
    case ShownSum:
    case ShownQuantity:
    case ShownPrice: return shownValue(*this, KeptCodes, roleOfCode(code), shownPeriods(*this, period));
    case YearSum:
    case YearQuantity:
    case YearPrice: return shownValue(*this, KeptCodes, roleOfCode(code), yearToDate(*this, period));
    default: return THeaderItem::GetData(period, code);
    }
}

void TCustomEcoItem::SetData(int period, int code, Fixed value)
{
    if (code != EcoCode::RateFraction)
        THeaderItem::SetData(period, code, value);
    else if (HasAnyEcoFlag({EcoFlag::Tax, EcoFlag::Vat}))
        SetCValue(period, value * rateUnit());
}

Kind TCustomEcoItem::GetValueKind(int code) const
{
    if (HasEcoFlag(EcoFlag::NoValues))
        return Kind::None;
    const ValueColumn *own = columnOf(code);
    const int plain = own ? code : plainCode(code);
    const bool isQuantity = plain == EcoCode::Quantity || plain == EcoCode::SpentQuantity;
    if (!isQuantity && plain != EcoCode::Price && plain != EcoCode::SpentPrice) {
        const ValueColumn *column = own ? own : columnOf(plain);
        return column ? column->kind : code == EcoCode::RateFraction ? Kind::Coefficient : Kind::Money;
    }
    if (!m_hasTriple || HasEcoFlag(EcoFlag::SumOnly))
        return Kind::None;
    if (!NoCommonUnit() && HasEcoFlag(EcoFlag::Staff))
        return isQuantity ? Kind::Salary : Kind::Total;
    if (!NoCommonUnit())
        return isQuantity ? Kind::Quantity : Kind::Price;
    if (sumsRows() || HasEcoFlag(EcoFlag::Computed) || isContribution(*this))
        return Kind::None;
    return isQuantity ? Kind::Money : Kind::Coefficient; // a base and a rate
}

bool TCustomEcoItem::CanStoreValue(int period, int code) const
{
    const int stored = code == EcoCode::RateFraction ? EcoCode::Price : code;
    if (!THeaderItem::CanStoreValue(period, stored))
        return false;
    const int column = columnOf(stored)->column;
    if (column != EcoColumn::Quantity && column != EcoColumn::Price)
        return true;
    return !HasEcoFlag(EcoFlag::SumOnly) && !(column == EcoColumn::Quantity && IsQuantityFixed());
}

// Of a tax that is worked out, only the rate may have been typed. So it is where another row is the base: a sum that
// was entered has changed the rate.
bool TCustomEcoItem::isTyped(int period, int column) const
{
    const bool isTax = HasEcoFlag(EcoFlag::Tax), hasRate = isTax && value(period, EcoColumn::Price) != Fixed();
    if (isTax && column == EcoColumn::Price)
        return hasRate && CanStoreValue(period, EcoCode::Price);
    const bool follows = hasRate && importKey() && (column == EcoColumn::Sum || column == EcoColumn::Quantity);
    return !follows && THeaderItem::isTyped(period, column);
}

Role TCustomEcoItem::activeFactor() const
{
    const int factor = variant()->GetActiveFactor(GetFamily()->GetFamilyNo());
    return factor == ActiveFactor::Sum ? Role::Sum : factor == ActiveFactor::Quantity ? Role::Quantity : Role::Price;
}

void TCustomEcoItem::stored(int period, int column)
{
    if (!m_hasTriple || column > EcoColumn::Price || period == 0 || HasEcoFlag(EcoFlag::SumOnly))
        return;
    if (column == EcoColumn::Price || !HasEcoFlag(EcoFlag::Computed))
        followTriple(period, {}, column, computedAfter(roleOfCode(column)), IsQuantityFixed(), rateUnit());
}

void TCustomEcoItem::followTriple(
    int period, TripleColumns columns, int editedColumn, Role computed, bool quantityFixed, Fixed unit)
{
    const Role edited = editedColumn == columns.sum ? Role::Sum
        : editedColumn == columns.quantity          ? Role::Quantity
                                                    : Role::Price;
    const Triple before{value(period, columns.sum), value(period, columns.quantity), value(period, columns.price)};
    const Triple after = solveTriple(before, edited, computed, quantityFixed, unit);
    store(period, columns.sum, after.sum);
    store(period, columns.quantity, after.quantity);
    store(period, columns.price, after.price);
}

void TCustomEcoItem::evaluate(PeriodRange periods)
{
    if (IsDeleted())
        return;
    if (sumsRows()) {
        evaluateBranches(periods);
        if (!HasEcoFlag(EcoFlag::OwnValue))
            sumUp(periods);
    } else if (const TVyrItem *source = GetImportItem()) {
        takeFromSource(*source, {std::max(periods.from, 1), periods.to});
    }
}

void TCustomEcoItem::evaluateBranches(PeriodRange periods)
{
    for (TVyrItem *row : branches()) {
        if (!row->IsDeleted())
            row->evaluate(periods);
    }
}

void TCustomEcoItem::sumUp(PeriodRange periods)
{
    const PeriodRange planned{std::max(periods.from, 1), periods.to};
    const Sign sign = HasEcoFlag(EcoFlag::AddsDeductions) ? Sign::Plus : Sign::ByFlag;
    if (m_hasTriple && HasEcoFlag(EcoFlag::Staff))
        sumChildren(*this, planned, staffSums, Sign::ByFlag, Unit::Common);
    else if (m_hasTriple && HasEcoFlag(EcoFlag::CommonUnit))
        sumChildren(*this, planned, tripleSums, Sign::ByFlag, Unit::Common);
    else if (m_hasTriple && !HasEcoFlag(EcoFlag::Tax))
        sumChildren(*this, planned, tripleSums, sign, Unit::Mixed);
    else // a tax keeps its base and rate
        sumChildren(*this, planned, std::span(tripleSums).first(1), sign);
}

// The source is the base of this row: the sum follows from the rate, or the rate from a sum that was entered.
void TCustomEcoItem::takeFromSource(const TVyrItem &source, PeriodRange periods)
{
    if (!m_hasTriple || HasEcoFlag(EcoFlag::SumOnly))
        return CopyImportEvaluate(*this, source, periods);
    const bool isFact = variant()->GetIsFact(), findsRate = isFact || HasEcoFlag(EcoFlag::PriceFromSum);
    const int code = !isFact && isContribution(*this) ? int(CostCode::ContributionBase) : int(EcoCode::Sum);
    const Fixed unit = rateUnit();
    for (int period : periods) {
        const Fixed given = source.GetData(period, code);
        const Fixed base = HasEcoFlag(EcoFlag::Tax) ? std::max(given, Fixed()) : given;
        SetNValue(period, base);
        if (findsRate)
            SetCValue(period, Fixed::muldiv(value(period, EcoColumn::Sum), unit, base));
        else
            SetSValue(period, Fixed::muldiv(base, value(period, EcoColumn::Price), unit));
    }
}

void CopyImportEvaluate(TVyrItem &row, const TVyrItem &source, PeriodRange periods)
{
    for (int period : PeriodRange{std::max(periods.from, 1), periods.to})
        row.store(period, EcoColumn::Sum, source.GetData(period, EcoCode::Sum));
}
