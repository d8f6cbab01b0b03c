#include "tests/ui/EcoWindows.h"

#include "model/economy/RowEdits.h"
#include "model/names/CostRows.h"
#include "model/names/PartnerRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/names/Views.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/plan/taxes/TaxCodes.h"

using namespace Qt::StringLiterals;

namespace {

enum TaxWindowColumn { Rate, Base, Sum, PerPeriod };

class TaxWindows : public EcoWindows {
protected:
    TProject &farm()
    {
        ProjectCreateStruct wishes = wishesFor(
            false, ProjectCreateStruct::Agriculture, PeriodKind::Quarter, QDate(2012, 4, 1), QDate(2013, 4, 1));
        wishes.FlagLetters = u"E"_s;
        return *manager->CreateProjectFromParams(wishes);
    }

    static double amount(const TProject &variant, RowKey key, int period = 1, int code = 0)
    {
        return double(requireRow(variant, key).GetData(period, code).toReal());
    }

    // Steps in the dialog of a new tax; the group comes first, since the bases depend on it.
    static std::function<void(QDialog &)> newTax(const QString &name, const QString &group, const QString &base)
    {
        return [=](QDialog &dialog) {
            const auto lists = dialog.findChildren<QComboBox *>();
            for (const auto &[list, text] : {std::pair(lists[1], group), std::pair(lists[0], base)}) {
                const int index = list->findText(text, Qt::MatchContains);
                EXPECT_GE(index, 0) << qPrintable(text);
                list->setCurrentIndex(index);
                Q_EMIT list->activated(index);
            }
            typeName(dialog, name);
            confirm(dialog);
        };
    }
    static void typeName(QDialog &dialog, const QString &name)
    {
        QLineEdit *edit = dialog.findChild<QLineEdit *>();
        edit->selectAll();
        edit->insert(name);
    }

    static TVyrItem &addProduct(TProject &variant, const QString &name, int vatRate, std::uint32_t options = 0)
    {
        TVyrItem *product = nullptr;
        variant.command([&] {
            product =
                &insertRow(requireRow(variant, RevenueRow::Total), QString::fromLatin1(TPlanProductItem::ClassName),
                    {.name = name,
                        .flags = EcoSet{EcoFlag::CommonUnit},
                        .options = options,
                        .vatRate = Fixed::whole(vatRate)});
            product->SetData(1, ProductCode::Produced, Fixed::whole(100));
            product->SetData(1, ProductCode::OnlyCustomerQuantity, Fixed::whole(100));
            product->SetData(1, ProductCode::OnlyCustomerPrice, Fixed::whole(10));
        });
        return *product;
    }

    const QString rent = u"Доходы от сдачи имущества в аренду"_s, profitTax = u"Налог на прибыль"_s;
};

} // namespace

TEST_F(TaxWindows, RatesAreTypedAsPerCentAndSumsFollow)
{
    TProject &variant = plan();
    enter(window(View::OtherActivity), rent, 0, 1000);
    TPrimaryGridForm &taxes = window(View::Taxes);
    EXPECT_EQ(valueAt(taxes, u"Налог на имущество"_s, Rate), 2.2);
    enter(taxes, profitTax, Rate, 15.5);
    EXPECT_EQ(amount(variant, TaxRow::ProfitTax, 1, TaxCode::Rate), 15500);
    EXPECT_EQ(valueAt(taxes, u"Налоги, выплачиваемые из прибыли"_s, Sum), 155);
    EXPECT_EQ(taxes.table().look(cellOf(taxes, profitTax, Base)).text, u"X"_s);
    EXPECT_FALSE(canEnter(taxes, profitTax, Sum));
    EXPECT_FALSE(canEnter(taxes, u"Страховые взносы"_s, Rate));

    const QString vat = u"НДС по прочей реализации"_s;
    enter(taxes, vat, Rate, 10);
    EXPECT_EQ(valueAt(taxes, vat, 3 * PerPeriod + Rate), 10);
    EXPECT_FALSE(canEnter(taxes, vat, PerPeriod + Rate));
    EXPECT_TRUE(taxes.table().whyLocked(cellOf(taxes, vat, PerPeriod + Rate)).startsWith(u"Для статей НДС"));
    picture(taxes, u"taxes"_s);
}

