#include "DocxBody.h"

#include "Markup.h"

#include "documents/docmodel/DocumentItems.h"
#include "documents/docmodel/Page.h"

#include <algorithm>

using Alignment = IRTFAlignment::Alignment;

namespace {

const char *alignmentWord(Alignment alignment)
{
    switch (alignment) {
    case IRTFAlignment::Right: return "right";
    case IRTFAlignment::Justified: return "both";
    case IRTFAlignment::Centre: return "center";
    default: return "left";
    }
}

QByteArray runProperties(const TextFont &font)
{
    Output out;
    const QByteArray name = escaped(font.name);
    out << "<w:rPr><w:rFonts w:ascii=\"" << name << "\" w:hAnsi=\"" << name << "\" w:cs=\"" << name << "\"/>";
    if (font.bold)
        out << "<w:b/>";
    if (font.italic)
        out << "<w:i/>";
    if (font.color)
        out << "<w:color w:val=\"" << colorDigits(font.color) << "\"/>";
    out << "<w:sz w:val=\"" << font.size * 2 << "\"/><w:szCs w:val=\"" << font.size * 2 << "\"/>";
    if (font.underline)
        out << "<w:u w:val=\"single\"/>";
    return (out << "</w:rPr>").bytes;
}

} // namespace

QByteArray DocxBody::pictureId(std::size_t number)
{
    return "Pict" + QByteArray::number(number).rightJustified(2, '0');
}

DocxBody::DocxBody(const IRTFExport &document, const std::vector<PictureBox> &pictures,
    const QByteArray &sectionReferences, ExportProgress &progress, const Sink &sink) :
    m_document(document),
    m_sectionReferences(sectionReferences),
    m_unit(document.GetMeasureUnit()),
    m_progress(progress),
    m_pictures(pictures),
    m_out(sink)
{
    findContents();
    m_out << "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\n"
             "<w:document xmlns:w=\"http://schemas.openxmlformats.org/wordprocessingml/2006/main\""
             " xmlns:r=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships\""
             " xmlns:v=\"urn:schemas-microsoft-com:vml\" xmlns:o=\"urn:schemas-microsoft-com:office:office\"><w:body>";
}

void DocxBody::write()
{
    const int sections = m_document.GetSectionCount();
    for (int section = 0; section < sections; ++section)
        writeSection(*m_document.GetSection(section), section + 1 == sections);
    m_out << "</w:body></w:document>";
    m_out.finish();
}

// The last section's page settings stand in the body, those of the others in their last paragraph.
void DocxBody::writeSection(const IRTFSection &section, bool last)
{
    m_progress.beginSection(section.GetCaption(), section.GetItemCount());
    for (int item = 0; item < section.GetItemCount(); ++item) {
        writeItem(section, item);
        m_progress.itemWritten();
    }
    // Word wants a paragraph at the end. This one is too low to begin a page of its own.
    m_out << "<w:p><w:pPr><w:spacing w:line=\"20\" w:lineRule=\"exact\"/>";
    if (last) {
        m_out << "</w:pPr></w:p><!-- Задание параметров страницы документа -->";
        writePageSettings(section);
    } else {
        m_out << "<!-- Задание параметров страницы секции (описатель) -->";
        writePageSettings(section);
        m_out << "</w:pPr></w:p>";
    }
    m_progress.endSection();
}

void DocxBody::findContents()
{
    if (!hasContents(m_document))
        return;
    forEachItem(m_document, [&](const IRTFSection &section, int item) {
        const Ref<IRTFParagraph> paragraph = section.GetItem(item);
        if (!paragraph || !paragraph->GetInContents())
            return;
        const QByteArray number = QByteArray::number(m_headings.size() + 1).rightJustified(4, '0');
        m_headings.push_back({wholeText(*paragraph).simplified(), "_Toc31459" + number});
    });
}

