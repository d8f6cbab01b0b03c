#include "ExpensesItem.h"

#include "model/economy/ChildSums.h"
#include "model/economy/EcoFamily.h"
#include "model/economy/ShownValues.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/TaxRows.h"

Entry TCustomExpensesItem::GetInTotal() const
{
    return id() == CostRow::DirectContributions.id() ? TCostItem::GetInTotal() : Entry::Whole;
}

Fixed TCustomExpensesItem::GetSummedValue(int period) const
{
    if (HasEcoFlag(EcoFlag::Delivery))
        return {};
    return hasRowsBelow(*this) && !variant()->GetIsFact() ? sumBelow(*this, period, EcoCode::Spent) : GetSValue(period);
}

Fixed TCustomExpensesItem::GetProductsShareValue(int period) const
{
    const bool counts = !HasEcoFlag(EcoFlag::Delivery) && !variant()->GetIsFact() && variant()->GetOptionZ();
    return counts ? TVyrItem::GetData(period, CostCode::InProgress) : Fixed();
}

bool TCustomExpensesItem::isAnalysedAsReported() const
{
    if (GetGroupNo() != RowGroup::DirectCosts)
        return id() == CostRow::Depreciation.id();
    return HasEcoFlag(EcoFlag::Staff) || id() == CostRow::RawMaterials.id() || id() == CostRow::Components.id()
        || id() == CostRow::DirectContributions.id() || parentId() == CostRow::RawMaterials.id();
}

Fixed TCustomExpensesItem::GetData(int period, int code) const
{
    using namespace EcoCode;
    switch (code) {
    case Quantity: return GetQuantityValue(period);
    case InOutput:
        if (variant()->GetIsFact() || !variant()->makesProducts())
            return GetSValue(period);
        return HasEcoFlag(EcoFlag::Delivery) ? Fixed() : GetProductionValue(period);
    case Spent: return GetSummedValue(period);
    case SpentQuantity: return GetNValue(period);
    case SpentPrice: return GetCValue(period);
    case CostCode::WithSemiProducts: return GetSemiProductValue(period);
    case AnalysedSum: return isAnalysedAsReported() ? GetSRValue(period) : GetSValue(period);
    case CostCode::InProgress: return GetProductsShareValue(period);
    case ShownOutputSum:
    case ShownOutputQuantity:
    case ShownOutputPrice:
        return shownValue(*this, {InOutput, Quantity}, roleOfCode(code), shownPeriods(*this, period));
    default: return TCostItem::GetData(period, code);
    }
}

TExpensesItem::TExpensesItem(const RowClass &rowClass) :
    TCustomExpensesItem(rowClass), m_table(columnOf(EcoCode::ReportedSum)->column)
{
}

void TExpensesItem::CalcNormsValue(PeriodRange periods)
{
    for (TVyrItem *branch : branches()) {
        if (auto *row = dynamic_cast<TExpensesItem *>(branch); row && !row->IsDeleted())
            row->CalcNormsValue(periods);
    }
}

// Without work in progress and semi-products all that is spent goes into the output of its period.
bool TExpensesItem::keepsOutputApart() const
{
    return sumsRows() || variant()->GetOptionZ() || variant()->GetOptionH();
}

Fixed TExpensesItem::GetProductionValue(int period) const
{
    return keepsOutputApart() ? GetTableValue(Table::Output, period) : GetSValue(period);
}

Fixed TExpensesItem::GetQuantityValue(int period) const
{
    if (HasAnyEcoFlag({EcoFlag::SumOnly, EcoFlag::Tax}))
        return {};
    if (!variant()->GetOptionZ())
        return GetNValue(period);
    if (HasEcoFlag(EcoFlag::Staff))
        return GetData(period, EcoCode::InOutput) > Fixed() ? GetNValue(period) : Fixed();
    return GetTableValue(Table::OutputQuantity, period);
}

void TExpensesItem::SetQuantityValue(int period, Fixed quantity)
{
    if (HasEcoFlag(EcoFlag::Staff) || !variant()->GetOptionZ())
        SetNValue(period, quantity);
    else
        SetTableValue(Table::OutputQuantity, period, quantity);
}

Fixed TExpensesItem::GetPriceValue(int period) const
{
    if (HasAnyEcoFlag({EcoFlag::SumOnly, EcoFlag::Tax}))
        return {};
    return variant()->GetOptionZ() || variant()->GetOptionF() ? GetProductionValue(period) / GetQuantityValue(period)
                                                              : GetCValue(period);
}

