#pragma once

#include "model/economy/CustomEcoItem.h"
#include "model/rows/StdRow.h"

// The value codes of goods, beside those of EcoCode: there the sum is the revenue and the quantity what was sold.
namespace GoodsCode {

enum Code : int {
    PurchaseSum = 4, // money: in a plan what is bought, in a fact variant what the goods sold have cost
    BoughtQuantity = 5,
    PurchasePrice = 6, // money for one unit of that sum
    Stock = 7, // quantity at the end of the period; period 0: the opening stock
    Lost = 8, // quantity lost in storage
    CostOfSales = 50, // money
    Markup = 51, // money: the revenue less that cost
    ClosingStock = 107, // quantity at the end of the period, also where Stock is typed but was left blank

    // Of planned goods: read as quantity sold and quantity bought, written to the only customer or supplier
    OnlyCustomerQuantity = 41,
    OnlySupplierQuantity = 45,

    // Over the displayed period that ends with the one asked for
    ShownPurchaseSum = 204,
    ShownPurchasePrice = 206,
    ShownUnitCost = 248,
    ShownCostOfSales = 250,
    ShownMarkup = 251,
};

} // namespace GoodsCode

namespace GoodsColumn {
enum Column : int { PurchaseSum = 3, BoughtQuantity, PurchasePrice, Stock };
}

// All goods begin with these columns; facts and plans keep the losses in different ones.
inline constexpr auto goodsColumns = withColumns(ecoColumns,
    {
        sumColumn(GoodsCode::PurchaseSum, GoodsColumn::PurchaseSum),
        quantityColumn(GoodsCode::BoughtQuantity, GoodsColumn::BoughtQuantity),
        priceColumn(GoodsCode::PurchasePrice, GoodsColumn::PurchasePrice),
        quantityColumn(GoodsCode::Stock, GoodsColumn::Stock, 0),
    });

// The two rows that a family of goods works out: the markup, and what the goods sold have cost, in a row of that class.
std::array<StdRow, 2> goodsResultRows(const char *costClass);

// A kind of goods that are bought and sold again, a group of them or their total.
class TCustomGoodsItem : public TPlanEcoItem {
public:
    using TPlanEcoItem::TPlanEcoItem;

    Fixed GetGRValue(int period) const { return valueOrZero(period, GoodsColumn::Stock); }
    virtual Fixed GetGoodsSumValue(int period) const { return valueOrZero(period, GoodsColumn::PurchaseSum); }
    Fixed GetUnitCostOfSales(int period) const { return GetGoodsSumValue(period) / GetNValue(period); }

    Fixed GetData(int period, int code) const override;
    Kind GetValueKind(int code) const override;
    Fixed GetIntervalValue(int code, int from, int to) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;
    bool CanInsertChild() const override { return GetLevel() < DeepestLevel; }
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    bool countsInUnits() const override { return true; }
    Fixed expectedStock(int period) const; // what was there and what was bought, less sales and losses
    Fixed GetClosingStock(int period) const;
    void checkStocks(PeriodRange periods); // files an error where goods run short

private:
    static constexpr int DeepestLevel = 5;
};
