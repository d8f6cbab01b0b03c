#pragma once

#include "documents/IRTFExport.h"

// Calls use(section, index) for every item of a document, in order.
template<class Use> void forEachItem(const IRTFExport &document, Use use)
{
    for (int index = 0; index < document.GetSectionCount(); ++index) {
        const Ref<IRTFSection> section = document.GetSection(index);
        for (int item = 0; item < section->GetItemCount(); ++item)
            use(*section, item);
    }
}

inline bool hasContents(const IRTFExport &document) // a place for the table of contents
{
    bool found = false;
    forEachItem(document, [&](const IRTFSection &section, int item) {
        const Ref<IRTFParagraph> paragraph = section.GetItem(item);
        found |= paragraph && paragraph->GetContentsHere();
    });
    return found;
}
