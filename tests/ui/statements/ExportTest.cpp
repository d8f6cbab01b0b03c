#include "printout/ToTextFile.h"
#include "tests/ui/TestTable.h"
#include "tests/ui/Windows.h"

#include "model/statements/FinLocalInFamily.h"
#include "ui/statements/BalanceForm.h"
#include "ui/statements/FinRows.h"
#include "ui/statements/FormFrames.h"
#include "ui/statements/UserRows.h"

using namespace Qt::StringLiterals;

namespace {

using T = TestFamily;

QStringList linesOf(const PrintTable &table)
{
    QStringList lines;
    for (const PrintRow &row : table.rows) {
        QStringList cells;
        for (const PrintCell &cell : row.cells)
            cells += cell.value ? NumberText::edited(*cell.value) : cell.text;
        lines += QString(row.level, u'>') + cells.join(u'|');
    }
    return lines;
}

const PrintRow *rowWithCode(const Printout &form, const QString &code)
{
    for (const PrintTable &table : form.tables) {
        for (const PrintRow &row : table.rows) {
            if (row.cells[std::size_t(table.nameColumn) + 1].text == code)
                return &row;
        }
    }
    return nullptr;
}

struct OfficialForms : Windows {
    TBalanceForm &open(int year, int view)
    {
        create(PeriodKind::Year, year, year).SetBalanceViewType(view);
        TBalanceForm &form = show<TBalanceForm>(2);
        form.describeAnew();
        return form;
    }
};

} // namespace

TEST(Export, FollowsTheDescriptionOfATable)
{
    TestVariant variant(PeriodKind::Year);
    variant.project->scaleValue = 1000;
    variant.project->command([&] {
        variant.row(T::oak).SetData(0, 0, Fixed::whole(5000));
        variant.row(T::oak).SetData(1, 0, Fixed::whole(7500));
        variant.row(T::oak).SetData(1, 2, Fixed::whole(3));
    });
    const std::vector<ExportLine> stock = {{u"было"_s, {0}, -1, leaf, 0}, {u"штук"_s, {2}, 0, leaf, 1}};
    const struct {
        ExportSpec exported;
        quint32 leftOut;
        QStringList lines;
    } cases[] = {
        {{}, 0, {u"Дуб|т|7,5|3"_s, u"Всего|т|7,5|0"_s}},
        {{}, 0b01, {u"Дуб|т|3"_s, u"Всего|т|0"_s}},
        {{}, 0b11, {u"Дуб|т|7,5|3"_s, u"Всего|т|7,5|0"_s}},
        {{.lines = stock, .linesAlone = true}, 0, {u"Дуб|т|"_s, u">было||5"_s, u">штук||3"_s, u"Всего|т|"_s}},
        {{.lines = stock, .linesAlone = true}, 0b01, {u"Дуб|т|"_s, u">штук||3"_s, u"Всего|т|"_s}},
    };
    for (const auto &c : cases) {
        TableModel model(5);
        model.show(*variant.project,
            {.family = T::Number,
                .rows = {{.from = &variant.row(T::oak), .take = Take::Row}},
                .leading = {{.values = Texts{[](const TVyrItem &, int) { return u"т"_s; }}}},
                .columns = {{.code = 0}, {.code = 2}},
                .foot = {{.from = &variant.row(T::total), .take = Take::Row}},
                .exported = c.exported},
            1);
        const PrintTable table = model.printTable(c.leftOut);
        EXPECT_EQ(linesOf(table).mid(0, c.lines.size()), c.lines);
        EXPECT_EQ(int(table.rows.back().cells.size()), table.columnCount());
        EXPECT_EQ(table.footRows, int(table.rows.size() - c.lines.size()) + 1);
    }
}

TEST(Export, OfficialFormsRoundAsTheWindowsDo)
{
    const struct {
        std::int64_t raw;
        const char16_t *shown;
    } cases[] = {{220025000, u"22 003"}, {220024999, u"22 002"}, {-5000, u"\u22121"}, {4999, u""},
        {30'000'000'005'000, u"3 000 000 001"}};
    for (const auto &[raw, shown] : cases) {
        Printout form{.tables = {{.rows = {{.cells = {{.value = Fixed::fromRaw(raw), .kind = ValueKind::Money}}}}}}};
        roundAmounts(form);
        EXPECT_EQ(form.tables[0].rows[0].cells[0].shown().replace(u'\u00a0', u' '), QString::fromUtf16(shown));
    }
}

