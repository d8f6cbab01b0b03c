#include "tests/ui/Windows.h"

#include "model/statements/FinLocalInFamily.h"
#include "ui/statements/FinInputReductiveForm.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

namespace {

struct SimplifiedTax : Windows {
    template<class Form> Form &open(PeriodKind kind, int from, int kindOfView)
    {
        create(kind, from, from, ProjectCreateStruct::SimplifiedTaxation);
        return show<Form>(kindOfView);
    }
    static void goTo(TFinInputForm &form, int ident) { form.goTo(*form.family().inputRow(ident)); }
};

} // namespace

TEST_F(SimplifiedTax, StartsWithTheVariantOrTheYear)
{
    const struct {
        QDate first, workStart;
        const char16_t *title;
    } cases[] = {{{2011, 1, 1}, {}, u"за январь 2011 г."}, {{2011, 4, 1}, {}, u"за январь-март 2011 г."},
        {{2011, 4, 1}, {2011, 4, 1}, u"за январь-апрель 2011 г."}};
    for (const auto &c : cases) {
        ASSERT_TRUE(manager->CreateProjectFromParams(
            withWorkStart(wishesFor(true, ProjectCreateStruct::SimplifiedTaxation, PeriodKind::Month,
                              c.first.addMonths(1), QDate(2012, 1, 1)),
                c.workStart)));
        const auto &form = show<TFinInputIncomeAndExpensesForm>(606);
        EXPECT_EQ(titles(form).front(), QString::fromUtf16(c.title));
    }
}

TEST_F(SimplifiedTax, PutsRowsToUseAndDropsThemWithTheirValues)
{
    auto &form = open<TFinInputIncomeAndExpensesForm>(PeriodKind::Quarter, 2011, 606);
    const QString sales = u"Доходы от продажи имущества"_s;
    EXPECT_FALSE(names(form).contains(sales));
    goTo(form, 1000);
    EXPECT_FALSE(form.table().whyLocked(form.current()).isEmpty()); // how a row is added
    inNextDialog([](QDialog &dialog) {
        auto *rows = dialog.findChild<QComboBox *>();
        EXPECT_EQ(rows->count(), 3);
        rows->setCurrentIndex(1);
        Q_EMIT rows->activated(1);
        dialog.accept();
    });
    form.useRow();
    ASSERT_EQ(form.currentRow()->GetName(), sales);
    form.table().store(std::array{CellText{form.current(), u"12"_s}});
    EXPECT_EQ(form.family().inputRow(1000)->GetData(1, 0), Fixed::whole(12));

    ASSERT_TRUE(manager->SaveProject(form.GetProject()));
    start();
    ASSERT_TRUE(manager->OpenVariant(1));
    auto &again = show<TFinInputIncomeAndExpensesForm>(606);
    ASSERT_TRUE(names(again).contains(sales));
    goTo(again, 1300);
    shell.answers = {Answer::Yes};
    again.dropRow();
    EXPECT_FALSE(names(again).contains(sales));
    EXPECT_EQ(again.family().inputRow(1000)->GetData(1, 0), Fixed());
}

TEST_F(SimplifiedTax, TellsWhenNoRowIsLeft)
{
    auto &form = open<TFinInputPropertyForm>(PeriodKind::Year, 2011, 607);
    EXPECT_EQ(titles(form).front(), u"на 31.12.2011 г.");
    for (int ident : {2500, 2600})
        static_cast<TFinLocalInpMonoItem *>(form.family().inputRow(ident))->setInUse(true);
    goTo(form, 2000);
    form.useRow();
    EXPECT_EQ(shell.texts, QStringList(u"Нет больше статей для добавления в выбранную!"_s));
    EXPECT_EQ(
        form.table()
            .store(std::array{CellText{{1, form.table().indexOf(*form.family().inputRow(2100)).value()}, u"-1"_s}})
            ->why,
        u"Значение не может быть отрицательным!");
}

TEST_F(SimplifiedTax, APeriodIsCopiedIntoThePartOfTheYearBeforeTheVariant)
{
    ASSERT_TRUE(manager->CreateProjectFromParams(wishesFor(
        true, ProjectCreateStruct::SimplifiedTaxation, PeriodKind::Quarter, QDate(2011, 7, 1), QDate(2012, 1, 1))));
    auto &form = show<TFinInputIncomeAndExpensesForm>(606);
    goTo(form, 1100);
    form.go(GridStep::LastPeriod);
    form.table().store(std::array{CellText{form.current(), u"12"_s}});
    inNextDialog([](QDialog &dialog) {
        auto *dates = dialog.findChild<QComboBox *>();
        EXPECT_EQ(dates->itemText(0), u"31.03.2011");
        dates->setCurrentIndex(0);
        Q_EMIT dates->activated(0);
        dialog.accept();
    });
    form.copyTo();
    const TVyrItem &income = *form.family().inputRow(1000);
    EXPECT_EQ(income.GetData(0, 0), Fixed::whole(12));
    EXPECT_EQ(income.GetSum(0, 1, 3), Fixed::whole(12));
}
