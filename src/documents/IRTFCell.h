#pragma once

#include "IRTFParagraph.h"

class IRTFRow;

// A cell of a table: a paragraph with borders that may share its place with neighbours.
class IRTFCell : public IRTFParagraph {
public:
    // A group of merged cells has one that shows its text: the topmost one, and the last one of a row.
    enum Merge : quint8 { NotMerged, ShowsGroup, InGroup };
    enum VAlign : quint8 { Top, Bottom, Middle };

    virtual Merge GetVMerge() const = 0;
    virtual void SetVMerge(Merge merge) = 0; // a change ends the table's own merging of header cells downwards
    virtual Merge GetHMerge() const = 0;
    virtual void SetHMerge(Merge merge) = 0; // a change ends the table's own merging of period captions

    virtual double GetWidth() const = 0; // the table's layout decides it
    virtual void SetWidth(double length) = 0;
    virtual double GetTopBorder() const = 0; // width of the line; 0: none
    virtual void SetTopBorder(double length) = 0;
    virtual double GetLeftBorder() const = 0;
    virtual void SetLeftBorder(double length) = 0;
    virtual double GetBottomBorder() const = 0;
    virtual void SetBottomBorder(double length) = 0;
    virtual double GetRightBorder() const = 0;
    virtual void SetRightBorder(double length) = 0;
    virtual quint32 GetShading() const = 0; // 0: none
    virtual void SetShading(quint32 color) = 0;
    virtual bool GetVerticalText() const = 0; // from bottom to top
    virtual void SetVerticalText(bool on) = 0;
    virtual VAlign GetVAlign() const = 0;
    virtual void SetVAlign(VAlign align) = 0;
    virtual int GetIndentLevel() const = 0; // outline level of a row's caption
    // 0 unless the cell may have one: left-aligned, not merged, not formatted by its table.
    virtual void SetIndentLevel(int level) = 0;

    virtual Ref<IRTFRow> GetRow() const = 0;
    virtual Ref<IRTFTable> GetTable() const = 0;
    virtual Ref<IRTFCell> GetPrevCell() const = 0; // null: there is none
    virtual Ref<IRTFCell> GetNextCell() const = 0;
    virtual Ref<IRTFCell> GetUpperCell() const = 0;
    virtual Ref<IRTFCell> GetLowerCell() const = 0;
    virtual int GetRowIndex() const = 0; // -1: in no table
    virtual int GetColIndex() const = 0;

protected:
    ObjectKind objectKind() const override { return ObjectKind::Cell; }
};
