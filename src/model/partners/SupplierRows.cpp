#include "SupplierRows.h"

#include "model/rows/ItemSums.h"

namespace {

constexpr ValueColumn boughtSum = {.code = SupplierCode::Sum, .column = 0, .role = Role::Sum, .money = Money::Variant};
constexpr ValueColumn boughtQuantity = {
    .code = SupplierCode::Quantity, .column = 1, .kind = Kind::Quantity, .role = Role::Quantity};
constexpr ValueColumn boughtPrice = {
    .code = SupplierCode::Price, .column = 2, .kind = Kind::Price, .role = Role::Price, .money = Money::Variant};

constexpr ValueColumn inOwnMoney(ValueColumn column, int code)
{
    column.code = code;
    column.money = Money::Own;
    return column;
}

constexpr ValueColumn resourceSupplierColumns[] = {
    boughtSum,
    boughtQuantity,
    boughtPrice,
    inOwnMoney(boughtSum, SupplierCode::OwnSum),
    inOwnMoney(boughtPrice, SupplierCode::OwnPrice),
    {.code = SupplierCode::CustomsDuty, .column = 3, .money = Money::Variant},
    {.code = SupplierCode::CustomsFee, .column = 4, .money = Money::Variant},
    {.code = SupplierCode::Excise, .column = 6, .money = Money::Variant},
    {.code = SupplierCode::ImportExcise, .column = 6, .money = Money::Variant},
};

constexpr int FormerGoodsColumns[] = {3, 5};
constexpr ValueColumn goodsSupplierColumns[] = {
    boughtSum,
    boughtQuantity,
    boughtPrice,
    inOwnMoney(boughtSum, SupplierCode::OwnGoodsSum),
    inOwnMoney(boughtPrice, SupplierCode::OwnGoodsPrice),
    {.code = SupplierCode::CustomsDuty, .column = 4, .money = Money::Variant},
    {.code = SupplierCode::ImportExcise, .column = 6, .money = Money::Variant},
    unusedColumn(FormerGoodsColumns[0]),
    unusedColumn(FormerGoodsColumns[1]),
};

constexpr ValueColumn expenseSupplierColumns[] = {boughtSum, inOwnMoney(boughtSum, SupplierCode::OwnSum)};

constexpr RowClass supplierClasses[] = {
    {"TMatResSupplierItem", makeRow<TSupplierItem>, resourceSupplierColumns},
    {"TGoodsSupplierItem", makeRow<TGoodsSupplierItem>, goodsSupplierColumns},
    {"TExpenseSupplierItem", makeRow<TSupplierItem>, expenseSupplierColumns},
};

} // namespace

// The excise of goods that are bought at home is part of their price.
bool TSupplierItem::HasExcise() const
{
    return TCustomerItem::HasExcise() && columnOf(isForeign() ? SupplierCode::ImportExcise : SupplierCode::Excise);
}

bool TSupplierItem::applies(int code) const
{
    switch (code) {
    case SupplierCode::CustomsDuty:
    case SupplierCode::CustomsFee: return isForeign();
    case SupplierCode::ImportExcise: return isForeign() && HasExcise();
    case SupplierCode::Excise: return paysExcise();
    default: return true;
    }
}

// The customs charge VAT on the price with duty and excise.
Fixed TSupplierItem::importVat(int period) const
{
    if (!isForeign())
        return {};
    const Fixed base = GetData(period, SupplierCode::Sum) + GetData(period, SupplierCode::CustomsDuty)
        + GetData(period, SupplierCode::ImportExcise);
    return base * OwnersVATRate();
}

Fixed TSupplierItem::GetData(int period, int code) const
{
    switch (code) {
    case SupplierCode::Vat: return TCustomerItem::GetData(period, LinkCode::Vat);
    case SupplierCode::ImportVat: return importVat(period);
    case SupplierCode::Customs:
        return GetData(period, SupplierCode::CustomsDuty) + GetData(period, SupplierCode::CustomsFee)
            + importVat(period) + GetData(period, SupplierCode::ImportExcise);
    case SupplierCode::ShownAmount:
    case SupplierCode::ShownSum: return GetYearWeightedSum(*this, SupplierCode::Sum, period);
    case SupplierCode::ShownQuantity: return GetYearSum(*this, SupplierCode::Quantity, period);
    case SupplierCode::ShownPrice:
        return GetData(period, SupplierCode::ShownSum) / GetData(period, SupplierCode::ShownQuantity);
    default: return TCustomerItem::GetData(period, code);
    }
}

void TGoodsSupplierItem::LoadHeadFromStream(TagReader &reader)
{
    constexpr int FormerColumnsDropped = 11; // format version
    TSupplierItem::LoadHeadFromStream(reader);
    for (int period = 1; isFromBefore(FormerColumnsDropped) && period <= lastPeriod(); ++period) {
        for (int column : FormerGoodsColumns)
            store(period, column, Fixed());
    }
}

void registerSupplierRows() { registerRows(supplierClasses); }
