#pragma once

#include <QString>

#include <span>

// The tables and charts of the analysis ask a row how to caption one of their lines: "Двери (реализовано)".
struct SeriesCaption {
    int table, line;
    const char16_t *text;
};

inline QString captionOfSeries(const QString &name, std::span<const SeriesCaption> captions, int table, int line)
{
    for (const SeriesCaption &caption : captions) {
        if (caption.table == table && caption.line == line)
            return QStringLiteral("%1 (%2)").arg(name, QString::fromUtf16(caption.text).toLower());
    }
    return name;
}
