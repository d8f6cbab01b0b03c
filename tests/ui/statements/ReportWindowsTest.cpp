#include "StatementWindows.h"

#include "model/rows/EcoLetters.h"
#include "model/statements/FinLocalInFamily.h"
#include "printout/ToTextFile.h"
#include "ui/statements/ReportView.h"
#include "ui/statements/UserRows.h"
#include "widgets/HFNavigator.h"
#include "widgets/NumInp.h"

#include <QClipboard>

using namespace Qt::StringLiterals;
using enum PeriodKind;

namespace {
struct ReportWindows : StatementWindows { };
}

TEST_F(ReportWindows, EachPeriodHasTheFormOfItsDate)
{
    startingAt(Quarter, {2010, 4, 1}, 8);
    TPrimaryGridForm &form = window(View::Report);
    EXPECT_EQ(form.GetViewName(), u"Дополнительный отчет (форма №2)");
    EXPECT_EQ(captions(form), (QStringList{u"За отчетный период"_s, u"За аналогичный период предыдущего года"_s}));
    EXPECT_EQ(codeAt(form, 1), 10);
    picture(form, u"report-2010"_s);
    form.setPeriod(6);
    EXPECT_EQ(form.GetViewName(), u"Отчет (форма №2)");
    EXPECT_EQ(captions(form), (QStringList{u"За 9 месяцев 2011 г."_s, u"За 9 месяцев 2010 г."_s}));
    EXPECT_EQ(codeAt(form, 1), 2110);
    EXPECT_EQ(codeAt(form, form.table().rowCount() - 1), 2910);

    const CellText negative{lineOf(form, 2120), u"-5"_s};
    EXPECT_EQ(form.table().store({&negative, 1})->why, u"Значение по данной строке не может быть отрицательным!");
}

TEST_F(ReportWindows, ShowWhatCameBeforeTheVariantIfTheEnterpriseWasAtWork)
{
    const QDate start(2012, 7, 1);
    for (QDate workStart : {QDate(), QDate(2012, 6, 1), start}) {
        ASSERT_TRUE(manager->CreateProjectFromParams(withWorkStart(
            wishesFor(true, ProjectCreateStruct::Production, Quarter, start.addMonths(3), start.addMonths(9)),
            workStart)));
        for (int kind : {View::Report, View::ReportAddition, View::ReportAdditions, View::CashFlow})
            EXPECT_EQ(window(kind).periodChoice().from, workStart == start ? 1 : 0) << "window " << kind;
    }
}

TEST_F(ReportWindows, LinesStayInTheirPlacesWhileThePeriodChanges)
{
    create(Quarter, 2024, 2025);
    for (int kind : {View::Balance, View::Report, View::CashFlow}) {
        TPrimaryGridForm &form = window(kind);
        std::set<int> heights;
        for (int period = 1; period <= 8; ++period) {
            form.setPeriod(period);
            heights.insert(form.grid().core().rowHeight(0));
        }
        EXPECT_EQ(heights.size(), 1u) << "window " << kind;
    }
}

TEST_F(ReportWindows, AnOldFormMayHaveTabsAndTwoRowsInALine)
{
    const struct {
        int ident;
        const char16_t *flags, *name;
    } added[] = {
        {50, u"2E", u"От реализации"}, {51, u"E+", u"Убыток"}, {1001, u"N", u"Справка"}, {1002, u"", u"Сумма"}};
    TFamily &masters = *manager->globalFamily(Family::GlobalStatementInput);
    for (const auto &[ident, flags, name] : added) {
        auto &row = static_cast<TFinGlobalInpItem &>(masters.CreateObjectByClassName(u"TFinGlobalInpItem"_s));
        row.setId(ItemId::of(StatementGroup::Report, ident));
        row.SetItemName(FormEdition::Form1990, QString::fromUtf16(name));
        row.SetItemName(FormEdition::Form2000, {});
        row.SetItemFlags(FormEdition::Form1990, FinFlagsFromLetters(flags));
    }
    const TProject &project = create(Year, 1999, 2000);
    TPrimaryGridForm &form = window(View::Report);
    const QString sales = u"От реализации"_s;
    ASSERT_EQ(names(form), QStringList(sales));
    enter(form, sales, 0, 70);
    enter(form, sales, 1, 30.25);
    EXPECT_EQ(requireRow(project, {105, 1, 50}).GetData(1, 0), Fixed::whole(70));
    EXPECT_EQ(requireRow(project, {105, 1, 51}).GetData(1, 0), Fixed::fromRaw(302500));
    const CellText negative{cellOf(form, sales, 1), u"-5"_s};
    EXPECT_TRUE(form.table().store({&negative, 1}));
    picture(form, u"report-paired"_s);
    const CellText large{cellOf(form, sales, 1), u"12345678901234,5678"_s};
    EXPECT_FALSE(form.table().store({&large, 1}));
    EXPECT_EQ(form.table().editText(large.cell), large.text);
    form.table().clearPeriod(large.cell); // goes through all rows, also those without a pair
    EXPECT_EQ(requireRow(project, {105, 1, 50}).GetData(1, 0), Fixed::whole(70));
    EXPECT_EQ(requireRow(project, {105, 1, 51}).GetData(1, 0), Fixed());

    click(form, u"Справка"_s);
    EXPECT_EQ(captions(form), QStringList(u"Сумма"_s));
    EXPECT_EQ(codeAt(form, 1), 10);
    EXPECT_TRUE(form.printouts(ExportTarget::Document).at(0).title.endsWith(u" - Справка"));
    EXPECT_EQ(form.printouts(ExportTarget::TextFile).at(0).tables.at(0).columns.size(), 1u);
    form.setPeriod(2);
    EXPECT_EQ(captions(form).size(), 2) << "the form of 2000 has one tab";
}