TEST_F(TaxWindows, LockedCellsLeadToTheWindowThatHasTheirNumber)
{
    const auto answer = [](TPrimaryGridForm &taxes, const QString &name, int column) {
        const GridCell cell = cellOf(taxes, name, column);
        EXPECT_FALSE(taxes.table().canEdit(cell)) << qPrintable(name);
        return taxes.table().whyLocked(cell);
    };
    create(PeriodKind::Quarter, 2012, 2013, ProjectCreateStruct::Services, false);
    const auto agree = [](QDialog &dialog) { confirm(dialog); };
    for (int kind : {View::OpeningAssets, View::Investments}) {
        TPrimaryGridForm &assets = window(kind);
        select(assets, u"Земельные участки"_s);
        choose(assets, u"Добавление статьи"_s, agree);
        const QString plot = assets.currentRow()->GetName();

        TPrimaryGridForm &taxes = window(View::Taxes);
        unfold(taxes.table());
        EXPECT_TRUE(answer(taxes, plot, Base).contains(viewCaption(kind))) << qPrintable(plot);
        EXPECT_TRUE(answer(taxes, plot, PerPeriod + Base).contains(viewCaption(kind))) << qPrintable(plot);
        EXPECT_TRUE(canEnter(taxes, plot, 4 * PerPeriod + Base)) << "the next year";
        EXPECT_EQ(answer(taxes, plot, 5 * PerPeriod + Base), QString());
    }
    TPrimaryGridForm &taxes = window(View::Taxes);
    EXPECT_TRUE(answer(taxes, u"Страховые взносы"_s, Rate).contains(viewCaption(View::Contributions)));
}

TEST_F(TaxWindows, AGeneralRateOfVatShowsWhatWasTypedAlsoWhileSomethingHasAnother)
{
    const QString onSales = u"НДС по реализованной продукции"_s;
    TProject &variant = plan();
    TPrimaryGridForm &taxes = window(View::Taxes);
    const auto shown = [&](const QString &name) { return taxes.table().look(cellOf(taxes, name, Rate)).text; };
    EXPECT_NE(shown(u"НДС по приобретенным ресурсам"_s), u"X"_s);
    enter(taxes, onSales, Rate, 18);
    addProduct(variant, u"Торт"_s, 18);
    addProduct(variant, u"Хлеб"_s, 10);
    EXPECT_EQ(shown(onSales), u"18,0"_s);
    enter(taxes, onSales, Rate, 20);
    EXPECT_EQ(amount(variant, TaxRow::VatOnSales), 300);
    EXPECT_EQ(shown(onSales), u"20,0"_s);
    enter(taxes, onSales, Rate, 10);
    EXPECT_EQ(shown(onSales), u"10,0"_s);
}

TEST_F(TaxWindows, GoodsHaveOneRateOfVatForPurchaseAndSale)
{
    plan(ProjectCreateStruct::Trade);
    TPrimaryGridForm &taxes = window(View::Taxes);
    const GridCell onPurchases = cellOf(taxes, u"НДС по приобретенным ресурсам"_s, Rate);
    EXPECT_EQ(taxes.table().look(onPurchases).text, u"X"_s);
    EXPECT_EQ(taxes.table().whyLocked(onPurchases), u"Заполняется в статье \"НДС по товарам\""_s);
}

TEST_F(TaxWindows, ATaxIsAddedOnABaseAndDeletedAgain)
{
    TProject &variant = plan();
    TPrimaryGridForm &other = window(View::OtherActivity), &taxes = window(View::Taxes);
    enter(other, rent, 0, 1000);
    select(taxes, profitTax);
    EXPECT_FALSE(commandOf(taxes, u"Удаление налога"_s));
    choose(taxes, u"Добавление налога"_s, newTax(u"Отчисления"_s, u"из прибыли"_s, u"до налогообложения"_s));
    enter(taxes, u"Отчисления"_s, Rate, 5);
    EXPECT_EQ(amount(variant, ProfitRow::Net), 750);

    select(taxes, u"Налоги, выплачиваемые из прибыли"_s);
    choose(taxes, u"Добавление налога"_s, newTax(u"Сбор"_s, u"прочих расходов"_s, u"количество"_s));
    enter(taxes, u"Сбор"_s, Base, 40);
    enter(taxes, u"Сбор"_s, Rate, 2.5);
    EXPECT_EQ(valueAt(other, u"Сбор"_s), 100);
    EXPECT_FALSE(canEnter(other, u"Сбор"_s));

    choose(taxes, u"Сменить расчетный"_s);
    EXPECT_FALSE(canEnter(taxes, u"Сбор"_s, Rate));
    enter(taxes, u"Сбор"_s, Sum, 200);
    EXPECT_EQ(valueAt(taxes, u"Сбор"_s, Rate), 5);
    picture(other, u"other"_s);

    select(taxes, u"Сбор"_s);
    shell.answers = {Answer::Yes};
    choose(taxes, u"Удаление налога"_s);
    EXPECT_FALSE(names(other).contains(u"Сбор"_s));
    EXPECT_EQ(amount(variant, ProfitRow::Net), 750);
}

