#pragma once

#include "model/rows/RowPointer.h"

// Leads from a row to its twin, the row with the same numbers in another family: from a tax to its terms of payment,
// from an asset to its investment, from a plot to its land tax. The link clears itself when the twin ends.
class TwinLink {
public:
    TVyrItem *get() const { return m_twin; }
    explicit operator bool() const { return get() != nullptr; }
    TVyrItem *operator->() const { return m_twin; }

    // Both answer null in a variant without that family. A twin of another class means a damaged file: EReadError.
    TVyrItem *find(const TVyrItem &row, int family);
    TVyrItem *ensure(const TVyrItem &row, int family, const char *className, ItemParams params = {});

    void mirrorName(const TVyrItem &row) const;
    void mirrorDeletion(const TVyrItem &row) const;
    void endTwin(); // through the family that owns it; when the whole variant ends, that family does it by itself
    void clear() { m_twin.point(nullptr); }

private:
    RowPointer m_twin;
};
