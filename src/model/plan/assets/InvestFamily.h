#pragma once

#include "InitialCost.h"

#include "model/families/TreeFamily.h"

class TSumInvestItem;

// The investments of a plan: their total, a row for each new or unfinished asset, and the rows of their suppliers.
class TInvestFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TInvestFamily";

    TInvestFamily() : TTreeFamily(Family::Investments) { }

    const char *className() const override { return ClassName; }
    TSumInvestItem &total() const;
    TVyrItem *GetRootItem() const override;
    void Parse() override;
    void Evaluate(int from, int to) override;

protected:
    bool accepts(const TVyrObject &child) const override;
};

// Adds the interest on investment loans to the cost of the objects that are under construction meanwhile.
// Its rows are worked out anew after opening; files hold none of them.
class TSubInvestFamily final : public TFamily {
public:
    static constexpr const char *ClassName = "TSubInvestFamily";

    TSubInvestFamily() : TFamily(Family::ConstructionInterest) { }

    const char *className() const override { return ClassName; }
    void Parse() override;
    void Evaluate(int from, int to) override;
    void LoadTailFromStream(TagReader &) override { }
    void SaveTailToStream(TagWriter &) const override { }
};

ConstructionInterest constructionInterestOf(const TFamily &ofPlan); // once the investments are evaluated
