#include "tests/ui/Windows.h"

#include "model/names/StatementRows.h"
#include "model/statements/FinLocalInFamily.h"
#include "ui/statements/BalanceForm.h"
#include "ui/statements/UserRows.h"

#include <QClipboard>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>

#include <random>

using namespace Qt::StringLiterals;

namespace {

struct Balance : Windows {
    TBalanceForm &open(PeriodKind kind, int from, int to, bool isFact = true)
    {
        create(kind, from, to, ProjectCreateStruct::Production, isFact);
        return show<TBalanceForm>(2);
    }
    TFinLocalInpItem &row(const TBalanceForm &form, int ident) { return *form.family().inputRow(ident); }

    static void goTo(TBalanceForm &form, int ident, int column = 2)
    {
        form.grid().setCurrent({column, form.table().indexOf(*form.family().inputRow(ident)).value()});
    }
    static ViewButton command(const TBalanceForm &form, const QString &text) // of its menu
    {
        const QList<ViewButton> menu = form.table().spec().menu;
        return *std::find_if(menu.begin(), menu.end(), [&](const ViewButton &b) { return b.text == text; });
    }
    static QString captions(const TBalanceForm &form)
    {
        QStringList captions;
        for (int column = 2; column < form.table().colCount(); ++column)
            captions += form.table().look({column, 0}).text.simplified();
        return captions.join(u" | "_s);
    }
    static QString shown(const TBalanceForm &form, int column)
    {
        return form.table().look({column, form.current().row}).text.replace(u'\u00a0', u' ');
    }
    static QString status(const TBalanceForm &form)
    {
        for (const QLabel *label : form.findChildren<QLabel *>()) {
            if (label->text().startsWith(u"А: "))
                return label->text().replace(u'\u00a0', u' ');
        }
        return {};
    }
};

} // namespace

TEST_F(Balance, HasTheColumnsAndSectionsOfEachForm)
{
    const struct {
        int year;
        const char16_t *captions, *third;
    } cases[] = {
        {1999, u"На начало года | На конец периода", u"ИТОГО по разделу III"},
        {2002, u"На начало года | На конец периода", u"ИТОГО по разделу III"},
        {2005, u"На начало года | На конец периода", u"ИТОГО по разделу III"},
        {2011, u"На 31 декабря 2011 г. | На 31 декабря 2010 г. | На 31 декабря 2009 г.", u"Итого по разделу III"},
        {2012, u"На 31 декабря 2012 г. | На 31 декабря 2011 г. | На 31 декабря 2010 г.", u"Итого по разделу III"},
    };
    for (const auto &c : cases) {
        TBalanceForm &form = open(PeriodKind::Year, c.year, c.year);
        EXPECT_EQ(captions(form), QString::fromUtf16(c.captions));
        click(form, u"III"_s);
        EXPECT_EQ(form.table().look({0, form.current().row}).text, QString::fromUtf16(c.third));
        click(form, u"ПИ"_s);
        click(form, u"I"_s);
        EXPECT_LT(form.grid().core().topRow(), form.current().row - 3); // what the total adds up is in sight, too
        manager->CloseAllProjects(true);
    }
}

TEST_F(Balance, OffersItsButtonsInTheMenuToo)
{
    TBalanceForm &form = open(PeriodKind::Year, 2012, 2012);
    QTimer::singleShot(0, [] {
        QWidget *menu = QApplication::activePopupWidget();
        for (QAction *tool : menu->findChild<QMenu *>()->actions()) {
            if (tool->text() == u"Переход к III разделу")
                tool->trigger();
        }
        menu->close();
    });
    QTest::keyClick(&form.grid(), Qt::Key_F10, Qt::AltModifier);
    EXPECT_EQ(form.currentRow()->GetIdentNo(), 4900);
}

TEST_F(Balance, TellsHowMuchTheSidesDiffer)
{
    TBalanceForm &form = open(PeriodKind::Year, 2010, 2010);
    form.GetProject().scaleValue = 1000;
    form.GetProject().command([&] {
        row(form, 1100).SetData(1, 0, Fixed::whole(1500500)), row(form, 4100).SetData(1, 0, Fixed::whole(1501000));
    });
    form.grid().setCurrent({3, 3}); // the end of the period
    EXPECT_EQ(status(form), u"А: 1 500,5000 П: 1 501,0000  П > А на 0,5000");
    form.grid().setCurrent({2, 3});
    EXPECT_EQ(status(form), u"А: 0,0000 П: 0,0000");
}