Fixed TExpensesItem::GetSemiProductValue(int period) const
{
    return variant()->GetOptionH() && !sumsRows() ? GetTableValue(Table::WithSemiProducts, period)
                                                  : GetProductionValue(period);
}

void TExpensesItem::SetData(int period, int code, Fixed value)
{
    if (code == EcoCode::Quantity)
        SetQuantityValue(period, value);
    else
        TCustomExpensesItem::SetData(period, code, value);
}

Kind TExpensesItem::GetValueKind(int code) const
{
    if (code != EcoCode::SpentQuantity)
        return TCustomExpensesItem::GetValueKind(code);
    return HasEcoFlag(EcoFlag::Staff) ? Kind::Salary : HasEcoFlag(EcoFlag::SumOnly) ? Kind::None : Kind::Quantity;
}

double TExpensesItem::costCoefficient(int period) const
{
    const auto *costs = dynamic_cast<const TEcoFamily *>(GetFamily());
    return costs ? costs->costCoefficient(period) : 1;
}

// In a fact variant, costs that are entered as a whole are scaled to the cost of sales of the report.
Fixed TExpensesItem::GetSRValue(int period) const
{
    if (IsDeleted())
        return {};
    if (HasEcoFlag(EcoFlag::Delivery))
        return GetSValue(period);
    const bool isFact = variant()->GetIsFact();
    if (isFact) {
        const double coefficient = costCoefficient(period);
        if (coefficient < 0)
            return {};
        if (GetInTotal() == Entry::Whole && !(sumsRows() && HasEcoFlag(EcoFlag::Material)))
            return GetSValue(period).times(coefficient);
    }
    const bool isSummed = HasEcoFlag(EcoFlag::Section) || (isFact && sumsRows());
    return isSummed ? sumBelow(*this, period, EcoCode::ReportedSum) : GetTableValue(Table::Sold, period);
}

bool TExpensesItem::hasReportedQuantity() const
{
    return !IsDeleted() && (!HasEcoFlag(EcoFlag::SumOnly) || HasEcoFlag(EcoFlag::Depreciation));
}

Fixed TExpensesItem::GetNRValue(int period) const
{
    const bool isFact = variant()->GetIsFact();
    const double coefficient = isFact ? costCoefficient(period) : 1;
    if (!hasReportedQuantity() || coefficient < 0)
        return {};
    if (isFact && !HasAnyEcoFlag({EcoFlag::Group, EcoFlag::Staff}) && GetInTotal() == Entry::Whole)
        return GetNValue(period).times(coefficient);
    if (HasAnyEcoFlag({EcoFlag::Depreciation, EcoFlag::Staff}))
        return GetNValue(period);
    if (const TVyrItem *wages = id() == CostRow::DirectContributions.id() ? GetImportItem() : nullptr)
        return wages->GetData(period, EcoCode::ReportedSum);
    if (HasEcoFlag(EcoFlag::Group) && HasEcoFlag(EcoFlag::CommonUnit))
        return sumBelow(*this, period, EcoCode::ReportedQuantity);
    return Fixed::muldiv(GetSRValue(period), rateUnit(), GetCValue(period));
}

Fixed TExpensesItem::GetCRValue(int period) const { return GetSRValue(period) / GetNRValue(period); }

// Restored contributions start again with the rates of the tax.
void TExpensesItem::SetDeleted(bool deleted)
{
    const bool isRestored = IsDeleted() && !deleted;
    TCustomExpensesItem::SetDeleted(deleted);
    if (!isRestored || (id() != CostRow::DirectContributions.id() && id() != CostRow::OverheadContributions.id()))
        return;
    if (const TVyrItem *tax = variant()->findRow(TaxRow::Contributions)) {
        const UpdateLock lock(*this);
        for (int period : PeriodRange{1, lastPeriod()})
            SetCValue(period, tax->GetData(period, EcoCode::Price));
    }
}

void TExpensesItem::LoadHeadFromStream(TagReader &reader)
{
    constexpr int CodeAdded = 9, CodeMoved = 11; // format versions
    TCustomExpensesItem::LoadHeadFromStream(reader);
    if (isFromBefore(CodeMoved) && !isFromBefore(CodeAdded))
        SetCode(reader.ReadString());
}

Fixed TSumCostItem::GetData(int period, int code) const
{
    switch (code) {
    case EcoCode::Sum:
    case EcoCode::InOutput:
    case EcoCode::Spent:
    case EcoCode::ReportedSum:
    case EcoCode::ShownReportedSum:
    case EcoCode::ShownOutputSum: return TCustomExpensesItem::GetData(period, code);
    default: return {};
    }
}
