#include "RtfBody.h"

#include "PictureBox.h"

#include "documents/docmodel/Page.h"

namespace {

const char *rtfAlignment(IRTFAlignment::Alignment alignment)
{
    switch (alignment) {
    case IRTFAlignment::Right: return "\\qr ";
    case IRTFAlignment::Justified: return "\\qj ";
    case IRTFAlignment::Centre: return "\\qc ";
    default: return "\\ql ";
    }
}

} // namespace

RtfBody::RtfBody(const IRTFExport &document, RtfTables &tables, Link link, ExportProgress &progress, Output &out) :
    m_document(document),
    m_tables(tables),
    m_link(std::move(link)),
    m_unit(document.GetMeasureUnit()),
    m_colors(document.GetColorOutput()),
    m_progress(progress),
    m_out(out)
{
}

void RtfBody::write()
{
    for (int section = 0; section < m_document.GetSectionCount(); ++section)
        writeSection(*m_document.GetSection(section), section + 1 == m_document.GetSectionCount());
}

void RtfBody::writeSection(const IRTFSection &section, bool last)
{
    m_progress.beginSection(section.GetCaption(), section.GetItemCount());
    const Page page{{}, section.GetLandscape()};
    m_out << "\\sectd \r\n"
          << (page.landscape ? "\\lndscpsxn \r\n" : "") << "\\pgwsxn" << page.width() << " \r\n\\pghsxn"
          << page.height()
          << " \r\n\\psz9 \r\n\\linex0 \r\n\\headery709 \r\n\\footery709 \r\n\\lines708 \r\n\\endnhere "
             "\\sectlinegrid360 \r\n\\sectdefaultcl \r\n";
    constexpr char low[] = "\\pard\\plain \\sl-20\\slmult0 "; // a paragraph that never begins a page of its own
    const int items = section.GetItemCount();
    if (items > 0 && section.GetItem(0) && section.GetItem(0)->IsTable())
        m_out << low << "\\par \r\n"; // LibreOffice misses the new page when it begins with a table
    for (int item = 0; item < items; ++item) {
        const Ref<IRTFParagraph> paragraph = section.GetItem(item);
        if (!paragraph)
            writePicture(*section.GetPicture(item));
        else if (!paragraph->IsTable())
            writeParagraph(section, item);
        else {
            writeTable(*paragraph->AsTable());
            if (item + 1 < items)
                m_out << "{\\pard\\plain \\fs22 \\par }\r\n"; // else a next table would join this one
        }
        m_progress.itemWritten();
    }
    m_out << low << (last ? "\\par \r\n" : "\\sect \r\n");
    m_progress.endSection();
}

void RtfBody::writeParagraph(const IRTFSection &section, int item)
{
    const Ref<IRTFParagraph> paragraph = section.GetItem(item);
    const TextFont own = fontOf(*paragraph);
    const int before = toTwips(paragraph->GetSpaceBefore(), m_unit),
              after = toTwips(paragraph->GetSpaceAfter(), m_unit);
    m_out << "\\pard\\plain " << rtfAlignment(paragraph->GetAlignment());
    writeIndents(*paragraph);
    m_out << "\\faauto " << (paragraph->GetKeepLines() ? "\\keep " : "")
          << (paragraph->GetKeepNext() ? "\\keepn " : "");
    writeFont(own);
    if (before > 0)
        m_out << "\\sb" << before << ' ';
    if (after > 0)
        m_out << "\\sa" << after << ' ';
    m_out << "\\cgrid {";
    for (const TextRun &run : paragraphRuns(section, item)) {
        writeFont(run.font, &own);
        m_out << rtfText(run.text);
        writeFont(own, &run.font);
    }
    m_out << "\\par }\r\n";
}

void RtfBody::writeTable(const IRTFTable &table)
{
    const TableLayout layout(table);
    const int left = toTwips(table.GetLeftIndent(), m_unit);
    for (const TableLayout::Part &part : layout.parts()) {
        if (&part != &layout.parts().front()) {
            m_out << "\r\n{\\pard \\plain \\qr \\li0 \\ri0 \\fi0 \\sb600 \\faauto \\keepn"
                  << (part.onNewPage ? "\\pagebb " : " ");
            writeFont({.name = QStringLiteral("Arial"), .size = 10});
            m_out << "\\cgrid " << rtfText(part.caption) << "\\par }\r\n";
        }
        for (int row = 0; row < layout.rowCount(); ++row)
            writeRow(layout, part, row, left, !table.IsDataTable());
    }
}

