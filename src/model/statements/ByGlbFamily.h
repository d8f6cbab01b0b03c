#pragma once

#include "MasteredItem.h"

#include "model/families/TreeFamily.h"

// A family whose rows mirror those of a global family (its number plus 10000). A variant stores only their values, so
// it always shows the rows of the current template.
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
    virtual bool wants(const TVyrItem &master) const; // whether a variant of this activity has the row
    virtual const char *rowClass() const { return "TSimpleItem"; }

    // Hook for data between a row's id and its values in the file.
    virtual void saveExtra(const TVyrItem &, TagWriter &) const { }
    virtual bool storesIds() const; // in front of each row of the file that is being read
    virtual void loadRow(ItemId id, TagReader &reader);
    ItemId readPassing(TagReader &reader); // skips a stored row that the family lacks; returns its id
};

// A mirrored family that is recalculated after opening and stores nothing.
class TOutByGlbFamily : public TByGlbFamily {
public:
    using TByGlbFamily::TByGlbFamily;

    void LoadTailFromStream(TagReader &) override { }
    void SaveTailToStream(TagWriter &) const override { }
};
