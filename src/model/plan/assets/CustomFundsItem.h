#pragma once

#include "AssetCodes.h"

#include "model/names/EcoFlag.h"
#include "model/rows/DescItem.h"

class ColumnSum;

// A row of the fixed assets: an asset or a group of them. Both have a use, and the same first columns.
class TCustomFundsItem : public TDescItem {
public:
    enum Column { Cost, Depreciation, Wear, Rate, SaleProceeds, SoldCost, SoldWear };
    using TDescItem::TDescItem;

    bool isGroup() const { return HasAnyEcoFlag({EcoFlag::Total, EcoFlag::Section}); }
    bool isLand() const { return HasEcoFlag(AssetFlag::Land); }

    std::uint32_t UsageFlags() const { return m_use; } // bits of AssetUse
    virtual void SetUsageFlags(std::uint32_t use);
    virtual bool isForSale() const { return (m_use & AssetUse::Sale) != 0; } // a group: one of its assets is
    int UsefulLife() const { return m_life; } // months; 0: not given
    virtual void SetUsefulLife(int months);
    void takeCharacteristics(const TCustomFundsItem &source); // use and life, for a copy: no rate follows

    // A group passes it on to the assets of the start below it, but not to land.
    virtual void setAutoWriteOff(bool on) { SetEcoFlags({AssetFlag::AutoWriteOff}, on); }

    // Land and intangible assets are standard groups: deleting only hides them.
    bool IsStandard() const override;
    bool CanDelete() const override { return !HasEcoFlag(EcoFlag::Total); }

    virtual void addTo(ColumnSum &sum, int code) const; // one of the values that groups keep the sums of
    Fixed GetData(int period, int code) const override;
    Kind GetValueKind(int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

    void Init() override;
    void CloneTo(TVyrItem &target) const override;
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    bool startsWriteOffAnew(const TCustomFundsItem &copy) const; // its variant pays the agricultural tax otherwise

    static constexpr bool isInvestmentCode(int code)
    {
        return (code >= InvestCode::Acquisition && code <= InvestCode::Commissioned) || code == InvestCode::Customs
            || code == InvestCode::AcquisitionEntry || code == InvestCode::OtherCostsEntry;
    }

private:
    bool startsWithAutoWriteOff() const;

    std::uint32_t m_use = AssetUse::MainProduction;
    int m_life = 0;
    bool m_isNew = true; // until its first Init; a copy never is
};

// A group of assets, and the root of all groups: the sums of the rows below.
class TSubTotalFundsItem final : public TCustomFundsItem {
public:
    static constexpr const char *ClassName = "TSubTotalFundsItem";
    enum { SaleResult = SoldWear + 1, WriteOff };
    using TCustomFundsItem::TCustomFundsItem;

    std::uint32_t usesBelow() const; // of all its assets together
    bool holds(AssetOrigin::Group origin) const;
    bool isForSale() const override { return (usesBelow() & AssetUse::Sale) != 0; }
    void setAutoWriteOff(bool on) override;

    bool CanDelete() const override;
    bool CanStoreValue(int, int) const override { return false; }
    Fixed GetData(int period, int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;
    void evaluate(PeriodRange periods) override;

private:
    Fixed sumBelow(int period, int code) const;
};

// The depreciation of all assets. It has no values of its own: it keeps them in the row of the costs.
class TTotalFundsItem final : public TCustomFundsItem {
public:
    static constexpr const char *ClassName = "TTotalFundsItem";
    using TCustomFundsItem::TCustomFundsItem;

    QString GetName() const override;
    Fixed GetData(int period, int code) const override;
    void evaluate(PeriodRange periods) override;

private:
    TVyrItem *costRow() const;
};