void RtfBody::writeRow(const TableLayout &layout, const TableLayout::Part &part, int row, int left, bool plain)
{
    const bool header = row < layout.headerRows();
    const std::vector<TableBox> boxes = layout.boxes(row, part);
    if (boxes.empty())
        return;
    m_out << "{\\trowd \\trgaph108 \\trleft" << left << " \\trkeep " << (header ? "\\trhdr " : "") << "\r\n";
    if (!plain) {
        for (const char side : {'t', 'l', 'b', 'r', 'h', 'v'})
            m_out << "\\trbrdr" << side << " \\brdrs \\brdrw10 \r\n";
    }
    int right = left;
    for (const TableBox &box : boxes)
        writeBoxLook(box, right += box.width);
    for (const TableBox &box : boxes) {
        m_out << "\\pard \\plain \\intbl " << rtfAlignment(box.alignment) << "\\li" << box.indentWithLevels()
              << " \\keep " << (header || box.keepNext ? "\\keepn " : "") << (plain ? "\\hyphpar0 " : "") << '{';
        if (box.runs.isEmpty())
            m_out << "\\fs" << box.fontSize * 2 << ' ';
        for (const TextRun &run : box.runs) {
            writeFont(run.font);
            m_out << rtfText(run.text);
        }
        m_out << "\\cell }\r\n";
    }
    m_out << "\\row}\r\n";
}

void RtfBody::writeBoxLook(const TableBox &box, int right)
{
    if (box.continued)
        m_out << "\\clvmrg ";
    else if (box.rows > 1)
        m_out << "\\clvmgf ";
    m_out << (box.vAlign == IRTFCell::Top    ? "\\clvertalt"
            : box.vAlign == IRTFCell::Bottom ? "\\clvertalb"
                                             : "\\clvertalc");
    const std::pair<const char *, int> sides[] = {{"\\clbrdrt", box.borders.top}, {"\\clbrdrl", box.borders.left},
        {"\\clbrdrb", box.borders.bottom}, {"\\clbrdrr", box.borders.right}};
    for (const auto &[side, width] : sides) {
        if (width > 0)
            m_out << side << "\\brdrs\\brdrw" << width;
        else
            m_out << side << "\\brdrnone";
    }
    if (box.shading)
        m_out << "\\clcbpat" << m_tables.color(box.shading);
    m_out << (box.verticalText ? "\\cltxbtlr" : "\\cltxlrtb") << "\\cellx" << right << "\r\n";
}

void RtfBody::writePicture(const IRTFPicture &picture)
{
    const PictureBox box(picture);
    if (box.png.isEmpty())
        return;
    m_out << "{\\pard \\plain " << rtfAlignment(picture.GetAlignment());
    writeIndents(picture);
    m_out << "\\widctlpar ";
    const bool linked = picture.GetLinkMode() == IRTFPicture::Linked;
    if (linked)
        m_out << "{\\field \\fldedit {\\*\\fldinst { INCLUDEPICTURE \"" << rtfText(m_link(box.png))
              << "\" \\\\* MERGEFORMAT \\\\d }}{\\fldrslt ";
    m_out << "{\\*\\shppict {\\pict \\picscalex100 \\picscaley100 \\picwgoal" << box.width << " \\pichgoal"
          << box.height << " \\pngblip\r\n"
          << box.png.toHex() << "}}" << (linked ? "}}" : "") << "\\par }\r\n";
}

void RtfBody::writeIndents(const IRTFAlignment &object)
{
    m_out << "\\li" << toTwips(object.GetLeftIndent(), m_unit) << "\\ri" << toTwips(object.GetRightIndent(), m_unit)
          << "\\fi" << toTwips(object.GetFirstIndent(), m_unit);
}

void RtfBody::writeFont(const TextFont &font, const TextFont *present)
{
    if (!present || font.name != present->name)
        m_out << "\\f" << m_tables.font(font.name) << ' ';
    if (!present || font.bold != present->bold)
        m_out << (font.bold ? "\\b " : "\\b0 ");
    if (!present || font.italic != present->italic)
        m_out << (font.italic ? "\\i " : "\\i0 ");
    if (!present || font.underline != present->underline)
        m_out << (font.underline ? "\\ul " : "\\ul0 ");
    if (!present || font.size != present->size)
        m_out << "\\fs" << font.size * 2 << ' ';
    if (m_colors && font.color != (present ? present->color : 0))
        m_out << "\\cf" << m_tables.color(font.color) << ' ';
}
