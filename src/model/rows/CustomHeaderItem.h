#pragma once

#include "DescItem.h"

// A row that keeps all 64 flags and stores them as letters; the flag word follows from them.
class TCustomHeaderItem : public TDescItem {
public:
    using TDescItem::TDescItem;

    void SetFlags(std::uint32_t flags) override;
    EcoSet GetEcoFlags() const override { return m_ecoFlags; }
    void AssignEcoFlags(EcoSet flags) override;
    void SetEcoFlags(EcoSet flags, bool include) override;
    bool HasAnyEcoFlag(EcoSet flags) const override { return m_ecoFlags.hasAny(flags); }

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    virtual int EcoFlagsVersion() const { return 26; } // the first whose files hold the letters
    void keepFlagWord(EcoSet flags) { m_ecoFlags = m_ecoFlags.with(flags); }

private:
    EcoSet m_ecoFlags;
};
