#pragma once

#include "CustomHeaderItem.h"

// A row that can take its values from another one, named by its import key.
class THeaderItem : public TCustomHeaderItem {
public:
    using TCustomHeaderItem::TCustomHeaderItem;

    ImportKey importKey() const override { return m_source; }
    void setImportKey(ImportKey source) { m_source = source; }

    void take(const StdRow &row) override;
    void CreateParam(const ItemParams &params) override;
    void AskParam(ItemParams &params) const override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

private:
    ImportKey m_source;
};

// A row of a global family, from which variants take their own.
class TGlobalItem final : public THeaderItem {
public:
    using THeaderItem::THeaderItem;

    void LoadHeadFromStream(TagReader &reader) override;
};