TEST_F(TaxWindows, ANewTaxIsEnteredInThePeriodWhereTheUserStood)
{
    plan();
    TPrimaryGridForm &form = window(View::Taxes);
    unfold(form.table());
    form.after = After::Down;
    constexpr int Base = 1; // which is worked out for the new tax
    select(form, u"Транспортный налог"_s, Base);
    QTest::keyClicks(&form.grid(), u"1000"_s);
    QTest::keyClick(&form.grid(), Qt::Key_Return);
    choose(form, u"Добавление"_s, confirm);
    EXPECT_EQ(form.current().column, form.table().fixedCols());
}

TEST_F(TaxWindows, ATaxCanBeAddedBehindTheRateOfAMineral)
{
    TProject &project = plan();
    project.command([&] {
        insertRow(requireRow(project, RevenueRow::Total), QString::fromLatin1(TPlanProductItem::ClassName),
            {.name = u"Песок"_s, .flags = EcoSet{EcoFlag::CommonUnit}, .options = ProductOption::Mineral});
    });
    TPrimaryGridForm &form = window(View::Taxes);
    unfold(form.table());
    GridCell last = cellOf(form, u"Песок"_s);
    last.column = form.table().colCount() - 1;
    while (!form.table().canEdit(last))
        --last.column;
    form.grid().setCurrent(last);
    QTest::keyClicks(&form.grid(), u"5"_s);
    QTest::keyClick(&form.grid(), Qt::Key_Tab);
    EXPECT_NE(form.current().row, last.row);
    EXPECT_TRUE(commandOf(form, u"Добавление"_s));
}

TEST_F(TaxWindows, OnlyRowsOfOneKindAreMarkedForAChart)
{
    plan();
    TPrimaryGridForm &taxes = window(View::Taxes);
    for (const QString &name : {profitTax, u"Налоги, выплачиваемые из прибыли"_s, u"Налог на имущество"_s})
        taxes.table().toggleMark(cellOf(taxes, name).row);
    const auto chart = taxes.GetGraphicReflectors();
    ASSERT_EQ(chart->series.size(), 2u);
    EXPECT_EQ(chart->series.back().GetData(1), Fixed::whole(20));
    EXPECT_FALSE(taxes.table().outline(cellOf(taxes, u"Налоги, выплачиваемые из прибыли"_s).row).marked);
}

TEST_F(TaxWindows, TheContributionsChangePlacesWithTheTaxesInTheCosts)
{
    plan();
    TPrimaryGridForm &taxes = window(View::Taxes);
    const QString contributions = u"Страховые взносы"_s, transport = u"Транспортный налог"_s,
                  vat = u"НДС, относимый на себестоимость"_s;
    const auto drag = [&](const QString &row, const QString &onto) {
        taxes.table().move(cellOf(taxes, row).row, cellOf(taxes, onto).row);
        QStringList order = names(taxes);
        order.removeIf([&](const QString &name) { return name != contributions && name != transport && name != vat; });
        return order;
    };
    EXPECT_EQ(drag(contributions, transport), (QStringList{transport, contributions, vat}));
    EXPECT_EQ(drag(transport, vat), (QStringList{contributions, vat, transport}));
    EXPECT_EQ(drag(transport, contributions), (QStringList{transport, contributions, vat}));
    EXPECT_FALSE(taxes.table().canMove(cellOf(taxes, contributions).row, cellOf(taxes, profitTax).row));
}

