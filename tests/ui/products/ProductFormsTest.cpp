#include "ProductWindows.h"

#include "model/economy/RowEdits.h"
#include "model/names/CostRows.h"
#include "model/names/Views.h"
#include "widgets/NumInp.h"

#include <QListWidget>
#include <QTreeWidget>

using namespace Qt::StringLiterals;

namespace {

QComboBox *choiceOffering(const QDialog &dialog, const QString &text)
{
    for (QComboBox *box : dialog.findChildren<QComboBox *>()) {
        if (box->findText(text) >= 0)
            return box;
    }
    return nullptr;
}

std::function<void(QDialog &)> picking(const QString &text, std::function<void(QDialog &)> then)
{
    return [text, then](QDialog &dialog) {
        QComboBox *box = choiceOffering(dialog, text);
        ASSERT_TRUE(box && box->isEnabled()) << qPrintable(text);
        box->setCurrentText(text);
        Q_EMIT box->activated(box->currentIndex());
        then(dialog);
    };
}

} // namespace

TEST_F(ProductWindows, AnEmptyPlanIsFilledFromItsWindows)
{
    plan();
    TPrimaryGridForm &volumes = window(View::Production);
    choose(volumes, u"Добавление"_s, confirm);
    choose(volumes, u"Добавление"_s, confirm);
    EXPECT_EQ(names(volumes).mid(0, 2), (QStringList{u"Продукция 1"_s, u"Продукция 2"_s})) << "beside, not below";
    enter(volumes, u"Продукция 1"_s, 0, 100);
    enter(volumes, u"Продукция 1"_s, 1, 80);

    TPrimaryGridForm &sales = window(View::Sales), &stocks = window(View::ProductStocks);
    EXPECT_FALSE(canEnter(sales, u"Продукция 1"_s, 1));
    enter(sales, u"Продукция 1"_s, 2, 25);
    EXPECT_EQ(valueAt(sales, u"Выручка от реализации"_s), 2000);
    EXPECT_EQ(stocks.table().colCount() - stocks.table().fixedCols(), 2);
    enter(stocks, u"Продукция 1"_s, 0, 5);
    enter(stocks, u"Продукция 1"_s, 1, 70);
    EXPECT_EQ(valueAt(stocks, u"По продукции в целом"_s, 1), 70);
    select(volumes, u"Продукция 1"_s);
    EXPECT_EQ(valueAt(volumes, u"Остаток на конец периода"_s, 1), 25);
    picture(sales, u"sales"_s);
}

TEST_F(ProductWindows, ANewProductIsEnteredFromTheFirstPeriodOnUnlessPeriodsAreEntered)
{
    plan();
    TPrimaryGridForm &volumes = window(View::Production);
    addProduct(volumes, u"Продукция 0"_s);
    const struct {
        After after;
        int first, cursor, next; // columns
    } cases[] = {
        {After::Stay, 0, 1, 0},
        {After::Stay, 0, 5, 0},
        {After::Stay, 4, 5, 0},
        {After::Stay, 1, 1, 1},
        {After::Period, 0, 1, 0},
        {After::Period, 4, 5, 4},
        {After::Down, 4, 5, 4},
        {After::Down, 5, 5, 5},
    };
    for (const auto &c : cases) {
        const QString last = volumes.currentRow()->GetName(), added = u"%1 %2"_s.arg(last).arg(c.first);
        volumes.after = c.after;
        enter(volumes, last, c.first, 7);
        select(volumes, last, c.cursor);
        addProduct(volumes, added);
        EXPECT_EQ(volumes.current(), cellOf(volumes, added, c.next)) << int(c.after) << ", column " << c.first;
    }
}

