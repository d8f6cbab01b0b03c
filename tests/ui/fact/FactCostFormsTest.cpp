#include "tests/ui/EcoWindows.h"

#include "model/names/EcoFlag.h"
#include "model/names/Views.h"

#include <QCheckBox>
#include <QRadioButton>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

struct FactCostForms : EcoWindows {
    static void enterWage(TPrimaryGridForm &form, const QString &name, double people, double wage)
    {
        if (!canEnter(form, name, 2))
            choose(form, u"Сменить расчетный"_s);
        enter(form, name, 1, people);
        enter(form, name, 2, wage);
    }
    static void typeThenTab(TPrimaryGridForm &form, int number)
    {
        QTest::keyClicks(&form.grid(), QString::number(number));
        QTest::keyClick(&form.grid(), Qt::Key_Tab);
    }
    static void clickOn(TPrimaryGridForm &form, GridCell cell)
    {
        QTest::mouseClick(form.grid().viewport(), Qt::LeftButton, {}, form.grid().core().rectOf(cell).center());
        ASSERT_EQ(form.current(), cell);
    }
};

const QString Total = u"Себестоимость произведенной продукции"_s, Other = u"Прочие затраты"_s;
const QString Variable = u"Прочие переменные затраты"_s, Workers = u"Работники 1"_s;

} // namespace

TEST_F(FactCostForms, WagesAreEnteredByTheMonthAndShownAmongTheCosts)
{
    fact();
    TPrimaryGridForm &costs = window(View::FactCosts), &staff = window(View::FactStaff);
    click(staff, u"Ввод среднемесячной заработной платы"_s);
    enterWage(staff, Workers, 2, 30000);
    EXPECT_EQ(valueAt(staff, Workers, 0), 180000); // a quarter
    EXPECT_EQ(valueAt(staff, Workers, 2), 30000);
    click(staff, u"Ввод среднемесячной заработной платы"_s);
    EXPECT_EQ(valueAt(staff, Workers, 2), 90000);

    const QString wages = u"Затраты на оплату труда работников основного производства"_s;
    EXPECT_EQ(valueAt(costs, wages), 180000);
    EXPECT_FALSE(canEnter(costs, wages));
    EXPECT_EQ(costs.table().outline(cellOf(costs, wages).row).box, RowOutline::Box::None);
}

TEST_F(FactCostForms, TypedContributionsStayWhenTheWagesChange)
{
    fact();
    TPrimaryGridForm &costs = window(View::FactCosts), &staff = window(View::FactStaff);
    const QString contributions = u"Начисления на ФОТ основных работников"_s;
    enterWage(staff, Workers, 1, 1000);
    enter(costs, contributions, 0, 300);
    EXPECT_TRUE(costs.table().rowAt(cellOf(costs, contributions).row)->HasEcoFlag(EcoFlag::PriceFromSum));
    enterWage(staff, Workers, 2, 1000);
    EXPECT_EQ(valueAt(costs, contributions), 300);
    EXPECT_EQ(valueAt(costs, Total), 2300);
}

TEST_F(FactCostForms, StaffMoveWithinTheirKind)
{
    fact();
    TPrimaryGridForm &form = window(View::FactStaff);
    select(form, Workers);
    choose(form, u"Добавление"_s, naming(u"Токари"_s, u"Затраты на оплату труда основных работников"_s));
    const auto canMove = [&](const QString &onto) {
        return form.table().canMove(cellOf(form, u"Токари"_s).row, cellOf(form, onto).row);
    };
    EXPECT_TRUE(canMove(Workers));
    EXPECT_FALSE(canMove(u"ФЗП АУП"_s));
    EXPECT_FALSE(canMove(u"Затраты на оплату труда основных работников"_s));
}

TEST_F(FactCostForms, AnOverheadIsDividedWithoutLosingItsValues)
{
    fact();
    TPrimaryGridForm &form = window(View::FactCosts);
    enter(form, Other, 0, 120);
    select(form, Other);
    choose(form, u"Добавление"_s, naming(u"Связь"_s));
    choose(form, u"Добавление"_s, naming(u"Охрана"_s));
    enter(form, u"Охрана"_s, 0, 30);
    EXPECT_EQ(valueAt(form, u"Связь"_s), 120);
    EXPECT_EQ(valueAt(form, Total), 150);

    select(form, u"Прямые затраты"_s);
    EXPECT_FALSE(commandOf(form, u"Добавление"_s));
}

