#pragma once

#include "documents/ExportProgress.h"
#include "Output.h"

#include "documents/IRTFExport.h"
#include "documents/docmodel/TableLayout.h"

#include <vector>

// The main part of a DOCX document. Elements stand in the order that the standard's schema asks for.
class DocxBody {
public:
    DocxBody(const IRTFExport &document, const QByteArray &sectionReferences, ExportProgress &progress);

    QByteArray write();

    std::vector<QByteArray> images; // PNG, in the order of their relationships Pict01, Pict02, ...

private:
    struct Heading { QString text; QByteArray bookmark; };

    void findContents();
    void writeSection(const IRTFSection &section, bool last);
    void writePageSettings(const IRTFSection &section);
    void writeParagraph(const IRTFSection &section, int item);
    void writeContents();
    void writeTable(const IRTFTable &table);
    void writeRow(const TableLayout &layout, const TableLayout::Part &part, int row);
    void writeBox(const TableBox &box);
    void writeBorders(const Borders &borders);
    void writePicture(const IRTFPicture &picture);
    void writeIndents(const IRTFAlignment &object);
    void writeRuns(const TextRuns &runs);
    void writeText(const QString &text);

    const IRTFExport &m_document;
    const QByteArray m_sectionReferences;
    const IRTFAlignment::Unit m_unit;
    ExportProgress &m_progress;
    Output m_out;
    std::vector<Heading> m_headings; // none without a table of contents
    std::size_t m_nextHeading = 0;
    int m_lineWidth = 0; // of the present table
};
