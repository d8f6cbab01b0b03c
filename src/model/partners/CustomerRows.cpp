#include "CustomerRows.h"

#include "model/names/EcoFlag.h"

namespace {

constexpr std::array<ValueColumn, 5> soldColumns = {{
    {.code = CustomerCode::Sum, .column = 0, .role = Role::Sum, .money = Money::Variant},
    {.code = CustomerCode::Quantity, .column = 1, .kind = Kind::Quantity, .role = Role::Quantity},
    {.code = CustomerCode::Price, .column = 2, .kind = Kind::Price, .role = Role::Price, .money = Money::Variant},
    {.code = CustomerCode::OwnSum, .column = 0, .role = Role::Sum, .money = Money::Own},
    {.code = CustomerCode::OwnPrice, .column = 2, .kind = Kind::Price, .role = Role::Price, .money = Money::Own},
}};

constexpr auto serviceCustomerColumns = withColumns(soldColumns, {unusedColumn(3)});
constexpr auto productCustomerColumns = withColumns(soldColumns,
    {{.code = CustomerCode::ExportDuty, .column = 4, .money = Money::Variant},
        {.code = CustomerCode::Excise, .column = 5, .money = Money::Variant}});
constexpr auto goodsCustomerColumns = withColumns(
    soldColumns, {{.code = CustomerCode::ExportDuty, .column = 3, .money = Money::Variant}, unusedColumn(5)});
constexpr ValueColumn otherCustomerColumns[] = {
    {.code = CustomerCode::Sum, .column = 0, .role = Role::Sum, .money = Money::Variant},
    {.code = CustomerCode::OwnSum, .column = 0, .role = Role::Sum, .money = Money::Own},
};

int storedProductCustomerColumns(int version)
{
    constexpr int DutyAndExciseAdded = 11;
    return version < DutyAndExciseAdded ? 4 : 6;
}

constexpr RowClass customerClasses[] = {
    {"TProductCustomerItem", makeRow<TMainCustomerItem>, productCustomerColumns, storedProductCustomerColumns},
    {"TServiceCustomerItem", makeRow<TMainCustomerItem>, serviceCustomerColumns},
    {"TGoodsCustomerItem", makeRow<TMainCustomerItem>, goodsCustomerColumns},
    {"TOtherCustomerItem", makeRow<TMainCustomerItem>, otherCustomerColumns},
};

} // namespace

bool TMainCustomerItem::HasExcise() const
{
    return !isForeign() && TCustomerItem::HasExcise() && columnOf(CustomerCode::Excise);
}

bool TMainCustomerItem::applies(int code) const
{
    return code == CustomerCode::ExportDuty ? isForeign() : code != CustomerCode::Excise || HasExcise();
}

EcoSet TMainCustomerItem::newRowFlags() const
{
    return columnOf(CustomerCode::Quantity) ? TCustomerItem::newRowFlags() : EcoSet{EcoFlag::SumOnly, EcoFlag::Derived};
}

// Excise that was entered counts with the sale alone.
bool TMainCustomerItem::awaitsSale(int period, int code) const
{
    return code == CustomerCode::Excise && amount(period) == Fixed();
}

bool TMainCustomerItem::CanStoreValue(int period, int code) const
{
    return TCustomerItem::CanStoreValue(period, code) && !awaitsSale(period, code);
}

bool TMainCustomerItem::isTyped(int period, int column) const
{
    const ValueColumn *const excise = columnOf(CustomerCode::Excise);
    return excise && column == excise->column ? HasExcise() && value(period, column) != Fixed()
                                              : TCustomerItem::isTyped(period, column);
}

Fixed TMainCustomerItem::GetData(int period, int code) const
{
    if (awaitsSale(period, code))
        return {};
    if (code >= EcoCode::ReportedSum) // values for reports, as any economic row has them
        return TCustomEcoItem::GetData(period, code);
    return TCustomerItem::GetData(period, code == CustomerCode::Vat ? int(LinkCode::Vat) : code);
}

void registerCustomerRows() { registerRows(customerClasses); }
