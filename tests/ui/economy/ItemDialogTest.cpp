#include "tests/ui/EcoWindows.h"

#include "model/economy/EcoCode.h"
#include "model/names/Views.h"
#include "ui/economy/DialogSections.h"
#include "widgets/ListView.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int Gram = 163, Kilogram = 166, Tonne = 168, ThousandTonnes = 169, Piece = 796;

struct ItemDialogs : EcoWindows {
    ItemDialogs() : project(fact()), form(window(View::FactProducts)), product(*form.currentRow()) { }

    static void choosePlace(QDialog &dialog, int index)
    {
        QComboBox *places = dialog.findChildren<QComboBox *>().last();
        places->setCurrentIndex(index);
        Q_EMIT places->activated(index);
    }
    static void pickUnit(QDialog &dialog, const QString &title)
    {
        inNextDialog([title](QDialog &guide) {
            type(title);
            guide.accept();
        });
        Q_EMIT dialog.findChild<PickEdit *>()->asked();
    }

    TProject &project;
    TPrimaryGridForm &form;
    TVyrItem &product;
};

} // namespace

TEST_F(ItemDialogs, TheProposalFollowsThePlaceUntilANameIsTyped)
{
    choose(form, u"Добавление"_s, [](QDialog &dialog) {
        auto *name = dialog.findChild<QLineEdit *>();
        EXPECT_EQ(name->text(), u"Продукция 2") << "beside the current one";
        choosePlace(dialog, 0);
        EXPECT_EQ(name->text(), u"Продукция 1 1");
        name->setText(u"  "_s);
        EXPECT_FALSE(okOf(dialog).isEnabled());
        name->setText(u"Прокат"_s);
        choosePlace(dialog, 1);
        EXPECT_EQ(name->text(), u"Прокат");
        dialog.reject();
    });
    EXPECT_EQ(names(form).size(), 1);
    EXPECT_FALSE(project.GetDataChanged());
}

TEST_F(ItemDialogs, AfterAClickOnThePlaceTheNameIsTyped)
{
    choose(form, u"Добавление"_s, [](QDialog &dialog) {
        const auto lists = dialog.findChildren<QComboBox *>();
        dialog.findChild<PickEdit *>()->setFocus(); // the unit
        QTest::mouseClick(lists.last(), Qt::LeftButton);
        lists.last()->hidePopup();
        type(u"Прокат"_s);
        EXPECT_EQ(lists.first()->currentText(), u"Прокат");
        dialog.reject();
    });
}

TEST_F(ItemDialogs, ANameHasAtMost255Characters)
{
    choose(form, u"Добавление"_s, [](QDialog &dialog) {
        dialog.findChild<QLineEdit *>()->setText({});
        type(QString(300, u'a'));
        confirm(dialog);
    });
    EXPECT_EQ(form.currentRow()->GetName().size(), 255);
}

TEST_F(ItemDialogs, ANewRowStartsWithTheUnitOfItsParent)
{
    project.command([&] { product.SetUnitCode(Kilogram); });
    choose(form, u"Добавление"_s, naming(u"Лист"_s, u"Продукция 1"_s));
    EXPECT_EQ(form.currentRow()->GetUnitCode(), Kilogram);
    choose(form, u"Добавление"_s, naming(u"Гвозди"_s, u"Выручка от реализации"_s));
    EXPECT_EQ(form.currentRow()->GetUnitCode(), -1);
}

// It takes over what its parent holds, and gives it back when it is deleted.
TEST_F(ItemDialogs, TheFirstRowMayHaveAUnitOfItsOwnOnlyInFacts)
{
    const struct {
        bool isFact;
        int activity, view, quantity;
    } cases[] = {{true, ProjectCreateStruct::Production, View::FactProducts, 0},
        {true, ProjectCreateStruct::Trade, View::FactGoods, 0},
        {true, ProjectCreateStruct::Services, View::FactServiceRevenue, 1},
        {false, ProjectCreateStruct::Production, View::Production, 0},
        {false, ProjectCreateStruct::Trade, View::Goods, 0},
        {false, ProjectCreateStruct::Services, View::ServiceRevenue, 1}};
    const QString cloth = u"Ткань"_s, silk = u"Шелк"_s;
    for (const auto &[isFact, activity, view, quantity] : cases) {
        SCOPED_TRACE(view);
        isFact ? fact(activity) : plan(activity);
        TPrimaryGridForm &table = window(view);
        choose(table, u"Добавление"_s, naming(cloth, {}, [](QDialog &dialog) { pickUnit(dialog, u"Штука"_s); }));
        TVyrItem &parent = *table.currentRow();
        enter(table, cloth, quantity, 57);

        choose(table, u"Добавление"_s, naming(silk, cloth, [isFact](QDialog &dialog) {
            EXPECT_EQ(dialog.findChild<PickEdit *>()->isEnabled(), isFact);
            if (isFact)
                pickUnit(dialog, u"Тонна"_s);
        }));
        const int unit = isFact ? Tonne : Piece;
        EXPECT_EQ(table.currentRow()->GetUnitCode(), unit);
        EXPECT_EQ(valueAt(table, silk, quantity), 57);
        shell.answers = {Answer::Yes};
        choose(table, u"Удаление"_s);
        EXPECT_TRUE(shell.texts.last().contains(u"Ее данные останутся в статье \"Ткань\"."));
        EXPECT_EQ(valueAt(table, cloth, quantity), 57);
        EXPECT_EQ(parent.GetUnitCode(), unit);
    }
}