void DocxBody::writeItem(const IRTFSection &section, int item)
{
    const Ref<IRTFParagraph> paragraph = section.GetItem(item);
    if (!paragraph)
        return writePicture(*section.GetPicture(item), item > 0 && section.GetPicture(item - 1));
    if (!paragraph->IsTable())
        return writeParagraph(*paragraph);
    writeTable(*paragraph->AsTable());
    if (item + 1 < section.GetItemCount())
        m_out << "<w:p><w:pPr><w:keepNext/></w:pPr></w:p>"; // else a next table would join this one
}

void DocxBody::writePageSettings(const IRTFSection &section)
{
    const Page page{{}, section.GetLandscape()};
    const auto twips = [this](double length) { return toTwips(length, m_unit); };
    m_out << "<w:sectPr>" << m_sectionReferences << "<w:pgSz w:w=\"" << page.width() << "\" w:h=\"" << page.height()
          << '"';
    if (page.landscape)
        m_out << " w:orient=\"landscape\"";
    m_out << "/><w:pgMar w:top=\"" << twips(m_document.GetTopMargin()) << "\" w:right=\""
          << twips(m_document.GetRightMargin()) << "\" w:bottom=\"" << twips(m_document.GetBottomMargin())
          << "\" w:left=\"" << twips(m_document.GetLeftMargin()) << "\" w:header=\"709\" w:footer=\"709\" w:gutter=\""
          << twips(m_document.GetGutter()) << "\"/></w:sectPr>";
}

void DocxBody::writeParagraph(const IRTFParagraph &paragraph)
{
    m_out << "<w:p><w:pPr>";
    if (paragraph.GetInContents())
        m_out << "<w:pStyle w:val=\"Heading1\"/>";
    if (paragraph.GetKeepNext())
        m_out << "<w:keepNext/>";
    if (paragraph.GetKeepLines())
        m_out << "<w:keepLines/>";
    writeSpacing(toTwips(paragraph.GetSpaceBefore(), m_unit), toTwips(paragraph.GetSpaceAfter(), m_unit));
    writeIndents(paragraph);
    m_out << "<w:jc w:val=\"" << alignmentWord(paragraph.GetAlignment()) << "\"/></w:pPr>";
    const bool marked = paragraph.GetInContents() && m_nextHeading < m_headings.size();
    if (marked)
        m_out << "<w:bookmarkStart w:id=\"" << int(m_nextHeading + 1) << "\" w:name=\""
              << m_headings[m_nextHeading].bookmark << "\"/>";
    writeRuns(runsOf(paragraph));
    if (marked)
        m_out << "<w:bookmarkEnd w:id=\"" << int(++m_nextHeading) << "\"/>";
    m_out << "</w:p>";
    if (paragraph.GetContentsHere())
        writeContents();
}

// A field whose page numbers Word fills in when the user asks it to.
void DocxBody::writeContents()
{
    static constexpr char begin[] = "<w:r><w:fldChar w:fldCharType=\"begin\"/></w:r>",
                          separate[] = "<w:r><w:fldChar w:fldCharType=\"separate\"/></w:r>",
                          end[] = "<w:r><w:fldChar w:fldCharType=\"end\"/></w:r>";
    if (m_headings.empty())
        return;
    bool first = true;
    for (const Heading &heading : m_headings) {
        m_out << "<w:p><w:pPr><w:pStyle w:val=\"TOC1\"/><w:tabs><w:tab w:val=\"right\" w:leader=\"dot\" "
                 "w:pos=\"9345\"/></w:tabs></w:pPr>";
        if (first)
            m_out << begin << "<w:r><w:instrText xml:space=\"preserve\">TOC \\o \"1-4\" \\h \\z \\u</w:instrText></w:r>"
                  << separate;
        first = false;
        m_out << "<w:hyperlink w:anchor=\"" << heading.bookmark
              << "\" w:history=\"1\"><w:r><w:t xml:space=\"preserve\">" << escaped(heading.text)
              << "</w:t></w:r><w:r><w:tab/></w:r>" << begin << "<w:r><w:instrText xml:space=\"preserve\">PAGEREF "
              << heading.bookmark << " \\h</w:instrText></w:r>" << separate << "<w:r><w:t>.</w:t></w:r>" << end
              << "</w:hyperlink></w:p>";
    }
    m_out << "<w:p>" << end << "</w:p>";
}