// Also with values in rows that the view hides.
TEST_F(OfficialForms, ThePrintedLinesOfEachSectionAddUp)
{
    for (const int year : {2005, 2011, 2012}) {
        for (const int view : {0, 1, 2}) {
            TBalanceForm &form = open(year, view);
            form.GetProject().command([&] {
                for (TVyrItem *row : form.family().rows()) {
                    if (row->CanStoreValue(1, 0) && !static_cast<TFinLocalInpItem *>(row)->isComputed(1))
                        row->SetData(1, 0, Fixed::whole(row->GetIdentNo()));
                }
            });
            const PrintTable table = form.printouts(ExportTarget::Document).at(0).tables.at(0);
            Fixed sum;
            int sections = 0;
            for (const PrintRow &row : table.rows) {
                const QString name = row.cells[std::size_t(table.nameColumn)].text;
                const PrintCell &cell = row.cells[3]; // the end of the period, in all forms
                if (name.startsWith(u"Итого"_s, Qt::CaseInsensitive)) {
                    EXPECT_EQ(std::exchange(sum, {}), cell.value) << year << ' ' << view << ' ' << qPrintable(name);
                    ++sections;
                } else if (row.level == 0 && name != u"БАЛАНС") {
                    sum = cell.sign == TDataPrecision::SignStyle::PositiveInBrackets ? sum - *cell.value
                                                                                     : sum + *cell.value;
                }
            }
            EXPECT_EQ(sections, 5);
            const Printout document = form.printouts(ExportTarget::Document).at(0),
                           text = form.printouts(ExportTarget::TextFile).at(0);
            const QString earnings = year < 2011 ? u"470"_s : u"1370"_s;
            EXPECT_EQ(
                rowWithCode(document, earnings)->cells.back().value, rowWithCode(text, earnings)->cells.back().value);
            if (view == BalanceView::Standard && year >= 2011) { // the lines of the form alone
                for (const PrintRow &row : table.rows)
                    EXPECT_TRUE(row.centred || row.cells[2].text.size() == 4) << qPrintable(row.cells[1].text);
            }
            manager->CloseAllProjects(true);
        }
    }
}

TEST_F(OfficialForms, EachEditionHasItsDateAndItsCodes)
{
    const struct {
        int year;
        const char16_t *title, *date, *line, *userLine;
        std::size_t tables;
    } cases[] = {
        {1999, u"Баланс (форма №1)", u"", u"Нематериальные активы|110|0|0", nullptr, 1},
        {2002, u"Баланс (форма №1)", u"02 12 31", u"Нематериальные активы|110|0|0", u">>a|b|110.01|0|0", 2},
        {2005, u"Бухгалтерский баланс\nна 31 декабря 2005 г.", u"05 12 31", u"Нематериальные активы|110|0|0",
            u">>a|b|110.1|0|0", 2},
        {2011, u"Бухгалтерский баланс\nна 31 декабря 2011 г.", u"31 12 11",
            u">|здания, машины и оборудование|1150.2|0|0|0", u">|a|b||0|0|0", 1},
    };
    for (const auto &c : cases) {
        TBalanceForm &form = open(c.year, 2);
        form.GetProject().command(
            [&] { addUserRow(*form.family().inputRow(1100), u"a|b"_s).parentRow()->SetMark(2, true); });
        form.describeAnew();
        const Printout printout = form.printouts(ExportTarget::Document).at(0);
        EXPECT_EQ(printout.title, QString::fromUtf16(c.title));
        EXPECT_EQ(printout.form ? printout.form->lines.at(1).codes.join(u' ') : QString(), QString::fromUtf16(c.date));
        EXPECT_EQ(printout.tables.size(), c.tables);
        for (const char16_t *line : {c.line, c.userLine})
            EXPECT_TRUE(!line || linesOf(printout.tables.at(0)).contains(QString::fromUtf16(line))) << c.year;
        manager->CloseAllProjects(true);
    }
}

TEST_F(OfficialForms, ATextFileHasATableForEachSideBefore2011AndNoMemoLines)
{
    for (const auto &[year, sides, title] :
        {std::tuple(2005, 2, u"на 31 декабря 2005 г."), {2012, 1, u"на 31 декабря 2012 г."}}) {
        const Printout printout = open(year, 0).printouts(ExportTarget::TextFile).at(0);
        ASSERT_EQ(int(printout.tables.size()), sides);
        for (const PrintTable &table : printout.tables)
            EXPECT_EQ(table.rows.back().cells[0].text, u"БАЛАНС"_s);
        const QStringList lines = textLines(printout);
        EXPECT_EQ(lines.at(1).trimmed(), QString::fromUtf16(title));
        EXPECT_EQ(lines.at(2), u"Форма № 1 по ОКУД 0710001"_s);
    }
}
