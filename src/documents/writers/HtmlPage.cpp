#include "HtmlPage.h"

#include "CodePage.h"
#include "Markup.h"
#include "PictureBox.h"

#include "documents/docmodel/Page.h"
#include "documents/docmodel/TableLayout.h"

#include <cmath>

namespace {

int pixels(int twips)
{
    return int(std::nearbyint(twips / 15.0)); // of 96 dpi
}

// Characters such as the "²" of a square metre. LibreOffice takes their numbers for bytes of the page's code page.
QByteArray latinName(char32_t character)
{
    static const QList<QByteArray> names =
        QByteArray("nbsp iexcl cent pound curren yen brvbar sect uml copy ordf laquo not shy reg macr "
                   "deg plusmn sup2 sup3 acute micro para middot cedil sup1 ordm raquo frac14 frac12 frac34 iquest "
                   "Agrave Aacute Acirc Atilde Auml Aring AElig Ccedil Egrave Eacute Ecirc Euml Igrave Iacute Icirc "
                   "Iuml ETH Ntilde Ograve Oacute Ocirc Otilde Ouml times Oslash Ugrave Uacute Ucirc Uuml Yacute "
                   "THORN szlig agrave aacute acirc atilde auml aring aelig ccedil egrave eacute ecirc euml igrave "
                   "iacute icirc iuml eth ntilde ograve oacute ocirc otilde ouml divide oslash ugrave uacute ucirc "
                   "uuml yacute thorn yuml")
            .split(' ');
    return names.value(qsizetype(character) - 0xA0);
}

QByteArray pageText(const QString &text, bool beginsParagraph = false)
{
    Output out;
    char before = beginsParagraph ? ' ' : 0;
    const auto add = [&](char character) {
        switch (character) {
        case '<': out << "&lt;"; break;
        case '>': out << "&gt;"; break;
        case '&': out << "&amp;"; break;
        case '"': out << "&quot;"; break;
        case '\n': out << "<br>"; break;
        case '\f': break; // its paragraph begins a page
        case '\t': out << "&emsp;"; break;
        case '\xa0': out << "&nbsp;"; break;
        case ' ': out << (before == ' ' ? "&nbsp;" : " "); break; // a browser shows several as one
        default: out << character;
        }
        before = character;
    };
    forEachCharacter(text, add, [&](char32_t character) {
        if (const QByteArray name = latinName(character); !name.isEmpty())
            out << '&' << name << ';';
        else
            out << "&#" << int(character) << ';';
        before = 0;
    });
    return out.bytes;
}

// No table is split, so the widest one decides how wide the printed page is.
int printedWidth(const IRTFSection &section)
{
    const IRTFAlignment::Unit unit = section.GetMeasureUnit();
    int width = toTwips(section.GetTextWidth(), unit);
    for (int item = 0; item < section.GetItemCount(); ++item) {
        const Ref<IRTFParagraph> paragraph = section.GetItem(item);
        if (paragraph && paragraph->IsTable())
            width = std::max(
                width, toTwips(paragraph->GetLeftIndent(), unit) + TableLayout(*paragraph->AsTable()).whole().width());
    }
    return width;
}

// Walks through a document and writes its page.
class TExporter {
public:
    explicit TExporter(const Sink &sink) : m_out(sink) { }
    void write(const IRTFExport &document);

private:
    void writeHead(const IRTFExport &document);
    void writeItem(const IRTFSection &section, int item);
    void writeTable(const IRTFTable &table);
    void writeBox(const TableBox &box, bool header);
    void writePicture(const IRTFPicture &picture);
    void openParagraph(IRTFAlignment::Alignment alignment); // its tag is still open
    void writeRuns(const TextRuns &runs);