void DocxBody::writeTable(const IRTFTable &table)
{
    const TableLayout layout(table);
    if (layout.isEmpty())
        return;
    m_lineWidth = table.IsDataTable() ? 10 : 0;
    for (const TableLayout::Part &part : layout.parts()) {
        if (&part != &layout.parts().front())
            writeContinuation(part);
        writePart(layout, part, toTwips(table.GetLeftIndent(), m_unit));
    }
}

void DocxBody::writeContinuation(const TableLayout::Part &part)
{
    m_out << "<w:p><w:pPr><w:keepNext/><w:keepLines/>" << (part.onNewPage ? "<w:pageBreakBefore/>" : "")
          << "<w:spacing w:before=\"600\"/><w:jc w:val=\"right\"/></w:pPr>";
    writeRuns({{part.caption, {.name = QStringLiteral("Arial"), .size = 10}}});
    m_out << "</w:p>";
}

void DocxBody::writePart(const TableLayout &layout, const TableLayout::Part &part, int indent)
{
    m_out << "<w:tbl><w:tblPr><w:tblW w:w=\"0\" w:type=\"auto\"/><w:tblInd w:w=\"" << 108 + indent
          << "\" w:type=\"dxa\"/><w:tblBorders>";
    for (const char *side : {"top", "left", "bottom", "right", "insideH", "insideV"})
        writeBorder(side, m_lineWidth);
    m_out << "</w:tblBorders><w:tblLayout w:type=\"fixed\"/><w:tblCellMar><w:left w:w=\"108\" w:type=\"dxa\"/>"
             "<w:right w:w=\"108\" w:type=\"dxa\"/></w:tblCellMar><w:tblLook w:val=\"0000\"/></w:tblPr><w:tblGrid>";
    for (const TableLayout::Column &column : part.columns)
        m_out << "<w:gridCol w:w=\"" << column.width << "\"/>";
    m_out << "</w:tblGrid>";
    for (int row = 0; row < layout.rowCount(); ++row) {
        const std::vector<TableBox> boxes = layout.boxes(row, part);
        if (boxes.empty())
            continue;
        m_out << "<w:tr><w:trPr><w:cantSplit/>" << (row < layout.headerRows() ? "<w:tblHeader/>" : "") << "</w:trPr>";
        for (const TableBox &box : boxes)
            writeBox(box);
        m_out << "</w:tr>";
    }
    m_out << "</w:tbl>";
}

void DocxBody::writeBox(const TableBox &box)
{
    m_out << "<w:tc><w:tcPr><w:tcW w:w=\"" << box.width << "\" w:type=\"dxa\"/>";
    if (box.columns > 1)
        m_out << "<w:gridSpan w:val=\"" << box.columns << "\"/>";
    if (box.continued)
        m_out << "<w:vMerge/>";
    else if (box.rows > 1)
        m_out << "<w:vMerge w:val=\"restart\"/>";
    writeBorders(box.borders);
    if (box.shading)
        m_out << "<w:shd w:val=\"clear\" w:color=\"auto\" w:fill=\"" << colorDigits(box.shading) << "\"/>";
    if (box.verticalText)
        m_out << "<w:textDirection w:val=\"btLr\"/>";
    if (box.vAlign != IRTFCell::Top)
        m_out << "<w:vAlign w:val=\"" << (box.vAlign == IRTFCell::Bottom ? "bottom" : "center") << "\"/>";
    m_out << "</w:tcPr><w:p><w:pPr>";
    if (box.keepNext || box.continued || box.rows > 1)
        m_out << "<w:keepNext/>";
    m_out << "<w:keepLines/>";
    writeSpacing(box.spaceBefore, box.spaceAfter);
    writeIndents(box.indentWithLevels(), box.rightIndent, box.firstIndent);
    m_out << "<w:jc w:val=\"" << alignmentWord(box.alignment) << "\"/>";
    if (box.runs.isEmpty())
        m_out << "<w:rPr><w:sz w:val=\"" << box.fontSize * 2 << "\"/></w:rPr>";
    m_out << "</w:pPr>";
    writeRuns(box.runs);
    m_out << "</w:p></w:tc>";
}

