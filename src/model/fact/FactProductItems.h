#pragma once

#include "FactCostItems.h"

#include "model/economy/revenue/ProductItems.h"

struct PeriodCosts;

// A product of a fact variant, or a group of them. It knows what its output has cost by the books, and what one unit
// sold has cost by the report.
class TFactProductItem : public InNewRoubles<TProductItem> {
public:
    using InNewRoubles::InNewRoubles;

    // Each also of the products below. `costs` is indexed by period.
    void CalcCostProduct(PeriodRange periods, std::span<const PeriodCosts> costs);
    void CalcUnitCosts(PeriodRange periods, std::span<const PeriodCosts> costs);

    Fixed GetData(int period, int code) const override;
    void CloneTo(TVyrItem &target) const override;

private:
    double outputShare(int period, const PeriodCosts &costs) const;
    double unitShare(int period, const PeriodCosts &costs) const;
    void averageUnitCosts(PeriodRange periods);
};

// The total of the products of a fact variant.
class TFactGainItem : public InNewRoubles<TCustomProductItem> {
public:
    using InNewRoubles::InNewRoubles;

    void CalcCostProduct(PeriodRange periods); // the cost of the output, from what was spent
    void CalcCostOneRealize(PeriodRange periods) override; // of one unit sold, once the coefficient is known

    Fixed GetData(int period, int code) const override;
    void AssignEcoFlags(EcoSet flags) override;
};
