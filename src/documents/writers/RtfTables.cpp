#include "RtfTables.h"

#include "CodePage.h"
#include "Output.h"

#include "documents/docmodel/DocumentItems.h"

#include <algorithm>

namespace {

const char *familyWord(const QString &font)
{
    static constexpr struct {
        QLatin1StringView begin;
        const char *word;
    } families[] = {
        {QLatin1StringView("Arial"), "\\fswiss"},
        {QLatin1StringView("Calibri"), "\\fswiss"},
        {QLatin1StringView("Tahoma"), "\\fswiss"},
        {QLatin1StringView("Verdana"), "\\fswiss"},
        {QLatin1StringView("Times"), "\\froman"},
        {QLatin1StringView("Cambria"), "\\froman"},
        {QLatin1StringView("Courier"), "\\fmodern"},
    };
    for (const auto &family : families) {
        if (font.startsWith(family.begin, Qt::CaseInsensitive))
            return family.word;
    }
    return "\\fnil";
}

} // namespace

QByteArray rtfText(const QString &text)
{
    Output out;
    const auto add = [&](char character) {
        static constexpr char digits[] = "0123456789ABCDEF";
        const auto code = static_cast<unsigned char>(character);
        switch (code) {
        case '\t': out << "\\tab "; break;
        case '\n': out << "\\line "; break;
        case '\f': out << "\\page "; break;
        case 0x96: out << "\\endash "; break;
        case 0x97: out << "\\emdash "; break;
        case 0xA0: out << "\\~"; break;
        case 0xAD: out << "\\-"; break;
        default:
            if (code >= ' ' && code < 0x80 && code != '\\' && code != '{' && code != '}')
                out << character;
            else
                out << "\\'" << digits[code >> 4] << digits[code & 15];
        }
    };
    forEachCharacter(text, add, [&](char32_t character) {
        if (character == 0x2011)
            out << "\\_";
        else
            for (const char16_t unit : QChar::fromUcs4(character))
                out << "\\u" << int(qint16(unit)) << '?';
    });
    return out.bytes;
}

RtfTables::RtfTables(std::vector<Font> fonts, std::vector<quint32> colors) :
    m_fonts(std::move(fonts)), m_colors(std::move(colors)), m_oldFonts(m_fonts.size()), m_oldColors(m_colors.size())
{
}

void RtfTables::addAll(const IRTFExport &document)
{
    font(QStringLiteral("Arial")); // of the captions above continued tables
    forEachItem(document, [&](const IRTFSection &section, int item) {
        const Ref<IRTFParagraph> paragraph = section.GetItem(item);
        if (!paragraph)
            return;
        add(*paragraph);
        const Ref<IRTFTable> table = paragraph->AsTable();
        for (int row = 0; table && table->GetRow(row); ++row) {
            const Ref<IRTFRow> cells = table->GetRow(row);
            for (int column = 0; column < cells->GetCellCount(); ++column) {
                color(cells->GetCell(column)->GetShading());
                add(*cells->GetCell(column));
            }
        }
    });
}

void RtfTables::add(const IRTFParagraph &paragraph)
{
    font(paragraph.GetFontName());
    color(paragraph.GetColor());
    for (int run = 0; run < paragraph.GetTextCount(); ++run) {
        const Ref<IRTFText> text = paragraph.GetText(run);
        font(text->GetFontName());
        color(text->GetColor());
    }
}

int RtfTables::font(const QString &name)
{
    const auto isFont = [&](const Font &font) {
        return font.isCyrillic && (font.name == name || font.name.compare(name, Qt::CaseInsensitive) == 0);
    };
    const auto found = std::find_if(m_fonts.begin(), m_fonts.end(), isFont);
    if (found != m_fonts.end())
        return found->number;
    int number = 0;
    for (const Font &font : m_fonts)
        number = std::max(number, font.number + 1);
    m_fonts.push_back({number, name});
    return number;
}

int RtfTables::color(quint32 color)
{
    if (color == 0)
        return 0;
    const auto found = std::find(m_colors.begin(), m_colors.end(), color);
    const int number = int(found - m_colors.begin()) + 1;
    if (found == m_colors.end())
        m_colors.push_back(color);
    return number;
}

QByteArray RtfTables::newFonts() const
{
    Output out;
    for (std::size_t i = m_oldFonts; i < m_fonts.size(); ++i)
        out << "{\\f" << m_fonts[i].number << familyWord(m_fonts[i].name) << "\\fcharset204 "
            << rtfText(m_fonts[i].name) << ";}\r\n";
    return out.bytes;
}

QByteArray RtfTables::newColors() const
{
    Output out;
    for (std::size_t i = m_oldColors; i < m_colors.size(); ++i)
        out << "\\red" << int(m_colors[i] & 0xFF) << "\\green" << int(m_colors[i] >> 8 & 0xFF) << "\\blue"
            << int(m_colors[i] >> 16 & 0xFF) << ';';
    return out.bytes;
}
