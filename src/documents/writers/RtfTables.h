#pragma once

#include "documents/IRTFExport.h"

#include <vector>

QByteArray rtfText(const QString &text); // escaped; what code page 1251 lacks by its number

// The fonts and colours that an RTF file names by number.
class RtfTables {
public:
    struct Font {
        int number;
        QString name;
        bool isCyrillic = true; // in another font the bytes of our texts would mean other letters
    };

    RtfTables() = default;
    RtfTables(std::vector<Font> fonts, std::vector<quint32> colors); // of a file that gets more

    void addAll(const IRTFExport &document); // the tables stand before what uses them
    int font(const QString &name); // entered when it is new
    int color(quint32 color);

    QByteArray newFonts() const; // entries of what was entered since
    QByteArray newColors() const;

private:
    void add(const IRTFParagraph &paragraph);

    std::vector<Font> m_fonts;
    std::vector<quint32> m_colors; // the first one has number 1
    std::size_t m_oldFonts = 0, m_oldColors = 0;
};
