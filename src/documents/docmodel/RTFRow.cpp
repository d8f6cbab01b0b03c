#include "RTFRow.h"

TRTFRow::~TRTFRow() { setCellCount(0); }

void TRTFRow::setCellCount(int count)
{
    while (GetCellCount() > count) {
        m_cells.back()->row = nullptr;
        m_cells.pop_back();
    }
    m_cells.reserve(std::size_t(count));
    while (GetCellCount() < count)
        m_cells.emplace_back(
            m_cells.empty() ? new TRTFCell(*this, 0) : new TRTFCell(*this, GetCellCount(), *m_cells.back()));
}

Ref<IRTFCell> TRTFRow::GetCell(int column) const
{
    return column < 0 || column >= GetCellCount() ? Ref<IRTFCell>() : Ref<IRTFCell>(m_cells[std::size_t(column)]);
}
