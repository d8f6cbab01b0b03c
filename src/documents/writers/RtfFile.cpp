#include "RtfFile.h"

#include "OldRtfFile.h"

#include "documents/docmodel/Page.h"

namespace {

void writePageHeader(Output &out, const IRTFExport &document, RtfTables &tables)
{
    const QString caption = document.GetCaption().trimmed();
    if (document.GetShowHeader() && !caption.isEmpty()) {
        out << "{\\header \\pard\\plain \\qr \\li0\\ri0\\widctlpar\\faauto\\adjustright\\rin0\\lin0\\itap0 "
               "\\fs16\\i\\b\\lang1049\\langfe1049\\cgrid\\langnp1049\\langfenp1049";
        if (document.GetColorOutput())
            out << "\\cf" << tables.color(document.GetHeaderColor());
        out << " {" << rtfText(caption) << "}{\\par }}\r\n";
    }
    if (document.GetShowFooter())
        out << "{\\footer \\pard\\plain \\qc \\li0\\ri0\\widctlpar\\tqc\\tx4677\\tqr\\tx9355\\aspalpha\\aspnum\\faauto\\adjustright\\rin0\\lin0\\itap0 "
               "\\fs20\\lang1049\\langfe1049\\cgrid\\langnp1049\\langfenp1049{- }{\\field {\\*\\fldinst { PAGE }}{\\fldrslt }}{ -}{\\par }}\r\n";
}

void writeProperties(Output &out, const IRTFExport &document)
{
    const Page page{{}, document.GetLandscape()};
    const auto twips = [&](double length) { return toTwips(length, document.GetMeasureUnit()); };
    out << "\\paperw" << page.width() << "\\paperh" << page.height() << "\\margl" << twips(document.GetLeftMargin()) << "\\margr"
        << twips(document.GetRightMargin()) << "\\margt" << twips(document.GetTopMargin()) << "\\margb" << twips(document.GetBottomMargin()) << "\\gutter"
        << twips(document.GetGutter())
        << "\\deftab567\\widowctrl\\ftnbj\\aenddoc\\noxlattoyen\\expshrtn\\noultrlspc\\dntblnsbdb\\nospaceforul\\formshade\\horzdoc"
           "\\dgmargin\\dghspace180\\dgvspace180\\dghorigin1701\\dgvorigin1984\\dghshow1\\dgvshow1\\jexpand\\viewkind"
        << document.GetViewKind() << "\\viewscale100\\pgbrdrhead\\pgbrdrfoot\\fet0 \\hyphauto1 \r\n";
}

const char listLevels[] =
    "{\\*\\pnseclvl1\\pnucrm\\pnstart1\\pnindent720\\pnhang{\\pntxta .}}\r\n"
    "{\\*\\pnseclvl2\\pnucltr\\pnstart1\\pnindent720\\pnhang{\\pntxta .}}\r\n"
    "{\\*\\pnseclvl3\\pndec\\pnstart1\\pnindent720\\pnhang{\\pntxta .}}\r\n"
    "{\\*\\pnseclvl4\\pnlcltr\\pnstart1\\pnindent720\\pnhang{\\pntxta )}}\r\n"
    "{\\*\\pnseclvl5\\pndec\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n"
    "{\\*\\pnseclvl6\\pnlcltr\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n"
    "{\\*\\pnseclvl7\\pnlcrm\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n"
    "{\\*\\pnseclvl8\\pnlcltr\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n"
    "{\\*\\pnseclvl9\\pnlcrm\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n";

} // namespace

QByteArray rtfFile(const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress)
{
    RtfTables tables;
    tables.font(document.GetFontName());
    tables.color(document.GetHeaderColor());
    QByteArray body = RtfBody(document, tables, link, progress).write();

    Output rest, head;
    writePageHeader(rest, document, tables);
    writeProperties(rest, document);
    head << "{\\rtf1\\ansi\\ansicpg1251\\uc1 \\deff0\\deflang1049\\deflangfe1049\r\n{\\fonttbl" << tables.newFonts() << "}\r\n{\\colortbl ;"
         << tables.newColors() << "}\r\n" << rest.bytes << listLevels;
    return body.prepend(head.bytes).append("}\r\n");
}

std::optional<QByteArray> rtfAppended(const QByteArray &file, const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress)
{
    const OldRtfFile old(file);
    if (!old.isValid())
        return std::nullopt;
    RtfTables tables(old.fonts, old.colors);
    const QByteArray body = RtfBody(document, tables, link, progress).write();

    QByteArray result = file.first(old.end) + "\\sect \r\n" + body + "}\r\n";
    const QByteArray fonts = tables.newFonts(), colors = tables.newColors();
    if (old.colorsEnd > old.fontsEnd) { // the later place first: the other one stays where it is
        result.insert(old.colorsEnd, colors);
        return result.insert(old.fontsEnd, fonts);
    }
    result.insert(old.fontsEnd, old.colorsEnd >= 0 ? fonts : fonts + "}{\\colortbl ;" + colors);
    return old.colorsEnd >= 0 ? result.insert(old.colorsEnd, colors) : result;
}
