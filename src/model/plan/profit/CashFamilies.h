#pragma once

#include "model/statements/ByGlbFamily.h"

// Planned receipts and payments that are neither sales, purchases, wages, taxes nor loans.
class TOtherOperationFamily final : public TByGlbFamily {
public:
    static constexpr const char *ClassName = "TOtherOperationFamily";

    TOtherOperationFamily() : TByGlbFamily(Family::OtherCashFlows) { }

    const char *className() const override { return ClassName; }
    void Evaluate(int from, int to) override;

private:
    void checkLoansReturned();
};

// What of the net profit goes into funds and what is paid out.
class TPlanUseProfitFamily final : public TByGlbFamily {
public:
    static constexpr const char *ClassName = "TPlanUseProfitFamily";

    TPlanUseProfitFamily() : TByGlbFamily(Family::ProfitUse) { }

    const char *className() const override { return ClassName; }
    void Parse() override;
    void Evaluate(int from, int to) override;
};
