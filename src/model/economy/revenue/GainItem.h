#pragma once

#include "model/economy/CustomEcoItem.h"
#include "model/economy/resources/NormList.h"

// Revenue from something that is counted in units: a product or a service, or a group of them.
class TGainItem : public TPlanEcoItem, public NormTarget {
public:
    explicit TGainItem(const RowClass &rowClass) :
        TPlanEcoItem(rowClass), NormTarget(static_cast<TVyrItem &>(*this)) { }

    // Its column, if it has one.
    virtual Fixed GetNDSValue(int period) const { return TVyrItem::GetData(period, EcoCode::Vat); }
    virtual void CalcCostOneRealize(PeriodRange periods); // what the things sold have cost; passed to the rows below

    bool hasEntries() const override; // also norms of what it uses
    Fixed GetData(int period, int code) const override;
    std::optional<Param> GetParam(int question, int first = 0, int second = 0) const override; // also an ExpenseQuery
    bool CanInsertChild() const override { return GetLevel() < DeepestLevel; }
    void SetNewUnitValue(int unit, double factor) override;
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    bool countsInUnits() const override { return true; }
    void handOver(TCustomEcoItem &heir) override;

private:
    static constexpr int DeepestLevel = 5;
};
