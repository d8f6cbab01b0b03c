#pragma once

#include "model/statements/ByGlbFamily.h"

// The profit of a plan: before tax, as the tax counts it, and net. It evaluates the taxes that are paid from profit,
// since their bases are its own rows.
class TProfitFamily final : public TByGlbFamily {
public:
    static constexpr const char *ClassName = "TProfitFamily";

    TProfitFamily() : TByGlbFamily(Family::Profit) { }

    const char *className() const override { return ClassName; }
    void Parse() override;
    void Evaluate(int from, int to) override;

protected:
    void CreateItems() override;
    bool storesIds() const override { return true; }
    void loadRow(ItemId id, TagReader &reader) override;

private:
    void evaluateTaxableProfit(PeriodRange periods);
    void evaluateTaxes(PeriodRange periods);
};

void registerProfit();
