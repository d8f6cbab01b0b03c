#include "RTFTable.h"

#include "RTFExport.h"
#include "TableLayout.h"

#include "documents/ERTFException.h"

namespace {

void requireCount(int count)
{
    if (count < 0)
        throw ERTFException(QStringLiteral("Недопустимое значение длины массива %1").arg(count));
}

int dataTables(const IRTFSection &section, int end)
{
    int count = 0;
    for (int item = 0; item < end; ++item) {
        const Ref<IRTFParagraph> paragraph = section.GetItem(item);
        count += paragraph && paragraph->IsDataTable();
    }
    return count;
}

} // namespace

TRTFTable::~TRTFTable()
{
    for (const Ref<TRTFRow> &row : m_rows)
        row->table = nullptr;
}

int TRTFTable::GetIndexInSection() const
{
    if (!section || !IsDataTable())
        return -1;
    int item = 0;
    while (section->GetItem(item).data() != this)
        ++item;
    return dataTables(*section, item);
}

int TRTFTable::GetTableNumber() const
{
    int number = GetIndexInSection();
    if (number < 0 || !section->document)
        return number;
    for (int before = section->GetIndex() - 1; before >= 0; --before) {
        const Ref<IRTFSection> other = section->document->GetSection(before);
        number += dataTables(*other, other->GetItemCount());
    }
    return number;
}

int TRTFTable::cellsPerRow() const
{
    return GetFixedCols() + GetLeadingCols() + GetSubCols() * m_periods + GetTrailingCols();
}

void TRTFTable::SetPeriods(int count)
{
    requireCount(count);
    m_periods = count;
    if (m_subCols == 0)
        resize(m_period, count, 30);
    else
        columnsChanged();
}

void TRTFTable::SetSubCols(int count)
{
    const int columns = count < 0 ? 1 : count;
    if (columns == m_subCols)
        return;
    m_subCols = columns;
    resize(m_period, columns == 0 ? m_periods : columns, 30);
}

Ref<IRTFRow> TRTFTable::GetRow(int index) const
{
    return index < 0 || std::size_t(index) >= m_rows.size() ? Ref<IRTFRow>() : Ref<IRTFRow>(m_rows[std::size_t(index)]);
}

Ref<IRTFCell> TRTFTable::GetCell(int row, int column) const
{
    return row < 0 || std::size_t(row) >= m_rows.size() ? Ref<IRTFCell>() : m_rows[std::size_t(row)]->GetCell(column);
}

void TRTFTable::ApplyHMerge()
{
    if (!m_autoHMerge)
        return;
    lookUp(m_headerRows, [](TRTFCell &cell, const CellLayout &look, int) { cell.SetHMerge(look.hMerge); });
    m_autoHMerge = true; // cells that are merged one by one end it
}

void TRTFTable::ApplyVMerge()
{
    if (!m_autoVMerge)
        return;
    lookUp(m_headerRows, [](TRTFCell &cell, const CellLayout &look, int) { cell.SetVMerge(look.vMerge); });
    m_autoVMerge = true;
}

void TRTFTable::Recalculate()
{
    lookUp(int(m_rows.size()), [](TRTFCell &cell, const CellLayout &look, int width) { cell.take(look, width); });
}

template<class Take> void TRTFTable::lookUp(int rows, Take take)
{
    const TableLayout layout(*this);
    const std::vector<TableLayout::Column> columns = layout.whole().columns;
    for (int row = 0; row < rows; ++row) {
        for (const auto [column, width] : columns) {
            TRTFCell &cell = m_rows[std::size_t(row)]->cell(column);
            take(cell, layout.look(cell, row, column), width);
        }
    }
}

void TRTFTable::resize(Widths &widths, int count, int width)
{
    requireCount(count);
    while (widths.size() < count)
        widths << width;
    widths.resize(count);
    columnsChanged();
}

void TRTFTable::columnsChanged()
{
    m_colCount = cellsPerRow();
    rebuild();
}

void TRTFTable::setWidth(Widths &widths, int index, int width)
{
    if (index >= 0 && index < widths.size())
        widths[index] = width;
}

void TRTFTable::setRows(int &group, int count)
{
    group = qMax(count, 0);
    rebuild();
}

void TRTFTable::rebuild()
{
    const int count = m_headerRows + m_bodyRows + m_footerRows;
    while (int(m_rows.size()) > count) {
        m_rows.back()->table = nullptr;
        m_rows.pop_back();
    }
    while (int(m_rows.size()) < count)
        m_rows.emplace_back(new TRTFRow(*this, int(m_rows.size()), m_rows.empty() ? font() : m_rows.back()->font()));
    for (const Ref<TRTFRow> &row : m_rows)
        row->setCellCount(cellsPerRow());
}
