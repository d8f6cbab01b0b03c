#pragma once

#include "Output.h"
#include "PictureBox.h"
#include "documents/ExportProgress.h"

#include "documents/IRTFExport.h"
#include "documents/docmodel/TableLayout.h"

#include <optional>
#include <vector>

// Writes the main part of a DOCX document.
// Elements stand in the order that the standard's schema asks for.
class DocxBody {
public:
    // Pictures have the relationships Pict01, Pict02, ...; one without an image is left out.
    DocxBody(const IRTFExport &document, const std::vector<PictureBox> &pictures, const QByteArray &sectionReferences,
        ExportProgress &progress);

    QByteArray write();

private:
    struct Heading {
        QString text;
        QByteArray bookmark;
    };
    struct OpenTable {
        explicit OpenTable(const Ref<IRTFTable> &own) : table(own), layout(*own) { }
        Ref<IRTFTable> table;
        TableLayout layout;
        std::size_t part = 0;
        int row = 0;
    };

    void findContents();
    bool writeNext();
    void writePageSettings(const IRTFSection &section);
    void writeItem(const IRTFSection &section, int item);
    void writeParagraph(const IRTFSection &section, int item);
    void writeContents();
    void beginTable(const Ref<IRTFTable> &table);
    void beginPart();
    void writeNextRow();
    void writeBox(const TableBox &box);
    void writeBorders(const Borders &borders); // where they differ from the table's
    void writeBorder(const char *side, int width);
    void writePicture(const IRTFPicture &picture, bool afterPicture);
    void writeIndents(const IRTFAlignment &object);
    void writeRuns(const TextRuns &runs);
    void writeText(const QString &text);

    const IRTFExport &m_document;
    const QByteArray m_sectionReferences;
    const IRTFAlignment::Unit m_unit;
    ExportProgress &m_progress;
    const std::vector<PictureBox> &m_pictures;
    Output m_out;

    int m_section = 0, m_item = 0; // what comes next
    std::size_t m_nextPicture = 0, m_nextHeading = 0;
    std::optional<OpenTable> m_table;
    std::vector<Heading> m_headings; // none without a table of contents
    int m_lineWidth = 0; // of the present table
    TextFont m_font;
    QByteArray m_runProperties; // of that font
};