TEST_F(Balance, ShowsAsMuchDetailAsItsViewAsksFor)
{
    TBalanceForm &form = open(PeriodKind::Year, 2012, 2012);
    const QString stock = u"сырье, материалы и другие аналогичные ценности"_s, cash = u"касса"_s;
    const struct {
        const char16_t *view;
        bool stock, cash;
    } cases[] = {{u"С", false, false}, {u"Р", true, false}, {u"Р+", true, true}};
    for (const auto &c : cases) {
        click(form, QString::fromUtf16(c.view));
        EXPECT_EQ(names(form).contains(stock), c.stock);
        EXPECT_EQ(names(form).contains(cash), c.cash);
    }
}

TEST_F(Balance, TheLineOfRetainedEarningsCountsThoseThatTheViewHides)
{
    using namespace BalanceLine;
    TBalanceForm &form = open(PeriodKind::Quarter, 2012, 2012);
    const Fixed unit = Fixed::whole(int(form.GetProject().scaleValue));
    const auto enter = [&](int ident, int amount) {
        goTo(form, ident);
        const CellText typed{form.current(), QString::number(amount)};
        EXPECT_FALSE(form.table().store({&typed, 1}));
    };
    const auto amount = [&](int ident) { return int((row(form, ident).GetData(1, 0) / unit).toReal()); };
    click(form, u"Р+"_s);
    enter(PastProfit, 1000);
    enter(LossOfYear, 300);
    enter(RetainedEarnings, 1758);
    for (const QString &view : {u"С"_s, u"Р"_s}) {
        click(form, view);
        goTo(form, RetainedEarnings);
        EXPECT_EQ(shown(form, 2), u"2 458,000");
        EXPECT_EQ(form.table().editText(form.current()), u"2458");
        enter(RetainedEarnings, 2500);
        EXPECT_EQ(amount(RetainedEarnings), 1800);
        EXPECT_EQ(amount(Equity), 2500);
        enter(RetainedEarnings, 2458);
    }
    form.run(command(form, u"Копирование данных по строке"_s));
    form.setPeriod(2);
    EXPECT_EQ(shown(form, 2), u"2 458,000");
    shell.answers = {Answer::Yes};
    form.run(command(form, u"Удаление данных по строке"_s));
    EXPECT_EQ(shown(form, 2), QString());
    EXPECT_EQ(row(form, PastProfit).GetData(2, 0), Fixed());
    EXPECT_EQ(amount(PastProfit), 1000);
}

namespace {

// What a window shows of the parts of a total. Parts that it hides count by their own parts.
class ShownParts : public Formula::Source {
public:
    ShownParts(const TableModel &table, const TFinLocalInpItem &total, int column) :
        m_table(table), m_total(total), m_column(column)
    {
    }

    Fixed sum()
    {
        const int period = m_table.periodAt(m_column);
        Fixed sum;
        const auto below = m_total.subRows(period);
        for (const TFinLocalInpItem *row : below)
            sum += amount(*row);
        return below.empty() ? m_total.master().GetFormula(m_total.edition(period)).evaluate(*this, period) : sum;
    }
    bool any() const { return m_any; } // some are shown

private:
    Fixed value(std::size_t operand, int period) const override
    {
        const auto formula = m_total.master().GetFormula(m_total.edition(period)).operands();
        return amount(*static_cast<TFinLocalInFamily *>(m_total.GetFamily())->inputRow(formula[operand].ident));
    }
    bool startsYear(int) const override { return false; }

    Fixed amount(const TFinLocalInpItem &row) const
    {
        if (const std::optional<int> place = m_table.indexOf(row)) {
            m_any = true;
            return m_table.shownValue({m_column, *place});
        }
        ShownParts parts(m_table, row, m_column);
        const Fixed sum = parts.sum();
        m_any |= parts.any();
        return sum;
    }

