#pragma once

#include "RTFDocument.h"

#include "documents/IRTFExport.h"

#include <QSize>

#include <functional>

// A document in memory. The library that creates it supplies the function that writes it.
class TRTFExport final : public Aligned<IRTFExport> {
public:
    using Writer = std::function<Result(const IRTFExport &)>;

    TRTFExport(int columnsPerLandscapePart, Writer writer, QSize pictureSize = {0, 0});
    ~TRTFExport() override;

    const PageSetup &setup() const { return m_setup; }
    int columnsPerPart(bool landscape) const { return landscape ? m_columnsPerLandscapePart : 5; }
    QSize pictureSize() const { return m_pictureSize; } // of a new picture, in points
    int indexOf(const TRTFDocument &section) const;

    Page page() const override { return {m_setup}; }
    Ref<IRTFSection> AddSection() override;
    int GetSectionCount() const override { return int(m_sections.size()); }
    Ref<IRTFSection> GetSection(int index) const override;
    void PutSection(int index, const Ref<IRTFSection> &section) override;
    Result Execute() override { return m_writer(*this); }

    QString GetCaption() const override { return m_caption; }
    void SetCaption(const QString &text) override { m_caption = readableText(text); }
    bool GetShowHeader() const override { return m_showHeader; }
    void SetShowHeader(bool on) override { m_showHeader = on; }
    bool GetShowFooter() const override { return m_showFooter; }
    void SetShowFooter(bool on) override { m_showFooter = on; }
    quint32 GetHeaderColor() const override { return m_headerColor; }
    void SetHeaderColor(quint32 color) override { m_headerColor = color; }
    bool GetColorOutput() const override { return m_colorOutput; }
    void SetColorOutput(bool on) override { m_colorOutput = on; }

    void SetUnits(Unit unit) override { m_setup.unit = knownOr(Centimetres, unit, Inches); }
    double GetTenTwips() const override { return fromTwips(10, m_setup.unit); }
    double GetLeftMargin() const override { return fromTwips(m_setup.leftMargin, m_setup.unit); }
    void SetLeftMargin(double length) override { m_setup.leftMargin = toTwips(length, m_setup.unit); }
    double GetRightMargin() const override { return fromTwips(m_setup.rightMargin, m_setup.unit); }
    void SetRightMargin(double length) override { m_setup.rightMargin = toTwips(length, m_setup.unit); }
    double GetTopMargin() const override { return fromTwips(m_setup.topMargin, m_setup.unit); }
    void SetTopMargin(double length) override { m_setup.topMargin = toTwips(length, m_setup.unit); }
    double GetBottomMargin() const override { return fromTwips(m_setup.bottomMargin, m_setup.unit); }
    void SetBottomMargin(double length) override { m_setup.bottomMargin = toTwips(length, m_setup.unit); }
    double GetGutter() const override { return fromTwips(m_setup.gutter, m_setup.unit); }
    void SetGutter(double length) override { m_setup.gutter = toTwips(length, m_setup.unit); }
    bool GetLandscape() const override { return m_landscape; }
    void SetLandscape(bool on) override { m_landscape = on; }

    int GetViewKind() const override { return m_viewKind; }
    void SetViewKind(int kind) override { m_viewKind = kind >= 1 && kind <= 5 ? kind : 4; }
    bool GetOpenAfter() const override { return m_openAfter; }
    void SetOpenAfter(bool on) override { m_openAfter = on; }
    bool GetNoHtml() const override { return m_noHtml; }
    void SetNoHtml(bool on) override { m_noHtml = on; }
    FolderKind GetFolderKind() const override { return m_folderKind; }
    void SetFolderKind(FolderKind kind) override { m_folderKind = knownOr(WorkDirectory, kind, ResumeDirectory); }

private:
    const int m_columnsPerLandscapePart;
    const Writer m_writer;
    const QSize m_pictureSize;
    std::vector<Ref<TRTFDocument>> m_sections;
    PageSetup m_setup;
    QString m_caption;
    quint32 m_headerColor = 0x996666;
    int m_viewKind = 1;
    FolderKind m_folderKind = WorkDirectory;
    bool m_showHeader = true, m_showFooter = true, m_openAfter = true, m_colorOutput = false, m_noHtml = false,
         m_landscape = false;
};
