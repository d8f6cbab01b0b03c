#include "OPFSupplierItem.h"

#include "InvestItems.h"

#include "model/economy/ChildSums.h"
#include "model/rows/ItemSums.h"

namespace {

using enum TOPFSupplierItem::CostColumn;

constexpr ValueColumn assetSupplierColumns[] = {
    {.code = InvestCode::Acquisition, .column = PaidPrice, .money = Money::Variant},
    {.code = InvestCode::OtherCosts, .column = PaidOtherCosts, .money = Money::Variant},
    {.code = InvestCode::OwnAcquisition, .column = PaidPrice, .money = Money::Own},
    {.code = InvestCode::OwnOtherCosts, .column = PaidOtherCosts, .money = Money::Own},
    {.code = InvestCode::CustomsDuty, .column = PaidDuty, .money = Money::Variant},
    {.code = InvestCode::CustomsFees, .column = PaidFees, .money = Money::Variant},
    unusedColumn(PaidNothing),
};

constexpr RowClass assetSupplierClasses[] = {{"TOPFSupplierItem", makeRow<TOPFSupplierItem>, assetSupplierColumns}};

} // namespace

void registerAssetSuppliers() { registerRows(assetSupplierClasses); }

// No other owner takes rows of this class.
TNewInvestItem *TOPFSupplierItem::investment() const { return static_cast<TNewInvestItem *>(owner()); }

bool TOPFSupplierItem::sellsLand() const { return owner() && owner()->HasEcoFlag(AssetFlag::Land); }

bool TOPFSupplierItem::isOpen(int period) const { return !investment() || investment()->takesCostsIn(period); }

bool TOPFSupplierItem::applies(int code) const
{
    return isForeign() || (code != InvestCode::CustomsDuty && code != InvestCode::CustomsFees);
}

Fixed TOPFSupplierItem::costs(int period) const { return value(period, PaidPrice) + value(period, PaidOtherCosts); }

void TOPFSupplierItem::addAmounts(ColumnSum &sum) const
{
    if (sellsLand())
        return;
    sum.add(*this, PaidPrice);
    sum.add(*this, PaidOtherCosts);
}

void TOPFSupplierItem::addTurnovers(std::span<Turnover> sums, PeriodRange periods) const
{
    ColumnSum amounts(periods);
    addAmounts(amounts);
    addTurnoversOf(amounts.values(), sums, periods);
}

void TOPFSupplierItem::addDomesticCosts(ColumnSum &sum) const
{
    if (!isForeign())
        addAmounts(sum);
}

// The customs charge VAT on the price with the duty.
Fixed TOPFSupplierItem::GetImpNDSValue(int period) const
{
    return isForeign() && !sellsLand() ? (costs(period) + value(period, PaidDuty)) * OwnersVATRate() : Fixed();
}

Fixed TOPFSupplierItem::GetData(int period, int code) const
{
    if (code == InvestCode::ShownCosts)
        return GetYearWeightedSum(*this, InvestCode::Costs, period);
    if (!isPlanned(period))
        return {};
    switch (code) {
    case InvestCode::Invested:
    case InvestCode::Costs: return amount(period);
    case InvestCode::ImportVat: return GetImpNDSValue(period);
    case InvestCode::Customs:
        return GetData(period, InvestCode::CustomsDuty) + GetData(period, InvestCode::CustomsFees)
            + GetImpNDSValue(period);
    default: return TCustomerItem::GetData(period, code);
    }
}

void TOPFSupplierItem::SetData(int period, int code, Fixed value)
{
    if (isOpen(period))
        TCustomerItem::SetData(period, code, value);
}

bool TOPFSupplierItem::CanStoreValue(int period, int code) const
{
    return isOpen(period) && TCustomerItem::CanStoreValue(period, code);
}

void TOPFSupplierItem::stored(int, int column)
{
    if (investment() && column <= PaidOtherCosts)
        investment()->costsChanged();
}
