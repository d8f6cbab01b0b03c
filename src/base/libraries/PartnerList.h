#pragma once

#include "PartnerRecord.h"
#include "base/SortedList.h"

class TagReader;
class TagWriter;

// The counterparties of a variant, by name. The variant's file holds them; the counterparty directory edits them.
class TPartnersList : public TSortedList<TPartnerRecord, &TPartnerRecord::Name> {
public:
    void SaveToStream(TagWriter &writer) const; // without those that are marked as removed
    // Appends to the list. `version` is the file's format version, 0 for the current one.
    void LoadFromStream(TagReader &reader, int version);
};

// Counterparties that belong to no variant.
class TAllPartnerList : public TSortedList<TOrgInfo, &TOrgInfo::Alias> {
public:
    void SaveToStream(TagWriter &writer) const;
    void LoadFromStream(TagReader &reader);
};
