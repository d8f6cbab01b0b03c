#include "tests/ui/EcoWindows.h"

#include "model/names/Views.h"
#include "ui/economy/Aggregation.h"
#include "ui/economy/IOEcoForm.h"

#include <QListWidget>

using namespace Qt::StringLiterals;

namespace {

struct RowCommandsOf : EcoWindows {
    RowCommandsOf() { fact(); }

    // Хлеб, Булки, Торты under the total.
    TPrimaryGridForm &products()
    {
        TPrimaryGridForm &form = window(View::FactProducts);
        choose(form, u"Изменение"_s, naming(u"Хлеб"_s));
        for (const QString &name : {u"Булки"_s, u"Торты"_s})
            choose(form, u"Добавление"_s, naming(name, u"Выручка от реализации"_s));
        return form;
    }
    static void drag(TPrimaryGridForm &form, const QString &row, const QString &onto)
    {
        form.table().move(cellOf(form, row).row, cellOf(form, onto).row);
    }
    static void aggregate(TPrimaryGridForm &form, const QString &name, std::initializer_list<int> lines)
    {
        choose(form, u"Агрегирование"_s, [&](QDialog &dialog) {
            type(name);
            EXPECT_FALSE(okOf(dialog).isEnabled()); // nothing is ticked yet
            for (int line : lines)
                dialog.findChild<QListWidget *>()->item(line)->setCheckState(Qt::Checked);
            confirm(dialog);
        });
    }
};

} // namespace

TEST_F(RowCommandsOf, ANewRowStandsBehindTheCurrentOneInEveryWindow)
{
    TPrimaryGridForm &revenue = window(View::FactRevenue), &form = products();
    select(form, u"Хлеб"_s);
    choose(form, u"Добавление"_s, naming(u"Сушки"_s, u"Выручка от реализации"_s));
    EXPECT_EQ(names(form), (QStringList{u"Хлеб"_s, u"Сушки"_s, u"Булки"_s, u"Торты"_s}));
    EXPECT_EQ(names(revenue), names(form));
    EXPECT_EQ(form.currentRow()->GetName(), u"Сушки");
}

TEST_F(RowCommandsOf, TheFirstRowUnderALeafTakesItsValuesAndTheLastGivesThemBack)
{
    TPrimaryGridForm &form = products();
    enter(form, u"Хлеб"_s, 0, 40);
    select(form, u"Хлеб"_s);
    choose(form, u"Добавление"_s, naming(u"Ржаной"_s, u"Хлеб"_s));
    EXPECT_EQ(valueAt(form, u"Ржаной"_s), 40);
    EXPECT_FALSE(canEnter(form, u"Хлеб"_s));

    select(form, u"Хлеб"_s);
    choose(form, u"Удаление вида"_s);
    EXPECT_EQ(shell.texts.last(), u"Для удаления статьи \"Хлеб\" сначала должны быть удалены все ее подстатьи!");

    select(form, u"Ржаной"_s);
    shell.answers = {Answer::No, Answer::Yes};
    choose(form, u"Удаление вида"_s);
    EXPECT_EQ(names(form).size(), 4);
    choose(form, u"Удаление вида"_s);
    EXPECT_EQ(shell.texts.last(), u"Удалить статью \"Ржаной\"?\nЕе данные останутся в статье \"Хлеб\".");
    EXPECT_EQ(names(form).size(), 3);
    EXPECT_EQ(valueAt(form, u"Хлеб"_s), 40);
    EXPECT_TRUE(canEnter(form, u"Хлеб"_s));
}

// Nothing tells any more whether 40 were typed in the heading before or in its row since.
TEST_F(RowCommandsOf, TheUserSaysWhetherTheLastRowLeavesItsDataToAStandardHeading)
{
    plan();
    TPrimaryGridForm &form = window(View::Costs);
    const QString heading = u"Услуги сторонних организаций"_s, row = u"Связь"_s;
    const auto add = [&](const QString &name) {
        select(form, heading);
        choose(form, u"Добавление"_s, naming(name, heading));
    };
    const auto remove = [&](const QString &name, std::deque<Answer> answers) {
        shell.texts.clear();
        shell.answers = std::move(answers);
        select(form, name);
        choose(form, u"Удаление статьи"_s);
        EXPECT_TRUE(shell.answers.empty());
    };
    const QString question = u"Удалить статью \"Связь\"?"_s;

    add(row);
    remove(row, {Answer::Yes});
    EXPECT_EQ(shell.texts, QStringList(question)) << "there is nothing to keep";

    enter(form, heading, 0, 150);
    add(row);
    enter(form, row, 0, 40);
    remove(row, {Answer::No});
    EXPECT_TRUE(shell.last.isFinal) << "Enter refuses";
    remove(row, {Answer::Yes, Answer::Cancel});
    EXPECT_EQ(shell.texts,
        (QStringList{question, u"Оставить данные статьи \"Связь\" в статье \"Услуги сторонних организаций\"?"_s}));
    EXPECT_EQ(valueAt(form, row), 40);

    add(u"Почта"_s);
    enter(form, u"Почта"_s, 0, 5);
    remove(u"Почта"_s, {Answer::Yes});
    EXPECT_EQ(shell.texts, QStringList(u"Удалить статью \"Почта\"?\nЕе данные также будут удалены."_s));
    EXPECT_TRUE(shell.last.isFinal) << "Enter refuses";
    EXPECT_EQ(valueAt(form, heading), 40);

    remove(row, {Answer::Yes, Answer::Yes});
    EXPECT_EQ(valueAt(form, heading), 40);
    add(row);
    remove(row, {Answer::Yes, Answer::No});
    EXPECT_EQ(valueAt(form, heading), 0);
    EXPECT_TRUE(canEnter(form, heading));
}

