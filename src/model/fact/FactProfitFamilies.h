#pragma once

#include "model/families/TreeFamily.h"
#include "model/names/ProfitRows.h"

// The profit of a fact variant: its revenue less its costs, and the rest of the report.
class TFactProfitFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TFactProfitFamily";

    TFactProfitFamily() : TTreeFamily(Family::FactProfit) { }

    const char *className() const override { return ClassName; }
    TVyrItem *GetRootItem() const override { return FindItem(FactProfitRow::Total); }
    void Parse() override;
    void Evaluate(int from, int to) override { GetRootItem()->evaluate({from, to}); }
};

// How the profit of each period was used.
class TUseProfitFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TUseProfitFamily";

    TUseProfitFamily() : TTreeFamily(Family::FactProfitUse) { }

    const char *className() const override { return ClassName; }
    TVyrItem *GetRootItem() const override { return FindItem(FactProfitUseRow::Total); }
    ItemId NextIdentNo(int group) const override { return ItemId::of(group, TTreeFamily::NextIdentNo(0).ident); }
    std::optional<Param> GetParam(int question, int group, int ident) const override;
    void Parse() override;
    void Evaluate(int from, int to) override { GetRootItem()->evaluate({from, to}); }

    bool CanJoin() const override { return true; }
    void JoinTo(TFamily &target, const JoinRecord &what) const override;
};
