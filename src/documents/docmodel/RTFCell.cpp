#include "RTFCell.h"

#include "RTFTable.h"
#include "TableLayout.h"

namespace {

const Shared<ParagraphFormat> &cellFormat()
{
    static const Shared<ParagraphFormat> format = [] {
        Shared<ParagraphFormat> lines;
        lines->keepLines = true;
        return lines;
    }();
    return format;
}

const Shared<FrameFormat> &cellFrame()
{
    static const Shared<FrameFormat> frame;
    return frame;
}

} // namespace

TRTFCell::TRTFCell(TRTFRow &ownRow, int column) :
    ParagraphOf(ownRow.font(), cellFormat()), row(&ownRow), m_frame(cellFrame()), m_column(column)
{
}

TRTFCell::TRTFCell(TRTFRow &ownRow, int column, const TRTFCell &before) :
    ParagraphOf(before.font(), before.format()), row(&ownRow), m_frame(before.m_frame), m_column(column)
{
}

void TRTFCell::take(const CellLayout &look, int width)
{
    m_vMerge = look.vMerge;
    m_hMerge = look.hMerge;
    m_indentLevel = look.level;
    SetAlignment(look.alignment);
    m_frame.set(&FrameFormat::width, width);
    m_frame.set(&FrameFormat::top, look.borders.top);
    m_frame.set(&FrameFormat::left, look.borders.left);
    m_frame.set(&FrameFormat::bottom, look.borders.bottom);
    m_frame.set(&FrameFormat::right, look.borders.right);
}

TRTFTable *TRTFCell::table() const { return row ? row->table : nullptr; }

Page TRTFCell::page() const { return table() ? table()->page() : Page(); }

double TRTFCell::GetTextWidth() const { return table() ? table()->GetTextWidth() : ParagraphOf::GetTextWidth(); }

void TRTFCell::SetVMerge(Merge merge)
{
    merge = knownOr(NotMerged, merge, InGroup);
    if (merge != m_vMerge && table())
        table()->SetAutoVMerge(false);
    m_vMerge = merge;
}

void TRTFCell::SetHMerge(Merge merge)
{
    merge = knownOr(NotMerged, merge, InGroup);
    if (merge != m_hMerge && table())
        table()->SetAutoHMerge(false);
    m_hMerge = merge;
}

void TRTFCell::SetIndentLevel(int level)
{
    const bool formatted = table() && table()->GetFormatFirstCol();
    m_indentLevel = formatted || GetAlignment() != Left || m_vMerge || m_hMerge ? 0 : qMax(level, 0);
}

Ref<IRTFSection> TRTFCell::GetSection() const { return table() ? table()->GetSection() : Ref<IRTFSection>(); }

Ref<IRTFRow> TRTFCell::GetRow() const { return Ref<IRTFRow>(row); }

Ref<IRTFTable> TRTFCell::GetTable() const { return Ref<IRTFTable>(table()); }

Ref<IRTFCell> TRTFCell::neighbour(int rows, int columns) const
{
    return table() ? table()->GetCell(row->index + rows, m_column + columns) : Ref<IRTFCell>();
}

int TRTFCell::GetRowIndex() const { return table() ? row->index : -1; }
