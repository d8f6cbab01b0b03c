#include "DocxBody.h"

#include "Markup.h"
#include "PictureBox.h"

#include "documents/docmodel/Page.h"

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

QByteArray runProperties(const TextRun &run)
{
    Output out;
    const QByteArray font = escaped(run.font);
    out << "<w:rPr><w:rFonts w:ascii=\"" << font << "\" w:hAnsi=\"" << font << "\" w:cs=\"" << font << "\"/>";
    if (run.bold)
        out << "<w:b/>";
    if (run.italic)
        out << "<w:i/>";
    if (run.color)
        out << "<w:color w:val=\"" << colorDigits(run.color) << "\"/>";
    out << "<w:sz w:val=\"" << run.size * 2 << "\"/><w:szCs w:val=\"" << run.size * 2 << "\"/>";
    if (run.underline)
        out << "<w:u w:val=\"single\"/>";
    return (out << "</w:rPr>").bytes;
}

} // namespace

DocxBody::DocxBody(const IRTFExport &document, const QByteArray &sectionReferences, ExportProgress &progress)
    : m_document(document), m_sectionReferences(sectionReferences), m_unit(document.GetMeasureUnit()), m_progress(progress)
{
}

QByteArray DocxBody::write()
{
    findContents();
    m_out << "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\n"
             "<w:document xmlns:w=\"http://schemas.openxmlformats.org/wordprocessingml/2006/main\""
             " xmlns:r=\"http://schemas.openxmlformats.org/officeDocument/2006/relationships\""
             " xmlns:v=\"urn:schemas-microsoft-com:vml\" xmlns:o=\"urn:schemas-microsoft-com:office:office\"><w:body>";
    for (int section = 0; section < m_document.GetSectionCount(); ++section)
        writeSection(*m_document.GetSection(section), section + 1 == m_document.GetSectionCount());
    m_out << "</w:body></w:document>";
    return std::move(m_out.bytes);
}

void DocxBody::findContents()
{
    std::vector<Heading> headings;
    bool hasContents = false;
    for (int index = 0; index < m_document.GetSectionCount(); ++index) {
        const Ref<IRTFSection> section = m_document.GetSection(index);
        for (int item = 0; item < section->GetItemCount(); ++item) {
            const Ref<IRTFParagraph> paragraph = section->GetItem(item);
            if (!paragraph)
                continue;
            hasContents |= paragraph->GetContentsHere();
            if (!paragraph->GetInContents())
                continue;
            QString text;
            for (const TextRun &run : paragraphRuns(*section, item))
                text += run.text;
            headings.push_back({text.simplified(), "_Toc31459" + QByteArray::number(headings.size() + 1).rightJustified(4, '0')});
        }
    }
    if (hasContents)
        m_headings = std::move(headings);
}

void DocxBody::writeSection(const IRTFSection &section, bool last)
{
    m_progress.beginSection(section.GetCaption(), section.GetItemCount());
    bool afterPicture = false;
    for (int item = 0; item < section.GetItemCount(); ++item) {
        const Ref<IRTFPicture> picture = section.GetPicture(item);
        const Ref<IRTFParagraph> paragraph = section.GetItem(item);
        if (picture && afterPicture)
            m_out << "<w:p/>";
        afterPicture = bool(picture);
        if (picture)
            writePicture(*picture);
        else if (paragraph && paragraph->IsTable())
            writeTable(*paragraph->AsTable());
        else if (paragraph)
            writeParagraph(section, item);
        m_progress.itemWritten();
    }
    if (!last)
        m_out << "<w:p><w:pPr>";
    writePageSettings(section);
    if (!last)
        m_out << "</w:pPr></w:p>";
    m_progress.endSection();
}

