#pragma once

#include "model/economy/resources/MatExpensesItems.h"

// A material that the enterprise makes itself, or the group of them. Its stock is fed by production, not by purchases,
// and it is always kept in quantities.
class TCustomOwnMaterialItem : public TMaterialExpensesItem {
public:
    explicit TCustomOwnMaterialItem(const RowClass &rowClass);

    bool NormsInMoney() const override { return false; }
    bool NoCommonUnit() const override { return !HasEcoFlag(EcoFlag::CommonUnit); }
    Fixed GetData(int period, int code) const override;

protected:
    bool hasOwnSettings() const override { return true; }
    int entryVersion() const override { return 0; }
    void stored(int, int) override { } // prices and costs are the evaluation's business
};

// Stands for a planned product where that is used as a material. Its import key names the product.
class TOwnMaterialItem final : public TCustomOwnMaterialItem {
public:
    using TCustomOwnMaterialItem::TCustomOwnMaterialItem;
    static const RowClass Class;

    TVyrItem *product() const;

    // The cost price works out the prices of what is used and received, and stores them. With them the rest follows.
    Fixed priceOfUse(int period, Fixed used, Fixed receivedPrice) const;
    Fixed openingPrice(Fixed firstUsedPrice, Fixed firstReceivedPrice) const;
    Fixed openingPrice() const override;
    void evaluate(PeriodRange periods) override;

    Fixed GetCValue(int period) const override;
    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;
    bool CanStoreValue(int period, int code) const override;
    bool HasChildren() const override { return false; }

    int GetUnitCode() const override; // the product's
    void SetUnitCode(int) override { }
    void SetNewUnitValue(int unit, double factor) override; // when the product gets it, before or after
    void takeLeave() override;

private:
    void carryStock(int period);
    void checkStock(int period);
};

// The group of the own materials. It is hidden while it has none.
class TSumOwnMaterialItem final : public TCustomOwnMaterialItem {
public:
    // Value code, money: the costs within the own materials sold that were deducted from the profit when they arose
    static constexpr int AlreadyDeducted = 1002;

    using TCustomOwnMaterialItem::TCustomOwnMaterialItem;
    static const RowClass Class;

    void SetInTotal(Entry entry) override; // for the materials that come later

    Fixed GetData(int period, int code) const override;
    bool CanStoreValue(int, int) const override { return false; }

protected:
    void branchJoined(TVyrItem &branch) override;
};