TEST_F(ItemDialogs, AnotherUnitConvertsTheValuesOnlyOnceTheUserAgrees)
{
    project.command([&] { product.SetUnitCode(Kilogram); });
    enter(form, u"Продукция 1"_s, 0, 2500);
    shell.answers = {Answer::Cancel, Answer::Yes};
    choose(form, u"Изменение"_s, [&](QDialog &dialog) {
        EXPECT_FALSE(okOf(dialog).isEnabled()); // nothing differs yet
        pickUnit(dialog, u"Тонна"_s);
        dialog.accept();
        EXPECT_TRUE(dialog.isVisible());
        EXPECT_EQ(product.GetUnitCode(), Kilogram);
        confirm(dialog);
    });
    EXPECT_EQ(product.GetUnitCode(), Tonne);
    EXPECT_EQ(valueAt(form, u"Продукция 1"_s), 2.5);
}

TEST_F(ItemDialogs, AChangeOfUnitAsksWhatBecomesOfTheValues)
{
    EXPECT_EQ(changeUnit(shell, product, u"Сталь"_s, Kilogram), 0); // it had none: no question
    project.command([&] { product.SetUnitCode(Tonne); });
    const struct {
        int unit;
        Answer answer;
        std::optional<double> factor;
    } cases[] = {{Kilogram, Answer::Yes, 1000}, {Kilogram, Answer::No, 0}, {Kilogram, Answer::Cancel, {}},
        {Piece, Answer::Ok, 0}, {Piece, Answer::Cancel, {}}};
    for (const auto &c : cases) {
        shell.answers = {c.answer};
        EXPECT_EQ(changeUnit(shell, product, u"Сталь"_s, c.unit), c.factor);
    }
    EXPECT_EQ(shell.texts.size(), 5); // one question each
}

TEST_F(ItemDialogs, AUnitThatIsTooCoarseForTheQuantitiesIsWarnedOf)
{
    project.command([&] { product.SetUnitCode(Gram); });
    const struct {
        double quantity, price;
        int unit;
        std::deque<Answer> answers;
        std::optional<double> factor;
    } cases[] = {
        {20000, 0, ThousandTonnes, {Answer::Yes, Answer::Cancel}, {}},
        {20000, 0, ThousandTonnes, {Answer::Yes, Answer::Ok}, 1e-9}, {20000, 0, ThousandTonnes, {Answer::No}, 0},
        {20000, 0.5, Kilogram, {Answer::Yes}, 0.001}, {1.2, 0, Kilogram, {Answer::Yes}, 0.001},
        {1.25, 0, Kilogram, {Answer::Yes, Answer::Cancel}, {}}, // 0.0012 or 0.0013
    };
    for (const auto &c : cases) {
        project.command([&] {
            product.SetData(1, EcoCode::Quantity, Fixed::fromReal(c.quantity).value());
            product.SetData(1, EcoCode::Price, Fixed::fromReal(c.price).value());
        });
        shell.answers = c.answers;
        EXPECT_EQ(changeUnit(shell, product, u"Сталь"_s, c.unit), c.factor) << &c - cases;
        EXPECT_TRUE(shell.answers.empty());
    }
}

TEST_F(ItemDialogs, TheUnitColumnIsRememberedAndMovesNoCursor)
{
    project.varNum = 15;
    project.command([&] { product.SetUnitCode(Kilogram); });
    select(form, u"Продукция 1"_s, 3);
    click(form, u"Показать/скрыть единицы измерения"_s);
    EXPECT_EQ(form.current(), cellOf(form, u"Продукция 1"_s, 3));
    EXPECT_EQ(form.table().look({1, form.current().row}).text, u"кг");

    manager->CurrentViewManager()->CloseItemViews(nullptr, View::FactProducts);
    EXPECT_EQ(window(View::FactProducts).table().fixedCols(), 2);
    EXPECT_EQ(window(View::FactRevenue).table().fixedCols(), 1);
}
