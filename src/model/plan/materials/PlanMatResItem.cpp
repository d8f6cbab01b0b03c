#include "PlanMatResItem.h"

#include "model/economy/ChildSums.h"
#include "model/economy/GeneralVatRate.h"
#include "model/names/TaxRows.h"

namespace {

constexpr int SuppliersAdded = 9, VatRateAdded = 11, ExciseInCostAdded = 16; // format versions

// The code under which the only supplier keeps what is typed for the material.
std::optional<int> supplierCode(int code)
{
    switch (code) {
    case Material::OnlySupplierSum: return Material::BoughtSum;
    case Material::OnlySupplierQuantity: return Material::BoughtQuantity;
    case Material::OnlySupplierPrice: return Material::BoughtPrice;
    default: return {};
    }
}

// The code of the column that a second name stands for.
int materialCode(int code)
{
    if (code == Material::SuppliersSum)
        return Material::BoughtSum;
    return code == Material::SuppliersPrice ? Material::BoughtPrice : supplierCode(code).value_or(code);
}

} // namespace

constexpr auto TMatResourcesItem::columns(bool storesAll)
{
    auto all = withColumns(materialColumns,
        {sumColumn(Material::Vat, Vat), sumColumn(Material::SaleProceeds, SaleProceeds),
            sumColumn(Material::SoldAtCost, SoldAtCost), quantityColumn(Material::SoldQuantity, SoldQuantity),
            sumColumn(Material::ImportDuty, ImportDuty), sumColumn(Material::CustomsFee, CustomsFee),
            sumColumn(Material::ImportVat, ImportVat), sumColumn(Material::ImportExcise, ImportExcise),
            sumColumn(Material::ExciseToSuppliers, ExciseToSuppliers), sumColumn(Material::ExciseOffset, ExciseOffset),
            sumColumn(Material::ExciseInStock, ExciseInStock, 0),
            {.code = -ExciseSold, .column = ExciseSold, .money = Money::Variant, .firstPeriod = 0}, // see Column
            sumColumn(Material::ExciseSold, ExciseSold), sumColumn(Material::ExciseInCost, ExciseInCost)});
    for (ValueColumn &column : all)
        column.stored = column.entered = storesAll || column.column <= Vat;
    return withExpenseTable(all);
}

const RowClass TMatResourcesItem::Class = [] {
    static constexpr auto all = columns(true);
    return RowClass{"TMatResourcesItem", makeRow<TMatResourcesItem>, all,
        [](int version) { return version < ExciseInCostAdded ? int(ExciseInCost) : ExciseInCost + 1; }};
}();

const RowClass TMatResourcesItem::EnergyClass = [] {
    static constexpr auto all = columns(false);
    return RowClass{"TEnergyItem", makeRow<TMatResourcesItem>, all, [](int) { return Vat + 1; }};
}();

void TMatResourcesItem::SetNDSRate(Fixed rate)
{
    if (std::exchange(m_vatRate, rate) != rate)
        reshaped();
}

void TMatResourcesItem::SetOptions(std::uint32_t options)
{
    const bool hadExcise = HasExcise();
    TCustomMatResItem::SetOptions(options);
    if (hadExcise == HasExcise())
        return;
    m_suppliers.PassExcise();
    if (hadExcise) {
        store(0, ExciseInStock, Fixed());
        store(0, ExciseSold, Fixed());
    }
}

Fixed TMatResourcesItem::GetSValue(int period) const
{
    if (period < 1 || period > lastPeriod())
        return {};
    return value(period, EcoColumn::Sum) + value(period, ExciseInCost) + value(period, ImportDuty)
        + value(period, CustomsFee);
}

Fixed TMatResourcesItem::GetCValue(int period) const
{
    const Fixed quantity = GetNValue(period), sum = GetSValue(period);
    const bool hasSurcharge = quantity != Fixed() && sum != value(period, EcoColumn::Sum);
    return hasSurcharge ? sum / quantity : valueOrZero(period, EcoColumn::Price);
}

Fixed TMatResourcesItem::GetRestPriceValue(int period) const
{
    const Fixed quotient = TCustomMatResItem::GetRestPriceValue(period);
    return period == 0 || quotient == Fixed() || sumsRows() ? quotient : value(period, EcoColumn::Price);
}

