#pragma once

#include "documents/docmodel/RTFExport.h"

#include <QImage>

using namespace Qt::StringLiterals;

inline Ref<TRTFExport> emptyDocument()
{
    return Ref<TRTFExport>(new TRTFExport(9, [](const IRTFExport &) { return IRTFExport::Written; }));
}

// A table of nine periods with two columns each and a total: too wide for one page.
inline Ref<IRTFTable> addWideTable(const Ref<IRTFSection> &section, int bodyRows)
{
    const Ref<IRTFTable> table = section->AddTable();
    table->SetSubCols(2);
    table->SetPeriods(9);
    table->SetTrailingCols(1);
    table->SetHeaderRows(2);
    table->SetBodyRows(bodyRows);
    table->SetFooterRows(1);
    table->SetColsPerPart(7);
    table->GetCell(0, 0)->AddText(u"Показатель"_s);
    table->GetCell(0, 19)->AddText(u"Всего"_s);
    for (int period = 0; period < 9; ++period) {
        table->GetCell(0, 2 + period * 2)->AddText(u"%1 квартал"_s.arg(period + 1));
        table->GetCell(1, 1 + period * 2)->AddText(u"План"_s);
        table->GetCell(1, 2 + period * 2)->AddText(u"Факт"_s);
    }
    for (int row = 2; row < bodyRows + 3; ++row) {
        table->GetCell(row, 0)->AddText(
            row == bodyRows + 2 ? u"Итого"_s : QString(row % 3 * 4, u' ') + u"Строка %1"_s.arg(row - 1));
        for (int column = 1; column < 20; ++column)
            table->GetCell(row, column)->AddText(QString::number(row * 100 + column));
    }
    return table;
}

// What an export has, in one document.
inline void fill(const Ref<IRTFExport> &document)
{
    document->SetCaption(u"Отчёт <АО \"Ромашка & Ко\">\x01\f"_s);
    Ref<IRTFSection> section = document->AddSection();
    section->SetCaption(u"Отчёт & баланс"_s);
    const Ref<IRTFParagraph> heading = section->AddParagraph(u"Бухгалтерский баланс"_s);
    heading->SetAlignment(IRTFAlignment::Centre);
    heading->GetText(0)->SetBold(true);
    heading->GetText(0)->SetFontSize(16);
    heading->SetSpaceAfter(0.5);
    const Ref<IRTFParagraph> special = section->AddParagraph(
        u"a < b & {скобки} \\обратная\\ \"кавычки\" ≥ ∑ ə м² 😀\nвторая строка\tпосле табуляции"_s);
    special->SetAlignment(IRTFAlignment::Left);
    special->SetSpaceAfter(0);
    special->GetText(0)->SetBold(false);
    special->GetText(0)->SetFontSize(12);
    const Ref<IRTFText> italic = special->AddText();
    italic->SetText(u" курсив с цветом"_s);
    italic->SetItalic(true);
    italic->SetColor(0x0000FF);
    section->AddParagraph();
    section->AddParagraph(u"Таблица 7"_s)->SetAlignment(IRTFAlignment::Right);
    addWideTable(section, 12);

    QImage image(300, 100, QImage::Format_RGB32);
    image.fill(Qt::darkCyan);
    section->AddPicture()->SetPicture(image);

    section = document->AddSection();
    section->SetLandscape(true);
    section->AddParagraph(u"Альбомная страница"_s);
    const Ref<IRTFTable> signatures = section->AddTable();
    signatures->SetKind(IRTFTable::Plain);
    signatures->SetFormatFirstCol(false);
    signatures->SetFixedCols(0);
    signatures->SetPeriods(1);
    signatures->SetSubCols(2);
    signatures->SetBodyRows(2);
    signatures->GetCell(0, 0)->AddText(u"Руководитель"_s);
    signatures->GetCell(0, 1)->AddText(u"Главный бухгалтер"_s);
    signatures->GetCell(1, 0)->SetLeftIndent(3);
    signatures->GetCell(1, 0)->AddText(u"(подпись)"_s);
}
