#pragma once

#include "CostCode.h"

#include "model/economy/CustomEcoItem.h"

// The part of a period's wages on which contributions are due: for each person they end at a yearly ceiling.
struct Wages {
    Fixed sum, persons, pay; // of the period; pay: for one person
    Fixed paidBefore; // to one person, earlier in the year
};
Fixed wagesWithinCeiling(const Wages &wages, Fixed ceiling);

// A cost, in facts and plans. It knows its part in the bases of the contributions and of the VAT.
class TCostItem : public TPlanEcoItem {
public:
    using TPlanEcoItem::TPlanEcoItem;

    Fixed GetContributionBase(int period) const;

    Fixed GetData(int period, int code) const override;
    Kind GetValueKind(int code) const override;
    void SetEcoFlags(EcoSet flags, bool include) override;
    void CloneTo(TVyrItem &target) const override;
    void LoadHeadFromStream(TagReader &reader) override;

private:
    bool hasCeiling(int period) const;
    Fixed payInYear(int period) const;
    Fixed withinCeiling(int period) const;
};
