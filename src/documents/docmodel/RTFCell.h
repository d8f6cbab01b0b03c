#pragma once

#include "RTFParagraph.h"

#include "documents/IRTFCell.h"

class TRTFRow;
class TRTFTable;
struct CellLayout;

class TRTFCell final : public ParagraphOf<IRTFCell> {
public:
    TRTFCell(TRTFRow &row, int column); // the first one of its row
    TRTFCell(TRTFRow &row, int column, const TRTFCell &before); // takes over its format and frame

    void take(const CellLayout &look, int width);

    Page page() const override;
    double GetTextWidth() const override; // the table's
    Merge GetVMerge() const override { return m_vMerge; }
    void SetVMerge(Merge merge) override;
    Merge GetHMerge() const override { return m_hMerge; }
    void SetHMerge(Merge merge) override;

    double GetWidth() const override { return length(&FrameFormat::width); }
    void SetWidth(double length) override { setLength(&FrameFormat::width, length); }
    double GetTopBorder() const override { return length(&FrameFormat::top); }
    void SetTopBorder(double length) override { setLength(&FrameFormat::top, length); }
    double GetLeftBorder() const override { return length(&FrameFormat::left); }
    void SetLeftBorder(double length) override { setLength(&FrameFormat::left, length); }
    double GetBottomBorder() const override { return length(&FrameFormat::bottom); }
    void SetBottomBorder(double length) override { setLength(&FrameFormat::bottom, length); }
    double GetRightBorder() const override { return length(&FrameFormat::right); }
    void SetRightBorder(double length) override { setLength(&FrameFormat::right, length); }
    quint32 GetShading() const override { return m_shading; }
    void SetShading(quint32 color) override { m_shading = color; }
    bool GetVerticalText() const override { return m_verticalText; }
    void SetVerticalText(bool on) override { m_verticalText = on; }
    VAlign GetVAlign() const override { return m_vAlign; }
    void SetVAlign(VAlign align) override { m_vAlign = knownOr(Top, align, Middle); }
    int GetIndentLevel() const override { return m_indentLevel; }
    void SetIndentLevel(int level) override;

    Ref<IRTFTable> AsTable() const override { return {}; }
    Ref<IRTFSection> GetSection() const override;
    Ref<IRTFRow> GetRow() const override;
    Ref<IRTFTable> GetTable() const override;
    Ref<IRTFCell> GetPrevCell() const override { return neighbour(0, -1); }
    Ref<IRTFCell> GetNextCell() const override { return neighbour(0, 1); }
    Ref<IRTFCell> GetUpperCell() const override { return neighbour(-1, 0); }
    Ref<IRTFCell> GetLowerCell() const override { return neighbour(1, 0); }
    int GetRowIndex() const override;
    int GetColIndex() const override { return row ? m_column : -1; }

    TRTFRow *row;

private:
    using ParagraphOf::length;
    using ParagraphOf::setLength;
    double length(int FrameFormat::*member) const { return fromTwips(m_frame.constData()->*member, GetMeasureUnit()); }
    void setLength(int FrameFormat::*member, double length) { m_frame.set(member, toTwips(length, GetMeasureUnit())); }
    TRTFTable *table() const; // nothing once it has gone
    Ref<IRTFCell> neighbour(int rows, int columns) const;

    Shared<FrameFormat> m_frame;
    int m_column;
    quint32 m_shading = 0;
    int m_indentLevel = 0;
    Merge m_vMerge = NotMerged, m_hMerge = NotMerged;
    VAlign m_vAlign = Top;
    bool m_verticalText = false;
};
