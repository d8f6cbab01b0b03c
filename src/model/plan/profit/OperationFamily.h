#pragma once

#include "model/families/TreeFamily.h"

// Other income and expenses of a plan. Most rows are entered; the result of selling assets, the interest on loans and
// their exchange differences come from other families, and the taxes outside the costs are borrowed from theirs.
class TOperationFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TOperationFamily";

    TOperationFamily() : TTreeFamily(Family::OtherOperations) { }

    const char *className() const override { return ClassName; }
    TVyrItem *GetRootItem() const override;
    void Parse() override;
    void Evaluate(int from, int to) override;

    // Of the rows right below the expenses, taxes included, one takes the place of another. Files keep the order of the
    // taxes and that of the others, but not how the two are mixed.
    bool isExpense(const TVyrItem &row) const;
    void moveExpense(TVyrItem &row, const TVyrItem &target);

private:
    void borrowTaxes();
    void EvaluateSaleResult(PeriodRange periods);
    void evaluateInterest(RowKey expense, RowKey onOtherLoans, RowKey onInvestmentLoans, PeriodRange periods);
    void EvaluateExchangeDifferences();
    void enter(RowKey row, int period, Fixed amount);
    void show(TVyrItem &row, bool shown);
};
