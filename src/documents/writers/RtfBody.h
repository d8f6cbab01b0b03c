#pragma once

#include "Output.h"
#include "RtfTables.h"
#include "documents/ExportProgress.h"

#include "documents/IRTFExport.h"
#include "documents/docmodel/TableLayout.h"

#include <functional>

// The sections of an RTF document.
class RtfBody {
public:
    using Link = std::function<QString(const QByteArray &png)>; // keeps a picture as a file and answers its name

    RtfBody(const IRTFExport &document, RtfTables &tables, Link link, ExportProgress &progress, Output &out);

    void write();

private:
    void writeSection(const IRTFSection &section, bool last);
    void writeParagraph(const IRTFSection &section, int item);
    void writeTable(const IRTFTable &table);
    void writeRow(const TableLayout &layout, const TableLayout::Part &part, int row, int left, bool plain);
    void writeBoxLook(const TableBox &box, int right);
    void writePicture(const IRTFPicture &picture);
    void writeIndents(const IRTFAlignment &object);
    void writeFont(const TextFont &font, const TextFont *present = nullptr); // only what differs from the present one

    const IRTFExport &m_document;
    RtfTables &m_tables;
    const Link m_link;
    const IRTFAlignment::Unit m_unit;
    const bool m_colors;
    ExportProgress &m_progress;
    Output &m_out;
};
