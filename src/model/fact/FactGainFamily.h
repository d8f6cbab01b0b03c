#pragma once

#include "model/economy/Stock.h"
#include "model/families/TreeFamily.h"

// The revenue of a fact variant by products, services or other kinds, and how it compares with the report.
class TFactGainFamily : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TFactGainFamily";

    explicit TFactGainFamily(Family::Number number = Family::FactRevenue) :
        TTreeFamily(number, Family::evaluationOrder(number, true))
    {
    }

    const char *className() const override { return ClassName; }
    TVyrItem *GetRootItem() const override { return FindItem(FactRevenueRow::Total); }
    std::optional<Param> GetParam(int question, int index, int period) const override; // the coefficient of the costs
    void Parse() override;
    void Evaluate(int from, int to) override;
    void LoadTailFromStream(TagReader &reader) override;

    bool CanJoin() const override { return true; }
    void JoinTo(TFamily &target, const JoinRecord &what) const override;
    int lastPeriodWithEntries() const override { return ::lastPeriodWithEntries(*this); }
    std::span<const TTwoItemStruct> lastJoined() const { return m_joined; } // the norms of the costs follow them

private:
    mutable std::vector<TTwoItemStruct> m_joined;
};

// The same of a trading enterprise, with what the goods sold have cost.
class TFactGoodsFamily final : public TFactGainFamily {
public:
    static constexpr const char *ClassName = "TFactGoodsFamily";

    TFactGoodsFamily() : TFactGainFamily(Family::Goods) { }

    const char *className() const override { return ClassName; }
    void Parse() override;
    void Evaluate(int from, int to) override;
};
