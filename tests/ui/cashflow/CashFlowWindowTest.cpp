#include "tests/ui/statements/StatementWindows.h"

#include "model/cashflow/FactInputFlowFamily.h"

#include <QLabel>

using namespace Qt::StringLiterals;
using enum PeriodKind;

namespace {

struct CashFlowWindow : StatementWindows {
    static QLineEdit &codeField(QDialog &dialog) { return *dialog.findChildren<QLineEdit *>().last(); }
};

} // namespace

TEST_F(CashFlowWindow, FollowsTheFormsAndGivesTheEnteredFlowsBack)
{
    startingAt(Quarter, {2010, 7, 1}, 7);
    TPrimaryGridForm &form = window(View::CashFlow);
    EXPECT_EQ(form.GetViewName(), u"Дополнительный отчет (форма №4)");
    click(form, u"Нарастающий итог"_s);
    const auto sales = [&] { return form.period() <= 2 ? 20 : 4111; };
    for (int period = 0; period <= 7; ++period) {
        form.setPeriod(period);
        typeLines(form, {{sales(), 10 + period}});
    }
    const auto series = [&] {
        std::vector<double> amounts;
        for (int period = 0; period <= 7; ++period)
            form.setPeriod(period), amounts.push_back(amountOf(form, sales()));
        return amounts;
    };
    click(form, u"Нарастающий итог"_s);
    EXPECT_EQ(series(), (std::vector<double>{10, 21, 33, 13, 27, 42, 58, 17}));
    form.setPeriod(5);
    EXPECT_EQ(captions(form), (QStringList{u"За 9 месяцев 2011 г."_s, u"За 9 месяцев 2010 г."_s}));
    EXPECT_EQ(form.table().look(lineOf(form, 4450)).text, u"X");
    EXPECT_FALSE(form.table().canEdit(lineOf(form, 4450)));
    click(form, u"Нарастающий итог"_s);
    EXPECT_EQ(captions(form).front(), u"За III квартал 2011 г.");
    EXPECT_EQ(series(), (std::vector<double>{10, 11, 12, 13, 14, 15, 16, 17}));

    form.setPeriod(2);
    picture(form, u"flows-2010"_s);
    EXPECT_FALSE(commandOf(form, u"Копирование по периоду"_s)) << "into another form";
    form.setPeriod(3);
    shell.answers = {Answer::Yes};
    choose(form, u"Копирование по периоду"_s);
    form.setPeriod(4);
    EXPECT_EQ(amountOf(form, 4400), 13);
}

TEST_F(CashFlowWindow, RowsAreAddedByTheirCodesRenamedAndDeleted)
{
    create(Year, 2012, 2012);
    TPrimaryGridForm &form = window(View::CashFlow);
    form.grid().setCurrent(lineOf(form, 4450));
    EXPECT_FALSE(commandOf(form, u"Добавление"_s));
    form.grid().setCurrent(lineOf(form, 4120));
    choose(form, u"Добавление"_s,
        naming(u"Штрафы"_s, {}, [](QDialog &dialog) { EXPECT_EQ(codeField(dialog).text(), u"4127"); }));
    EXPECT_EQ(form.current().row, lineOf(form, 4129).row - 1);
    typeLines(form, {{4127, 30}, {4121, 5}});
    EXPECT_EQ(form.table().look(lineOf(form, 4120)).text.left(3), u"(35");

    choose(form, u"Изменение"_s,
        naming(u"Пени"_s, u"Налоги и взносы"_s, [](QDialog &dialog) { codeField(dialog).setText(u"4128"_s); }));
    EXPECT_EQ(cellOf(form, u"Пени"_s), lineOf(form, 4128));
    shell.answers = {Answer::Yes};
    choose(form, u"Удаление статьи"_s);
    EXPECT_FALSE(names(form).contains(u"Пени"));
    EXPECT_EQ(amountOf(form, 4400), -5);
}

TEST_F(CashFlowWindow, ABlankRowIsAddedAndDeletedWithoutAWordAboutItsLine)
{
    create(Quarter, 2012, 2012);
    TPrimaryGridForm &form = window(View::CashFlow);
    form.setPeriod(1);
    typeLines(form, {{4111, 3500}});
    form.setPeriod(2);
    typeLines(form, {{4111, 9000}});
    form.grid().setCurrent(lineOf(form, 4111));
    choose(form, u"Добавление"_s, naming(u"Хлеб"_s));
    select(form, u"Хлеб"_s);
    shell.answers = {Answer::Yes};
    choose(form, u"Удаление статьи"_s);
    for (const auto &[period, amount] : {std::pair(1, 3500), {2, 9000}}) {
        form.setPeriod(period);
        for (const int code : {4111, 4110, 4400})
            EXPECT_EQ(amountOf(form, code), amount) << code;
    }
}

