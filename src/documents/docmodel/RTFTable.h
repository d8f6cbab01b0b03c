#pragma once

#include "RTFRow.h"
#include "SectionItem.h"

#include "documents/IRTFTable.h"

#include <QList>

class TRTFTable final : public ItemOf<ParagraphOf<IRTFTable>> {
public:
    using ItemOf::ItemOf;
    ~TRTFTable() override;

    bool IsDataTable() const override { return m_kind == Data; }
    Ref<IRTFTable> AsTable() const override { return Ref<IRTFTable>(const_cast<TRTFTable *>(this)); }

    Kind GetKind() const override { return m_kind; }
    void SetKind(Kind kind) override { m_kind = knownOr(Data, kind, Plain); }
    int GetIndexInSection() const override;
    int GetTableNumber() const override;

    int GetColCount() const override { return m_colCount; }
    void SetColCount(int count) override { m_colCount = count; }
    int GetFixedCols() const override { return int(m_fixed.size()); }
    void SetFixedCols(int count) override { resize(m_fixed, count, 15); }
    int GetLeadingCols() const override { return int(m_leading.size()); }
    void SetLeadingCols(int count) override { resize(m_leading, count, 30); }
    int GetPeriods() const override { return m_periods; }
    void SetPeriods(int count) override;
    int GetSubCols() const override { return qMax(m_subCols, 1); }
    void SetSubCols(int count) override;
    int GetTrailingCols() const override { return int(m_trailing.size()); }
    void SetTrailingCols(int count) override { resize(m_trailing, count, 30); }

    int GetHeaderRows() const override { return m_headerRows; }
    void SetHeaderRows(int count) override { setRows(m_headerRows, count); }
    int GetBodyRows() const override { return m_bodyRows; }
    void SetBodyRows(int count) override { setRows(m_bodyRows, count); }
    int GetFooterRows() const override { return m_footerRows; }
    void SetFooterRows(int count) override { setRows(m_footerRows, count); }

    Ref<IRTFRow> GetRow(int index) const override;
    Ref<IRTFCell> GetCell(int row, int column) const override;

    int GetFixedColWidth(int index) const override { return m_fixed.value(index, -1); }
    void SetFixedColWidth(int index, int width) override { setWidth(m_fixed, index, width); }
    int GetLeadingColWidth(int index) const override { return m_leading.value(index, -1); }
    void SetLeadingColWidth(int index, int width) override { setWidth(m_leading, index, width); }
    int GetPeriodColWidth(int index) const override { return m_period.value(index, -1); }
    void SetPeriodColWidth(int index, int width) override { setWidth(m_period, index, width); }
    int GetTrailingColWidth(int index) const override { return m_trailing.value(index, -1); }
    void SetTrailingColWidth(int index, int width) override { setWidth(m_trailing, index, width); }

    int GetColsPerPart() const override { return m_colsPerPart; }
    void SetColsPerPart(int count) override { m_colsPerPart = count; }
    bool GetTrailingOwnPart() const override { return m_trailingOwnPart; }
    void SetTrailingOwnPart(bool on) override { m_trailingOwnPart = on; }
    int GetPageBreakRows() const override { return m_pageBreakRows; }
    void SetPageBreakRows(int count) override { m_pageBreakRows = count < 1 ? 10 : count; }

    bool GetAutoHMerge() const override { return m_autoHMerge; }
    void SetAutoHMerge(bool on) override { m_autoHMerge = on; }
    bool GetAutoVMerge() const override { return m_autoVMerge; }
    void SetAutoVMerge(bool on) override { m_autoVMerge = on; }
    bool GetFormatFirstCol() const override { return m_formatFirstCol; }
    void SetFormatFirstCol(bool on) override { m_formatFirstCol = on; }
    bool GetFrameBorders() const override { return m_frameBorders; }
    void SetFrameBorders(bool on) override { m_frameBorders = on; }
    bool GetPlainNoBorders() const override { return m_plainNoBorders; }
    void SetPlainNoBorders(bool on) override { m_plainNoBorders = on; }

    void ApplyHMerge() override;
    void ApplyVMerge() override;
    void Recalculate() override;

private:
    using Widths = QList<int>;

    void resize(Widths &widths, int count, int width); // throws ERTFException
    void setWidth(Widths &widths, int index, int width);
    void setRows(int &group, int count);
    int cellsPerRow() const;
    void columnsChanged();
    void rebuild();
    template<class Take> void lookUp(int rows, Take take); // hands each cell its look and its width

    Kind m_kind = Data;
    Widths m_fixed{45}, m_leading, m_period{30}, m_trailing;
    int m_colCount = 1, m_periods = 0, m_subCols = 1;
    int m_headerRows = 0, m_bodyRows = 0, m_footerRows = 0;
    int m_colsPerPart = 5, m_pageBreakRows = 10;
    bool m_trailingOwnPart = false, m_autoHMerge = true, m_autoVMerge = true, m_formatFirstCol = true,
         m_frameBorders = true, m_plainNoBorders = true;
    std::vector<Ref<TRTFRow>> m_rows;
};
