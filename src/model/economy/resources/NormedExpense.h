#pragma once

#include "NormList.h"

#include "model/economy/expenses/ExpensesItem.h"

bool hasNorms(const TVyrItem &expense); // that were entered, for it or a row below it

// An expense that can be entered by norms: a material or a variable cost. It has its own way of entering costs or
// follows its parent's, and keeps the meaning of its norms when that way changes. Groups have no norms.
template<class Base> class NormedExpense : public Base {
public:
    using Base::Base;

    NormList *MasterList() override { return &m_norms; }
    void settleNorms() override;
    const NormList &norms() const { return m_norms; }
    bool hasEntries() const override { return Base::hasEntries() || hasNorms(*this); }
    bool isTyped(int period, int column) const override;

    Entry GetInTotal() const override;
    void SetInTotal(Entry entry) override;

    void Init() override;
    void CalcNormsValue(PeriodRange periods) override;
    Fixed GetSRValue(int period) const override;

    void AssignEcoFlags(EcoSet flags) override;
    void SetDeleted(bool deleted) override;
    void CreateParam(const ItemParams &params) override;
    void CloneTo(TVyrItem &target) const override;
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    virtual bool hasOwnSettings() const { return this->HasEcoFlag(EcoFlag::OwnEntry); }
    virtual void keepSettings() { m_entry = m_norms.entry(); } // those that it has had from its parent become its own
    virtual void takeParentSettings();
    virtual int entryVersion() const = 0; // the first whose files hold the way of entering costs

    bool isLive() const; // it stands in the tree and the user works on it
    void convertNorms(bool inMoney);
    void handOver(TCustomEcoItem &heir) override;
    void branchJoined(TVyrItem &branch) override;

    NormList m_norms{*this};
    Entry m_entry = Entry::Parent;

private:
    void convertNorms(Entry entry);
    double priceForConversion(int period) const;
    bool m_hasSettings = false; // m_norms knows what its numbers mean
};

Entry readEntry(TagReader &reader);
