#pragma once

#include "model/economy/OneDataEcoItem.h"
#include "model/economy/revenue/ServiceItems.h"
#include "model/partners/WithPartners.h"

// The total of the planned services, and what a service has in common with it.
class TPlanMainServiceItem : public TServiceGainItem {
public:
    using TServiceGainItem::TServiceGainItem;

    Fixed GetNDSRate() const override;

protected:
    void sumUp(PeriodRange periods) override;
};

// A planned service, or a group of them. What is rendered of it is entered in its customers.
class TPlanServiceItem final : public WithPartnersAndVat<TPlanMainServiceItem> {
public:
    static constexpr const char *ClassName = "TPlanServiceItem";
    explicit TPlanServiceItem(const RowClass &rowClass) :
        WithPartnersAndVat(rowClass, {.customers = "TServiceCustomerItem"})
    {
    }

    void Init() override;
    void evaluate(PeriodRange periods) override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;
};

// Planned revenue from other activity, or its total: a sum alone, at the general rate of VAT.
class TPlanSimpleGainItem final : public WithPartners<TSimpleGainItem> {
public:
    static constexpr const char *ClassName = "TPlanSimpleGainItem";
    explicit TPlanSimpleGainItem(const RowClass &rowClass) : WithPartners(rowClass, {.customers = "TOtherCustomerItem"})
    {
    }

    Fixed GetNDSRate() const override;
    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed amount) override;
    void evaluate(PeriodRange periods) override;
};

void registerPlanRevenueRows();