TEST_F(ProductWindows, SemiProductsAndWorkInProgressBringTheirColumnsAndWindows)
{
    plan();
    TPrimaryGridForm &stocks = window(View::ProductStocks), &volumes = window(View::Production);
    const TPlanProductItem &pump = addProduct(volumes, u"Насос"_s, {InProgress});
    addProduct(volumes, u"Корпус"_s, {Used, AsSemi});
    EXPECT_TRUE(pump.hasWipByPercent() && pump.GetWIPMethod() == Valuation::ProductionCost);
    EXPECT_EQ(volumes.table().spec().columns.size(), 3u);
    for (const auto &[name, entered] : {std::pair(u"Насос"_s, "1101"), {u"Корпус"_s, "1010"}}) {
        for (int column = 0; column < 4; ++column)
            EXPECT_EQ(canEnter(stocks, name, column), entered[column] == '1') << qPrintable(name) << column;
    }
    enter(volumes, u"Насос"_s, 0, 80);
    EXPECT_TRUE(volumes.table().whyLocked(cellOf(volumes, u"Корпус"_s, 2)).contains(u"\"Рп\""_s));
    EXPECT_EQ(volumes.table().whyLocked(cellOf(volumes, u"Насос"_s, 2)), QString());

    QTest::qWait(10); // the new buttons are shown
    select(volumes, u"Корпус"_s);
    inNextDialog([](QDialog &dialog) {
        EXPECT_EQ(dialog.findChild<QTreeWidget *>()->topLevelItemCount(), 1) << "not itself";
        clicking({u"Выбрать все"_s})(dialog);
    });
    click(volumes, u"Рп"_s);
    QTest::qWait(10);
    TPrimaryGridForm &norms = activeWindow();
    enter(norms, u"Насос"_s, 0, 2);

    select(volumes, u"Насос"_s);
    click(volumes, u"%"_s);
    TPrimaryGridForm &percents = activeWindow();
    EXPECT_EQ(names(percents), QStringList{u"Насос"_s});
    enter(percents, u"Насос"_s, 0, 20);
    const CellText tooMuch{cellOf(percents, u"Насос"_s), u"101"_s};
    EXPECT_TRUE(percents.grid().store({&tooMuch, 1}));
    EXPECT_EQ(valueAt(volumes, u"Корпус"_s, 2), 200);

    shell.answers = {Answer::Ok};
    choose(norms, u"Способ занесения норм"_s, clicking({u"На весь объем"_s}));
    EXPECT_EQ(valueAt(norms, u"Насос"_s), 160);
    for (TPrimaryGridForm *form : {&volumes, &stocks, &norms, &percents})
        picture(*form, u"view %1"_s.arg(form->ViewKind()));

    select(volumes, u"Корпус"_s);
    shell.answers = {Answer::Ok};
    choose(volumes, u"Изменение характеристик"_s, clicking({Used}));
    QTest::qWait(10);
    EXPECT_FALSE(manager->CurrentViewManager()->FindView(View::SemiProductNorms));
    EXPECT_EQ(volumes.table().spec().columns.size(), 2u);
}

TEST_F(ProductWindows, ConsumptionThatWasEnteredIsNotReplacedUnasked)
{
    TProject &project = plan();
    TPrimaryGridForm &form = window(View::Production);
    const QString byNorms = u"с учетом норм"_s, byPercent = u"в процентах"_s;
    TPlanProductItem &pump = addProduct(form, u"Насос"_s, {InProgress, byNorms});
    enter(form, u"Насос"_s, 0, 10);
    project.command([&] {
        insertRow(requireRow(project, CostRow::RawMaterials), u"TMatResourcesItem"_s, {.name = u"Сталь"_s});
        pump.norms().front()->SetValue(1, NormValue::Entered, 2);
    });
    project.command([&] { pump.norms().front()->SetValue(1, NormValue::UsedQuantity, 25); });

    shell.answers = {Answer::Cancel, Answer::Ok};
    choose(form, u"Изменение характеристик"_s, clicking({byPercent}, [](QDialog &dialog) {
        dialog.accept();
        EXPECT_TRUE(dialog.isVisible());
        dialog.reject();
    }));
    EXPECT_FALSE(pump.hasWipByPercent());
    EXPECT_EQ(pump.norms().front()->consumed[1], 25);
    for (int offAndOn = 0; offAndOn < 2; ++offAndOn)
        choose(form, u"Изменение характеристик"_s, clicking({InProgress}));
    EXPECT_TRUE(pump.HasWIP() && !pump.hasWipByPercent());
    EXPECT_EQ(pump.norms().front()->consumed[1], 25);
    choose(form, u"Изменение характеристик"_s, clicking({byPercent}));
    EXPECT_TRUE(pump.hasWipByPercent());
    EXPECT_TRUE(shell.answers.empty());
}