TEST_F(ReportWindows, RowsOfTheUserSurviveOtherCharacteristics)
{
    TProject &before = create(Year, 2012, 2012);
    TPrimaryGridForm &form = window(View::Report);
    typeLines(form, {{2110, 500}});
    select(form, u"Выручка"_s);
    choose(form, u"Добавление"_s, naming(u"Опт"_s));
    choose(form, u"Переименование"_s, [](QDialog &dialog) {
        press(Qt::Key_End);
        type(u"ом"_s);
        confirm(dialog);
    });
    ProjectCreateStruct record;
    before.AskParam(record);
    record.ToTime = QDate(2014, 1, 1);
    ASSERT_TRUE(manager->ChangeVariantParams(before, record));
    QCoreApplication::processEvents();
    EXPECT_EQ(valueAt(form, u"Оптом"_s), 500);
    select(form, u"Оптом"_s);
    shell.answers = {Answer::Yes, Answer::Yes};
    choose(form, u"Удаление статьи"_s);
    EXPECT_EQ(shell.texts.last(), u"Оставить данные статьи \"Оптом\" в статье \"Выручка\"?");
    EXPECT_FALSE(names(form).contains(u"Оптом"));
    EXPECT_EQ(amountOf(form, 2400), 500);
}

TEST_F(ReportWindows, AmountsPerShareAreShownInRoublesWithAllDecimals)
{
    ProjectCreateStruct wishes = wishesFor(true, ProjectCreateStruct::Production, Year, {2013, 1, 1}, {2013, 1, 1});
    wishes.ScaleID = 3;
    wishes.ScaleValue = 1000;
    manager->CreateProjectFromParams(wishes);
    TPrimaryGridForm &form = window(View::Report), &shares = window(View::Shares);
    typeLines(form, {{2900, 0.04}});
    EXPECT_EQ(form.table().look(lineOf(form, 2900)).text, u"0,0400");

    const QString part = u"По обыкновенным акциям"_s, dividend = u"Дивиденды, начисленные на одну акцию"_s;
    form.grid().setCurrent(lineOf(form, 2900));
    choose(form, u"Добавление"_s, naming(part));
    enter(form, part, 0, 5);
    EXPECT_EQ(amountOf(form, 2900), 5);

    enter(shares, dividend, 0, 0.25);
    EXPECT_EQ(shares.table().look(cellOf(shares, dividend)).text, u"0,2500");
}