// Under the agricultural tax the VAT is not recovered, so it is part of what was sold.
Fixed TMatResourcesItem::soldWithTaxes(int period) const
{
    if (sumsRows())
        return sumBelow(*this, period, Material::SoldWithTaxes);
    const Fixed sold = value(period, SoldAtCost) + (HasExcise() ? value(period, ExciseSold) : Fixed());
    return variant()->GetOptionE() ? sold + vatOn(sold) : sold;
}

Fixed TMatResourcesItem::GetData(int period, int code) const
{
    if (code > Material::PeriodBefore)
        return GetData(period - 1, code - Material::PeriodBefore);
    if (period < 0 || period > lastPeriod())
        return {};
    switch (code) {
    case EcoCode::Sum: return GetSValue(period); // the usual question
    case Material::SoldPrice: return value(period, SoldQuantity) > Fixed() ? value(period, EcoColumn::Price) : Fixed();
    case Material::ExciseUsed: return value(period, ExciseOffset) + value(period, ExciseInCost);
    case Material::CustomsPayments: return customsPayments(period);
    case Material::IssuedQuantity: return value(period, EcoColumn::Quantity) + value(period, SoldQuantity);
    case Material::ExcisePaid: return sumsRows() ? sumBelow(*this, period, code) : GetExcisePaymentValue(period);
    case Material::SoldWithTaxes: return soldWithTaxes(period);
    case Material::SaleResult: return std::max(value(period, SaleProceeds) - soldWithTaxes(period), Fixed());
    case Material::VatInCost: return sumsRows() ? sumBelow(*this, period, code) : vatOn(GetSValue(period));
    default: return TCustomMatResItem::GetData(period, materialCode(code));
    }
}

void TMatResourcesItem::SetData(int period, int code, Fixed value)
{
    if (code > Material::PeriodBefore)
        SetData(period - 1, code - Material::PeriodBefore, value);
    else if (const std::optional<int> passed = supplierCode(code))
        m_suppliers.writeThrough(period, *passed, value);
    else if (code == Material::ExciseToSuppliers)
        m_suppliers.writeThrough(period, code, value);
    else if (code != Material::UsedSum || NormsInMoney())
        TCustomMatResItem::SetData(period, materialCode(code), value);
}

bool TMatResourcesItem::CanStoreValue(int period, int code) const
{
    if (code > Material::PeriodBefore)
        return CanStoreValue(period - 1, code - Material::PeriodBefore);
    if (!TCustomMatResItem::CanStoreValue(period, materialCode(code)))
        return false;
    if (const std::optional<int> passed = supplierCode(code))
        return period > 0 && m_suppliers.canWriteThrough(*passed);
    switch (code) {
    case EcoCode::Quantity:
    case Material::UsedQuantity:
    case Material::Vat: return true;
    case Material::UsedSum:
    case Material::SoldAtCost: return NormsInMoney();
    case Material::SaleProceeds:
    case Material::SoldQuantity: return !(variant()->GetOptionE() && (keptOptions() & MaterialOption::ExciseInCost));
    case Material::ExciseToSuppliers: return m_suppliers.canWriteThrough(code);
    case Material::StockSum:
    case Material::StockQuantity:
    case Material::ExciseInStock: return period == 0;
    default: return false;
    }
}

// Prices and costs are the evaluation's business. A stock without value holds no excise; what was entered waits aside.
void TMatResourcesItem::stored(int period, int column)
{
    if (period > 0)
        return;
    if (column == ExciseInStock)
        store(0, ExciseSold, Fixed());
    if (column != MaterialColumn::StockSum)
        return;
    const bool hasValue = value(0, column) != Fixed();
    const int from = hasValue ? ExciseSold : ExciseInStock, to = hasValue ? ExciseInStock : ExciseSold;
    if (const Fixed excise = value(0, from); excise != Fixed()) {
        store(0, to, excise);
        store(0, from, Fixed());
    }
}

