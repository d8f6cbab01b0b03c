#pragma once

#include "IRTFSection.h"

// A document that is being filled: sections, and what holds for all of them. Fill it, call Execute once, let it go.
//
//     const Ref<IRTFSection> section = document->AddSection();
//     section->AddParagraph(u"Баланс"_s)->SetAlignment(IRTFAlignment::Centre);
//     const Ref<IRTFTable> table = section->AddTable(); // a caption column and four periods
//     table->SetPeriods(4);
//     table->SetHeaderRows(1);
//     table->SetBodyRows(20);
//     table->GetCell(0, 0)->AddText(u"Показатель"_s);
class IRTFExport : public IRTFAlignment {
public:
    // Result of Execute. With Failed the user has already seen the reason.
    enum Result { Written = 0, Failed = 1, Cancelled = int(0x80004005) };
    enum FolderKind : quint8 { WorkDirectory, GraphicsDirectory, ResumeDirectory };

    // The new section inherits the format of the previous one, the first one that of the document.
    virtual Ref<IRTFSection> AddSection() = 0;
    virtual int GetSectionCount() const = 0;
    virtual Ref<IRTFSection> GetSection(int index) const = 0; // null: there is none
    virtual void PutSection(int index, const Ref<IRTFSection> &section) = 0;

    // Asks for a file unless there is one, writes it and opens it; the old file stays until all is written.
    virtual Result Execute() = 0;

    virtual QString GetCaption() const = 0; // the page header
    virtual void SetCaption(const QString &text) = 0;
    virtual bool GetShowHeader() const = 0;
    virtual void SetShowHeader(bool on) = 0;
    virtual bool GetShowFooter() const = 0; // the page's number
    virtual void SetShowFooter(bool on) = 0;
    virtual quint32 GetHeaderColor() const = 0; // RTF, with colour output
    virtual void SetHeaderColor(quint32 color) = 0;
    virtual bool GetColorOutput() const = 0; // RTF: colours are written
    virtual void SetColorOutput(bool on) = 0;

    virtual void SetUnits(Unit unit) = 0; // of every length; centimetres at first
    Unit GetUnits() const { return GetMeasureUnit(); }
    virtual double GetTenTwips() const = 0; // in that unit
    virtual double GetLeftMargin() const = 0;
    virtual void SetLeftMargin(double length) = 0;
    virtual double GetRightMargin() const = 0;
    virtual void SetRightMargin(double length) = 0;
    virtual double GetTopMargin() const = 0;
    virtual void SetTopMargin(double length) = 0;
    virtual double GetBottomMargin() const = 0;
    virtual void SetBottomMargin(double length) = 0;
    virtual double GetGutter() const = 0;
    virtual void SetGutter(double length) = 0;
    virtual bool GetLandscape() const = 0; // of the first section
    virtual void SetLandscape(bool on) = 0;

    virtual int GetViewKind() const = 0; // RTF: how Word shows the document, 1 to 5
    virtual void SetViewKind(int kind) = 0;
    virtual bool GetOpenAfter() const = 0; // the written file is opened
    virtual void SetOpenAfter(bool on) = 0;
    virtual bool GetNoHtml() const = 0; // the user can't choose HTML
    virtual void SetNoHtml(bool on) = 0;
    virtual FolderKind GetFolderKind() const = 0; // whose folder the file dialog opens
    virtual void SetFolderKind(FolderKind kind) = 0;

    int GetCount() const override { return GetSectionCount(); }

protected:
    ObjectKind objectKind() const override { return ObjectKind::Export; }
};
