#pragma once

#include "WithEntry.h"

#include "model/economy/resources/NormedExpense.h"

// A variable cost other than a material: wages of the workers, energy. Its norms are money.
class TVarExpenseItem : public NormedExpense<TExpensesItem> {
public:
    static constexpr int SpentOnProducts = 154; // value code, money: what its norms come to

    using NormedExpense::NormedExpense;

    void evaluate(PeriodRange periods) override;

    Fixed GetData(int period, int code) const override;
    Fixed GetSRValue(int period) const override;
    bool CanStoreValue(int period, int code) const override;
    bool CanInsertChild() const override;

protected:
    Role computedAfter(Role edited) const override;
    int entryVersion() const override { return 31; }
};

// The total of one kind of variable costs. The rows below it take its way of entering costs.
class TSumVarExpenseItem : public WithEntry<TExpensesItem> {
public:
    using WithEntry::WithEntry;

    void SetInTotal(Entry entry) override;

    Fixed GetData(int period, int code) const override;
    Fixed GetSRValue(int period) const override;
    bool CanStoreValue(int, int) const override { return false; }

    void take(const StdRow &row) override;
    void LoadHeadFromStream(TagReader &reader) override;
};

// The codes that tell costs apart by how they are entered. The rows of a group may differ in that, so it adds them up.
bool isCodeByEntry(int code);
