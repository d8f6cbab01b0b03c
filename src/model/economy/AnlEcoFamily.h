#pragma once

#include "model/families/Family.h"

#include <functional>

class ColumnSum;

// Leads to the rows of revenue, costs and profit, whichever family of the variant holds them, and adds up a few kinds
// of overheads for the analysis. Nothing of it is stored.
class TAnlEcoFamily final : public TFamily {
public:
    static constexpr const char *ClassName = "TAnlEcoFamily";

    TAnlEcoFamily() : TFamily(Family::Totals) { }

    const char *className() const override { return ClassName; }
    TVyrItem *FindItem(ItemId id) const override;
    // Visits the rows of the families that it leads to, then its own rows and those that it borrows.
    void ForEach(const std::function<void(TVyrItem &)> &visit) const;
    void Parse() override { }
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &) const override { }
    void LoadTailFromStream(TagReader &) override { }
    void SaveTailToStream(TagWriter &) const override { }

protected:
    void joined() override;

private:
    std::optional<int> familyHolding(int group) const;
    std::vector<TVyrItem *> borrowedRows() const;
    void addUp(ItemId target, ItemId group, PeriodRange periods, void (*addPart)(ColumnSum &, const TVyrItem &));
};