TEST_F(ReportWindows, ThePrintedLinesAddUpToTheNetProfitInEveryEdition)
{
    for (const auto &[year, lastCode] : {std::pair(1998, 170), {2002, 190}, {2005, 190}, {2008, 190}, {2012, 2400}}) {
        create(Year, year, year);
        auto &form = show<TReportForm>(View::Report);
        form.GetProject().command([&] {
            for (TVyrItem *row : form.family().rows()) {
                if (row->CanStoreValue(1, 0))
                    row->SetData(1, 0, Fixed::whole(row->GetIdentNo()));
            }
            if (year > 2000)
                addUserRow(*form.family().inputRow(100), u"Опт"_s);
        });
        form.describeAnew();
        const PrintTable table = form.printouts(ExportTarget::Document).at(0).tables.at(0);
        Fixed sum;
        bool isReached = false;
        for (const PrintRow &row : table.rows) {
            const QString code = row.cells[std::size_t(table.nameColumn + 1)].text;
            const TFinLocalInpItem *line = form.family().FindFamilyItemEx(StatementGroup::Report, code.toInt(), 1);
            const PrintCell &cell = row.cells[table.fixed.size()];
            if (code.toInt() == 0 || code == u"2421" || isReached)
                continue;
            if (!line->master().GetFormula(line->edition(1)).isEmpty())
                EXPECT_EQ(cell.value, sum) << year << ' ' << qPrintable(code);
            else
                sum = cell.shown().startsWith(u'(') ? sum - *cell.value : sum + *cell.value;
            isReached = code.toInt() == lastCode;
        }
        EXPECT_TRUE(isReached) << year;
        EXPECT_TRUE(textLines(form.printouts(ExportTarget::TextFile).at(0)).contains(u"Форма № 2 по ОКУД 0710002"));
        manager->CloseAllProjects(true);
    }
}

TEST_F(ReportWindows, AColumnOfAnOfficialFormCanBePasted)
{
    create(Year, 2012, 2012);
    TPrimaryGridForm &form = window(View::Report);
    typeLines(form, {{2210, 5}});
    form.grid().setCurrent(lineOf(form, 2110));
    QGuiApplication::clipboard()->setText(u"189 982 310\n(142 363 430)\n47 618 880\n-\n(15 000 000)\n32 618 880"_s);
    form.grid().PasteGridSelection();
    const Lines expected = {{2110, 189'982'310}, {2120, 142'363'430}, {2100, 47'618'880}, {2210, 0}, {2220, 15'000'000},
        {2200, 32'618'880}, {2400, 32'618'880}};
    for (const auto &[code, amount] : expected)
        EXPECT_EQ(amountOf(form, code), amount) << code;
    form.grid().setCurrent(lineOf(form, 2430)); // it may be of either sign
    QGuiApplication::clipboard()->setText(u"(7)"_s);
    form.grid().PasteGridSelection();
    EXPECT_EQ(amountOf(form, 2430), -7);
}

TEST_F(ReportWindows, APlanAsksForTheTaxBaseOfTheYearSoFar)
{
    const TProject &project = startingAt(Quarter, {2012, 7, 1}, 4, false);
    TPrimaryGridForm &form = window(View::Report);
    EXPECT_EQ(form.GetViewName(), u"Исходный отчет о прибылях и убытках");
    typeLines(form, {{2110, 900}, {2120, 600}});
    inNextDialog([](QDialog &dialog) {
        const QList<TNumInp *> fields = dialog.findChildren<TNumInp *>();
        EXPECT_EQ(fields.size(), 2);
        EXPECT_EQ(fields.front()->value(), Fixed::whole(300));
        QTest::keyClicks(fields.back(), u"45"_s);
        confirm(dialog);
    });
    click(form, u"Дополнительные данные"_s);
    EXPECT_EQ(requireRow(project, {105, 1, 9}).GetData(0, 0), Fixed::whole(300));
    EXPECT_EQ(requireRow(project, {105, 1, 8000}).GetData(0, 0), Fixed::whole(45));
}

TEST_F(ReportWindows, SharesAreEnteredAtTheEndsOfYears)
{
    TProject &project = startingAt(Month, {2010, 4, 1}, 35);
    TPrimaryGridForm &form = window(View::Shares);
    const TVyrItem &count = requireRow(project, {107, 3, 100});
    EXPECT_EQ(form.period(), 9);
    enter(form, count.GetName(), 0, 1000);
    choose(form, u"Копирование данных по строке"_s);
    EXPECT_EQ(count.GetSum(0, 0, 35), Fixed::whole(3000));
    form.go(GridStep::NextPeriod);
    EXPECT_EQ(form.period(), 21);
    EXPECT_EQ(form.findChild<THFNavigator *>()->findChild<QComboBox *>()->currentText(), u"31.12.2011");
    EXPECT_EQ(form.printouts(ExportTarget::Document).at(0).tables.at(0).periods, QStringList{u"за 2011 г."_s});
    enter(form, count.GetName(), 0, 1200);
    shell.answers = {Answer::Yes};
    choose(form, u"Копирование по периоду"_s);
    shell.texts.clear();
    form.go(GridStep::LastPeriod);
    EXPECT_EQ(form.period(), 33);
    EXPECT_EQ(valueAt(form, count.GetName()), 1200);
    picture(form, u"shares"_s);

    ProjectCreateStruct shorter;
    project.AskParam(shorter);
    shorter.ToTime = QDate(2010, 11, 1);
    ASSERT_TRUE(manager->ChangeVariantParams(project, shorter));
    QCoreApplication::processEvents();
    ASSERT_EQ(shell.texts.size(), 1) << "the window tells why it closes";
    EXPECT_FALSE(manager->CurrentViewManager()->ShowView(View::Shares));
    EXPECT_TRUE(shell.texts.last().startsWith(u"Ввод сведений об акциях производится на конец года"));
    EXPECT_EQ(shell.last.kind, IShell::Message::Kind::Information);
}

