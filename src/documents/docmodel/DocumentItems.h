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