TEST_F(TaxWindows, TaxesAndOtherExpensesChangePlaces)
{
    TProject &project = plan();
    project.command([&] { project.SetOption200(false), project.SetOption199(false); });
    TPrimaryGridForm &other = window(View::OtherActivity);
    const int property = cellOf(other, u"Налог на имущество"_s).row, land = cellOf(other, u"Земельный налог"_s).row;
    other.table().move(property, land);
    EXPECT_EQ(cellOf(other, u"Земельный налог"_s).row, property);

    for (const auto &[from, to] : {std::pair(land + 1, land), {property, land + 2}, {land + 2, property}}) {
        QStringList expected = names(other);
        const int firstRow = cellOf(other, expected.front()).row;
        expected.move(from - firstRow, to - firstRow);
        other.table().move(from, to);
        EXPECT_EQ(names(other), expected) << from << " to " << to;
    }
}

TEST_F(TaxWindows, TheFirstRowBelowAnArticleTakesItsFigures)
{
    plan();
    TPrimaryGridForm &other = window(View::OtherActivity);
    enter(other, rent, 0, 300);
    select(other, rent);
    choose(other, u"Добавление"_s, naming(u"Склад"_s));
    choose(other, u"Добавление"_s, naming(u"Гараж"_s));
    enter(other, u"Гараж"_s, 0, 50);
    EXPECT_EQ(valueAt(other, u"Склад"_s), 300);
    EXPECT_EQ(valueAt(other, u"Результат от прочей деятельности"_s), 350);
    EXPECT_EQ(valueAt(window(View::Taxes), u"НДС по прочей реализации"_s, Sum), 63);
}

// Plans of other activity sell no assets, so nothing else fills such a row.
TEST_F(TaxWindows, PlansOfOtherActivityTakeTheIncomeFromSoldPropertyByHand)
{
    plan(ProjectCreateStruct::OtherActivity);
    TPrimaryGridForm &other = window(View::OtherActivity);
    const QString sale = u"Доходы от реализации имущества"_s;
    select(other, u"Прочие доходы"_s);
    choose(other, u"Добавление"_s, naming(sale));
    enter(other, sale, 0, 50);
    EXPECT_EQ(valueAt(other, u"Прочие доходы"_s), 50);
}

// The program shows their rows while there are any.
TEST_F(TaxWindows, ExchangeDifferencesOnLoansAreNotAddedByHand)
{
    plan();
    TPrimaryGridForm &other = window(View::OtherActivity);
    const QString gains = u"Положительные курсовые разницы"_s;
    EXPECT_EQ(other.table().whyLocked(cellOf(other, gains)), u"Сумма статей. Развернуть: пробел"_s);
    select(other, gains);
    EXPECT_FALSE(commandOf(other, u"Добавление"_s));

    QTest::keyClick(&other.grid(), Qt::Key_Space);
    const QString cashRow = u"Курсовая разница (+) по валютным денежным средствам"_s;
    select(other, cashRow);
    shell.answers = {Answer::Yes};
    choose(other, u"Удаление"_s);
    ASSERT_FALSE(names(other).contains(cashRow));
    select(other, gains);
    choose(other, u"Добавление"_s, [&](QDialog &dialog) {
        const QComboBox &offered = *dialog.findChild<QComboBox *>();
        EXPECT_EQ(offered.count(), 1);
        EXPECT_EQ(offered.itemText(0), cashRow);
        confirm(dialog);
    });
    EXPECT_TRUE(names(other).contains(cashRow));
}

TEST_F(TaxWindows, ContributionsStartIn2010AndTakeTheFundsRates)
{
    TProject &variant = create(PeriodKind::Quarter, 2009, 2010, ProjectCreateStruct::Production, false);
    TPrimaryGridForm &form = window(View::Contributions);
    EXPECT_EQ(form.table().periodAt(form.table().fixedCols()), 5);
    enter(form, u"Выплаты вне фонда оплаты труда"_s, 0, 1000);
    enter(form, u"Взносы в Пенсионный фонд"_s, 1, 26);
    EXPECT_EQ(valueAt(form, u"Страховые взносы"_s, 1), 32);
    EXPECT_EQ(amount(variant, TaxRow::Contributions, 5), 320);
    EXPECT_FALSE(canEnter(form, u"Страховые взносы"_s, 1));
    EXPECT_FALSE(canEnter(form, u"База для страховых взносов"_s, 0));
    picture(form, u"contributions"_s);
}

TEST_F(TaxWindows, APlanThatEndsBefore2010HasNoWindowOfContributions)
{
    create(PeriodKind::Quarter, 2009, 2009, ProjectCreateStruct::Production, false);
    EXPECT_FALSE(manager->CurrentViewManager()->ShowView(View::Contributions));
    EXPECT_TRUE(shell.texts.last().contains(u"2010"));
}

