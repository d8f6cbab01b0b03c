#include "SampleDocument.h"

#include "documents/docmodel/TableLayout.h"

#include <gtest/gtest.h>

namespace {

struct Shape {
    int perPart, fixed, leading, subCols, periods, trailing;
    bool trailingAlone = false;
};

Ref<IRTFTable> shaped(const Shape &shape)
{
    const Ref<IRTFTable> table = emptyDocument()->AddSection()->AddTable(); // it outlives its document
    table->SetColsPerPart(shape.perPart);
    table->SetFixedCols(shape.fixed);
    table->SetLeadingCols(shape.leading);
    table->SetSubCols(shape.subCols);
    table->SetPeriods(shape.periods);
    table->SetTrailingCols(shape.trailing);
    table->SetTrailingOwnPart(shape.trailingAlone);
    return table;
}

// "0 1 2 | 0 3": the columns of each part.
QString columns(const Ref<IRTFTable> &table)
{
    QStringList parts;
    const TableLayout layout(*table);
    for (const TableLayout::Part &part : layout.parts()) {
        QStringList indexes;
        for (const TableLayout::Column &column : part.columns)
            indexes << QString::number(column.index);
        parts << indexes.join(u' ');
    }
    return parts.join(u" | "_s);
}

QString widths(const TableLayout::Part &part)
{
    QStringList texts;
    for (const TableLayout::Column &column : part.columns)
        texts << QString::number(column.width);
    return texts.join(u' ');
}

QString describe(const std::vector<TableBox> &boxes)
{
    QStringList texts;
    for (const TableBox &box : boxes) {
        QString text = box.continued ? u"^"_s : QString();
        for (const TextRun &run : box.runs)
            text += run.text;
        texts << (box.columns * box.rows > 1 ? u"%1 %2x%3"_s.arg(text).arg(box.columns).arg(box.rows) : text);
    }
    return texts.join(u" | "_s);
}

} // namespace

TEST(TableLayout, SplitsWideTablesIntoParts)
{
    const struct {
        Shape shape;
        QString parts;
    } cases[] = {
        {{5, 1, 0, 1, 3, 0}, u"0 1 2 3"_s}, {{5, 1, 0, 1, 9, 0}, u"0 1 2 3 4 | 0 5 6 7 8 | 0 9"_s},
        {{5, 1, 0, 1, 7, 2}, u"0 1 2 3 4 | 0 5 6 7 | 0 8 9"_s}, {{5, 1, 0, 1, 6, 2}, u"0 1 2 3 4 | 0 5 6 7 8"_s},
        {{5, 1, 2, 1, 0, 1}, u"0 1 2 3"_s}, {{5, 1, 0, 1, 2, 1, true}, u"0 1 2 | 0 3"_s},
        {{5, 1, 0, 1, 3, 0, true}, u"0 1 2 3"_s},
        {{6, 1, 0, 2, 4, 1}, u"0 1 2 3 4 | 0 5 6 7 8 | 0 9"_s}, // a later part is full of periods
        {{2, 3, 0, 2, 2, 0}, u"0 1 2 3 4 | 0 1 2 5 6"_s}, // room for one period at least
    };
    for (const auto &c : cases)
        EXPECT_EQ(columns(shaped(c.shape)), c.parts);
}

TEST(TableLayout, PlacesEveryColumnOnceAndKeepsWithinThePage)
{
    for (int shape = 0; shape < 6 * 3 * 3 * 4 * 8 * 3 * 2; ++shape) {
        int rest = shape;
        const auto next = [&rest](int count) { return std::exchange(rest, rest / count) % count; };
        const Shape s{.perPart = 2 + next(6),
            .fixed = next(3),
            .leading = next(3),
            .subCols = next(4),
            .periods = next(8),
            .trailing = next(3),
            .trailingAlone = next(2) > 0};
        const Ref<IRTFTable> table = shaped(s);
        std::vector<int> places(std::size_t(table->GetColCount()));
        const TableLayout layout(*table);
        for (const TableLayout::Part &part : layout.parts()) {
            EXPECT_LE(part.width(), 9354 + int(part.columns.size())) << shape;
            for (const TableLayout::Column &column : part.columns) {
                EXPECT_GT(column.width, 0) << shape;
                places[std::size_t(column.index)] += column.index >= s.fixed;
            }
        }
        EXPECT_EQ(std::count(places.begin() + s.fixed, places.end(), 1), table->GetColCount() - s.fixed) << shape;
    }
}

TEST(TableLayout, SharesTheTextWidth)
{
    EXPECT_EQ(widths(TableLayout(*shaped({5, 1, 0, 1, 3, 0})).parts()[0]), u"3144 2070 2070 2070");
    EXPECT_EQ(widths(TableLayout(*shaped({5, 1, 0, 1, 9, 0})).parts()[0]), u"2634 1680 1680 1680 1680");
    EXPECT_EQ(widths(TableLayout(*shaped({5, 1, 0, 1, 9, 0})).parts()[2]), u"2634 1680");

    const Ref<IRTFTable> own = shaped({5, 0, 0, 0, 3, 0});
    for (int period = 0; period < 3; ++period)
        own->SetPeriodColWidth(period, period + 1);
    EXPECT_EQ(widths(TableLayout(*own).parts()[0]), u"1559 3118 4677");
}

