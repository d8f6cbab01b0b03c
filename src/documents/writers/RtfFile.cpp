#include "RtfFile.h"

#include "LinkedPictures.h"
#include "OldRtfFile.h"
#include "TargetFile.h"

#include "base/files/SafeFile.h"
#include "documents/ERTFException.h"
#include "documents/docmodel/Page.h"

#include <QFile>

#include <map>

namespace {

void writePageHeader(Output &out, const IRTFExport &document, RtfTables &tables)
{
    const QString caption = document.GetCaption().simplified();
    if (document.GetShowHeader() && !caption.isEmpty()) {
        out << "{\\header \\pard\\plain \\qr \\li0\\ri0\\widctlpar\\faauto\\adjustright\\rin0\\lin0\\itap0 "
               "\\fs16\\i\\b\\lang1049\\langfe1049\\cgrid\\langnp1049\\langfenp1049";
        if (document.GetColorOutput())
            out << "\\cf" << tables.color(document.GetHeaderColor());
        out << " {" << rtfText(caption) << "}{\\par }}\r\n";
    }
    if (document.GetShowFooter())
        out << R"({\footer \pard\plain \qc \li0\ri0\widctlpar\tqc\tx4677\tqr\tx9355\aspalpha\aspnum\faauto)"
               R"(\adjustright\rin0\lin0\itap0 \fs20\lang1049\langfe1049\cgrid\langnp1049\langfenp1049)"
               R"({- }{\field {\*\fldinst { PAGE }}{\fldrslt }}{ -}{\par }})"
               "\r\n";
}

void writeProperties(Output &out, const IRTFExport &document)
{
    const Page page{{}, document.GetLandscape()};
    const auto twips = [&](double length) { return toTwips(length, document.GetMeasureUnit()); };
    out << "\\paperw" << page.width() << "\\paperh" << page.height() << "\\margl" << twips(document.GetLeftMargin())
        << "\\margr" << twips(document.GetRightMargin()) << "\\margt" << twips(document.GetTopMargin()) << "\\margb"
        << twips(document.GetBottomMargin()) << "\\gutter" << twips(document.GetGutter())
        << R"(\deftab567\widowctrl\ftnbj\aenddoc\noxlattoyen\expshrtn\noultrlspc\dntblnsbdb\nospaceforul\formshade)"
           R"(\horzdoc\dgmargin\dghspace180\dgvspace180\dghorigin1701\dgvorigin1984\dghshow1\dgvshow1\jexpand\viewkind)"
        << document.GetViewKind() << "\\viewscale100\\pgbrdrhead\\pgbrdrfoot\\fet0 \\hyphauto1 \r\n";
}

const char listLevels[] = "{\\*\\pnseclvl1\\pnucrm\\pnstart1\\pnindent720\\pnhang{\\pntxta .}}\r\n"
                          "{\\*\\pnseclvl2\\pnucltr\\pnstart1\\pnindent720\\pnhang{\\pntxta .}}\r\n"
                          "{\\*\\pnseclvl3\\pndec\\pnstart1\\pnindent720\\pnhang{\\pntxta .}}\r\n"
                          "{\\*\\pnseclvl4\\pnlcltr\\pnstart1\\pnindent720\\pnhang{\\pntxta )}}\r\n"
                          "{\\*\\pnseclvl5\\pndec\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n"
                          "{\\*\\pnseclvl6\\pnlcltr\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n"
                          "{\\*\\pnseclvl7\\pnlcrm\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n"
                          "{\\*\\pnseclvl8\\pnlcltr\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n"
                          "{\\*\\pnseclvl9\\pnlcrm\\pnstart1\\pnindent720\\pnhang{\\pntxtb (}{\\pntxta )}}\r\n";

} // namespace

void writeRtf(const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress, const Sink &sink)
{
    RtfTables tables;
    tables.font(document.GetFontName());
    tables.color(document.GetHeaderColor());
    tables.addAll(document);
    Output out(sink);
    out << "{\\rtf1\\ansi\\ansicpg1251\\uc1 \\deff0\\deflang1049\\deflangfe1049\r\n{\\fonttbl" << tables.newFonts()
        << "}\r\n{\\colortbl ;" << tables.newColors() << "}\r\n";
    writePageHeader(out, document, tables);
    writeProperties(out, document);
    out << listLevels;
    RtfBody(document, tables, link, progress, out).write();
    out << "}\r\n";
    out.finish();
}

bool appendRtf(const QByteArray &file, const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress,
    const Sink &sink)
{
    const OldRtfFile old(file);
    if (!old.isValid())
        return false;
    RtfTables tables(old.fonts, old.colors);
    tables.addAll(document);
    // The old tables get the new entries; a table that is missing is put in whole.
    std::map<qsizetype, QByteArray> additions;
    const qsizetype behindFonts = old.fontsEnd >= 0 ? old.fontsEnd + 1 : old.signatureEnd;
    if (old.fontsEnd >= 0)
        additions[old.fontsEnd] = tables.newFonts();
    else
        additions[behindFonts] = "{\\fonttbl" + tables.newFonts() + '}';
    if (old.colorsEnd >= 0)
        additions[old.colorsEnd] = tables.newColors();
    else
        additions[behindFonts] += "{\\colortbl ;" + tables.newColors() + '}';

    Output out(sink);
    qsizetype copied = 0;
    for (const auto &[place, text] : additions) {
        out << file.sliced(copied, place - copied) << text;
        copied = place;
    }
    out << file.sliced(copied, old.end - copied) << "\\sect \\uc1 \r\n";
    RtfBody(document, tables, link, progress, out).write();
    out << "}\r\n";
    out.finish();
    return true;
}

void saveRtf(const QString &file, bool append, const IRTFExport &document, ExportProgress &progress)
{
    if (append && !QFile::exists(file))
        throw ERTFException(QStringLiteral("Отсутствует входной файл"));
    const QByteArray old = QFile::exists(file) ? SafeFile::read(file) : QByteArray();
    LinkedPictures pictures(file);
    const RtfBody::Link link = [&](const QByteArray &png) { return pictures.add(png); };
    replaceDocument(file, [&](const Sink &sink) {
        if (!append)
            writeRtf(document, link, progress, sink);
        else if (!appendRtf(old, document, link, progress, sink))
            throw ERTFException(QStringLiteral("Файл \"%1\" имеет неправильный формат. Дозапись невозможна").arg(file));
    });
    pictures.keep(append ? QByteArray() : old);
}