TEST_F(RowCommandsOf, ADeletedStandardRowComesBackByItsName)
{
    TPrimaryGridForm &form = window(View::FactProfitUse);
    const QString total = u"Распределенная прибыль, всего"_s, fund = u"Резервный фонд"_s;
    enter(form, fund, 0, 30);
    enter(form, u"Другие цели"_s, 0, 5);
    EXPECT_EQ(valueAt(form, total), 35);
    select(form, fund);
    EXPECT_FALSE(commandOf(form, u"Переименование"_s));
    shell.answers = {Answer::Yes};
    choose(form, u"Удаление статьи"_s);
    EXPECT_FALSE(names(form).contains(fund));
    EXPECT_EQ(valueAt(form, total), 5);

    select(form, u"Фонд накопления"_s);
    choose(form, u"Добавление"_s, naming(fund, total));
    EXPECT_EQ(names(form).mid(0, 2), (QStringList{u"Фонд накопления"_s, fund}));
    EXPECT_TRUE(form.currentRow()->IsStandard());
    EXPECT_EQ(valueAt(form, fund), 0);
}

TEST_F(RowCommandsOf, AggregatedRowsAreSummedByTheirNewGroup)
{
    TPrimaryGridForm &form = products();
    enter(form, u"Хлеб"_s, 0, 40);
    enter(form, u"Торты"_s, 0, 2);
    select(form, u"Булки"_s);
    aggregate(form, u"Выпечка"_s, {0, 2});
    EXPECT_EQ(names(form), (QStringList{u"Выпечка"_s, u"Хлеб"_s, u"Торты"_s, u"Булки"_s}));
    EXPECT_EQ(form.currentRow()->GetName(), u"Выпечка");
    EXPECT_EQ(valueAt(form, u"Выпечка"_s), 42);
    EXPECT_EQ(valueAt(form, u"Хлеб"_s), 40);

    EXPECT_TRUE(CanAggregate(*form.currentRow(), 3, 5));
    EXPECT_FALSE(CanAggregate(*form.currentRow(), 4, 5));
}

TEST_F(RowCommandsOf, ADraggedLeafChangesItsGroupUnlessItIsTheLast)
{
    TPrimaryGridForm &form = products(), &revenue = window(View::FactRevenue);
    enter(form, u"Хлеб"_s, 0, 40);
    enter(form, u"Булки"_s, 0, 7);
    aggregate(form, u"Выпечка"_s, {1});
    ASSERT_EQ(names(form), (QStringList{u"Хлеб"_s, u"Выпечка"_s, u"Булки"_s, u"Торты"_s}));
    EXPECT_FALSE(form.table().canMove(cellOf(form, u"Булки"_s).row, cellOf(form, u"Торты"_s).row));
    EXPECT_FALSE(form.table().canMove(cellOf(form, u"Выпечка"_s).row, cellOf(form, u"Булки"_s).row));

    drag(form, u"Хлеб"_s, u"Выпечка"_s); // down onto an expanded group: into it
    EXPECT_EQ(valueAt(form, u"Выпечка"_s), 47);
    EXPECT_EQ(names(revenue), (QStringList{u"Выпечка"_s, u"Торты"_s}));
    drag(form, u"Булки"_s, u"Торты"_s);
    EXPECT_EQ(names(form), (QStringList{u"Выпечка"_s, u"Хлеб"_s, u"Торты"_s, u"Булки"_s}));
    EXPECT_EQ(valueAt(form, u"Выпечка"_s), 40);
    EXPECT_FALSE(revenue.table().canMove(cellOf(revenue, u"Торты"_s).row, cellOf(revenue, u"Булки"_s).row));
}

TEST_F(RowCommandsOf, AReadOnlyVariantOffersNoChange)
{
    manager->CurrentViewManager()->Project().readOnly = true;
    const TPrimaryGridForm &form = window(View::FactProducts);
    for (const ViewButton &command : form.menu()) {
        if (command.run && command.keys != QKeySequence(Qt::Key_F6)) {
            EXPECT_FALSE(commandOf(form, command.text)) << qPrintable(command.text);
        }
    }
}

TEST(ShortTitle, DropsThePlanningAndFitsBehindTheRow)
{
    EXPECT_EQ(BuildShortTitle(u"Планируемая прочая деятельность"_s), u"Прочая деятельность");
    EXPECT_EQ(BuildShortTitle(u" План реализации основных средств"_s), u"Реализация основных средств");
    EXPECT_EQ(BuildShortTitle(u"Затраты"_s, u"Сталь листовая горячекатаная"_s, u"Нормы_расхода"_s),
        u"Сталь листовая г Нормы_расхода");
    EXPECT_EQ(BuildShortTitle(u"План реализации продукции покупателям"_s, u"Хлеб пшеничный"_s),
        u"Хлеб пшен Реализация продукции");
}