TEST(TableLayout, MergesHeadersAndGroups)
{
    const Ref<IRTFTable> table = shaped({9, 1, 0, 2, 2, 1});
    table->SetHeaderRows(2);
    table->SetBodyRows(3);
    for (int row = 0; row < 5; ++row) {
        for (int column = 0; column < 6; ++column)
            table->GetCell(row, column)->AddText(QString::number(row * 10 + column));
    }
    const auto row = [&](int index) {
        const TableLayout layout(*table);
        return describe(layout.boxes(index, layout.parts()[0]));
    };
    EXPECT_EQ(row(0), u"010 1x2 | 12 2x1 | 34 2x1 | 515 1x2");
    EXPECT_EQ(row(1), u"^ | 11 | 12 | 13 | 14 | ^");

    table->GetCell(2, 1)->SetHMerge(IRTFCell::InGroup); // this and the next make a rectangle over two rows
    table->GetCell(2, 2)->SetHMerge(IRTFCell::ShowsGroup);
    table->GetCell(2, 2)->SetVMerge(IRTFCell::ShowsGroup);
    table->GetCell(3, 1)->SetHMerge(IRTFCell::InGroup);
    table->GetCell(3, 2)->SetHMerge(IRTFCell::ShowsGroup);
    table->GetCell(3, 2)->SetVMerge(IRTFCell::InGroup);
    table->GetCell(4, 1)->SetHMerge(IRTFCell::InGroup); // a group of one
    table->GetCell(4, 4)->SetHMerge(IRTFCell::InGroup); // nothing closes it but the end of the row
    table->GetCell(4, 5)->SetHMerge(IRTFCell::InGroup);
    EXPECT_EQ(row(2), u"20 | 21223132 2x2 | 23 | 24 | 25");
    EXPECT_EQ(row(3), u"30 | ^ 2x1 | 33 | 34 | 35");
    EXPECT_EQ(row(4), u"40 | 41 | 42 | 43 | 4445 2x1");
    EXPECT_EQ(row(0), u"0 | 1 | 2 | 3 | 4 | 5"); // who merges himself merges all
}

TEST(TableLayout, LeavesOutRowsThatShowNothing)
{
    const Ref<IRTFTable> table = shaped({4, 1, 0, 2, 1, 1, true});
    table->SetHeaderRows(2);
    table->SetBodyRows(1);
    table->GetCell(0, 3)->AddText(u"Всего"_s);
    const TableLayout layout(*table);
    EXPECT_EQ(describe(layout.boxes(1, layout.parts()[0])), u"^ |  | ");
    EXPECT_EQ(describe(layout.boxes(0, layout.parts()[1])), u" | Всего"); // both captions are merged over the two rows
    EXPECT_TRUE(layout.boxes(1, layout.parts()[1]).empty());
}

TEST(TableLayout, RepeatsTheTextOfAGroupThatPartsCut)
{
    const Ref<IRTFTable> table = shaped({3, 1, 0, 1, 4, 0});
    table->SetBodyRows(1);
    for (int column = 1; column < 5; ++column)
        table->GetCell(0, column)->SetHMerge(column < 4 ? IRTFCell::InGroup : IRTFCell::ShowsGroup);
    table->GetCell(0, 4)->AddText(u"План"_s);
    const TableLayout layout(*table);
    EXPECT_EQ(describe(layout.boxes(0, layout.parts()[0])), u" | План 2x1");
    EXPECT_EQ(describe(layout.boxes(0, layout.parts()[1])), u" | План 2x1");
    EXPECT_EQ(describe(layout.boxes(0, layout.whole())), u" | План 4x1");
}

TEST(TableLayout, FormatsCaptionsAndFrames)
{
    const Ref<IRTFTable> table = shaped({5, 1, 0, 1, 2, 0});
    table->SetHeaderRows(1);
    table->SetBodyRows(2);
    table->GetCell(1, 0)->AddText(u"    Итого"_s);
    table->GetCell(2, 0)->AddText(u"  слито"_s);
    table->GetCell(2, 0)->SetVMerge(IRTFCell::ShowsGroup);
    for (int time = 0; time < 2; ++time) { // as often as one likes
        const TableLayout layout(*table);
        const std::vector<TableBox> boxes = layout.boxes(1, layout.parts()[0]);
        EXPECT_EQ(boxes[0].runs[0].text, u"Итого");
        EXPECT_EQ(boxes[0].level, 2);
        // Without a level it keeps its blanks.
        EXPECT_EQ(layout.boxes(2, layout.parts()[0])[0].runs[0].text, u"  слито");
        EXPECT_EQ(boxes[0].indentWithLevels(), 192);
        EXPECT_EQ(boxes[0].borders.bottom, 30);
        EXPECT_EQ(boxes[1].alignment, IRTFAlignment::Right);
        EXPECT_EQ(boxes[1].borders.right, 10);
        EXPECT_EQ(boxes[2].borders.right, 30);
        EXPECT_EQ(layout.boxes(0, layout.parts()[0])[1].alignment, IRTFAlignment::Centre);
        EXPECT_EQ(layout.boxes(2, layout.parts()[0])[1].borders.bottom, 30);
        table->Recalculate();
        EXPECT_EQ(table->GetCell(1, 0)->GetIndentLevel(), 2);
        EXPECT_EQ(table->GetCell(0, 1)->GetAlignment(), IRTFAlignment::Centre);
    }
    table->SetKind(IRTFTable::Plain);
    const TableLayout plain(*table);
    EXPECT_EQ(plain.boxes(0, plain.parts()[0])[0].borders.top, 0);
}
