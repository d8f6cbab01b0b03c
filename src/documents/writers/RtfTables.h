#pragma once

#include <QByteArray>
#include <QString>

#include <vector>

QByteArray rtfText(const QString &text); // escaped; what code page 1251 lacks by its number

// The fonts and colours that an RTF file names by number.
class RtfTables {
public:
    struct Font { int number; QString name; };

    RtfTables() = default;
    RtfTables(std::vector<Font> fonts, std::vector<quint32> colors); // of a file that gets more

    int font(const QString &name); // entered when it is new
    int color(quint32 color);

    QByteArray newFonts() const; // entries of what was entered since
    QByteArray newColors() const;

private:
    std::vector<Font> m_fonts;
    std::vector<quint32> m_colors; // the first one has number 1
    std::size_t m_oldFonts = 0, m_oldColors = 0;
};
