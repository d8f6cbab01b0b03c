#pragma once

#include "model/rows/DataItem.h"

// A row that a variant takes from a row of a global family, its master. Name, place and flags are the master's;
// the variant adds the values, and whether the row is deleted.
class TMasteredItem : public TDataItem {
public:
    using TDataItem::TDataItem;

    virtual void SetMasterItem(TVyrItem &master);

    EcoSet GetEcoFlags() const override;
    bool HasAnyEcoFlag(EcoSet flags) const override { return GetEcoFlags().hasAny(flags); }

    void LoadHeadFromStream(TagReader &reader) override;

protected:
    virtual std::uint32_t ownFlags() const { return Deleted; } // bits that are the variant's, not the master's
};
