#include "TextRun.h"

#include <QRegularExpression>

namespace {

bool isCaption(const Ref<IRTFParagraph> &paragraph)
{
    static const QRegularExpression caption(QStringLiteral("^\\s*Таблица\\s*-?\\d+\\s*$"));
    return paragraph && !paragraph->IsTable() && caption.match(wholeText(*paragraph)).hasMatch();
}

// The number of the table that an item is the caption of; -1: of none.
int captionedTable(const IRTFSection &section, int item)
{
    constexpr int FirstRenumbered = 3; // a table that opens its section keeps the number that the program gave it
    if (!isCaption(section.GetItem(item)))
        return -1;
    for (int next = item + 1; next <= item + 2; ++next) {
        const Ref<IRTFParagraph> following = section.GetItem(next);
        if (following && following->IsTable())
            return next < FirstRenumbered ? -1 : following->AsTable()->GetTableNumber();
        if (isCaption(following))
            return -1;
    }
    return -1;
}

} // namespace

QString wholeText(const IRTFParagraph &paragraph)
{
    QString text;
    for (int run = 0; run < paragraph.GetTextCount(); ++run)
        text += paragraph.GetText(run)->GetText();
    return text;
}

TextFont fontOf(const IRTFObject &object)
{
    return {object.GetFontName(), object.GetFontSize(), object.GetColor(), object.GetBold(), object.GetItalic(),
        object.GetUnderline()};
}

void addRuns(TextRuns &runs, const IRTFParagraph &paragraph)
{
    for (int run = 0; run < paragraph.GetTextCount(); ++run) {
        const Ref<IRTFText> text = paragraph.GetText(run);
        QString characters = text->GetText();
        if (!characters.isEmpty())
            runs.push_back({std::move(characters), fontOf(*text)});
    }
}

TextRuns runsOf(const IRTFParagraph &paragraph)
{
    TextRuns runs;
    addRuns(runs, paragraph);
    return runs;
}

TextRuns paragraphRuns(const IRTFSection &section, int item)
{
    TextRuns runs = runsOf(*section.GetItem(item));
    const int table = captionedTable(section, item);
    if (table >= 0) {
        runs.resize(1);
        runs[0].text = QStringLiteral("Таблица %1").arg(table + 1);
    }
    return runs;
}
