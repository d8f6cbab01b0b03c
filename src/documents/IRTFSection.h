#pragma once

#include "IRTFPicture.h"
#include "IRTFTable.h"

class IRTFExport;

// Paragraphs, tables and pictures on A4 pages of one orientation.
// A new paragraph takes over the format of one that stands right before it, a table and a picture that of the last of
// their kind; else it is the section's.
class IRTFSection : public IRTFAlignment {
public:
    virtual QString GetCaption() const = 0; // shown while the section is written; the title of an HTML page
    virtual void SetCaption(const QString &text) = 0;
    virtual bool GetLandscape() const = 0;
    virtual void SetLandscape(bool on) = 0;

    virtual Ref<IRTFParagraph> AddParagraph() = 0;
    Ref<IRTFParagraph> AddParagraph(const QString &text)
    {
        const Ref<IRTFParagraph> paragraph = AddParagraph();
        paragraph->AddText(text);
        return paragraph;
    }
    virtual Ref<IRTFTable> AddTable() = 0;
    virtual Ref<IRTFPicture> AddPicture() = 0;

    virtual int GetItemCount() const = 0;
    virtual Ref<IRTFParagraph> GetItem(int index) const = 0; // null: there is none, or a picture
    virtual Ref<IRTFPicture> GetPicture(int index) const = 0; // null: there is none, or something else
    virtual void PutItem(int index, const Ref<IRTFParagraph> &item) = 0;

    virtual int GetIndex() const = 0; // in the document; -1: in none
    virtual Ref<IRTFExport> GetExport() const = 0;

    int GetCount() const override { return GetItemCount(); }

protected:
    ObjectKind objectKind() const override { return ObjectKind::Section; }
};
