#pragma once

#include "IRTFAlignment.h"
#include "IRTFText.h"

class IRTFSection;
class IRTFTable;

// A paragraph and its runs. A table is one too: it has the place, the font and the spacing of a paragraph, but no runs.
class IRTFParagraph : public IRTFAlignment {
public:
    virtual Ref<IRTFText> AddText() = 0; // in the font of the run before it, the first one in that of the paragraph
    Ref<IRTFText> AddText(const QString &text)
    {
        const Ref<IRTFText> run = AddText();
        run->SetText(text);
        return run;
    }
    virtual int GetTextCount() const = 0;
    virtual Ref<IRTFText> GetText(int index) const = 0; // null: there is none
    virtual void PutText(int index, const Ref<IRTFText> &text) = 0;
    virtual void AddTabs(int count) = 0; // to the last run, if there is one
    virtual void AddLineBreak() = 0;
    void AddTab() { AddTabs(1); }

    virtual double GetSpaceBefore() const = 0;
    virtual void SetSpaceBefore(double length) = 0;
    virtual double GetSpaceAfter() const = 0;
    virtual void SetSpaceAfter(double length) = 0;
    virtual bool GetKeepNext() const = 0; // on one page with the next paragraph
    virtual void SetKeepNext(bool on) = 0;
    virtual bool GetKeepLines() const = 0; // on one page
    virtual void SetKeepLines(bool on) = 0;

    virtual bool GetInContents() const = 0; // a heading that the table of contents lists; DOCX only
    virtual void SetInContents(bool on) = 0;
    virtual bool GetContentsHere() const = 0; // the table of contents follows this paragraph; DOCX only
    virtual void SetContentsHere(bool on) = 0;

    bool IsTable() const { return bool(AsTable()); }
    virtual bool IsDataTable() const { return false; }
    virtual Ref<IRTFTable> AsTable() const = 0; // null: it is none
    virtual Ref<IRTFSection> GetSection() const = 0;

    int GetCount() const override { return GetTextCount(); }

protected:
    ObjectKind objectKind() const override { return ObjectKind::Paragraph; }
};
