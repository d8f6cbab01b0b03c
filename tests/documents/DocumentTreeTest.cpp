#include "SampleDocument.h"

#include "documents/ERTFException.h"
#include "documents/docmodel/TextRun.h"

#include <gtest/gtest.h>

TEST(DocumentTree, KeepsLengthsInWholeTwips)
{
    const struct {
        IRTFAlignment::Unit unit;
        double given, kept;
    } cases[] = {
        {IRTFAlignment::Centimetres, 1, 567 * 254.0 / 144000},
        {IRTFAlignment::Inches, 1, 1},
        {IRTFAlignment::Twips, 10.5, 10},
        {IRTFAlignment::Twips, 11.5, 12},
    };
    for (const auto &c : cases) {
        const Ref<TRTFExport> document = emptyDocument();
        document->SetUnits(c.unit);
        const Ref<IRTFParagraph> paragraph = document->AddSection()->AddParagraph();
        paragraph->SetLeftIndent(c.given);
        EXPECT_DOUBLE_EQ(paragraph->GetLeftIndent(), c.kept);
    }
}

TEST(DocumentTree, TakesOverTheFormatOfNeighbours)
{
    const Ref<TRTFExport> document = emptyDocument();
    document->SetFontName(u"Times New Roman"_s);
    document->SetLandscape(true);
    const Ref<IRTFSection> section = document->AddSection();
    EXPECT_TRUE(section->GetLandscape());
    const Ref<IRTFParagraph> first = section->AddParagraph();
    first->SetAlignment(IRTFAlignment::Right);
    const Ref<IRTFText> bold = first->AddText();
    bold->SetBold(true);
    EXPECT_TRUE(first->AddText()->GetBold());
    const Ref<IRTFParagraph> second = section->AddParagraph();
    EXPECT_EQ(second->GetAlignment(), IRTFAlignment::Right);
    EXPECT_FALSE(second->AddText()->GetBold());
    EXPECT_EQ(second->GetText(0)->GetFontName(), u"Times New Roman");
    section->AddTable();
    EXPECT_EQ(section->AddParagraph()->GetAlignment(), IRTFAlignment::Left);
    EXPECT_EQ(section->AddTable()->GetColsPerPart(), 9);
}

TEST(DocumentTree, LetsWhoeverHoldsAnObjectKeepIt)
{
    const Ref<TRTFExport> document = emptyDocument();
    const Ref<IRTFSection> section = document->AddSection();
    const Ref<IRTFTable> table = section->AddTable();
    table->SetPeriods(3);
    table->SetBodyRows(2);
    const Ref<IRTFCell> corner = table->GetCell(1, 3);
    table->GetCell(1, 3)->AddText(u"7"_s);
    EXPECT_EQ(corner->GetUpperCell(), table->GetCell(0, 3));
    EXPECT_FALSE(corner->GetNextCell());
    table->SetPeriods(1);
    EXPECT_EQ(corner->GetText(0)->GetText(), u"7");
    EXPECT_FALSE(corner->GetRow());
    EXPECT_EQ(corner->GetRowIndex(), -1);
    table->SetPeriods(3);
    EXPECT_EQ(table->GetCell(1, 3)->GetTextCount(), 0);
    const Ref<IRTFSection> other = emptyDocument()->AddSection(); // whose document is gone
    document->PutSection(0, other);
    EXPECT_EQ(other->GetIndex(), 0);
    EXPECT_EQ(section->GetIndex(), -1);
    EXPECT_FALSE(section->GetExport());
    EXPECT_EQ(table->GetTableNumber(), 0);
}

TEST(DocumentTree, RefusesNegativeColumns)
{
    const Ref<IRTFTable> table = emptyDocument()->AddSection()->AddTable();
    EXPECT_THROW(table->SetFixedCols(-1), ERTFException);
    EXPECT_THROW(table->SetPeriods(-1), ERTFException);
    EXPECT_EQ(table->GetColCount(), 1);
}

TEST(DocumentTree, TellsWhereCropsDiffer)
{
    const Ref<IRTFPicture> picture = emptyDocument()->AddSection()->AddPicture();
    picture->SetCrop(IRTFPicture::LeftSide | IRTFPicture::RightSide, 1);
    EXPECT_DOUBLE_EQ(picture->GetCrop(IRTFPicture::LeftSide | IRTFPicture::RightSide), 567 * 254.0 / 144000);
    EXPECT_EQ(picture->GetCrop(IRTFPicture::LeftSide | IRTFPicture::TopSide), -1);
}

