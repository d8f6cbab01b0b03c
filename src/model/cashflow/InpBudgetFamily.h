#pragma once

#include "model/families/TreeFamily.h"

// The values of a settlement with the budget. All are money of one period.
namespace BudgetCode {
enum Number : int { Total = 61, Federal = 62, Regional = 63, Municipal = 64 };
}

// What the enterprise has paid to each budget, and what it has received from it.
class TInpBudgetFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TInpBudgetFamily";

    TInpBudgetFamily() : TTreeFamily(Family::Budget) { }
    const char *className() const override { return ClassName; }

    void Parse() override;
    void Evaluate(int from, int to) override;
    bool CanJoin() const override { return true; }

protected:
    void joined() override; // takes the rows of the global family; those of a file replace them

private:
    void MoveCashFlowValues();
};

void registerBudget();
