#pragma once

#include "model/economy/Stock.h"
#include "model/economy/resources/MatResourceItem.h"
#include "model/economy/resources/SumMatExpensesItem.h"

namespace FactMaterialColumn {
enum Column : int { SoldAtCost = MaterialColumn::StockQuantity + 1, SoldQuantity, SoldPrice };
}

inline constexpr auto factMaterialTotalColumns = withColumns(materialColumns,
    {
        sumColumn(Material::SoldAtCost, FactMaterialColumn::SoldAtCost),
        quantityColumn(Material::SoldQuantity, FactMaterialColumn::SoldQuantity),
    });
inline constexpr auto factMaterialColumns =
    withColumns(factMaterialTotalColumns, {priceColumn(Material::SoldPrice, FactMaterialColumn::SoldPrice)});

// A material as the books have it: bought, used and sold. Its stock is a plain balance of the three, in quantity and in
// money; it is either worked out, or entered and checked.
class TFactMaterialExpensesItem : public TCustomMatResItem {
public:
    using TCustomMatResItem::TCustomMatResItem;

    void RecalcStocks(int from) override;

    Fixed GetSRValue(int period) const override;
    Fixed GetData(int period, int code) const override;
    void CloneTo(TVyrItem &target) const override;
    bool CanStoreValue(int period, int code) const override;
    bool CanRename() const override { return true; }
    bool CanJoinInto(const TCustomEcoItem &target, JoinCheck check) const override;

protected:
    void evaluateLeaf(PeriodRange periods) override;
    void stored(int period, int column) override;

private:
    Amount stock(int period) const;
    Amount accounted(Amount stock) const;
    Amount closingStock(int period) const;
    Amount expectedStock(int period) const;
    void storeStock(int period, Amount stock);
    void checkShortage(int period);
    void checkEnteredStock(int period);
};

// A standard group of materials of a fact variant, or their total.
class TFactSumMatExpensesItem : public TCustomSumMatExpensesItem {
public:
    using TCustomSumMatExpensesItem::TCustomSumMatExpensesItem;

    Fixed GetSRValue(int period) const override;
    Fixed GetData(int period, int code) const override;
};
