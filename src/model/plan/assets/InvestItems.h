#pragma once

#include "AssetCodes.h"
#include "InitialCost.h"
#include "OldAssetFiles.h"

#include "model/economy/TwinLink.h"
#include "model/names/EcoFlag.h"
#include "model/partners/PartnerLinks.h"
#include "model/rows/DescItem.h"

class ColumnSum;

// A row of the investments. Each but their total belongs to the fixed asset that has the same numbers, which makes
// it, names it and ends it.
class TCustomInvestItem : public TDescItem {
public:
    using TDescItem::TDescItem;

    // The period in which the whole object is put into operation; 0: not planned, or not done at once. An entered one
    // waits while the object has no costs, or some that come later, and while the plan ends before.
    int GetCommissionPeriod() const { return m_isWaiting || periodAfterPlan() ? 0 : enteredCommissionPeriod(); }
    int enteredCommissionPeriod() const { return HasEcoFlag(AssetFlag::Tangible) ? m_period : 0; }
    int landPeriod() const { return HasEcoFlag(AssetFlag::Land) && !periodAfterPlan() ? m_period : 0; } // owned since
    int periodAfterPlan() const { return m_period > lastPeriod() ? m_period : 0; } // which a shorter plan has cut off
    virtual QString whyNotCommissionedIn(int /*period*/) const { return {}; }
    virtual bool canBeReadyIn(int /*period*/) const { return true; } // by its costs
    bool SetCommissionPeriod(int period); // of a plot: its land period. False: refused

    virtual void CalcInvest(const ConstructionInterest &) { } // works out what is put into operation
    virtual Fixed costWithoutInterest() const { return GetData(GetCommissionPeriod(), InvestCode::Commissioned); }
    virtual void addTo(ColumnSum &sum, int code) const; // what GetData answers, from period 1 on

    bool IsStandard() const override { return HasAnyEcoFlag({EcoFlag::Total, EcoFlag::Section}); }
    Kind GetValueKind(int) const override { return Kind::Money; }
    void Init() override;
    void evaluate(PeriodRange) override;
    void CloneTo(TVyrItem &target) const override;

protected:
    void loadPeriod(TagReader &reader);
    void savePeriod(TagWriter &writer) const;

private:
    TwinLink m_asset;
    int m_period = 0;
    bool m_isWaiting = false;
};

// An object that is under construction when the plan starts: one amount, put into operation in one period.
class TOldInvestItem final : public TCustomInvestItem {
public:
    static constexpr const char *ClassName = "TOldInvestItem";
    using TCustomInvestItem::TCustomInvestItem;

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;
    bool CanStoreValue(int period, int code) const override { return period == 0 && code == InvestCode::Unfinished; }
    bool canBeReadyIn(int) const override { return m_startValue != Fixed(); }

    void CloneTo(TVyrItem &target) const override;
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

private:
    Fixed m_startValue;
};

// Investments that are made during the plan.
class TInvestItem : public TCustomInvestItem {
public:
    enum Column { Commissioned, Unfinished, Acquisition, OtherCosts, CustomsDuty = 5, CustomsFees, ImportVat };
    using TCustomInvestItem::TCustomInvestItem;

    Fixed GetData(int period, int code) const override;

protected:
    Fixed invested(int period) const { return value(period, Acquisition) + value(period, OtherCosts); }
};

// One object that is bought or built. Its costs are those of its suppliers.
class TNewInvestItem final : public TInvestItem, public PartnerOwner {
public:
    static constexpr const char *ClassName = "TNewInvestItem";
    using TInvestItem::TInvestItem;

    TPartnerLinksObject *GetPartnerLinks(int) override { return &m_suppliers; }
    Fixed partnerVatRate() const override { return GetNDSRate() * Fixed::whole(100); }
    Fixed GetNDSRate() const; // as a fraction
    bool takesCostsIn(int period) const; // nothing is invested once the object is in operation
    Fixed costSoFar(int period, const ConstructionInterest &interest) const; // of an object that is unfinished then
    void costsChanged(); // of its suppliers

    QString whyNotCommissionedIn(int period) const override;
    bool canBeReadyIn(int period) const override;
    void CalcInvest(const ConstructionInterest &interest) override;
    Fixed costWithoutInterest() const override;
    void addTo(ColumnSum &sum, int code) const override;

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;
    bool CanStoreValue(int period, int code) const override;

    void Init() override;
    void evaluate(PeriodRange) override;
    void CloneTo(TVyrItem &target) const override;
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

private:
    bool hasCostsAfter(int period) const;
    std::vector<InvestmentCosts> costs() const;
    void takeSuppliersCosts();
    Fixed vatRateInCost() const;
    Fixed GetInputValue(int period) const;
    Fixed commissionedDomestic(int period) const;

    TPartnerLinksObject m_suppliers{*this, "TOPFSupplierItem"};
    RowPointer m_vat;
    std::optional<OldAssetFiles::Supplier> m_oldSupplier; // from its file until Init
};

// The total of all investments. What was unfinished at the start counts in period 0 and when it is put into operation.
class TSumInvestItem final : public TInvestItem {
public:
    static constexpr const char *ClassName = "TSumInvestItem";
    enum { VatBase = ImportVat + 1, CommissionedVat, Domestic };
    using TInvestItem::TInvestItem;

    ColumnSum sumOfThoseWith(AssetFlag::Element flag, int code) const;

    QString GetName() const override;
    Fixed GetData(int period, int code) const override;

    void Init() override { }
    void evaluate(PeriodRange periods) override;
    void CalcInvest(const ConstructionInterest &interest) override;
};

void registerInvestItems();
