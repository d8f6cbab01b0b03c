#pragma once

#include "IRTFRow.h"

// A table of captions and periods. Its columns, from the left:
//     fixed      on every part of a table that is too wide for one
//     leading    on the first part
//     periods    GetPeriods groups of GetSubCols columns each
//     trailing   on the last part
// Its rows, from the top: header (repeated on every page), body, footer. Counts make rows and cells, in the font that
// the table has then; a cell keeps its place.
class IRTFTable : public IRTFParagraph {
public:
    enum Kind : quint8 { Data, Plain }; // numbered and framed, or neither

    virtual Kind GetKind() const = 0;
    virtual void SetKind(Kind kind) = 0;
    virtual int GetIndexInSection() const = 0; // among its data tables; -1: it is none
    virtual int GetTableNumber() const = 0; // the same in the whole document

    virtual int GetColCount() const = 0;
    virtual void SetColCount(int count) = 0; // only what GetColCount answers, until a group of columns changes
    virtual int GetFixedCols() const = 0;
    virtual void SetFixedCols(int count) = 0;
    virtual int GetLeadingCols() const = 0;
    virtual void SetLeadingCols(int count) = 0;
    virtual int GetPeriods() const = 0;
    virtual void SetPeriods(int count) = 0;
    virtual int GetSubCols() const = 0;
    virtual void SetSubCols(int count) = 0; // 0: one, and each period has a width of its own
    virtual int GetTrailingCols() const = 0;
    virtual void SetTrailingCols(int count) = 0;

    virtual int GetHeaderRows() const = 0;
    virtual void SetHeaderRows(int count) = 0;
    virtual int GetBodyRows() const = 0;
    virtual void SetBodyRows(int count) = 0;
    virtual int GetFooterRows() const = 0;
    virtual void SetFooterRows(int count) = 0;

    virtual Ref<IRTFRow> GetRow(int index) const = 0; // null: there is none
    virtual Ref<IRTFCell> GetCell(int row, int column) const = 0;

    // Widths are shares of the text width; the index counts in the group. -1: there is no such column.
    virtual int GetFixedColWidth(int index) const = 0;
    virtual void SetFixedColWidth(int index, int width) = 0;
    virtual int GetLeadingColWidth(int index) const = 0;
    virtual void SetLeadingColWidth(int index, int width) = 0;
    virtual int GetPeriodColWidth(int index) const = 0;
    virtual void SetPeriodColWidth(int index, int width) = 0;
    virtual int GetTrailingColWidth(int index) const = 0;
    virtual void SetTrailingColWidth(int index, int width) = 0;

    virtual int GetColsPerPart() const = 0;
    virtual void SetColsPerPart(int count) = 0;
    virtual bool GetTrailingOwnPart() const = 0;
    virtual void SetTrailingOwnPart(bool on) = 0;
    virtual int GetPageBreakRows() const = 0; // the parts of a table with more rows begin on new pages
    virtual void SetPageBreakRows(int count) = 0;

    // What the table does by itself; all on at first.
    virtual bool GetAutoHMerge() const = 0; // merges the caption of a period over its columns, in the first header row
    virtual void SetAutoHMerge(bool on) = 0;
    virtual bool GetAutoVMerge() const = 0; // merges the header cells of all other columns downwards
    virtual void SetAutoVMerge(bool on) = 0;
    virtual bool GetFormatFirstCol() const = 0; // aligns all cells; leading blanks of a row's caption become an indent
    virtual void SetFormatFirstCol(bool on) = 0;
    virtual bool GetFrameBorders() const = 0; // strong lines around header, captions and the whole data table
    virtual void SetFrameBorders(bool on) = 0;
    virtual bool GetPlainNoBorders() const = 0; // no lines in a plain table
    virtual void SetPlainNoBorders(bool on) = 0;

    virtual void ApplyHMerge() = 0; // now, if it is on
    virtual void ApplyVMerge() = 0;
    virtual void Recalculate() = 0; // lays the table out: its cells then answer as they will be written

    int GetCount() const override { return GetHeaderRows() + GetBodyRows() + GetFooterRows(); }

protected:
    ObjectKind objectKind() const override { return ObjectKind::Table; }
};