TEST(DocumentTree, MakesEveryTextFitForADocument)
{
    const struct {
        QString given, kept;
    } cases[] = {
        {u"a\r\nb\rc\nd\te\ff"_s, u"a\nb\nc\nd\te\ff"_s},
        {u"1\x13"
         u"2\x14"
         u"3\x15"
         u"4\x01\x1b\x85"_s,
            u"1\u00a02\u20113\u00ad4"_s},
        {u"😀"_s + QChar(0xD800) + QChar(0xFFFF), u"😀\uFFFD\uFFFD"_s},
    };
    for (const auto &c : cases) {
        const Ref<IRTFText> text = emptyDocument()->AddSection()->AddParagraph()->AddText();
        text->SetText(c.given);
        EXPECT_EQ(text->GetText(), c.kept);
    }
}

TEST(DocumentTree, NumbersCaptionsAfterTheirTables)
{
    const Ref<IRTFSection> section = emptyDocument()->AddSection();
    section->AddTable();
    section->AddTable()->SetKind(IRTFTable::Plain);
    const QString texts[] = {u"Таблица 7"_s, u"Продажи"_s, u"Таблица 5a"_s};
    for (const QString &text : texts)
        section->AddParagraph(text);
    section->AddTable();
    section->AddParagraph(u" Таблица 9"_s)->AddText()->SetText(u"0"_s);
    section->AddParagraph(u"Продажи"_s);
    section->AddTable();
    EXPECT_EQ(paragraphRuns(*section, 2)[0].text, u"Таблица 7"); // too far away
    EXPECT_EQ(paragraphRuns(*section, 4)[0].text, u"Таблица 5a");
    EXPECT_EQ(paragraphRuns(*section, 6)[0].text, u"Таблица 3");
    EXPECT_EQ(paragraphRuns(*section, 6).size(), 1);
}

TEST(DocumentTree, TellsWhatItsObjectsAre)
{
    const Ref<TRTFExport> document = emptyDocument();
    document->AddSection()->AddPicture();
    const Ref<IRTFSection> section = document->AddSection();
    const Ref<IRTFPicture> picture = section->AddPicture();
    EXPECT_EQ(picture->GetFileName(), u"");
    picture->SetPicture(QImage(1, 1, QImage::Format_RGB32));
    EXPECT_EQ(picture->GetFileName(), u"media/image2.png");

    const Ref<IRTFTable> table = section->AddTable();
    table->SetBodyRows(2);
    table->SetColCount(9);
    table->Recalculate();
    EXPECT_EQ(table->GetColCount(), 9);
    table->SetPeriods(2);
    EXPECT_EQ(table->GetColCount(), 3);
    EXPECT_EQ(section->GetItem(1)->GetKind(), IRTFObject::ObjectKind::Table);
    EXPECT_EQ(section->GetItem(1)->GetCount(), 2);
    EXPECT_EQ(table->GetRow(0)->GetKind(), IRTFObject::ObjectKind::Row);
    EXPECT_EQ(table->GetRow(0)->GetCount(), 3);
}

TEST(DocumentTree, ReplacesValuesThatItDoesNotKnow)
{
    const Ref<TRTFExport> document = emptyDocument();
    document->SetUnits(IRTFAlignment::Unit(5));
    document->SetFolderKind(IRTFExport::FolderKind(3));
    EXPECT_EQ(document->GetUnits(), IRTFAlignment::Centimetres);
    EXPECT_EQ(document->GetFolderKind(), IRTFExport::WorkDirectory);

    const Ref<IRTFTable> table = document->AddSection()->AddTable();
    table->SetBodyRows(1);
    const Ref<IRTFCell> cell = table->GetCell(0, 0);
    cell->SetAlignment(IRTFAlignment::Alignment(7));
    cell->SetVMerge(IRTFCell::Merge(3));
    EXPECT_EQ(cell->GetAlignment(), IRTFAlignment::Left);
    EXPECT_EQ(cell->GetVMerge(), IRTFCell::NotMerged);
    EXPECT_TRUE(table->GetAutoVMerge()); // nothing has changed
}
