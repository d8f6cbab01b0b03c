#pragma once

#include "model/economy/EcoFamily.h"
#include "model/economy/Stock.h"
#include "model/names/CostRows.h"

class TFactCostToCostItem;
class TFactGainItem;

// The costs of a fact variant, and how they compare with the report. As it stands it serves services and other
// activity.
class TFactExpensesFamily : public TEcoFamily, public OptionUser {
public:
    static constexpr const char *ClassName = "TFactExpensesFamily";

    TFactExpensesFamily() : TEcoFamily(Family::FactCosts) { }

    const char *className() const override { return ClassName; }
    TVyrItem *GetRootItem() const override { return FindItem(CostRow::Total); }
    std::optional<Param> GetParam(int question, int group, int ident) const override;
    void optionChanges(char letter, bool on) override;
    void Parse() override;
    void Evaluate(int from, int to) override;
    void LoadTailFromStream(TagReader &reader) override;

    bool CanJoin() const override { return true; }
    bool CanJoinInto(const TFamily &target, IShell &shell, JoinCheck check = JoinCheck::Loose) const override;
    void JoinTo(TFamily &target, const JoinRecord &what) const override;
    int lastPeriodWithEntries() const override { return ::lastPeriodWithEntries(*this); }

protected:
    virtual void InitRootItem(); // makes the rows that no template has, and tells totals what they add up
    virtual void costProducts(PeriodRange periods); // once the costs are summed up
};

// The costs of an enterprise that makes products. Its stocks make the cost of sales differ from what was spent.
class TFactEcoFamily final : public TFactExpensesFamily {
public:
    static constexpr const char *ClassName = "TFactEcoFamily";

    const char *className() const override { return ClassName; }
    double costCoefficient(int period) const override;
    std::optional<Param> GetParam(int question, int code, int period) const override;
    void Evaluate(int from, int to) override;
    void LoadTailFromStream(TagReader &reader) override;

protected:
    void InitRootItem() override;
    void costProducts(PeriodRange periods) override;

private:
    Fixed stockInBalance(RowKey line, int period) const;
    void checkFinishedGoods(int period);
    void checkMaterials(int period);

    TFactCostToCostItem *m_coefficient = nullptr;
    TFactGainItem *m_products = nullptr;
};

// The costs of a trading enterprise: those of trading, and what the goods sold have cost.
class TFactTradeFamily final : public TFactExpensesFamily {
public:
    static constexpr const char *ClassName = "TFactTradeFamily";

    const char *className() const override { return ClassName; }
    void LoadTailFromStream(TagReader &reader) override;

protected:
    void InitRootItem() override;
};