TEST_F(FactCostForms, ANewRowBeginsInTheQuarterWhereTheRowBeforeItBegan)
{
    fact();
    TPrimaryGridForm &costs = window(View::FactCosts), &staff = window(View::FactStaff);
    select(costs, Other);
    choose(costs, u"Добавление"_s, naming(u"Связь"_s));
    const auto columnOfNewAfter = [](TPrimaryGridForm &form, std::initializer_list<int> entered) {
        const QString last = form.currentRow()->GetName(), added = last + u" и др."_s;
        for (int column : entered)
            enter(form, last, column, 1 + column);
        select(form, last, entered.end()[-1]);
        choose(form, u"Добавление"_s, naming(added));
        EXPECT_EQ(form.currentRow()->GetName(), added);
        return form.current().column - form.table().fixedCols();
    };
    EXPECT_EQ(columnOfNewAfter(costs, {0, 1, 2, 3}), 0);
    EXPECT_EQ(columnOfNewAfter(costs, {3}), 3);
    EXPECT_EQ(columnOfNewAfter(costs, {3, 1}), 1);

    select(staff, Workers, 9);
    EXPECT_EQ(columnOfNewAfter(staff, {9, 10}), 9);
}

// The first row of a heading takes over its numbers.
TEST_F(FactCostForms, AHeadingIsDividedWhereTheUserStands)
{
    const QString above = u"Услуги сторонних организаций"_s;
    const struct {
        std::vector<int> amounts; // of the heading
        QString from;
        int column;
        std::vector<Qt::Key> keys;
        int expected;
    } cases[] = {
        {{1, 2}, Other, 1, {Qt::Key_5, Qt::Key_Right}, 1}, // where the typing began
        {{0, 1}, above, 0, {Qt::Key_5, Qt::Key_Return, Qt::Key_Right}, 1}, // the user went on to another column
    };
    for (const auto &[amounts, from, column, keys, expected] : cases) {
        SCOPED_TRACE(expected);
        fact();
        TPrimaryGridForm &form = window(View::FactCosts);
        for (int each : amounts)
            enter(form, Other, each, 100);
        enter(form, above, 3, 1); // typed last
        select(form, from, column);
        for (Qt::Key key : keys)
            QTest::keyClick(&form.grid(), key);
        ASSERT_EQ(form.currentRow()->GetName(), Other);
        choose(form, u"Добавление"_s, naming(u"Связь"_s));
        EXPECT_EQ(form.current().column - form.table().fixedCols(), expected);
    }
}

// Tab has led the cursor to the first quarter of the next line.
TEST_F(FactCostForms, RowsThatDivideACostStayInItsQuarter)
{
    fact();
    TPrimaryGridForm &form = window(View::FactCosts);
    select(form, Other, 3);
    typeThenTab(form, 500);
    QTest::keyClick(&form.grid(), Qt::Key_Up);
    for (const auto &[name, amount] : {std::pair(u"Связь"_s, 200), {u"Уборка"_s, 300}}) {
        choose(form, u"Добавление"_s, naming(name));
        typeThenTab(form, amount);
        EXPECT_EQ(valueAt(form, name, 3), amount);
    }
    EXPECT_EQ(valueAt(form, Other, 3), 500);
    EXPECT_EQ(valueAt(form, Other, 0), 0);
}

TEST_F(FactCostForms, WhoGoesToOneNumberOfACostDividesThatOne)
{
    const QString services = u"Услуги сторонних организаций"_s;
    constexpr int chosen = 2;
    const struct {
        bool isPlan;
        int from; // the quarter from which on the cost is typed
        bool clicks, typesAtOnce; // else both rows are added first
    } cases[] = {
        {false, 0, true, true},
        {false, 0, true, false},
        {false, 0, false, true},
        {true, 0, true, true},
        {true, 2, false, true},
        {true, 2, false, false},
    };
    for (const auto &[isPlan, from, clicks, typesAtOnce] : cases) {
        SCOPED_TRACE(::testing::Message() << isPlan << from << clicks << typesAtOnce);
        isPlan ? plan() : fact();
        TPrimaryGridForm &form = window(isPlan ? View::Costs : View::FactCosts);
        form.resize(1200, 700);
        select(form, services, from);
        for (int quarter = from; quarter < 4; ++quarter)
            typeThenTab(form, 300);
        const GridCell number = cellOf(form, services, chosen);
        if (clicks)
            clickOn(form, number);
        else
            QTest::keyClick(&form.grid(), Qt::Key_Up);
        while (form.current().column < number.column)
            QTest::keyClick(&form.grid(), Qt::Key_Right);
        ASSERT_EQ(form.current(), number);
        for (const QString &name : {u"Связь"_s, u"Уборка"_s}) {
            choose(form, u"Добавление"_s, naming(name));
            EXPECT_EQ(form.current(), cellOf(form, name, chosen));
            if (typesAtOnce)
                typeThenTab(form, 150);
            if (clicks && typesAtOnce) // as many do before each row
                clickOn(form, number);
        }
    }
}

