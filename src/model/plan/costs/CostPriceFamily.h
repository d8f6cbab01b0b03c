#pragma once

#include "PlanBaseExpensesFamily.h"

// The costs of a plan of production or agriculture. Its evaluation also works out the cost price of the products.
class TCostPriceFamily final : public TPlanBaseExpensesFamily {
public:
    static constexpr const char *ClassName = "TCostPriceFamily";

    const char *className() const override { return ClassName; }
    TVyrItem *GetRootItem() const override;
    TVyrItem *FindItem(ItemId id) const override;

    bool IsItemApplicable(const TVyrItem &row) const override;
    void LoadTailFromStream(TagReader &reader) override;
    void Parse() override;
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override;
    std::optional<Param> GetParam(int question, int code, int period) const override;

private:
    void ensureStandardRows();
    void gatherMaterials();
    void evaluateSpending(PeriodRange periods);
    void checkCostsOfOutput();
};

void registerPlanCosts();
