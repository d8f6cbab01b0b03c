#pragma once

#include "base/money/Percent.h"
#include "model/economy/Stock.h"
#include "model/economy/resources/MatResourceItem.h"
#include "model/partners/PartnerLinks.h"

// A material that a plan buys. Its suppliers hold the purchases and the products' norms give the use; from these it
// works out its average price, its stock, and the excise that goes with each.
class TMatResourcesItem final : public TCustomMatResItem, public PartnerOwner {
public:
    using TCustomMatResItem::TCustomMatResItem;
    static const RowClass Class, EnergyClass; // the second stores neither sales, customs nor excise

    Fixed GetNDSRate() const override { return m_vatRate; }
    void SetNDSRate(Fixed rate) override;
    Fixed *ownVatRate() override { return &m_vatRate; }
    bool isPricedLater(int period) const; // what is used before it costs what later purchases do
    Fixed openingPrice() const override;
    bool HasExcise() const { return (keptOptions() & MaterialOption::Excise) != 0; }
    void SetOptions(std::uint32_t options) override;

    TPartnerLinksObject *GetPartnerLinks(int) override { return &m_suppliers; }
    Fixed partnerVatRate() const override { return m_vatRate; }
    bool partnersBearExcise() const override { return HasExcise(); }
    bool isKeptInMoney() const override { return NormsInMoney(); }

    Fixed GetSValue(int period) const override;
    Fixed GetCValue(int period) const override;
    Fixed GetRestPriceValue(int period) const override;
    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;
    bool CanStoreValue(int period, int code) const override;

    void Init() override;
    void SetNewUnitValue(int unit, double factor) override;
    void CloneTo(TVyrItem &target) const override;
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    void evaluateLeaf(PeriodRange periods) override;
    void stored(int period, int column) override;
    void handOver(TCustomEcoItem &heir) override;
    void branchJoined(TVyrItem &branch) override;

private:
    // Behind those of all materials. Files store them in this order.
    enum Column {
        Vat = 8,
        SaleProceeds,
        SoldAtCost,
        SoldQuantity,
        ImportDuty,
        CustomsFee,
        ImportVat,
        ImportExcise,
        ExciseToSuppliers,
        ExciseOffset,
        ExciseInStock,
        ExciseSold, // period 0: the entered excise of an opening stock that has lost its value
        ExciseInCost,
    };
    static constexpr auto columns(bool storesAll);

    void adjustToVariant();
    void handOutExcise();
    Fixed soldWithTaxes(int period) const;
    Fixed vatOn(Fixed amount) const { return percentOf(amount, m_vatRate); }

    // PlanMatResEvaluation.cpp
    void takePurchases(PeriodRange periods);
    Fixed knownPrice(int period) const;
    Fixed leaving(int period) const;
    Amount openingStock(int period) const;
    Amount boughtIn(int period) const;
    Amount lotOfUse(int period) const;
    double exactPriceOfUse(int period) const;
    void valueUse(int period);
    void carryStock(int period);
    void carryExcise(PeriodRange periods);
    void checkPurchases(int period);
    void checkStock(int period);
    Fixed GetExcisePaymentValue(int period) const;

    TPartnerLinksObject m_suppliers{*this, "TMatResSupplierItem"};
    Fixed m_vatRate; // per cent
    std::optional<MoneyUnit> m_oldSupplierUnit; // of a file from before there were suppliers
};
