#pragma once

#include "DebtItems.h"

#include "model/statements/ByGlbFamily.h"

// The receivables and payables of the opening balance sheet, and how the plan repays them.
class TCrdReturnFamily final : public TByGlbFamily {
public:
    static constexpr const char *ClassName = "TCrdReturnFamily";

    TCrdReturnFamily() : TByGlbFamily(Family::OpeningDebts) { }
    const char *className() const override { return ClassName; }

    std::vector<TVyrItem *> displayOrder() const override;
    void Parse() override;
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override;
    void LoadTailFromStream(TagReader &reader) override;

protected:
    const char *rowClass() const override { return "TPayDebtsItem"; }
    void loadRow(ItemId id, TagReader &reader) override;

private:
    void takeOpeningDebts();
    void compareWithPartners(TPayDebtsItem &debt);
    void checkRepayments();
    static bool reportOverpaid(TPayDebtsItem &debt);
    Fixed withoutExcise(Fixed advances);
    TVyrItem &createPartnerRow();
};
