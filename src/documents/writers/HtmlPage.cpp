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
        out << "&#" << int(character) << ';';
        before = 0;
    });
    return out.bytes;
}

// No table is split, so the widest one decides how wide the printed page is.
int pageWidth(const IRTFExport &document)
{
    int width = Page{{}, document.GetSection(0)->GetLandscape()}.width();
    for (int index = 0; index < document.GetSectionCount(); ++index) {
        const Ref<IRTFSection> section = document.GetSection(index);
        for (int item = 0; item < section->GetItemCount(); ++item) {
            const Ref<IRTFParagraph> paragraph = section->GetItem(item);
            if (!paragraph || !paragraph->IsTable())
                continue;
            const IRTFAlignment::Unit unit = document.GetMeasureUnit();
            const double margins = document.GetLeftMargin() + document.GetRightMargin() + paragraph->GetLeftIndent();
            width = std::max(width, TableLayout(*paragraph->AsTable()).whole().width() + toTwips(margins, unit));
        }
    }
    return width;
}

class HtmlWriter {
public:
    explicit HtmlWriter(const Sink &sink) : m_out(sink) {}
    void write(const IRTFExport &document);

private:
    void writeHead(const IRTFExport &document);
    void writeItem(const IRTFSection &section, int item);
    void writeTable(const IRTFTable &table);
    void writeBox(const TableBox &box, const char *tag, bool header);
    void writePicture(const IRTFPicture &picture);
    void openParagraph(IRTFAlignment::Alignment alignment); // its tag is still open
    void writeRuns(const TextRuns &runs);

    Output m_out;
};

void HtmlWriter::write(const IRTFExport &document)
{
    const int sections = document.GetSectionCount();
    writeHead(document);
    for (int index = 0; index < sections; ++index) {
        const Ref<IRTFSection> section = document.GetSection(index);
        for (int item = 0; item < section->GetItemCount(); ++item)
            writeItem(*section, item);
        if (sections > 1)
            m_out << "<hr>\r\n";
    }
    m_out << "</body>\r\n</html>\r\n";
    m_out.finish();
}

void HtmlWriter::writeHead(const IRTFExport &document)
{
    const Ref<IRTFSection> first = document.GetSection(0);
    const QString title = document.GetSectionCount() == 1 ? first->GetCaption().trimmed() : QStringLiteral("Отчет пользователя");
    const auto twips = [&](double length) { return toTwips(length, document.GetMeasureUnit()); };
    m_out << "<!DOCTYPE html PUBLIC \"-//W3C//DTD HTML 4.01 Transitional//EN\" \"http://www.w3.org/TR/html4/loose.dtd\">\r\n<html>\r\n<head>\r\n"
             "<meta http-equiv=\"Content-Type\" content=\"text/html; charset=windows-1251\">\r\n<title>"
          << pageText(title) << "</title>\r\n<style type=\"text/css\">\r\np{margin:0}\r\nth{font-weight:normal}\r\n@page{size:"
          << pageWidth(document) / 20 << "pt " << Page{{}, first->GetLandscape()}.height() / 20 << "pt;margin:" << twips(document.GetTopMargin()) / 20 << "pt "
          << twips(document.GetRightMargin()) / 20 << "pt " << twips(document.GetBottomMargin()) / 20 << "pt " << twips(document.GetLeftMargin()) / 20
          << "pt}\r\n</style>\r\n</head>\r\n<body>\r\n";
}

void HtmlWriter::writeItem(const IRTFSection &section, int item)
{
    const Ref<IRTFParagraph> paragraph = section.GetItem(item);
    if (!paragraph)
        return writePicture(*section.GetPicture(item));
    if (paragraph->IsTable())
        return writeTable(*paragraph->AsTable());
    const TextRuns runs = paragraphRuns(section, item);
    const bool newPage = std::any_of(runs.begin(), runs.end(), [](const TextRun &run) { return run.text.contains(u'\f'); });
    const auto own = [&](double length) { return pixels(toTwips(length, paragraph->GetMeasureUnit())); };
    openParagraph(paragraph->GetAlignment());
    m_out << " style=\"margin-top:" << own(paragraph->GetSpaceBefore()) << "px;margin-bottom:" << own(paragraph->GetSpaceAfter()) << "px;margin-left:"
          << own(paragraph->GetLeftIndent()) << "px;margin-right:" << own(paragraph->GetRightIndent()) << "px;text-indent:"
          << own(paragraph->GetFirstIndent()) << (newPage ? "px;page-break-before:always\">" : "px\">");
    writeRuns(runs);
    m_out << "</p>\r\n";
}

