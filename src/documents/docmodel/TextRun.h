#pragma once

#include "documents/IRTFSection.h"

#include <QVarLengthArray>

// Fonts and runs as the writers need them.
struct TextFont {
    QString name;
    int size = 0;
    quint32 color = 0;
    bool bold = false, italic = false, underline = false;

    bool operator==(const TextFont &) const = default;
};
struct TextRun {
    QString text;
    TextFont font;
};
using TextRuns = QVarLengthArray<TextRun, 1>;

QString wholeText(const IRTFParagraph &paragraph);
TextFont fontOf(const IRTFObject &object);
void addRuns(TextRuns &runs, const IRTFParagraph &paragraph); // those with a text
TextRuns runsOf(const IRTFParagraph &paragraph);

// The runs of an item of a section. A caption "Таблица 5" shortly before a numbered table gets that table's number.
TextRuns paragraphRuns(const IRTFSection &section, int item);
