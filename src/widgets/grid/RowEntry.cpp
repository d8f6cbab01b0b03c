#include "RowEntry.h"

#include <limits>

void RowEntry::typed(GridCell cell)
{
    const bool isOther = !m_from || cell.row != m_from->row;
    if (isOther)
        m_chosen = m_lastDivided = -1;
    if (isOther || cell.column < m_from->column) {
        m_from = cell;
        m_find = m_source.finder(cell);
    }
    m_start = m_from->column;
    m_last = cell.column;
}

void RowEntry::beginPart(GridCell cell, int lastDivided)
{
    m_from = {std::numeric_limits<int>::max(), cell.row}; // whatever is typed stands further left
    m_find = m_source.finder(cell);
    m_start = cell.column;
    m_lastDivided = lastDivided;
}

void RowEntry::moved(GridCell before, GridCell now, bool isEntry)
{
    if (!m_from || before.column == now.column)
        return;
    if (m_from->row == now.row)
        m_start = std::min(m_from->column, now.column);
    else if (!isEntry)
        m_from.reset();
}

void RowEntry::went(int before, int now)
{
    const bool isBack = now == m_last && before != m_chosen;
    if (now != before && !isBack)
        m_chosen = now;
}

void RowEntry::clicked(GridCell cell)
{
    m_chosen = cell.column;
    if (m_from && m_from->row != cell.row)
        m_from.reset();
}

void RowEntry::followRow()
{
    if (m_from) // not found: new rows have made the cell a sum, but its column still counts
        m_from->row = m_find().value_or(GridCell{0, -1}).row;
}