TEST_F(ProductWindows, AnotherUseIsConfirmedEvenIfNothingWasEntered)
{
    plan();
    TPrimaryGridForm &form = window(View::Production);
    const TPlanProductItem &frame = addProduct(form, u"Корпус"_s);
    const QString asMaterial = u"сырья"_s, ofMaterials = u"по прямым материальным"_s;
    const struct {
        QStringList clicks;
        QString question; // begins so; empty: none
        ProductUse use;
    } cases[] = {
        {{Used}, {}, ProductUse::Material},
        {{AsSemi}, u"Изменение способа использования продукции"_s, ProductUse::SemiProduct},
        {{ofMaterials}, u"Изменение способа учета затрат"_s, ProductUse::SemiProduct},
        {{Used}, u"Изменение способа использования продукции"_s, ProductUse::None},
        {{InProgress}, {}, ProductUse::None},
    };
    for (const auto &c : cases) {
        shell.texts.clear();
        if (!c.question.isEmpty()) {
            const ProductUse before = frame.GetProductKind();
            shell.answers = {Answer::Cancel, Answer::Ok};
            choose(form, u"Изменение характеристик"_s, clicking(c.clicks, [](QDialog &dialog) {
                dialog.accept();
                EXPECT_TRUE(dialog.isVisible());
                dialog.reject();
            }));
            EXPECT_EQ(frame.GetProductKind(), before);
        }
        choose(form, u"Изменение характеристик"_s, clicking(c.clicks));
        EXPECT_EQ(frame.GetProductKind(), c.use);
        EXPECT_EQ(shell.texts.size(), c.question.isEmpty() ? 0 : 2) << &c - cases;
        EXPECT_TRUE(shell.texts.value(0).startsWith(c.question)) << qPrintable(shell.texts.value(0));
    }
}

TEST_F(ProductWindows, WorkInProgressIsProposedAsItWasLast)
{
    TProject &project = plan();
    TPrimaryGridForm &form = window(View::Production);
    const QString byNorms = u"с учетом норм"_s, byPercent = u"в процентах"_s, ofMaterials = u"по прямым материальным"_s,
                  ofProduction = u"по производственной"_s;
    TPlanProductItem &pump = addProduct(form, u"Насос"_s, {InProgress});
    enter(form, u"Насос"_s, 0, 10);
    project.command([&] {
        insertRow(requireRow(project, CostRow::RawMaterials), u"TMatResourcesItem"_s, {.name = u"Сталь"_s});
        pump.norms().front()->SetValue(1, NormValue::Entered, 2);
        pump.SetData(1, ProductCode::WipPercent, Fixed::whole(20));
    });
    shell.improvise = [](Answers) { return Answer::Ok; };
    for (const QString &way : {byPercent, byNorms, byPercent}) {
        for (const QString &valuation : {ofMaterials, ofProduction}) {
            choose(form, u"Изменение характеристик"_s, clicking({way, valuation}));
            choose(form, u"Изменение характеристик"_s, clicking({InProgress}));
            EXPECT_FALSE(pump.HasWIP());
            choose(form, u"Изменение характеристик"_s, clicking({InProgress}));
            EXPECT_TRUE(pump.HasWIP());
            EXPECT_EQ(pump.hasWipByPercent(), way == byPercent) << qPrintable(valuation);
            EXPECT_EQ(pump.GetWIPMethod() == Valuation::Materials, valuation == ofMaterials) << qPrintable(way);
        }
    }
}

TEST_F(ProductWindows, WorkInProgressThatWasNeverPlannedHasNoWay)
{
    plan();
    TPrimaryGridForm &form = window(View::Production);
    for (const QStringList &use : {QStringList(), QStringList{Used}, QStringList{Used, AsSemi}}) {
        TPlanProductItem &frame = addProduct(form, u"Корпус %1"_s.arg(use.size()), use);
        EXPECT_FALSE(frame.HasEcoFlag(EcoFlag::WorkInProgressByPercent));
        choose(form, u"Изменение характеристик"_s, naming(u"Рама %1"_s.arg(use.size())));
        EXPECT_FALSE(frame.HasEcoFlag(EcoFlag::WorkInProgressByPercent));
        choose(form, u"Изменение характеристик"_s, clicking({InProgress}));
        EXPECT_TRUE(frame.hasWipByPercent()) << "as it is proposed";
        for (int offAndOn = 0; offAndOn < 2; ++offAndOn)
            choose(form, u"Изменение характеристик"_s, clicking({InProgress}));
        EXPECT_TRUE(frame.hasWipByPercent());
    }
}

