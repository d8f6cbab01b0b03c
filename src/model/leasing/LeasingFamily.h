#pragma once

#include "LeasingItem.h"

#include "model/families/DatedFamily.h"
#include "model/families/TreeFamily.h"

// The payments with VAT of all agreements, in the unit that windows show: of the shown period that ends with a period,
// or of all so far. Its addends are the agreements' own totals.
class TRootLeasingTotal final : public TDescItem {
public:
    using TDescItem::TDescItem;

    Fixed GetData(int period, int code) const override;
    Kind GetValueKind(int) const override { return Kind::Money; }
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

    // A file may hold the addends below it.
    void LoadTailFromStream(TagReader &reader) override { TVyrHostObject::LoadTailFromStream(reader); }
    void SaveTailToStream(TagWriter &writer) const override { TVyrHostObject::SaveTailToStream(writer); }

protected:
    bool accepts(const TVyrObject &child) const override { return dynamic_cast<const TCustomLeasingItem *>(&child); }
};

// The leasing agreements of a plan, each in a group of its own, and their sums. It hands the payments to the costs.
class TLeasingFamily final : public TTreeFamily, public DatedFamily {
public:
    static constexpr const char *ClassName = "TLeasingFamily";

    TLeasingFamily();

    std::vector<TLeasingItem *> agreements() const;
    TLeasingItem &addAgreement(const LeasingItemCreateStruct &terms);
    int currentGroup = -1; // of the agreement that its window showed last

    const char *className() const override { return ClassName; }
    TVyrItem *FindItem(ItemId id) const override;
    void Parse() override;
    void Evaluate(int from, int to) override;
    std::optional<Param> GetParam(int question, int index, int) const override;
    void CloneTo(TFamily &target) const override;
    void ShiftByMonths(int months) override;

    void LoadTailFromStream(TagReader &reader) override;
    void SaveTailToStream(TagWriter &writer) const override;

private:
    int lastGroup() const;
    TLeasingItem &addEmptyAgreement();
    void EvaluateFamilyRoot();
    void linkTotals();
    void passToCosts();
};

void registerLeasing(); // the rows and the family
