#pragma once

#include "model/families/Family.h"

class TLoanItem;

// Turns the loans into the series that the rest of the plan reads (LoanServiceRow), and compares the debts of the
// start with the opening balance sheet. No file keeps anything of it.
class TSubLoansFamily final : public TFamily {
public:
    static constexpr const char *ClassName = "TSubLoansFamily";

    TSubLoansFamily();

    const char *className() const override { return ClassName; }
    void Parse() override;
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &) const override { }
    void LoadTailFromStream(TagReader &) override { }
    void SaveTailToStream(TagWriter &) const override { }

private:
    using Loans = std::span<TLoanItem *const>;

    void evaluateSums(Loans loans, PeriodRange periods);
    void evaluateInterestWithinNorm(Loans loans, PeriodRange periods);
    void CheckOldLoans(Loans loans);
};