TEST_F(ReportWindows, OfferTheWaysOfEntryThatTheirColumnsHave)
{
    startingAt(Year, {2011, 1, 1}, 2);
    const QString byPeriod = u"Режим ввода данных по периоду"_s, down = u"Режим ввода данных по колонке"_s;
    const std::pair<int, QStringList> cases[] = {{View::Report, {byPeriod, down}}, {View::Shares, {down}},
        {View::BalanceAdditions, {down}}, {View::ReportAdditions, {down}}};
    for (const auto &[kind, ways] : cases) {
        QStringList offered;
        for (const QAction *tool : window(kind).findChildren<QAction *>()) {
            if (tool->isVisible() && tool->text().startsWith(u"Режим ввода"))
                offered += tool->text();
        }
        EXPECT_EQ(offered, ways) << kind;
    }
}

TEST_F(ReportWindows, EnterLeadsThroughAllFiguresOfAdditionalData)
{
    startingAt(Year, {2011, 1, 1}, 2);
    for (const int kind : {View::BalanceAdditions, View::ReportAdditions}) {
        TPrimaryGridForm &form = window(kind);
        const TableModel &table = form.table();
        const int first = table.fixedRows(), column = table.fixedCols();
        for (int row = first; row < table.rowCount(); ++row)
            typeAndEnter(form, row);
        for (int row = first; row < table.rowCount(); ++row)
            EXPECT_EQ(table.shownValue({column, row}), Fixed::whole(row)) << kind;
    }
}

TEST_F(ReportWindows, AnArrowBehindTheLastNumberShowsTheNextPeriod)
{
    startingAt(Year, {2011, 1, 1}, 3);
    TPrimaryGridForm &form = window(View::Balance);
    const int period = form.period();
    GridCell last{form.table().colCount() - 1, form.table().rowCount() - 1};
    while (!form.table().canEdit(last))
        --last.row;
    form.grid().setCurrent(last);
    typeAndEnter(form, 5);
    QTest::keyClick(&form.grid(), Qt::Key_Right);
    EXPECT_EQ(form.period(), period + 1);
}

// Enter has gone on to the next line when the second row is added.
TEST_F(ReportWindows, ALineIsDividedWhereItsAmountStands)
{
    const struct {
        int view, line, next;
    } cases[] = {{View::Balance, 1110, 1120}, {View::Report, 2340, 2350}, {View::CashFlow, 4119, 4120}};
    startingAt(Year, {2012, 1, 1}, 1);
    for (const auto &[view, line, next] : cases) {
        SCOPED_TRACE(view);
        TPrimaryGridForm &form = window(view);
        form.grid().setCurrent(lineOf(form, line));
        typeAndEnter(form, 300);
        QTest::keyClick(&form.grid(), Qt::Key_Up);
        choose(form, u"Добавление"_s, naming(u"Первая"_s));
        typeAndEnter(form, 120);
        EXPECT_EQ(codeAt(form, form.current().row), next);
        choose(form, u"Добавление"_s, naming(u"Вторая"_s));
        typeAndEnter(form, 180);
        EXPECT_EQ(cellOf(form, u"Вторая"_s).row, lineOf(form, line).row + 2);
        EXPECT_EQ(amountOf(form, line), 300);
        EXPECT_EQ(amountOf(form, line, 1), 0) << "a year earlier";
        EXPECT_EQ(amountOf(form, next), 0);
        const QString cursorLine = form.table().look({0, form.current().row}).text;
        choose(form, u"Добавление"_s, naming(u"Третья"_s, cursorLine));
        EXPECT_GT(cellOf(form, u"Третья"_s).row, lineOf(form, next).row) << "the line of the cursor is offered too";
    }
}