TEST_F(CashFlowWindow, ARowOfTheUserBelongsToALineOfTheAnalysisForm)
{
    TProject &variant = create(Year, 2012, 2012);
    TPrimaryGridForm &form = window(View::CashFlow);
    const auto offered = [&](const QString &chosen = {}) {
        QStringList texts;
        choose(form, u"Изменение"_s, [&](QDialog &dialog) {
            auto &lines = *dialog.findChild<QComboBox *>();
            EXPECT_EQ(lines.isEnabled(), lines.count() > 0);
            texts = {lines.currentText()};
            for (int line = 0; line < lines.count(); ++line)
                texts += lines.itemText(line);
            if (!chosen.isEmpty()) {
                lines.setCurrentText(chosen);
                Q_EMIT lines.activated(lines.currentIndex());
            }
            confirm(dialog);
        });
        return texts;
    };
    const auto &report = static_cast<const TFactInputFlowFamily &>(*variant.family(Family::CashFlow));
    const auto isLinked = [&] { return report.line(35, 16001)->HasEcoFlag(FlowFlag::Linked); };

    form.grid().setCurrent(lineOf(form, 4220));
    choose(form, u"Добавление"_s, naming(u"Патенты"_s));
    const QStringList lines{u"Приобретение внеоборотных активов"_s, u"Финансовые вложения"_s, u"Не определена"_s};
    EXPECT_EQ(offered(u"Финансовые вложения"_s), QStringList(lines[2]) + lines);
    EXPECT_EQ(report.line(35, 16001)->LinkNumber(), 112);
    EXPECT_TRUE(isLinked());
    EXPECT_EQ(offered(), QStringList(lines[1]) + lines);
    EXPECT_EQ(offered(u"Не определена"_s), QStringList(lines[1]) + lines);
    EXPECT_FALSE(isLinked());

    form.grid().setCurrent(lineOf(form, 4221)); // a row below a line of the form
    choose(form, u"Добавление"_s, naming(u"Станки"_s));
    select(form, u"Станки"_s);
    EXPECT_EQ(offered(), QStringList{QString()});
}

TEST_F(CashFlowWindow, AnOutflowWithoutAnAmountShowsBracketsAndIsStillEmpty)
{
    create(Year, 2012, 2012);
    TPrimaryGridForm &form = window(View::CashFlow);
    const auto blank = [&](int code) {
        const CellLook look = form.table().look(lineOf(form, code));
        EXPECT_EQ(look.text, QString()) << code;
        return look.blank;
    };
    EXPECT_EQ(blank(4121), u"(  )");
    EXPECT_EQ(blank(4120), u"(  )");
    EXPECT_EQ(blank(4111), QString());
    EXPECT_EQ(form.table().look(cellOf(form, u"Денежные потоки от текущих операций"_s)).blank, QString());
    typeLines(form, {{4121, 5}});
    EXPECT_EQ(form.table().look(lineOf(form, 4121)).text.left(2), u"(5");
}

// 10.3 + 10.3 - 5 = 15.6 and 0.3 + 0.3 = 0.6 give 16.2.
TEST_F(CashFlowWindow, PastedTotalsThatWereRoundedOneByOneStayAsTheyAre)
{
    create(Year, 2012, 2012);
    TPrimaryGridForm &form = window(View::CashFlow);
    const Lines reported = {{4111, 10}, {4112, 10}, {4110, 21}, {4121, 5}, {4120, 5}, {4100, 16}, {4210, 1}, {4200, 1},
        {4400, 16}, {4500, 16}};
    std::vector<CellText> texts;
    for (const auto &[code, amount] : reported)
        texts.push_back({lineOf(form, code), QString::number(amount), true});
    EXPECT_FALSE(form.table().store(texts));
    for (const auto &[code, amount] : reported)
        EXPECT_EQ(amountOf(form, code), amount) << code;
}

TEST_F(CashFlowWindow, AWrongCodeIsRefused)
{
    create(Year, 2012, 2012);
    TPrimaryGridForm &form = window(View::CashFlow);
    form.grid().setCurrent(lineOf(form, 4110));
    QStringList refusals;
    choose(form, u"Добавление"_s, naming(u"Гранты"_s, {}, [&](QDialog &dialog) {
        for (const QString &code : {u"4111"_s, u"4125"_s, u"41x"_s}) {
            codeField(dialog).setText(code);
            inNextDialog([&](QDialog &box) {
                for (const QLabel *label : box.findChildren<QLabel *>())
                    refusals += label->text();
                refusals.removeAll(QString());
                box.reject();
            });
            dialog.accept();
        }
        codeField(dialog).setText(u"4110"_s);
    }));
    EXPECT_EQ(refusals,
        (QStringList{u"Статья с таким кодом уже существует."_s, u"Некорректное значение кода - 4125."_s,
            u"Некорректное значение кода - 41x."_s}));
    EXPECT_EQ(form.current().row, lineOf(form, 4111).row - 1);
}