void DocxBody::writePageSettings(const IRTFSection &section)
{
    const Page page{{}, section.GetLandscape()};
    const auto twips = [this](double length) { return toTwips(length, m_unit); };
    m_out << "<w:sectPr>" << m_sectionReferences << "<w:pgSz w:w=\"" << page.width() << "\" w:h=\"" << page.height() << '"';
    if (page.landscape)
        m_out << " w:orient=\"landscape\"";
    m_out << "/><w:pgMar w:top=\"" << twips(m_document.GetTopMargin()) << "\" w:right=\"" << twips(m_document.GetRightMargin())
          << "\" w:bottom=\"" << twips(m_document.GetBottomMargin()) << "\" w:left=\"" << twips(m_document.GetLeftMargin())
          << "\" w:header=\"709\" w:footer=\"709\" w:gutter=\"" << twips(m_document.GetGutter()) << "\"/></w:sectPr>";
}

void DocxBody::writeParagraph(const IRTFSection &section, int item)
{
    const Ref<IRTFParagraph> paragraph = section.GetItem(item);
    m_out << "<w:p><w:pPr>";
    if (paragraph->GetInContents())
        m_out << "<w:pStyle w:val=\"Heading1\"/>";
    if (paragraph->GetKeepNext())
        m_out << "<w:keepNext/>";
    if (paragraph->GetKeepLines())
        m_out << "<w:keepLines/>";
    m_out << "<w:spacing w:before=\"" << toTwips(paragraph->GetSpaceBefore(), m_unit) << "\" w:after=\""
          << toTwips(paragraph->GetSpaceAfter(), m_unit) << "\"/>";
    writeIndents(*paragraph);
    m_out << "<w:jc w:val=\"" << alignmentWord(paragraph->GetAlignment()) << "\"/></w:pPr>";
    const bool marked = paragraph->GetInContents() && m_nextHeading < m_headings.size();
    if (marked)
        m_out << "<w:bookmarkStart w:id=\"" << int(m_nextHeading + 1) << "\" w:name=\"" << m_headings[m_nextHeading].bookmark << "\"/>";
    writeRuns(paragraphRuns(section, item));
    if (marked)
        m_out << "<w:bookmarkEnd w:id=\"" << int(++m_nextHeading) << "\"/>";
    m_out << "</w:p>";
    if (paragraph->GetContentsHere())
        writeContents();
}

// A field whose page numbers Word fills in when the user asks it to.
void DocxBody::writeContents()
{
    static constexpr char begin[] = "<w:r><w:fldChar w:fldCharType=\"begin\"/></w:r>", separate[] = "<w:r><w:fldChar w:fldCharType=\"separate\"/></w:r>",
                          end[] = "<w:r><w:fldChar w:fldCharType=\"end\"/></w:r>";
    if (m_headings.empty())
        return;
    bool first = true;
    for (const Heading &heading : m_headings) {
        m_out << "<w:p><w:pPr><w:pStyle w:val=\"TOC1\"/><w:tabs><w:tab w:val=\"right\" w:leader=\"dot\" w:pos=\"9345\"/></w:tabs></w:pPr>";
        if (first)
            m_out << begin << "<w:r><w:instrText xml:space=\"preserve\">TOC \\o \"1-4\" \\h \\z \\u</w:instrText></w:r>" << separate;
        first = false;
        m_out << "<w:hyperlink w:anchor=\"" << heading.bookmark << "\" w:history=\"1\"><w:r><w:t xml:space=\"preserve\">" << escaped(heading.text)
              << "</w:t></w:r><w:r><w:tab/></w:r>" << begin << "<w:r><w:instrText xml:space=\"preserve\">PAGEREF " << heading.bookmark
              << " \\h</w:instrText></w:r>" << separate << "<w:r><w:t>.</w:t></w:r>" << end << "</w:hyperlink></w:p>";
    }
    m_out << "<w:p>" << end << "</w:p>";
}

