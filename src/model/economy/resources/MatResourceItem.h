#pragma once

#include "MatExpensesItems.h"

// A bought material, of a fact variant or a plan, or a group that the user has made of such materials.
// It has a unit, options, and its own choice whether it is kept in quantities too or in money alone.
class TCustomMatResItem : public TMaterialExpensesItem {
public:
    using TMaterialExpensesItem::TMaterialExpensesItem; // its columns begin with materialColumns

    bool NormsInMoney() const override;
    void SetNormsInMoney(bool inMoney) override;
    std::uint32_t GetOptions() const override; // MaterialOption
    void SetOptions(std::uint32_t options) override;
    bool SetOption(std::uint32_t option, bool on); // answers whether it was on
    bool IsRestCalculated() const; // else the stocks of all periods are entered

    // Classes work out their leaves; a group is the sum of its rows.
    void evaluate(PeriodRange periods) final;

    void SetData(int period, int code, Fixed value) override;
    bool CanStoreValue(int period, int code) const override;
    bool CanInsertChild() const override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    virtual void evaluateLeaf(PeriodRange periods) = 0; // from period 1 on

    std::uint32_t keptOptions() const { return m_options; } // InMoney may be its parent's instead

    Role computedAfter(Role edited) const override;
    void stored(int period, int column) override;
    void handOver(TCustomEcoItem &heir) override;
    void keepSettings() override;
    void takeParentSettings() override;
    int entryVersion() const override { return 19; }

private:
    void keepInMoney(bool inMoney);

    std::uint32_t m_options = 0;
};