    const TableModel &m_table;
    const TFinLocalInpItem &m_total;
    const int m_column;
    mutable bool m_any = false;
};

} // namespace

TEST_F(Balance, InEveryViewTheShownLinesAddUpAndTypedNumbersReadBack)
{
    std::mt19937 random(7);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    const int years[] = {1999, 2002, 2005, 2011, 2012};
    for (int round = 0; round < 15; ++round) {
        const bool isFact = below(3) > 0;
        const int year = years[round % 5];
        TBalanceForm &form = open(PeriodKind::Year, year, year, isFact);
        const TableModel &table = form.table();
        const int period = form.period();
        SCOPED_TRACE(std::to_string(round) + (isFact ? ": fact of " : ": plan of ") + std::to_string(year));
        for (int rows = isFact && year > 2000 ? below(4) : 0; rows > 0; --rows) {
            TFinLocalInpItem &parent = *static_cast<TFinLocalInpItem *>(
                form.family().rows()[std::size_t(below(int(form.family().rows().size())))]);
            const auto add = [&](TFinLocalInpItem &total) {
                if (total.hasFlag(period, FinFlag::UserRows) && !total.isUserRow())
                    addUserRow(total, u"x%1"_s.arg(rows)).parentRow()->SetMark(form.ViewKind(), true);
            };
            form.GetProject().command([&] { add(below(2) ? parent : row(form, BalanceLine::RetainedEarnings)); });
        }
        const auto expectSums = [&] {
            for (int at = table.fixedRows(); at < table.rowCount(); ++at) {
                const auto &total = *static_cast<const TFinLocalInpItem *>(table.rowAt(at));
                for (int column = table.fixedCols(); total.isComputed(period) && column < table.colCount(); ++column) {
                    ShownParts parts(table, total, column);
                    const Fixed sum = parts.sum();
                    EXPECT_EQ(table.shownValue({column, at}), parts.any() ? sum : table.shownValue({column, at}))
                        << qPrintable(total.GetName());
                }
            }
        };
        for (const int view : {BalanceView::Full, BalanceView::Standard, BalanceView::Extended}) {
            form.GetProject().SetBalanceViewType(view);
            form.describeAnew();
            for (int typing = 0; typing < 60 && !HasFailure(); ++typing) {
                const GridCell cell{table.fixedCols() + below(table.colCount() - table.fixedCols()),
                    table.fixedRows() + below(table.rowCount() - table.fixedRows())};
                const int amount = below(100'000);
                const CellText typed{cell, QString::number(amount)};
                if (table.canEdit(cell) && !form.table().store({&typed, 1})) {
                    EXPECT_EQ(table.shownValue(cell), Fixed::whole(amount))
                        << qPrintable(table.look({0, cell.row}).text);
                }
            }
            expectSums();
            const PrintTable document = form.printouts(ExportTarget::Document).at(0).tables.at(0);
            for (const PrintRow &printed : document.rows) { // as the window shows it
                const QString name = printed.cells[std::size_t(document.nameColumn)].text;
                for (int at = table.fixedRows(); at < table.rowCount(); ++at) {
                    if (table.look({0, at}).text == name && name.startsWith(u"Нераспределенная")) {
                        EXPECT_EQ(printed.cells.back().value, table.shownValue({table.colCount() - 1, at}));
                    }
                }
            }
        }
        manager->CloseAllProjects(true);
    }
}

TEST_F(Balance, ChangesPeriodsWithoutMovingTheCursor)
{
    TBalanceForm &form = open(PeriodKind::Quarter, 2010, 2011);
    goTo(form, 2600, 3); // its end
    const TVyrItem *cash = form.currentRow();
    form.setPeriod(5); // the forms of 2011: the end comes first, and other rows stand above
    EXPECT_EQ(form.currentRow(), cash);
    EXPECT_EQ(form.current().column, 2);
    QTest::keyClick(&form.grid(), Qt::Key_Left);
    EXPECT_EQ(form.period(), 4);
    form.setPeriod(8);
    EXPECT_TRUE(manager->SaveProject(form.GetProject()));
    QCoreApplication::processEvents();
    EXPECT_EQ(form.period(), 8);
    EXPECT_EQ(form.currentRow(), cash);
    start();
    ASSERT_TRUE(manager->OpenVariant(1));
    EXPECT_EQ(show<TBalanceForm>(2).period(), 8);
}

TEST_F(Balance, TakesWhatIsTypedAndPasted)
{
    TBalanceForm &form = open(PeriodKind::Year, 2012, 2012);
    click(form, u"С"_s);
    goTo(form, 1100);
    QTest::keyClicks(&form.grid(), u"15"_s);
    QTest::keyClick(form.grid().findChild<QLineEdit *>(), Qt::Key_Return);
    EXPECT_EQ(form.currentRow()->GetIdentNo(), 1110);
    QGuiApplication::clipboard()->setText(u"1 000,5\t7\nбрак\t8\n-3\n"_s);
    form.grid().PasteGridSelection();
    EXPECT_EQ(row(form, 1110).GetData(1, 0), Fixed()); // one text can't be read, so nothing is taken
    form.grid().setCurrent({form.current().column, form.current().row - 1});
    QGuiApplication::clipboard()->setText(u"1 000,5\t7\n—\t8\n-3\n"_s);
    form.grid().PasteGridSelection();
    EXPECT_EQ(row(form, 1110).GetData(1, 0), Fixed::fromRaw(10005000));
    EXPECT_EQ(row(form, 1110).GetData(1, 1), Fixed::whole(7));
    EXPECT_EQ(row(form, 1120).GetData(1, 0), Fixed());
    EXPECT_EQ(row(form, 1120).GetData(1, 1), Fixed::whole(8));
    EXPECT_EQ(row(form, 1130).GetData(1, 0), Fixed()); // may not be negative
    EXPECT_EQ(row(form, 1900).GetData(1, 0), Fixed::fromRaw(10155000));
}

TEST_F(Balance, CopiesNothingFromBesideAHeading)
{
    TBalanceForm &form = open(PeriodKind::Year, 2012, 2012);
    row(form, 1100).SetData(1, 0, Fixed::whole(7));
    form.grid().setCurrent({form.table().fixedCols(), form.table().fixedRows()});
    ASSERT_EQ(form.currentRow()->GetName(), u"I. ВНЕОБОРОТНЫЕ АКТИВЫ");
    QTest::keyClick(&form.grid(), Qt::Key_Down, Qt::ShiftModifier);
    form.grid().CopyGridSelection();
    EXPECT_EQ(QGuiApplication::clipboard()->text(), u"\r\n7\r\n");
}

TEST_F(Balance, AddsRenamesAndDeletesRows)
{
    TBalanceForm &form = open(PeriodKind::Year, 2010, 2012);
    goTo(form, 1100);
    row(form, 1100).SetData(1, 0, Fixed::whole(5));
    inNextDialog([&](QDialog &dialog) {
        press(Qt::Key_Return); // without a name
        type(u" Patents "_s);
        press(Qt::Key_Return);
        EXPECT_FALSE(dialog.isVisible());
    });
    inNextDialog([](QDialog &message) { message.accept(); });
    form.addRow();
    const TFinLocalInpItem *patents = form.currentRow();
    EXPECT_EQ(patents->GetName(), u"Patents");
    EXPECT_EQ(patents->GetData(1, 0), Fixed::whole(5)); // the first part of a row takes its values over

    inNextDialog([](QDialog &) { type(u"Licences"_s), press(Qt::Key_Return); });
    form.renameRow();
    EXPECT_EQ(form.currentRow(), patents);
    EXPECT_TRUE(names(form).contains(u"Licences"_s));

    ASSERT_TRUE(manager->SaveProject(form.GetProject()));
    start();
    ASSERT_TRUE(manager->OpenVariant(1));
    TBalanceForm &again = show<TBalanceForm>(2);
    EXPECT_TRUE(names(again).contains(u"Licences"_s));
    again.goTo(*row(again, 1100).branches().front());
    shell.answers = {Answer::Yes, Answer::Yes};
    again.deleteRow();
    EXPECT_FALSE(names(again).contains(u"Licences"_s));
    EXPECT_EQ(row(again, 1100).GetData(1, 0), Fixed::whole(5));
}

TEST_F(Balance, GivesARowTheNameThatWasTypedAsFarAsItCanBeStored)
{
    TBalanceForm &form = open(PeriodKind::Year, 2010, 2012);
    goTo(form, 1100);
    const auto add = [&form](const QString &name) {
        inNextDialog([name](QDialog &dialog) { type(name), dialog.accept(); });
        form.addRow();
    };
    add(u"Patents on inventions"_s);
    shell.answers = {Answer::Yes};
    form.deleteRow();
    goTo(form, 1100);
    add(u"Patents"_s); // the deleted one is still proposed
    EXPECT_EQ(form.currentRow()->GetName(), u"Patents");
    add(u"50 m²"_s);
    EXPECT_EQ(form.currentRow()->GetName(), u"50 m");
}

TEST_F(Balance, AsksAgainForANameThatIsTaken)
{
    TBalanceForm &form = open(PeriodKind::Year, 2010, 2012);
    goTo(form, 1100);
    for (const QString &name : {u"Patents"_s, u"Licences"_s}) {
        inNextDialog([name](QDialog &) { type(name), press(Qt::Key_Return); });
        form.addRow();
    }
    inNextDialog([](QDialog &dialog) {
        type(u"Patents"_s), press(Qt::Key_Return);
        EXPECT_TRUE(dialog.isVisible());
        press(Qt::Key_End), type(u"2"_s), press(Qt::Key_Return);
    });
    inNextDialog([](QDialog &message) { message.accept(); });
    form.renameRow();
    EXPECT_EQ(form.currentRow()->GetName(), u"Patents2");

    form.goTo(*row(form, 1100).branches().front());
    inNextDialog([](QDialog &) { type(u"Trademarks"_s), press(Qt::Key_Return); });
    form.renameRow();
    EXPECT_LT(names(form).indexOf(u"Trademarks"_s), names(form).indexOf(u"Patents2"_s)); // it stays in its place
}

TEST_F(Balance, ProposesLongNamesInADialogOfUsualWidth)
{
    TBalanceForm &form = open(PeriodKind::Year, 2010, 2012);
    const QString name = u"Licences "_s.repeated(25).trimmed();
    goTo(form, 1100);
    inNextDialog([&](QDialog &) { type(name), press(Qt::Key_Return); });
    form.addRow();
    shell.answers = {Answer::Yes};
    form.deleteRow();
    goTo(form, 1100);
    inNextDialog([&](QDialog &dialog) {
        EXPECT_GE(dialog.findChild<QComboBox *>()->findText(name), 0);
        EXPECT_LT(dialog.width(), 600);
        dialog.reject();
    });
    form.addRow();
}

TEST_F(Balance, TakesRowsSinceTheFormThatNamesThem)
{
    TBalanceForm &form = open(PeriodKind::Year, 1999, 2000);
    for (int period : {1, 2}) {
        form.setPeriod(period);
        goTo(form, 1100);
        EXPECT_EQ(command(form, u"Добавление статьи ..."_s).enabled(form), period == 2);
    }
}

TEST_F(Balance, CopiesAndClears)
{
    TBalanceForm &form = open(PeriodKind::Quarter, 2010, 2012);
    const auto run = [&](const QString &text) {
        const ViewButton button = command(form, text);
        EXPECT_TRUE(!button.enabled || button.enabled(form)) << qPrintable(text);
        form.run(button);
    };
    form.setPeriod(4);
    goTo(form, 1100, 3);
    EXPECT_FALSE(command(form, u"Копирование данных на начало года"_s).enabled(form)); // the column is empty
    row(form, 1100).SetData(4, 0, Fixed::whole(5));
    run(u"Копирование данных на начало года"_s); // the year has ended: its last values begin the next one
    EXPECT_EQ(row(form, 1100).GetSum(1, 1, 12), Fixed::whole(20));
    EXPECT_EQ(row(form, 1100).GetData(8, 1), Fixed::whole(5));
    run(u"Копирование данных по строке"_s);
    EXPECT_EQ(row(form, 1100).GetData(12, 0), Fixed::whole(5));
    shell.answers = {Answer::Yes};
    run(u"Удаление по периоду"_s);
    EXPECT_EQ(row(form, 1900).GetData(4, 0), Fixed());
    EXPECT_EQ(row(form, 1900).GetData(5, 0), Fixed::whole(5));

    form.setPeriod(5);
    goTo(form, 1100, 2);
    inNextDialog([](QDialog &dialog) { // to the same column of the form before
        auto boxes = dialog.findChildren<QComboBox *>();
        boxes[0]->setCurrentIndex(boxes[0]->findText(u"31.03.2010"_s));
        Q_EMIT boxes[0]->activated(boxes[0]->currentIndex());
        EXPECT_EQ(boxes[1]->itemText(1), u"На конец периода");
        boxes[1]->setCurrentIndex(1);
        Q_EMIT boxes[1]->activated(1);
        dialog.accept();
    });
    run(u"Копирование в указанный период ..."_s);
    EXPECT_EQ(row(form, 1100).GetData(1, 0), Fixed::whole(5));
    EXPECT_EQ(row(form, 1100).GetData(1, 1), Fixed());
}

TEST_F(Balance, OfAPlanIsItsOpeningBalance)
{
    TBalanceForm &form = open(PeriodKind::Quarter, 2011, 2012, false);
    EXPECT_EQ(form.GetViewName(), u"Исходный баланс");
    EXPECT_EQ(form.period(), 0);
    EXPECT_EQ(captions(form), u"На начало года | На конец периода");
    goTo(form, 1100, 3);
    EXPECT_TRUE(form.table().canEdit(form.current()));
    EXPECT_EQ(form.table().spec().menu.size(), 1); // a key for the forecast
}

TEST_F(Balance, TakesAPastedColumnOfAnOfficialFormAndNamesEachRefusedCell)
{
    TBalanceForm &form = open(PeriodKind::Year, 2012, 2012);
    const auto paste = [&](const QString &column) {
        goTo(form, 1100);
        QGuiApplication::clipboard()->setText(column);
        QTest::keySequence(&form.grid(), QKeySequence::Paste);
    };
    paste(u"100\n-\n\u2014\n7\n"_s);
    EXPECT_EQ(form.currentRow(), &row(form, 1100)); // a refusal would have led to its cell
    EXPECT_EQ(row(form, 1900).GetData(1, 0), Fixed::whole(107) * Fixed::whole(int(form.GetProject().scaleValue)));

    const int first = form.current().row;
    const CellText texts[] = {{{2, first}, u"(5 000)"_s}, {{2, first + 1}, u"100000000000001"_s}};
    const QStringList reasons = form.table().store(texts).value().why.split(u'\n');
    ASSERT_EQ(reasons.size(), 2);
    EXPECT_TRUE(reasons[0].startsWith(u"Нематериальные активы"_s)) << qPrintable(reasons[0]);
    EXPECT_TRUE(reasons[1].contains(u"Слишком большое число"_s));
}

TEST_F(Balance, TakesAPastedTotalWhosePartsAreTotalsToo)
{
    TBalanceForm &form = open(PeriodKind::Year, 2012, 2012);
    click(form, u"Р"_s);
    const int receivables = form.table().indexOf(row(form, 2480)).value();
    for (const QStringList &column : {QStringList{u"1000"_s, u"900"_s, u"100"_s}, {u"301"_s, u"100"_s, u"200"_s}}) {
        std::vector<CellText> texts;
        for (const QString &text : column)
            texts.push_back({{2, receivables + int(texts.size())}, text, true});
        EXPECT_FALSE(form.table().store(texts)) << "over larger amounts";
        EXPECT_EQ(form.table().editText(texts[0].cell), column[0]);
        EXPECT_EQ(form.table().editText(texts[1].cell), column[1]);
    }
}

TEST_F(Balance, HasNoKeyThatOverwritesLaterPeriodsAndNoRowsToDrag)
{
    TBalanceForm &form = open(PeriodKind::Year, 2011, 2012);
    EXPECT_TRUE(command(form, u"Копирование данных по строке"_s).keys.isEmpty());
    for (int at = form.table().fixedRows(); at < form.table().rowCount(); ++at)
        EXPECT_FALSE(form.table().canMove(at, at));
}
