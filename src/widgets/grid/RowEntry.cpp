#include "RowEntry.h"

#include <limits>

void RowEntry::typed(GridCell cell)
{
    const bool isOther = !m_from || cell.row != m_from->row;
    if (isOther)
        m_chosen = -1;
    if (isOther && !dividesOn(cell.column))
        m_lastDivided = -1;
    if (isOther || cell.column < m_from->column) {
        m_from = cell;
        m_find = m_source.finder(cell);
    }
    m_start = m_from->column;
    m_typed = cell.column;
}

void RowEntry::beginPart(GridCell cell, int lastDivided)
{
    m_from = {std::numeric_limits<int>::max(), cell.row}; // whatever is typed stands further left
    m_find = m_source.finder(cell);
    m_start = cell.column;
    m_lastDivided = lastDivided;
}

void RowEntry::moved(GridCell before, GridCell now)
{
    if (m_from && m_from->row == now.row && before.column != now.column)
        m_start = std::min(m_from->column, now.column);
}

void RowEntry::went(GridCell before, GridCell now)
{
    const int typed = std::exchange(m_typed, -1);
    const bool isBack = m_from && now == GridCell{typed, m_from->row};
    if (before.column != now.column && !isBack)
        chose(now);
}

void RowEntry::chose(GridCell cell)
{
    m_chosen = cell.column;
    if (m_from && m_from->row != cell.row && !dividesOn(cell.column))
        m_from.reset();
}

void RowEntry::followRow()
{
    if (m_from) // not found: new rows have made the cell a sum, but its column still counts
        m_from->row = m_find().value_or(GridCell{0, -1}).row;
}