void HtmlWriter::writeTable(const IRTFTable &table)
{
    const TableLayout layout(table);
    const TableLayout::Part whole = layout.whole();
    if (layout.rowCount() == 0 || whole.columns.empty())
        return;
    m_out << "<table border=0 cellspacing=0 cellpadding=4 style=\"border-collapse:collapse\">\r\n";
    for (int row = 0; row < layout.rowCount(); ++row) {
        const bool header = row < layout.headerRows();
        if (row == 0 && header)
            m_out << "<thead>\r\n";
        if (row == layout.headerRows())
            m_out << (row > 0 ? "</thead>\r\n<tbody>\r\n" : "<tbody>\r\n");
        m_out << "<tr>";
        for (const TableBox &box : layout.boxes(row, whole)) {
            if (!box.continued)
                writeBox(box, header ? "th" : "td", header);
        }
        m_out << "</tr>\r\n";
    }
    m_out << (layout.rowCount() > layout.headerRows() ? "</tbody>\r\n</table>\r\n" : "</thead>\r\n</table>\r\n");
}

void HtmlWriter::writeBox(const TableBox &box, const char *tag, bool header)
{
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
    const std::pair<const char *, int> sides[] = {
        {"border-left:", box.borders.left}, {";border-top:", box.borders.top}, {";border-right:", box.borders.right}, {";border-bottom:", box.borders.bottom}};
    for (const auto &[side, width] : sides) {
        if (width < 5)
            m_out << side << "none";
        else
            m_out << side << "solid windowtext " << (width + 5) / 10 << "px";
    }
    m_out << "\">";
    openParagraph(box.alignment);
    if (const int indent = pixels(box.indent) + box.level * 10)
        m_out << " style=\"margin-left:" << indent << "px\"";
    m_out << '>';
    if (box.runs.isEmpty())
        m_out << "&nbsp;";
    writeRuns(box.runs);
    m_out << "</" << tag << '>'; // after a closed paragraph LibreOffice adds an empty one
}

void HtmlWriter::writePicture(const IRTFPicture &picture)
{
    const PictureBox box(picture);
    if (box.png.isEmpty())
        return;
    openParagraph(picture.GetAlignment());
    m_out << "><img src=\"data:image/png;base64," << box.png.toBase64() << "\" width=" << pixels(box.width) << " height=" << pixels(box.height)
          << " alt=\"\"></p>\r\n";
}

void HtmlWriter::openParagraph(IRTFAlignment::Alignment alignment)
{
    m_out << (alignment == IRTFAlignment::Right ? "<p align=right" : alignment == IRTFAlignment::Centre ? "<p align=center" : "<p align=left");
}

void HtmlWriter::writeRuns(const TextRuns &runs)
{
    for (const TextRun &run : runs) {
        m_out << "<span style='font-size:" << run.font.size << ".0pt;font-family:\"" << pageText(QString(run.font.name).remove(u'\'').remove(u'"')) << '"';
        if (run.font.color)
            m_out << ";color:#" << colorDigits(run.font.color);
        m_out << "'>" << (run.font.underline ? "<u>" : "") << (run.font.italic ? "<i>" : "") << (run.font.bold ? "<b>" : "") << pageText(run.text, &run == runs.begin())
              << (run.font.bold ? "</b>" : "") << (run.font.italic ? "</i>" : "") << (run.font.underline ? "</u>" : "") << "</span>";
    }
}

} // namespace

void writeHtml(const IRTFExport &document, const Sink &sink)
{
    HtmlWriter(sink).write(document);
}
