#pragma once

#include "model/families/TreeFamily.h"

struct Compared;

// A family of costs, of a fact variant or a plan.
class TEcoFamily : public TTreeFamily {
public:
    using TTreeFamily::TTreeFamily;

    // Of a fact variant: the part of the costs entered as a whole that the report's cost of sales holds; negative: none
    // can.
    virtual double costCoefficient(int /*period*/) const { return 1; }

    // What the single costs have added to the profit, and taken from it, between two displayed periods
    struct Factors {
        Fixed plus, minus;
    };
    Factors growthFactors(Compared periods) const;
    void CalcSumFactors(int base, PeriodRange periods); // into its two rows; base below 0: each against the one before

    bool IsCostFamily() const override { return true; }
    TVyrItem *FindItem(ItemId id) const override; // CostRow::Staff is CostRow::Wages
    void Parse() override;
};