TEST_F(ReportWindows, AdditionalDataOpenInThePeriodOfTheirStatement)
{
    const struct {
        int statement;
        QString button;
        int opened;
    } cases[] = {{View::Balance, u"Дополнительные данные"_s, View::BalanceAdditions},
        {View::Report, u"Дополнительные данные"_s, View::ReportAdditions},
        {View::Report, u"Дополнение к форме №2"_s, View::ReportAddition}};
    startingAt(Quarter, {2011, 7, 1}, 12);
    for (const auto &[kind, button, opened] : cases) {
        SCOPED_TRACE(opened);
        TPrimaryGridForm &statement = window(kind);
        const auto openAt = [&](int period) -> TPrimaryGridForm & {
            statement.setPeriod(period);
            click(statement, button);
            return dynamic_cast<TPrimaryGridForm &>(*manager->CurrentViewManager()->FindView(opened));
        };
        TPrimaryGridForm &form = openAt(5);
        EXPECT_EQ(form.period(), 5);
        EXPECT_EQ(form.current(), (GridCell{form.table().fixedCols(), form.table().fixedRows()}));
        EXPECT_TRUE(form.table().canEdit(form.current()));
        EXPECT_EQ(openAt(7).period(), 7) << "it was open already";
        EXPECT_EQ(window(opened).period(), 7) << "from the menu it opens as it was";

        QTest::keyClicks(&form.grid(), u"1-"_s);
        EXPECT_EQ(openAt(8).period(), 7) << "the refused text stays";
        form.DiscardEdit();
        const int first = statement.periodChoice().from;
        EXPECT_EQ(openAt(first).period(), first);
    }
}

TEST_F(ReportWindows, AdditionalDataComeFromTheOtherStatements)
{
    startingAt(Quarter, {2011, 7, 1}, 4);
    TPrimaryGridForm &report = window(View::Report), &flows = window(View::CashFlow);
    report.setPeriod(2);
    typeLines(report, {{2110, 70}});
    for (const auto &[period, sinceYearStart] : {std::pair(0, 10), {1, 30}, {2, 60}, {3, 5}, {4, 15}}) {
        flows.setPeriod(period);
        typeLines(flows, {{4111, sinceYearStart}});
    }
    TPrimaryGridForm &form = window(View::ReportAdditions), &ofBalance = window(View::BalanceAdditions);
    const QString cash = u"Поступления денежных средств с начала года"_s, profit = u"Чистая прибыль предыдущего года"_s,
                  depreciation = names(form).last(), leased = names(ofBalance).first();
    EXPECT_EQ(form.period(), 0);
    EXPECT_FALSE(canEnter(form, cash));
    flows.setPeriod(2);
    typeLines(flows, {{4311, 200}});
    const QString ofOperations = u"в том числе от основной деятельности"_s,
                  staff = u"Среднесписочная численность работников, чел."_s;
    form.setPeriod(2);
    enter(form, staff, 0, 12);
    click(form, u"Импорт данных"_s);
    EXPECT_EQ(valueAt(form, ofOperations), 60);
    EXPECT_EQ(valueAt(form, staff), 12) << "the variant doesn't know it";
    for (const auto &[period, received, earned] : {std::tuple(2, 260, 0), {4, 15, 70}, {1, 30, 0}}) {
        form.setPeriod(period);
        EXPECT_EQ(valueAt(form, cash), received);
        EXPECT_EQ(valueAt(form, profit), earned);
    }

    enter(form, depreciation, 0, 8);
    enter(ofBalance, leased, 0, 3);
    picture(form, u"report-additions"_s);
    picture(ofBalance, u"balance-additions"_s);
    shell.answers = {Answer::Yes};
    choose(form, u"Удаление по периоду"_s);
    EXPECT_EQ(valueAt(form, depreciation) + valueAt(form, cash), 0);
    EXPECT_EQ(valueAt(ofBalance, leased), 3) << "of the same family, but of another window";

    click(form, u"Амортизация"_s);
    EXPECT_FALSE(canEnter(form, depreciation));
    TPrimaryGridForm &addition = window(View::ReportAddition);
    EXPECT_TRUE(canEnter(addition, depreciation)) << "what came before the variant";
    addition.setPeriod(1);
    EXPECT_FALSE(canEnter(addition, depreciation));
    picture(addition, u"report-addition"_s);
}