TEST_F(CashFlowWindow, AHiddenLineOfTheOldFormComesBack)
{
    create(Year, 2008, 2008);
    TPrimaryGridForm &form = window(View::CashFlow);
    form.grid().setCurrent(lineOf(form, 170));
    choose(form, u"Добавление"_s, confirm);
    enter(form, u"проценты по долговым обязательствам"_s, 0, 70);
    EXPECT_EQ(amountOf(form, 420), -70);
    shell.answers = {Answer::Yes, Answer::Yes};
    choose(form, u"Удаление статьи"_s);
    EXPECT_EQ(amountOf(form, 170), 70) << "the line keeps what its last part held";
    EXPECT_EQ(amountOf(form, 420), -70);

    form.grid().setCurrent(lineOf(form, 170));
    choose(form, u"Добавление"_s, confirm);
    enter(form, u"проценты по долговым обязательствам"_s, 0, 70);
    shell.answers = {Answer::Yes, Answer::No};
    choose(form, u"Удаление статьи"_s);
    EXPECT_EQ(amountOf(form, 170), 0);
    EXPECT_EQ(amountOf(form, 420), 0);
}

TEST_F(CashFlowWindow, ExportsTheOfficialForm)
{
    const struct {
        int year, opening, sales, payments, closing;
        bool isCumulative;
        const char16_t *period, *date;
    } cases[] = {{2005, 10, 20, 150, 430, true, u"за 9 месяцев 2005 г.", u"05 09 30"},
        {2005, 10, 20, 150, 430, false, u"за 3-й квартал 2005 г.", u"05 09 30"},
        {2012, 4450, 4111, 4121, 4500, true, u"за 9 месяцев 2012 г.", u"30 09 12"}};
    for (const auto &c : cases) {
        create(Quarter, c.year, c.year);
        TPrimaryGridForm &form = window(View::CashFlow);
        if (!c.isCumulative)
            click(form, u"Нарастающий итог"_s);
        form.setPeriod(c.isCumulative ? 1 : 3);
        typeLines(form, {{c.opening, 30}});
        form.setPeriod(3);
        typeLines(form, {{c.sales, 120}});
        const Printout printout = form.printouts(ExportTarget::Document).at(0);
        EXPECT_EQ(printout.title, u"Отчёт о движении денежных средств\n"_s + QString::fromUtf16(c.period));
        EXPECT_EQ(printout.form->lines.at(0).codes, QStringList{u"0710004"_s});
        EXPECT_EQ(printout.form->lines.at(1).codes.join(u' '), QString::fromUtf16(c.date));
        const std::vector<PrintRow> &rows = printout.tables.at(0).rows;
        for (const auto &[code, amount] : {std::pair(c.opening, 30), {c.sales, 120}, {c.closing, 150}})
            EXPECT_EQ(rows.at(std::size_t(lineOf(form, code).row - 1)).cells[2].value, Fixed::whole(amount)) << code;
        EXPECT_EQ(std::ranges::count(rows, true, &PrintRow::centred), c.year > 2010 ? 3 : 0);
        const auto shown = [&](int code) { return rows.at(std::size_t(lineOf(form, code).row - 1)).cells[3].shown(); };
        EXPECT_EQ(shown(c.sales), u"0");
        EXPECT_EQ(shown(c.payments), u"(\u00a0)");
        manager->CloseAllProjects(true);
    }
}

TEST_F(CashFlowWindow, LeadsToTheSettlementsWithTheBudget)
{
    fact();
    click(window(View::CashFlow), u"Расчеты с бюджетом"_s);
    auto &form = dynamic_cast<TPrimaryGridForm &>(*manager->CurrentViewManager()->views().back());
    EXPECT_EQ(names(form).first(), u"Платежи в бюджет");
    enter(form, u"Налоги и сборы"_s, 1, 20);
    enter(form, u"Дивиденды государству"_s, 1, 5);
    EXPECT_EQ(valueAt(form, u"Платежи в бюджет"_s, 1), 25);
    EXPECT_FALSE(canEnter(form, u"Поступления из бюджета"_s));
    picture(form, u"budget"_s);
}
