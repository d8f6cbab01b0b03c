#pragma once

#include "CustomerItem.h"

// Value codes of the rows of suppliers. Their owners know the same values by the same codes.
namespace SupplierCode {

enum Code : int {
    Sum = 4, // money, without VAT and excise
    Quantity = 5,
    Price = 6,
    OwnSum = 7, // in the currency of the row
    OwnPrice = 8,
    OwnGoodsSum = 14, // the same two for goods
    OwnGoodsPrice = 16,
    Excise = 20, // paid to a supplier at home
    Vat = 28,

    // Paid at the customs for an import
    Customs = 21, // all of the following
    CustomsDuty = 22,
    CustomsFee = 23, // for the clearance; bears no VAT
    ImportVat = 24,
    ImportExcise = 25,

    // Of the periods that are shown as one
    ShownAmount = 200,
    ShownSum = 204,
    ShownQuantity = 205,
    ShownPrice = 206,
};

} // namespace SupplierCode

// What one supplier delivers of a resource, of goods or of the materials for services. The classes differ in their
// columns.
class TSupplierItem : public TCustomerItem {
public:
    using TCustomerItem::TCustomerItem;

    int PartnerGroup() const override { return RowGroup::Suppliers; }
    bool HasExcise() const override;
    Fixed GetData(int period, int code) const override;

protected:
    Fixed excise(int period) const override { return GetData(period, SupplierCode::Excise); }
    bool applies(int code) const override;

private:
    Fixed importVat(int period) const;
};

class TGoodsSupplierItem final : public TSupplierItem {
public:
    using TSupplierItem::TSupplierItem;

    void LoadHeadFromStream(TagReader &reader) override;
};

void registerSupplierRows();
