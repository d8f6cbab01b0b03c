#pragma once

#include "model/partners/CustomerItem.h"

class ColumnSum;
class TNewInvestItem;

// What one supplier is paid for one investment, and the customs payments where it delivers by import.
// Its value codes are InvestCode.
class TOPFSupplierItem final : public TCustomerItem {
public:
    enum CostColumn { PaidPrice, PaidOtherCosts, PaidDuty, PaidFees, PaidNothing };
    using TCustomerItem::TCustomerItem;

    int PartnerGroup() const override { return RowGroup::AssetSuppliers; }
    Fixed landCost(int period) const override { return sellsLand() ? costs(period) : Fixed(); }
    void addTurnovers(std::span<Turnover> sums, PeriodRange periods) const override;
    void addDomesticCosts(ColumnSum &sum) const; // nothing for an import

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override; // nothing after the commissioning
    bool CanStoreValue(int period, int code) const override;

protected:
    // Land is paid at once and bears no VAT.
    Fixed amount(int period) const override { return sellsLand() ? Fixed() : costs(period); }
    bool applies(int code) const override;
    void stored(int period, int column) override;

private:
    TNewInvestItem *investment() const;
    bool sellsLand() const;
    bool isOpen(int period) const;
    Fixed costs(int period) const;
    void addAmounts(ColumnSum &sum) const;
    Fixed GetImpNDSValue(int period) const;
};

void registerAssetSuppliers();