TEST_F(ProductWindows, AProductTakesWhatItsGroupIs)
{
    const TProject &project = plan();
    TPrimaryGridForm &form = window(View::Production);
    TPlanProductItem &ores = addProduct(form, u"Руды"_s, {u"Облагается"_s, Used});
    choose(form, u"Изменение характеристик"_s,
        picking(u"Прочие полезные ископаемые"_s, picking(u"Количество"_s, confirm)));
    EXPECT_TRUE(ores.mineralTax()->HasEcoFlag(EcoFlag::CommonUnit));

    choose(form, u"Добавление"_s, picking(u"Руды"_s, [](QDialog &dialog) {
        EXPECT_FALSE(buttonOf(dialog, u"Облагается"_s)->isEnabled());
        clicking({Used})(dialog);
    }));
    const auto &first = dynamic_cast<TPlanProductItem &>(*form.currentRow());
    EXPECT_EQ(first.GetName(), u"Руды 1"_s);
    EXPECT_EQ(first.GetOptions(), ores.GetOptions());
    EXPECT_TRUE(first.mineralTax() && !ores.mineralTax());
    EXPECT_FALSE(project.GetOptionF()) << "the use was switched off in the dialog";

    select(form, u"Руды"_s);
    choose(form, u"Изменение характеристик"_s, [](QDialog &dialog) {
        EXPECT_FALSE(buttonOf(dialog, Used) || choiceOffering(dialog, u"Нефть"_s));
        dialog.reject();
    });
}

TEST_F(ProductWindows, AFarmUnderItsOwnTaxHasKindsButNeitherVatNorExcise)
{
    plan(ProjectCreateStruct::Agriculture).SetOptionE(true);
    TPrimaryGridForm &form = window(View::Sales);
    choose(form, u"Добавление"_s, picking(u"Продукция растениеводства"_s, [](QDialog &dialog) {
        EXPECT_FALSE(buttonOf(dialog, u"Облагается"_s) || dialog.findChild<TNumInp *>());
        confirm(dialog);
    }));
    const auto &grain = dynamic_cast<TPlanProductItem &>(*form.currentRow());
    EXPECT_EQ(grain.GetOptions(), ProductOption::Crops);
    EXPECT_EQ(grain.GetNDSRate(), Fixed());
}

TEST_F(ProductWindows, AggregatedProductsKeepTheirSalesAndTheGroupHasNoneOfItsOwn)
{
    const TProject &project = plan();
    TPrimaryGridForm &form = window(View::Production), &sales = window(View::Sales);
    for (const QString &name : {u"Стол"_s, u"Стул"_s}) {
        addProduct(form, name, {InProgress});
        enter(form, name, 0, 20);
        enter(form, name, 1, 10);
        enter(sales, name, 2, 3);
    }
    choose(form, u"Агрегирование"_s, [](QDialog &dialog) {
        dialog.findChild<QLineEdit *>()->insert(u"Мебель"_s);
        for (int line : {0, 1})
            dialog.findChild<QListWidget *>()->item(line)->setCheckState(Qt::Checked);
        confirm(dialog);
    });
    auto &group = dynamic_cast<TPlanProductItem &>(*form.currentRow());
    EXPECT_EQ(valueAt(sales, u"Мебель"_s), 60);
    EXPECT_EQ(group.GetPartnerLinks()->Count(), 0);
    EXPECT_TRUE(!group.HasWIP() && project.GetOptionZ());

    for (const QString &name : {u"Стол"_s, u"Стул"_s}) {
        select(form, name);
        shell.answers = {Answer::Yes};
        choose(form, u"Удаление"_s);
    }
    for (int column : {0, 1})
        EXPECT_EQ(valueAt(form, u"Мебель"_s, column), 0) << "the group had no output of its own to get back";
    EXPECT_TRUE(canEnter(form, u"Мебель"_s, 1));
    EXPECT_EQ(valueAt(sales, u"Мебель"_s, 2), 0);
}
