#pragma once

#include "PlanBaseExpensesFamily.h"

// The costs of a plan without products. Nothing is carried in stocks of output: all that is spent in a period is its
// cost of sales.
class PeriodCostsFamily : public TPlanBaseExpensesFamily {
public:
    using TPlanBaseExpensesFamily::TPlanBaseExpensesFamily;

    TVyrItem *GetRootItem() const override;
    void Parse() override;
    void Evaluate(int from, int to) override;
};
