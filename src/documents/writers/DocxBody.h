#pragma once

#include "Output.h"
#include "PictureBox.h"
#include "documents/ExportProgress.h"

#include "documents/IRTFExport.h"
#include "documents/docmodel/TableLayout.h"

#include <vector>

// Writes the main part of a DOCX document.
// Elements stand in the order that the standard's schema asks for.
class DocxBody {
public:
    static QByteArray pictureId(std::size_t number); // of its relationship; pictures count from 1

    // A picture without an image is left out.
    DocxBody(const IRTFExport &document, const std::vector<PictureBox> &pictures, const QByteArray &sectionReferences,
        ExportProgress &progress, const Sink &sink);

    void write();

private:
    struct Heading {
        QString text;
        QByteArray bookmark;
    };

    void findContents();
    void writeSection(const IRTFSection &section, bool last);
    void writePageSettings(const IRTFSection &section);
    void writeItem(const IRTFSection &section, int item);
    void writeParagraph(const IRTFParagraph &paragraph);
    void writeContents();
    void writeTable(const IRTFTable &table);
    void writeContinuation(const TableLayout::Part &part);
    void writePart(const TableLayout &layout, const TableLayout::Part &part, int indent);
    void writeBox(const TableBox &box);
    void writeBorders(const Borders &borders); // where they differ from the table's
    void writeBorder(const char *side, int width);
    void writePicture(const IRTFPicture &picture, bool afterPicture);
    void writeSpacing(int before, int after);
    void writeIndents(const IRTFAlignment &object);
    void writeIndents(int left, int right, int first);
    void writeRuns(const TextRuns &runs);
    void writeText(const QString &text);

    const IRTFExport &m_document;
    const QByteArray m_sectionReferences;
    const IRTFAlignment::Unit m_unit;
    ExportProgress &m_progress;
    const std::vector<PictureBox> &m_pictures;
    Output m_out;

    std::size_t m_nextPicture = 0, m_nextHeading = 0;
    std::vector<Heading> m_headings; // none without a table of contents
    int m_lineWidth = 0; // of the present table
    TextFont m_font;
    QByteArray m_runProperties; // of that font
};
