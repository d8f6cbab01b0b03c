#pragma once

#include "RtfTables.h"

// The places in an existing RTF file that appending needs.
struct OldRtfFile {
    std::vector<RtfTables::Font> fonts;
    std::vector<quint32> colors;
    qsizetype signatureEnd = -1; // behind "{\rtf1"
    qsizetype fontsEnd = -1, colorsEnd = -1; // the braces that close the tables; -1: there is none
    qsizetype end = -1; // that of the document

    explicit OldRtfFile(const QByteArray &file);
    bool isValid() const { return end >= 0; }
};