TEST_F(FactCostForms, ANumberForAnotherQuarterReplacesNoneOfTheCost)
{
    fact();
    TPrimaryGridForm &form = window(View::FactCosts);
    form.resize(1200, 700);
    select(form, Other);
    typeThenTab(form, 300);
    clickOn(form, cellOf(form, Other, 3));
    choose(form, u"Добавление"_s, naming(u"Связь"_s));
    typeThenTab(form, 50);
    EXPECT_EQ(valueAt(form, Other, 0), 300);
    EXPECT_EQ(valueAt(form, Other, 3), 50);
}

// Enter has led the cursor to a line whose numbers the new row would take over.
TEST_F(FactCostForms, WhoHasFilledARowAddsTheNextOneBesideIt)
{
    fact();
    TPrimaryGridForm &form = window(View::FactCosts);
    const QString services = u"Услуги сторонних организаций"_s;
    const auto add = [&](const QString &name, const QString &place = {}) {
        choose(form, u"Добавление"_s, naming(name, place));
        QTest::keyClicks(&form.grid(), u"5"_s);
        QTest::keyClick(&form.grid(), Qt::Key_Return);
        return form.table().rowAt(cellOf(form, name).row)->parent()->GetName();
    };
    enter(form, Other, 0, 70);
    select(form, services);
    EXPECT_EQ(add(u"Уборка"_s), services);
    EXPECT_EQ(form.currentRow()->GetName(), Other);
    EXPECT_EQ(add(u"Связь"_s), services);
    EXPECT_EQ(valueAt(form, Other), 70);

    form.grid().go(GridStep::Up);
    form.grid().go(GridStep::Down);
    EXPECT_EQ(add(u"Почта"_s), Other) << "the user went there";

    select(form, u"Связь"_s);
    QTest::keyClicks(&form.grid(), u"6"_s);
    QTest::keyClick(&form.grid(), Qt::Key_Return);
    EXPECT_EQ(add(u"Охрана"_s, Other), Other) << "the group of the cursor is offered too";
}

TEST_F(FactCostForms, WholePeriodsConcernTheOverheadsAlone)
{
    fact();
    TPrimaryGridForm &form = window(View::FactCosts);
    select(form, Variable);
    choose(form, u"Добавление"_s, naming(u"Тара"_s));
    enter(form, u"Тара"_s, 0, 7);
    EXPECT_TRUE(commandOf(form, u"Изменение характеристик группы"_s)) << "else its norms seem the only way";
    enter(form, Other, 0, 120);
    EXPECT_FALSE(commandOf(form, u"Копирование по периоду"_s));
    select(form, Other);
    choose(form, u"Копирование по периоду"_s);
    EXPECT_EQ(valueAt(form, Total, 1), 120);
    shell.answers = {Answer::Yes};
    choose(form, u"Удаление по периоду"_s);
    EXPECT_EQ(valueAt(form, Total, 0), 7);
}

TEST_F(FactCostForms, VariableCostsGoByNormsAfterAWarning)
{
    fact();
    TPrimaryGridForm &form = window(View::FactCosts);
    select(form, Variable);
    choose(form, u"Добавление"_s, naming(u"Тара"_s));
    enter(form, u"Тара"_s, 0, 7);
    select(form, Variable);
    shell.answers = {Answer::Cancel, Answer::Ok};
    choose(form, u"Изменение характеристик группы"_s, [](QDialog &dialog) {
        QRadioButton *forUnit = dialog.findChild<QRadioButton *>();
        forUnit->click();
        dialog.accept();
        EXPECT_FALSE(forUnit->isChecked());
        EXPECT_FALSE(okOf(dialog).isEnabled());
        forUnit->click();
        confirm(dialog);
    });
    EXPECT_FALSE(canEnter(form, u"Тара"_s));
    EXPECT_TRUE(form.table().look({0, cellOf(form, u"Тара"_s).row}).underlined);
}

TEST_F(FactCostForms, AMaterialOfServicesMayHaveItsOwnWayOfEntry)
{
    fact(ProjectCreateStruct::Services);
    TPrimaryGridForm &form = window(View::FactServiceCosts);
    const QString materials = u"Затраты на материальные ресурсы"_s;
    select(form, materials);
    choose(form, u"Добавление"_s, naming(u"Краска"_s));
    enter(form, u"Краска"_s, 0, 12);
    EXPECT_EQ(valueAt(form, u"Себестоимость оказанных услуг"_s), 12);

    choose(form, u"Добавление"_s, naming(u"Лак"_s, materials, [](QDialog &dialog) {
        dialog.findChild<QCheckBox *>()->click();
        dialog.findChild<QRadioButton *>()->click();
    }));
    EXPECT_EQ(form.currentRow()->GetInTotal(), Entry::Unit);
    EXPECT_FALSE(canEnter(form, u"Лак"_s));
    EXPECT_TRUE(canEnter(form, u"Краска"_s));
}
