#pragma once

#include "CustomerItem.h"

// Value codes of the rows of customers. Their owners know the same values by the same codes.
namespace CustomerCode {

enum Code : int {
    Sum = 0, // money, without VAT and excise
    Quantity = 1,
    Price = 2,
    Vat = 9,
    OwnSum = 10, // in the currency of the row
    OwnPrice = 12,
    ExportDuty = 13,
    Excise = 18, // of a product that is sold at home
};

} // namespace CustomerCode

// What one customer buys of a product, a service, goods or other revenue. The classes differ in their columns.
class TMainCustomerItem : public TCustomerItem {
public:
    using TCustomerItem::TCustomerItem;

    int PartnerGroup() const override { return RowGroup::Customers; }
    bool HasExcise() const override;
    Fixed GetData(int period, int code) const override;
    bool CanStoreValue(int period, int code) const override;
    bool isTyped(int period, int column) const override;

protected:
    Fixed excise(int period) const override { return GetData(period, CustomerCode::Excise); }
    bool applies(int code) const override;
    EcoSet newRowFlags() const override;

private:
    bool awaitsSale(int period, int code) const;
};

void registerCustomerRows();
