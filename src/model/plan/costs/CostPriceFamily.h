#pragma once

#include "PlanBaseExpensesFamily.h"

#include "model/economy/revenue/ExpenseIn.h"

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

    // Of single rows or groups, on both sides. The cost price is worked out anew up to that period: not for loops.
    Fixed expenseInProduct(ExpenseIn where, const TVyrItem &expense, const TVyrItem &product, int period) const;

private:
    void ensureStandardRows();
    void gatherMaterials();
    void evaluateSpending(PeriodRange periods);
    void checkCostsOfOutput();
};

// Questions that the family answers through GetParam, for a period. It hands an ExpenseQuery on to the products.
namespace CostQuery {
enum Number : int {
    // For a value code: the costs that follow norms, and all others
    ByNorms = 252,
    WithoutNorms = 253,
};
}

void registerPlanCosts();
