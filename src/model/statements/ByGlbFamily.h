#pragma once

#include "MasteredItem.h"

#include "model/objects/TreeFamily.h"

// A family whose rows come from a global one, that with its number plus 10000. They exist from the start;
// a variant stores their values only, so it shows the rows of today's template.
class TByGlbFamily : public TTreeFamily {
public:
    using TTreeFamily::TTreeFamily;

    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override; // values alone: the target has its rows

    void LoadTailFromStream(TagReader &reader) override;
    void SaveTailToStream(TagWriter &writer) const override;

protected:
    void joined() override
    {
        CreateItems();
        LinkItemsToParents(); // before rows of the user come, which stand behind those of the template
    }
    virtual void CreateItems();
    TMasteredItem &createItem(TVyrItem &master);

    virtual int templateFamily() const;
    virtual bool wants(const TVyrItem &master) const; // in this kind of variant
    virtual const char *rowClass() const { return "TSimpleItem"; }

    // Between a row's numbers and its values.
    virtual void saveExtra(const TVyrItem &, TagWriter &) const { }
    virtual void loadRow(ItemId id, TagReader &reader);
    ItemId readPassing(TagReader &reader); // a row that the family lacks; answers its numbers
};

// Worked out anew after opening: nothing of it is stored.
class TOutByGlbFamily : public TByGlbFamily {
public:
    using TByGlbFamily::TByGlbFamily;

    void LoadTailFromStream(TagReader &) override { }
    void SaveTailToStream(TagWriter &) const override { }
};
