#include "PlanSumMatItem.h"

#include "model/economy/ChildSums.h"
#include "model/economy/GeneralVatRate.h"
#include "model/names/CostRows.h"
#include "model/names/TaxRows.h"

namespace {

constexpr auto materialTotalColumns = withExpenseTable(withColumns(materialColumns,
    {sumColumn(Material::SoldAtCost, 8), quantityColumn(Material::SoldQuantity, 9),
        sumColumn(Material::SaleProceeds, 10), sumColumn(Material::ImportDuty, 11),
        sumColumn(Material::ExciseToSuppliers, 12), sumColumn(Material::ExciseOffset, 13),
        sumColumn(Material::ExciseInCost, 14), sumColumn(Material::ExciseInStock, 15, 0),
        sumColumn(Material::ExciseSold, 16), sumColumn(Material::Vat, 17), sumColumn(Material::ImportVat, 18),
        sumColumn(Material::ImportExcise, 19)}));

int storedTotalColumns(int version)
{
    constexpr int ImportTaxesAdded = 11;
    return version < ImportTaxesAdded ? 18 : 20;
}

} // namespace

const RowClass TSumMatExpensesItem::Class{
    "TSumMatExpensesItem", makeRow<TSumMatExpensesItem>, materialTotalColumns, storedTotalColumns};

Fixed TSumMatExpensesItem::GetNDSRate() const { return generalVatRate(*this, TaxRow::VatOnResources); }

// The use costs the price of the store, and with it the customs and the excise that is not set off.
Fixed TSumMatExpensesItem::GetSValue(int period) const
{
    return ofCode(period, Material::UsedSum) + ofCode(period, Material::ExciseInCost)
        + ofCode(period, Material::ImportDuty);
}

Fixed TSumMatExpensesItem::GetCValue(int period) const { return GetSValue(period) / GetNValue(period); }

// Own materials have been counted among the costs when they were made.
int TSumMatExpensesItem::codeInSum(const TVyrItem &below, int code) const
{
    if (code == Material::UsedSum && below.id() == CostRow::OwnMaterials.id())
        return NotSummed;
    return code == Material::CustomsFee ? Material::ImportDuty : code;
}

Fixed TSumMatExpensesItem::soldWithTaxes(int period) const
{
    if (variant()->GetOptionE())
        return sumBelow(*this, period, Material::SoldWithTaxes);
    return ofCode(period, Material::SoldAtCost) + ofCode(period, Material::ExciseSold);
}

Fixed TSumMatExpensesItem::GetData(int period, int code) const
{
    switch (code) {
    case Material::CustomsPayments: return customsPayments(period);
    case Material::ReceivedSum:
    case Material::ExcisePaid: return sumBelow(*this, period, code);
    case Material::SoldWithTaxes: return soldWithTaxes(period);
    case Material::SaleResult: return ofCode(period, Material::SaleProceeds) - soldWithTaxes(period);
    case Material::VatInCost: return variant()->GetOptionE() ? sumBelow(*this, period, code) : Fixed();
    case EcoCode::AnalysedSum: // its groups differ in what the profit tax lets them deduct
        if (id() == CostRow::Materials.id())
            return sumBelow(*this, period, code);
        [[fallthrough]];
    default: return TCustomSumMatExpensesItem::GetData(period, code);
    }
}