    Output m_out;
};

void TExporter::write(const IRTFExport &document)
{
    const int sections = document.GetSectionCount();
    writeHead(document);
    for (int index = 0; index < sections; ++index) {
        const Ref<IRTFSection> section = document.GetSection(index);
        m_out << "<div style=\"width:" << pixels(toTwips(section->GetTextWidth(), section->GetMeasureUnit()))
              << "px\">\r\n";
        for (int item = 0; item < section->GetItemCount(); ++item)
            writeItem(*section, item);
        m_out << "</div>\r\n";
        if (sections > 1)
            m_out << "<hr>\r\n";
    }
    m_out << "</body>\r\n</html>\r\n";
    m_out.finish();
}

void TExporter::writeHead(const IRTFExport &document)
{
    const Ref<IRTFSection> first = document.GetSection(0);
    const QString title =
        document.GetSectionCount() == 1 ? first->GetCaption().simplified() : QStringLiteral("Отчет пользователя");
    const auto twips = [&](double length) { return toTwips(length, document.GetMeasureUnit()); };
    int width = 0;
    for (int index = 0; index < document.GetSectionCount(); ++index)
        width = std::max(width, printedWidth(*document.GetSection(index)));
    width += twips(document.GetLeftMargin()) + twips(document.GetRightMargin());
    m_out << "<!DOCTYPE html PUBLIC \"-//W3C//DTD HTML 4.01 Transitional//EN\" "
             "\"http://www.w3.org/TR/html4/loose.dtd\">\r\n<html>\r\n<head>\r\n"
             "<meta http-equiv=\"Content-Type\" content=\"text/html; charset=windows-1251\">\r\n<title>"
          << pageText(title)
          << "</title>\r\n<style type=\"text/css\">\r\np{margin:0}\r\nth{font-weight:normal}\r\n@page{size:"
          << width / 20 << "pt " << Page{{}, first->GetLandscape()}.height() / 20
          << "pt;margin:" << twips(document.GetTopMargin()) / 20 << "pt " << twips(document.GetRightMargin()) / 20
          << "pt " << twips(document.GetBottomMargin()) / 20 << "pt " << twips(document.GetLeftMargin()) / 20
          << "pt}\r\n</style>\r\n</head>\r\n<body>\r\n";
}

void TExporter::writeItem(const IRTFSection &section, int item)
{
    const Ref<IRTFParagraph> paragraph = section.GetItem(item);
    if (!paragraph)
        return writePicture(*section.GetPicture(item));
    if (paragraph->IsTable())
        return writeTable(*paragraph->AsTable());
    const TextRuns runs = runsOf(*paragraph);
    const bool newPage =
        std::any_of(runs.begin(), runs.end(), [](const TextRun &run) { return run.text.contains(u'\f'); });
    const auto own = [&](double length) { return pixels(toTwips(length, paragraph->GetMeasureUnit())); };
    openParagraph(paragraph->GetAlignment());
    m_out << " style=\"margin-top:" << own(paragraph->GetSpaceBefore())
          << "px;margin-bottom:" << own(paragraph->GetSpaceAfter())
          << "px;margin-left:" << own(paragraph->GetLeftIndent())
          << "px;margin-right:" << own(paragraph->GetRightIndent())
          << "px;text-indent:" << own(paragraph->GetFirstIndent())
          << (newPage ? "px;page-break-before:always\">" : "px\">");
    if (runs.isEmpty())
        m_out << "&nbsp;"; // a browser gives an empty line no height
    writeRuns(runs);
    m_out << "</p>\r\n";
}

void TExporter::writeTable(const IRTFTable &table)
{
    const TableLayout layout(table);
    const TableLayout::Part whole = layout.whole();
    if (layout.isEmpty())
        return;
    m_out << "<table width=" << pixels(whole.width())
          << " border=0 cellspacing=0 cellpadding=4 style=\"border-collapse:collapse;margin-left:"
          << pixels(toTwips(table.GetLeftIndent(), table.GetMeasureUnit())) << "px\">\r\n";
    for (int row = 0; row < layout.rowCount(); ++row) {
        const bool header = row < layout.headerRows();
        if (row == 0 && header)
            m_out << "<thead>\r\n";
        if (row == layout.headerRows())
            m_out << (row > 0 ? "</thead>\r\n<tbody>\r\n" : "<tbody>\r\n");
        const std::vector<TableBox> boxes = layout.boxes(row, whole);
        if (boxes.empty())
            continue;
        m_out << "<tr>";
        for (const TableBox &box : boxes) {
            if (!box.continued)
                writeBox(box, header);
        }
        m_out << "</tr>\r\n";
    }
    m_out << (layout.rowCount() > layout.headerRows() ? "</tbody>\r\n</table>\r\n" : "</thead>\r\n</table>\r\n");
}

void TExporter::writeBox(const TableBox &box, bool header)
{
    const char *const tag = header ? "th" : "td";
    m_out << '<' << tag;
    if (box.rows > 1)
        m_out << " rowspan=" << box.rows;
    if (box.columns > 1)
        m_out << " colspan=" << box.columns;
    m_out << " width=" << pixels(box.width);
    if (header || box.shading)
        m_out << " bgcolor=\"#" << (box.shading ? colorDigits(box.shading) : "E0E0E0") << '"';
    if (box.vAlign != IRTFCell::Middle)
        m_out << (box.vAlign == IRTFCell::Top ? " valign=top" : " valign=bottom");
    m_out << " style=\"";
    const std::pair<const char *, int> sides[] = {{"border-left:", box.borders.left}, {";border-top:", box.borders.top},
        {";border-right:", box.borders.right}, {";border-bottom:", box.borders.bottom}};
    for (const auto &[side, width] : sides) {
        if (const int line = int(std::nearbyint(width / 10.0)); line > 0) // a pixel for ten twips
            m_out << side << "solid windowtext " << line << "px";
        else
            m_out << side << "none";
    }
    m_out << "\">";
    openParagraph(box.alignment);
    if (const int indent = pixels(box.indent) + box.level * 10)
        m_out << " style=\"margin-left:" << indent << "px\"";
    m_out << '>';
    if (box.runs.isEmpty()) // in the browser's own size it would make its row higher
        m_out << "<span style='font-size:" << box.fontSize << ".0pt'>&nbsp;</span>";
    writeRuns(box.runs);
    m_out << "</" << tag << '>'; // after a closed paragraph LibreOffice adds an empty one
}

void TExporter::writePicture(const IRTFPicture &picture)
{
    const PictureBox box(picture);
    if (box.png.isEmpty())
        return;
    openParagraph(picture.GetAlignment());
    m_out << "><img src=\"data:image/png;base64," << box.png.toBase64() << "\" width=" << pixels(box.width)
          << " height=" << pixels(box.height) << " alt=\"\"></p>\r\n";
}

void TExporter::openParagraph(IRTFAlignment::Alignment alignment)
{
    m_out << (alignment == IRTFAlignment::Right  ? "<p align=right"
            : alignment == IRTFAlignment::Centre ? "<p align=center"
                                                 : "<p align=left");
}

void TExporter::writeRuns(const TextRuns &runs)
{
    for (const TextRun &run : runs) {
        m_out << "<span style='font-size:" << run.font.size << ".0pt;font-family:\""
              << pageText(QString(run.font.name).remove(u'\'').remove(u'"')) << '"';
        if (run.font.color)
            m_out << ";color:#" << colorDigits(run.font.color);
        m_out << "'>" << (run.font.underline ? "<u>" : "") << (run.font.italic ? "<i>" : "")
              << (run.font.bold ? "<b>" : "") << pageText(run.text, &run == runs.begin())
              << (run.font.bold ? "</b>" : "") << (run.font.italic ? "</i>" : "") << (run.font.underline ? "</u>" : "")
              << "</span>";
    }
}

} // namespace

void writeHtml(const IRTFExport &document, const Sink &sink) { TExporter(sink).write(document); }
