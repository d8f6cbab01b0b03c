#pragma once

#include "model/economy/expenses/VarExpensesItems.h"

// A row of a fact variant that reports its sum in today's roubles.
template<class Base> class InNewRoubles : public Base {
public:
    using Base::Base;

    Fixed GetSRValue(int period) const override { return this->toNewRoubles(period, Base::GetSRValue(period)); }
};

// An economic row of a fact variant. The books say what was spent in a period, the report what the things sold have
// cost; so a cost reports its sum times the coefficient that makes the two agree.
class TEcoItem : public TCustomEcoItem {
public:
    using TCustomEcoItem::TCustomEcoItem;

    Fixed GetSRValue(int period) const override;
    Fixed GetNRValue(int period) const override;
    Fixed GetCRValue(int period) const override;
    Fixed GetData(int period, int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

    Entry GetInTotal() const override;
    bool CanRename() const override;
    bool IsQuantityFixed() const override { return TCustomEcoItem::IsQuantityFixed() || importKey(); }
    void LoadHeadFromStream(TagReader &reader) override;

protected:
    void takeFromSource(const TVyrItem &source, PeriodRange periods) override;

private:
    double coefficient(int period) const;
    bool scalesPrice() const; // instead of its quantity
    const TVyrItem *chargedWages(int period) const; // of the contributions on direct wages, while there are any
};

// The total of the revenue or of the costs, less what the report says.
class TFactDifferenceItem : public TEcoItem {
public:
    using TEcoItem::TEcoItem;

protected:
    void takeFromSource(const TVyrItem &total, PeriodRange periods) override;
};

// The coefficient: the part of the costs entered as a whole that the report's cost of sales holds.
struct CostsAndReport {
    Fixed spent, spentByNorms; // all costs of the period, and those of them that go by norms
    Fixed reported, soldByNorms; // the cost of sales, and what the norms put into the things sold
};
double costToCost(const CostsAndReport &costs); // 0 without such costs; -1 when the norms alone exceed the report

class TFactCostToCostItem : public TEcoItem {
public:
    using TEcoItem::TEcoItem;

    double GetPeriodValue(int period) const { return period >= 1 && period <= lastPeriod() ? realValue(period, 0) : 0; }

    void evaluate(PeriodRange periods) override;
    Fixed GetData(int period, int) const override;
    void SetData(int, int, Fixed) override { }
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;
};

// The total of the direct wages, or of other variable costs. The rows below it take its way of entering costs.
class TFactSumVarExpenseItem : public WithEntry<TEcoItem> {
public:
    using WithEntry::WithEntry;

    void SetInTotal(Entry entry) override;
    bool CanJoinInto(const TCustomEcoItem &target, JoinCheck check) const override;

    void LoadHeadFromStream(TagReader &reader) override;
};

// Direct wages or another variable cost.
class TFactVarExpenseItem : public TVarExpenseItem {
public:
    using TVarExpenseItem::TVarExpenseItem;

    Fixed GetSRValue(int period) const override;
};