TEST_F(TaxWindows, BudgetsTakeSharesOrPartsOfTheRate)
{
    TProject &variant = plan();
    TPrimaryGridForm &form = window(View::TaxesByBudget);
    EXPECT_EQ(valueAt(form, profitTax, 1), 90);
    picture(form, u"budgets"_s);
    click(form, u"По ставкам"_s);
    EXPECT_EQ(valueAt(form, profitTax, 1), 18);
    EXPECT_FALSE(canEnter(form, u"НДС, всего"_s));
    enter(form, profitTax, 1, 5);
    EXPECT_EQ(amount(variant, TaxRow::ProfitTax, 1, TaxCode::RegionalShare), 25);
    enter(form, u"Земельный налог"_s, 2, 1.5);
    EXPECT_EQ(amount(variant, TaxRow::LandTax, 1, TaxCode::Rate), 1500);
}

TEST_F(TaxWindows, FarmTaxShowsAndTakesTotalsSinceJanuary)
{
    TProject &variant = farm();
    const QString losses = u"Убыток, уменьшающий налоговую базу"_s;
    for (int period = 0; period < 5; ++period)
        enter(window(View::OtherActivity), rent, period, 500);
    click(window(View::Taxes), u"ЕСХН"_s);
    TPrimaryGridForm &form = window(View::FarmTaxBase);
    enter(form, losses, 0, 100);
    enter(form, losses, 1, 50);
    click(form, u"Нарастающий итог"_s);
    enter(form, losses, 2, 300);
    EXPECT_EQ(amount(variant, FarmTaxRow::LossesDeducted, 3), 150);
    EXPECT_EQ(valueAt(form, u"Доходы"_s, 3), 2000);
    EXPECT_EQ(valueAt(form, u"Доходы"_s, 4), 500);
    EXPECT_EQ(valueAt(form, u"Сумма единого сельскохозяйственного налога к оплате"_s, 1), 51);
    EXPECT_FALSE(canEnter(form, u"Внереализационные доходы"_s));
    picture(form, u"farm"_s);
    select(form, losses, 2);
    shell.answers = {Answer::Yes};
    choose(form, u"Удаление данных по строке"_s);
    EXPECT_EQ(amount(variant, FarmTaxRow::LossesDeducted, 3), 0);
}

TEST_F(TaxWindows, UseOfProfitOtherCashAndRatesTakeTheirValues)
{
    TProject &variant = plan(ProjectCreateStruct::Services);
    enter(window(View::OtherActivity), rent, 0, 1000);
    TPrimaryGridForm &use = window(View::ProfitUse), &cash = window(View::OtherCashFlows), &rates = window(View::Rates);
    enter(use, u"Дивиденды"_s, 0, 300);
    EXPECT_EQ(valueAt(use, u"Чистая прибыль"_s), 800);
    EXPECT_EQ(valueAt(use, u"Использование прибыли, всего"_s), 300);
    EXPECT_FALSE(canEnter(use, u"Чистая прибыль"_s));

    enter(cash, u"Вклады учредителей"_s, 0, 70);
    EXPECT_EQ(valueAt(cash, u"Прочие поступления"_s), 70);

    enter(rates, u"Ставка рефинансирования за период"_s, 0, 2.0625);
    EXPECT_EQ(amount(variant, RateRow::Refinancing), 2.0625);
    EXPECT_EQ(names(rates).size(), 2);
    picture(use, u"use"_s);
    picture(cash, u"cash"_s);
    picture(rates, u"rates"_s);
}

TEST_F(TaxWindows, OnlySomeActivitiesPlanDonationsAndSocialCosts)
{
    using Wishes = ProjectCreateStruct;
    for (const auto &[activity, isPlanned] : {std::pair(Wishes::Production, true), {Wishes::Agriculture, true},
             {Wishes::Trade, true}, {Wishes::Services, false}, {Wishes::OtherActivity, false}}) {
        plan(activity);
        TPrimaryGridForm &cash = window(View::OtherCashFlows);
        for (const QString &name : {u"Безвозмездные поступления"_s, u"Расходы на социальную сферу"_s})
            EXPECT_EQ(names(cash).contains(name), isPlanned) << activity << qPrintable(name);
        if (!isPlanned)
            continue;
        enter(cash, u"Безвозмездные поступления"_s, 1, 70);
        EXPECT_EQ(valueAt(cash, u"Прочие поступления"_s, 1), 70);
    }
}