void DocxBody::writeBorders(const Borders &borders)
{
    const std::pair<const char *, int> sides[] = {
        {"top", borders.top}, {"left", borders.left}, {"bottom", borders.bottom}, {"right", borders.right}};
    const auto isOwn = [this](const auto &side) { return side.second != m_lineWidth; };
    if (std::none_of(std::begin(sides), std::end(sides), isOwn))
        return;
    m_out << "<w:tcBorders>";
    for (const auto &side : sides) {
        if (isOwn(side))
            writeBorder(side.first, side.second);
    }
    m_out << "</w:tcBorders>";
}

void DocxBody::writeBorder(const char *side, int width)
{
    m_out << "<w:" << side;
    if (width > 0)
        m_out << " w:val=\"single\" w:sz=\"" << std::max((width * 2 + 2) / 5, 2)
              << "\" w:space=\"0\" w:color=\"auto\"/>"; // eighths of a point
    else
        m_out << " w:val=\"nil\"/>";
}

void DocxBody::writePicture(const IRTFPicture &picture, bool afterPicture)
{
    const PictureBox &box = m_pictures[m_nextPicture++];
    if (box.png.isEmpty())
        return;
    const auto points = [](int twips) { return QByteArray::number(twips / 20.0, 'f', 2) + "pt"; };
    const QByteArray id = pictureId(m_nextPicture);
    m_out << (afterPicture ? "<w:p/>" : "") << "<!-- Picture ID = " << id << " --><w:p><w:pPr>";
    writeIndents(picture);
    m_out << "<w:jc w:val=\"" << alignmentWord(picture.GetAlignment())
          << "\"/></w:pPr><w:r><w:pict><v:shape stroked=\"f\" style=\"width:" << points(box.width)
          << ";height:" << points(box.height) << "\"><v:imagedata r:id=\"" << id
          << "\" o:title=\"\"/></v:shape></w:pict></w:r></w:p>";
}

// Where it is 0 the style's spacing holds.
void DocxBody::writeSpacing(int before, int after)
{
    if (before <= 0 && after <= 0)
        return;
    m_out << "<w:spacing";
    if (before > 0)
        m_out << " w:before=\"" << before << '"';
    if (after > 0)
        m_out << " w:after=\"" << after << '"';
    m_out << "/>";
}

void DocxBody::writeIndents(const IRTFAlignment &object)
{
    writeIndents(toTwips(object.GetLeftIndent(), m_unit), toTwips(object.GetRightIndent(), m_unit),
        toTwips(object.GetFirstIndent(), m_unit));
}

void DocxBody::writeIndents(int left, int right, int first)
{
    if (!left && !right && !first)
        return;
    m_out << "<w:ind w:left=\"" << left << "\" w:right=\"" << right << '"';
    if (first > 0)
        m_out << " w:firstLine=\"" << first << '"';
    else if (first < 0)
        m_out << " w:hanging=\"" << -first << '"';
    m_out << "/>";
}

void DocxBody::writeRuns(const TextRuns &runs)
{
    for (const TextRun &run : runs) {
        if (run.font != m_font || m_runProperties.isEmpty()) { // most runs look like the one before
            m_font = run.font;
            m_runProperties = runProperties(run.font);
        }
        m_out << "<w:r>" << m_runProperties;
        writeText(run.text);
        m_out << "</w:r>";
    }
}

void DocxBody::writeText(const QString &text)
{
    qsizetype begin = 0;
    for (qsizetype at = 0; at <= text.size(); ++at) {
        const QChar character = at < text.size() ? text[at] : QChar(u'\n');
        if (character >= u' ')
            continue;
        if (at > begin)
            m_out << "<w:t xml:space=\"preserve\">" << escaped(text.sliced(begin, at - begin)) << "</w:t>";
        begin = at + 1;
        if (at == text.size())
            break;
        if (character == u'\t')
            m_out << "<w:tab/>";
        else if (character == u'\f')
            m_out << "<w:br w:type=\"page\"/>";
        else
            m_out << "<w:br/>";
    }
}
