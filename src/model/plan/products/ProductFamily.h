#pragma once

#include "TotalGainItem.h"

#include "model/economy/Stock.h"
#include "model/families/TreeFamily.h"
#include "model/names/Groups.h"

// The products of a plan of production or agriculture, with their customers.
class TProductFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TProductFamily";

    TProductFamily() : TTreeFamily(Family::Revenue) { }

    const char *className() const override { return ClassName; }
    bool IsCostFamily() const override { return true; }
    TVyrItem *GetRootItem() const override { return FindItem(RevenueRow::Total); }
    TTotalGainItem &GainTotalItem() const;

    void LoadTailFromStream(TagReader &reader) override;
    void Parse() override;
    void Evaluate(int from, int to) override;

protected:
    int highestIdent() const override { return INT16_MAX - RowGroup::Customers; }

private:
    void checkOpeningStocks();
    void checkFinishedGoods(Fixed balance, Fixed &animals);
    void compareWithBalance(Fixed own, Fixed balance, Fixed &animals, OpeningProblem less, OpeningProblem more);
};

void registerProducts();
