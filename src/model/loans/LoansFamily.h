#pragma once

#include "LoanItem.h"

#include "model/families/DatedFamily.h"
#include "model/families/TreeFamily.h"

// The borrowings of a plan, and their totals by origin and by kind.
class TLoansFamily final : public TTreeFamily, public DatedFamily {
public:
    static constexpr const char *ClassName = "TLoansFamily";

    TLoansFamily();

    std::vector<TLoanItem *> loans() const; // without deleted ones
    int NextAgreementIdent(bool newAgreement) const; // agreements and debts of the start are numbered apart
    TLoanItem &addLoan(const LoanItemCreateStruct &terms);

    const char *className() const override { return ClassName; }
    void Parse() override;
    void Evaluate(int from, int to) override;
    std::optional<Param> GetParam(int question, int index, int extra) const override;
    void CloneTo(TFamily &target) const override;
    void ShiftByMonths(int months) override;

protected:
    bool accepts(const TVyrObject &child) const override { return dynamic_cast<const TLoanItem *>(&child); }
};

void registerLoans(); // the rows and both families
