#include "TwinLink.h"

#include "model/families/Family.h"

TVyrItem *TwinLink::find(const TVyrItem &row, int family)
{
    m_twin.point(row.variant()->findRow(row.id().in(family)));
    return m_twin;
}

TVyrItem *TwinLink::ensure(const TVyrItem &row, int family, const char *className, ItemParams params)
{
    if (const TVyrItem *present = find(row, family)) {
        if (!present->isOfClass(className))
            throw EReadError();
    } else if (TFamily *home = row.variant()->family(family)) {
        params.id = row.id();
        m_twin.point(&home->addRow(className, params));
    }
    return m_twin;
}

void TwinLink::mirrorName(const TVyrItem &row) const
{
    if (m_twin)
        m_twin->SetName(row.GetName());
}

void TwinLink::mirrorDeletion(const TVyrItem &row) const
{
    if (m_twin)
        m_twin->SetDeleted(row.IsDeleted());
}

void TwinLink::endTwin()
{
    TVyrItem *const twin = m_twin;
    clear();
    if (twin && !twin->variant()->GetDestroying())
        twin->Host()->Remove(*twin);
}
