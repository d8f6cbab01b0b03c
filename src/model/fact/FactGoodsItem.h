#pragma once

#include "FactCostItems.h"

#include "model/economy/revenue/GoodsItem.h"

inline constexpr auto factGoodsColumns =
    withColumns(goodsColumns, {quantityColumn(GoodsCode::Lost, GoodsColumn::Stock + 1)});

// Goods as the books have them. The quantity sold has two prices: of sale and of purchase.
class TFactGoodsItem : public InNewRoubles<TCustomGoodsItem> {
public:
    using InNewRoubles::InNewRoubles;

    void evaluate(PeriodRange periods) override;
    void RecalcStocks(int from) override;

    Fixed GetGoodsSumValue(int period) const override
    {
        return toNewRoubles(period, InNewRoubles::GetGoodsSumValue(period));
    }
    Fixed GetData(int period, int code) const override;
    void CloneTo(TVyrItem &target) const override;
    bool CanStoreValue(int period, int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

protected:
    void sumUp(PeriodRange periods) override;
    void stored(int period, int column) override;

private:
    bool KeepsRests() const { return variant()->hasOption(Option::CalculatedProductStocks); } // else they are entered
};