TEST_F(TaxWindows, ATaxOnRevenueIsACostOfProduction)
{
    TProject &variant = plan();
    addProduct(variant, u"Стол"_s, 18);
    TPrimaryGridForm &taxes = window(View::Taxes);
    select(taxes, u"Транспортный налог"_s);
    choose(taxes, u"Добавление налога"_s, newTax(u"С оборота"_s, u"обычным"_s, u"продукции (без НДС)"_s));
    EXPECT_EQ(taxes.current().row, cellOf(taxes, u"Транспортный налог"_s).row + 1);
    enter(taxes, u"С оборота"_s, Rate, 3);
    enter(taxes, u"Транспортный налог"_s, Base, 4);
    enter(taxes, u"Транспортный налог"_s, Rate, 25);
    EXPECT_EQ(valueAt(taxes, u"С оборота"_s, Base), 1000);
    EXPECT_FALSE(canEnter(taxes, u"С оборота"_s, Base));
    EXPECT_EQ(amount(variant, ProfitRow::BeforeTax), 870);
    EXPECT_EQ(amount(variant, TaxRow::InCosts, 1, TaxCode::Paid), 30);
    EXPECT_EQ(amount(variant, TaxRow::InCosts, 2, TaxCode::Paid), 100);
}

TEST_F(TaxWindows, OilIsTaxedBySectionsWithNamesOfTheirOwn)
{
    TProject &variant = create(PeriodKind::Quarter, 2013, 2013, ProjectCreateStruct::Production, false);
    addProduct(variant, u"Нефть"_s, 18, ProductOption::Oil);
    EXPECT_EQ(names(window(View::Rates)).size(), 3);
    click(window(View::Taxes), u"Нефть"_s);
    TPrimaryGridForm &form = window(View::OilSections);
    const auto section = [&](int number, int column) {
        return GridCell{form.table().fixedCols() + column, form.table().fixedRows() + number};
    };
    form.grid().setCurrent(section(1, 0));
    EXPECT_FALSE(form.table().canEdit(section(1, 1)));
    EXPECT_FALSE(commandOf(form, u"Удаление участка"_s));

    choose(form, u"Добавление участка"_s, [](QDialog &dialog) {
        typeName(dialog, u"Старый"_s);
        confirm(dialog);
    });
    const CellText typed[] = {{section(2, 0), u"0,4"_s}, {section(2, 1), u"50"_s}};
    form.grid().store(typed);
    EXPECT_EQ(valueAt(form, u"Нефть"_s, 1), 150);
    EXPECT_EQ(amount(variant, CostRow::MineralTax), 56400);
    picture(form, u"oil"_s);

    shell.answers = {Answer::Yes};
    choose(form, u"Удаление участка"_s);
    EXPECT_EQ(amount(variant, CostRow::MineralTax), 47000);
}

TEST_F(TaxWindows, VatOfACustomerWithTwoRatesIsCorrectedAndReset)
{
    TProject &variant = plan();
    addProduct(variant, u"Хлеб"_s, 10);
    addProduct(variant, u"Торт"_s, 18);
    TVyrItem &customer = *requireRow(variant, PartnerRow::Sales).branches().front();
    auto &form =
        dynamic_cast<TPrimaryGridForm &>(*manager->CurrentViewManager()->ShowItemView(View::VatCorrection, customer));
    const TableModel &table = form.table();
    const GridCell total{table.fixedCols() + 1, table.fixedRows()}, atOnce{total.column, total.row + 1};
    EXPECT_FALSE(table.canEdit(total));
    EXPECT_FALSE(table.canEdit({atOnce.column, atOnce.row + 1}));

    const CellText typed{atOnce, u"250"_s};
    form.grid().store({&typed, 1});
    EXPECT_EQ(table.shownValue(total), Fixed::whole(250));
    EXPECT_EQ(table.look(total).ink, CellLook::Ink::Fault);
    picture(form, u"vat"_s);

    shell.answers = {Answer::Ok};
    click(form, u"Сброс"_s);
    EXPECT_EQ(table.shownValue(atOnce), Fixed::whole(280));
    EXPECT_EQ(table.look(total).ink, CellLook::Ink::Plain);
}
