#pragma once

#include "documents/IRTFSection.h"

#include <QVarLengthArray>

// A run as the writers need it.
struct TextRun {
    QString text, font;
    int size = 0;
    quint32 color = 0;
    bool bold = false, italic = false, underline = false;
};
using TextRuns = QVarLengthArray<TextRun, 1>;

void addRuns(TextRuns &runs, const IRTFParagraph &paragraph); // those with a text

// The runs of an item of a section. A caption "Таблица 5" shortly before a numbered table gets that table's number.
TextRuns paragraphRuns(const IRTFSection &section, int item);
