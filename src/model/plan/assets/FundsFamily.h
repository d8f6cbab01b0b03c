#pragma once

#include "AssetCodes.h"

#include "model/families/TreeFamily.h"

class TFundsItem;
class TSubTotalFundsItem;

// The fixed and intangible assets of a plan, in groups under one root. A group has a number in whole hundreds, and its
// assets take the numbers that follow, wherever they come from.
class TFundsFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TFundsFamily";

    TFundsFamily() : TTreeFamily(Family::FixedAssets) { }

    // Both belong inside a command; deleteRow takes a row away again. An asset starts with the use of its group.
    TSubTotalFundsItem &addGroup(const QString &name);
    TFundsItem &addAsset(TVyrItem &group, AssetOrigin::Group origin, const QString &name);

    const char *className() const override { return ClassName; }
    TVyrItem *GetRootItem() const override;
    ItemId NextIdentNo(int parentIdent) const override; // under the root: for a group
    void Parse() override;
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override; // after the investments

protected:
    bool accepts(const TVyrObject &child) const override;

private:
    int highestIdentBelow(int parentIdent) const;
    void compareWithBalance();
};

void registerAssets(); // the families of assets and investments, and their rows
