#pragma once

#include "MatExpensesItems.h"

#include "model/economy/expenses/WithEntry.h"

// A standard group of materials, or their total. It hands its way of entering costs to the rows that have none of
// their own.
class TCustomSumMatExpensesItem : public WithEntry<TCustomMatExpensesItem, Entry::Parent> {
public:
    using WithEntry::WithEntry; // its columns begin with materialColumns

    void SetInTotal(Entry entry) override;
    bool NormsInMoney() const override { return m_inMoney; }
    void SetNormsInMoney(bool inMoney) override;
    bool UsesNorms() const; // some row below it does

    std::uint32_t GetOptions() const override { return m_inMoney ? MaterialOption::InMoney : 0; }
    void SetOptions(std::uint32_t options) override { SetNormsInMoney((options & MaterialOption::InMoney) != 0); }

    Fixed GetData(int period, int code) const override;
    bool CanStoreValue(int, int) const override { return false; }

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

private:
    std::vector<TExpensesItem *> followers() const;

    bool m_inMoney = false;
};