// Under the agricultural tax no excise is set off; a plan that leaves that tax sets it off again.
void TMatResourcesItem::adjustToVariant()
{
    const VariantContext &context = *variant();
    if (context.GetEntType() == Activity::Agriculture && (keptOptions() & MaterialOption::ExciseOffset))
        SetOption(MaterialOption::ExciseInCost, context.GetOptionE());
    if (m_vatRate < Fixed() || isFromBefore(VatRateAdded))
        m_vatRate = generalVatRate(*this, TaxRow::VatOnResources, m_vatRate);
}

void TMatResourcesItem::Init()
{
    SetEcoFlags({EcoFlag::Material}, true);
    if (variant()->GetInUse())
        adjustToVariant();
    TCustomMatResItem::Init();
    if (sumsRows())
        return m_suppliers.clear();
    m_suppliers.ensureRows();
    if (variant()->GetInUse() && HasExcise())
        handOutExcise();
    if (const std::optional<MoneyUnit> unit = std::exchange(m_oldSupplierUnit, std::nullopt)) {
        m_suppliers.ensureDefault().setMoneyUnit(*unit);
        if (keptOptions() & MaterialOption::Imported)
            m_suppliers.ensureDefault().setForeign(true);
    }
}

// Old files keep the excise with the material alone. Its suppliers share it by their quantities, else by their sums.
void TMatResourcesItem::handOutExcise()
{
    const auto hasSome = [this](const TVyrItem *row) {
        return row->GetSum(Material::ExciseToSuppliers, 1, lastPeriod()) != Fixed();
    };
    if (!hasSome(this) || std::ranges::any_of(m_suppliers.rows(), hasSome))
        return;
    for (int period : PeriodRange{1, lastPeriod()}) {
        const int basis =
            ofCode(period, Material::BoughtQuantity) != Fixed() ? Material::BoughtQuantity : Material::BoughtSum;
        for (TCustomerItem *supplier : m_suppliers.rows()) {
            supplier->SetData(period, Material::ExciseToSuppliers,
                Fixed::muldiv(
                    value(period, ExciseToSuppliers), supplier->GetData(period, basis), ofCode(period, basis)));
        }
    }
}

void TMatResourcesItem::handOver(TCustomEcoItem &heir)
{
    TCustomMatResItem::handOver(heir);
    if (auto *row = dynamic_cast<TMatResourcesItem *>(&heir)) {
        m_suppliers.moveTo(row->m_suppliers);
        row->m_suppliers.PassExcise();
    }
}

// A group that is made to hold older rows has begun as a leaf, with a supplier.
void TMatResourcesItem::branchJoined(TVyrItem &branch)
{
    TCustomMatResItem::branchJoined(branch);
    if (!variant()->GetInUse())
        m_suppliers.clear();
}

void TMatResourcesItem::SetNewUnitValue(int unit, double factor)
{
    if (unit != GetUnitCode())
        m_suppliers.changeUnit(factor);
    TCustomMatResItem::SetNewUnitValue(unit, factor);
}

// A later start brings an opening stock of its own.
void TMatResourcesItem::CloneTo(TVyrItem &target) const
{
    TCustomMatResItem::CloneTo(target);
    const bool startsLater = target.variant()->periods().GetDate(0) > variant()->periods().GetDate(0);
    target.store(0, ExciseSold, startsLater ? Fixed() : value(0, ExciseSold));
}

void TMatResourcesItem::SaveHeadToStream(TagWriter &writer) const
{
    TCustomMatResItem::SaveHeadToStream(writer);
    writer.WriteFloat(double(m_vatRate.toReal()));
}

void TMatResourcesItem::LoadHeadFromStream(TagReader &reader)
{
    TCustomMatResItem::LoadHeadFromStream(reader);
    if (!isFromBefore(VatRateAdded))
        m_vatRate = Fixed::fromReal(reader.ReadFloat()).value_or(Fixed());
    if (isFromBefore(SuppliersAdded) && &rowClass() == &Class) {
        reader.ReadInteger();
        const double scale = reader.ReadFloat();
        m_oldSupplierUnit =
            MoneyUnit{Currency::IsoCurrencyFromOldId(reader.ReadInteger(), fileVersion()), scale > 0 ? scale : 1};
    }
}