void DocxBody::writeTable(const IRTFTable &table)
{
    const TableLayout layout(table);
    m_lineWidth = table.IsDataTable() ? 10 : 0;
    for (const TableLayout::Part &part : layout.parts()) {
        if (&part != &layout.parts().front()) {
            m_out << "<w:p><w:pPr><w:keepNext/><w:keepLines/>";
            if (part.onNewPage)
                m_out << "<w:pageBreakBefore/>";
            m_out << "<w:spacing w:before=\"600\"/><w:jc w:val=\"right\"/></w:pPr>";
            writeRuns({{.text = part.caption, .font = QStringLiteral("Arial"), .size = 10}});
            m_out << "</w:p>";
        }
        m_out << "<w:tbl><w:tblPr><w:tblW w:w=\"0\" w:type=\"auto\"/><w:tblInd w:w=\"" << 108 + toTwips(table.GetLeftIndent(), m_unit)
              << "\" w:type=\"dxa\"/><w:tblBorders>";
        for (const char *side : {"top", "left", "bottom", "right", "insideH", "insideV"}) {
            m_out << "<w:" << side;
            if (m_lineWidth)
                m_out << " w:val=\"single\" w:sz=\"4\" w:space=\"0\" w:color=\"auto\"/>";
            else
                m_out << " w:val=\"nil\"/>";
        }
        m_out << "</w:tblBorders><w:tblLayout w:type=\"fixed\"/><w:tblLook w:val=\"0000\"/></w:tblPr><w:tblGrid>";
        for (const TableLayout::Column &column : part.columns)
            m_out << "<w:gridCol w:w=\"" << column.width << "\"/>";
        m_out << "</w:tblGrid>";
        for (int row = 0; row < layout.rowCount(); ++row)
            writeRow(layout, part, row);
        m_out << "</w:tbl>";
    }
    m_out << "<w:p/>"; // else a next table would join this one
}

void DocxBody::writeRow(const TableLayout &layout, const TableLayout::Part &part, int row)
{
    m_out << "<w:tr><w:trPr><w:cantSplit/>";
    if (row < layout.headerRows())
        m_out << "<w:tblHeader/>";
    m_out << "</w:trPr>";
    for (const TableBox &box : layout.boxes(row, part))
        writeBox(box);
    m_out << "</w:tr>";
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
    if (box.continued || box.rows > 1)
        m_out << "<w:keepNext/>";
    m_out << "<w:keepLines/>";
    if (box.indentWithLevels())
        m_out << "<w:ind w:left=\"" << box.indentWithLevels() << "\"/>";
    m_out << "<w:jc w:val=\"" << alignmentWord(box.alignment) << "\"/></w:pPr>";
    writeRuns(box.runs);
    m_out << "</w:p></w:tc>";
}

void DocxBody::writeBorders(const Borders &borders)
{
    const std::pair<const char *, int> sides[] = {{"top", borders.top}, {"left", borders.left}, {"bottom", borders.bottom}, {"right", borders.right}};
    bool open = false;
    for (const auto &[side, width] : sides) {
        if (width == m_lineWidth)
            continue;
        if (!open)
            m_out << "<w:tcBorders>";
        open = true;
        m_out << "<w:" << side;
        if (width > 0)
            m_out << " w:val=\"single\" w:sz=\"" << std::max((width * 2 + 2) / 5, 2) << "\" w:space=\"0\" w:color=\"auto\"/>"; // eighths of a point
        else
            m_out << " w:val=\"nil\"/>";
    }
    if (open)
        m_out << "</w:tcBorders>";
}

void DocxBody::writePicture(const IRTFPicture &picture)
{
    const PictureBox box(picture);
    if (box.png.isEmpty())
        return;
    images.push_back(box.png);
    const auto points = [](int twips) { return QByteArray::number(twips / 20.0, 'f', 2) + "pt"; };
    m_out << "<w:p><w:pPr>";
    writeIndents(picture);
    m_out << "<w:jc w:val=\"" << alignmentWord(picture.GetAlignment()) << "\"/></w:pPr><w:r><w:pict><v:shape stroked=\"f\" style=\"width:" << points(box.width)
          << ";height:" << points(box.height) << "\"><v:imagedata r:id=\"Pict" << QByteArray::number(images.size()).rightJustified(2, '0')
          << "\" o:title=\"\"/></v:shape></w:pict></w:r></w:p>";
}

void DocxBody::writeIndents(const IRTFAlignment &object)
{
    const int left = toTwips(object.GetLeftIndent(), m_unit), right = toTwips(object.GetRightIndent(), m_unit);
    const int first = toTwips(object.GetFirstIndent(), m_unit);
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
        m_out << "<w:r>" << runProperties(run);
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
