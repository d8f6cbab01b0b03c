#pragma once

#include "PlanBaseExpensesFamily.h"

#include "model/plan/costprice/CostModel.h"

#include <map>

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

    using UnitCosts = std::map<int, Costing::UnitCost>; // by the number of the product
    const UnitCosts &firstUnits() const { return m_firstUnits; } // of products that are missed before they are made

private:
    void ensureStandardRows();
    void gatherMaterials();
    void evaluateSpending(PeriodRange periods);
    void evaluateCostPrice(PeriodRange periods);
    void checkCostsOfOutput();
    void checkOilRate();

    UnitCosts m_firstUnits;
};

void registerPlanCosts();
