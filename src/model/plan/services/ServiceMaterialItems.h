#pragma once

#include "model/economy/OneDataEcoItem.h"
#include "model/economy/expenses/VarExpensesItems.h"
#include "model/partners/WithPartners.h"

// Enterprises that make no products plan their materials in money alone. The rows answer the codes of Material for
// what is bought and, in services, for the stock.

// What a material of services and the total of them have in common.
template<class Base> class ServiceMaterial : public Base {
public:
    using Base::Base;

    Fixed GetNDSRate() const override;
    Fixed GetData(int period, int code) const override;
    Fixed GetIntervalValue(int code, int from, int to) const override;
    void AskParam(ItemParams &params) const override;

protected:
    void sumUp(PeriodRange periods) override;
};

using TSumServiceMatExpenseItem = ServiceMaterial<TSumVarExpenseItem>;

// A material that is spent on services, or a group of them. Its use is entered or follows from norms, its purchases
// are those of its suppliers, and the rest stays in stock.
class TServiceMatExpenseItem final : public WithPartnersAndVat<ServiceMaterial<TVarExpenseItem>> {
public:
    static constexpr const char *ClassName = "TServiceMatExpenseItem", *TotalClassName = "TSumServiceMatExpenseItem";
    explicit TServiceMatExpenseItem(const RowClass &rowClass) :
        WithPartnersAndVat(rowClass, {.suppliers = "TExpenseSupplierItem"})
    {
    }

    void evaluate(PeriodRange periods) override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    bool isEnteredHere(int period, int code) const override;
    void handOver(TCustomEcoItem &heir) override { WithPartners::handOver(heir); } // without the VAT rate

private:
    void carryMaterial(PeriodRange periods);
};

// A material of other activity. It has no stock: what is bought is spent.
class TPlanMatExpenseItem final : public WithPartners<TOneDataEcoItem> {
public:
    static constexpr const char *ClassName = "TSimplePlanMatExpenseItem";
    explicit TPlanMatExpenseItem(const RowClass &rowClass) :
        WithPartners(rowClass, {.suppliers = "TExpenseSupplierItem"})
    {
    }

    Fixed GetNDSRate() const override;
    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed amount) override;
    void evaluate(PeriodRange periods) override;
};

void registerServiceMaterialRows();
