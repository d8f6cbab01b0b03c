#pragma once

#include "LeasingKinds.h"

#include "model/rows/DescItem.h"

class TLeasingItem;

// A row of a leasing agreement, with one value a period under code 0. It owns and stores the rows below it.
class TCustomLeasingItem : public TDescItem {
public:
    using TDescItem::TDescItem;

    int kind() const { return GetIdentNo(); }
    const LeasingKindInfo &info() const { return leasingKind(kind()); }
    TLeasingItem &GetAgreement() const;
    TCustomLeasingItem *FindRowByKind(int kind) const; // itself or one below it
    std::vector<TCustomLeasingItem *> withRowsBelow() const; // each before those that it owns
    bool isHidden() const { return (Flags() & (LeasingFlag::Hidden | LeasingFlag::Total)) != 0; }
    bool isEntered() const { return info().role == LeasingRole::Entered || info().role == LeasingRole::EnteredOnce; }
    bool isService() const { return kind() >= LeasingKind::Insurance; }

    Kind GetValueKind(int code) const override;
    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed amount) override;
    bool CanStoreValue(int period, int code) const override;
    bool isTyped(int period, int column) const override;
    std::optional<Param> GetParam(int question, int index = 0, int code = 0) const override;
    bool IsDeleted() const override { return (Flags() & LeasingFlag::Deleted) != 0; }
    bool IsStandard() const override { return kind() <= LeasingKind::OtherServices; }

    void LoadTailFromStream(TagReader &reader) override { TVyrHostObject::LoadTailFromStream(reader); }
    void SaveTailToStream(TagWriter &writer) const override { TVyrHostObject::SaveTailToStream(writer); }

protected:
    // Makes the rows below it those that the terms ask for. Rows that stay keep their values.
    void arrangeRows(const LeasingTerms &terms);
    TCustomLeasingItem &addRow(int kind);
    friend class TLeasingItem;

    void stored(int period, int column) override;
    // Its bits are its own: they stayed in place when those of the economic rows moved.
    std::uint32_t oldFlags(std::uint32_t flags) const override { return flags; }
    bool accepts(const TVyrObject &child) const override;
    bool ownsRows() const override { return true; }

private:
    std::vector<TCustomLeasingItem *> ownRows() const;
};

void registerLeasingRows(); // with the agreement
