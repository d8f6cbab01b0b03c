#include "CodeIndex.h"

#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/rows/VyrItem.h"

namespace {

bool standsAmong(Among rows, const TVyrItem &row)
{
    const int group = row.GetGroupNo();
    const bool isStaff = row.HasEcoFlag(EcoFlag::Staff);
    switch (rows) {
    case Among::Sold: return group == RowGroup::Revenue;
    case Among::Costs: return group != RowGroup::Revenue;
    case Among::DirectCosts: return group == RowGroup::DirectCosts;
    case Among::Materials: return row.HasEcoFlag(EcoFlag::Material);
    case Among::Resources: return row.parentId() == CostRow::Materials.id();
    case Among::Staff: return isStaff;
    case Among::DirectStaff: return isStaff && group == RowGroup::DirectCosts;
    case Among::OverheadStaff: return isStaff && group == RowGroup::Overheads;
    }
    return false;
}

} // namespace

void CodeIndex::add(const QString &code, TVyrItem &row)
{
    m_codes.insert(&row, code);
    for (std::size_t kind = 0; kind < m_rows.size(); ++kind) {
        if (standsAmong(Among(kind), row) && !m_rows[kind].contains(code))
            m_rows[kind].insert(code, &row);
    }
}

void CodeIndex::remove(const TVyrItem &row)
{
    for (const QString &code : m_codes.values(&row)) {
        for (auto &rows : m_rows) {
            if (rows.value(code) == &row)
                rows.remove(code);
        }
    }
    m_codes.remove(&row);
}
