#include "tests/ui/EcoWindows.h"

#include "model/names/Views.h"

using namespace Qt::StringLiterals;

namespace {

using FactRevenueForms = EcoWindows;

const QString Product = u"Продукция 1"_s, Goods = u"Товар 1"_s, Revenue = u"Чистая выручка"_s;
const QString Opening = u"Остаток на начало периода"_s, Closing = u"Остаток на конец периода"_s;

} // namespace

TEST_F(FactRevenueForms, SumAndPriceFollowEachOtherByTheActiveFactor)
{
    fact();
    TPrimaryGridForm &quantities = window(View::FactProducts), &form = window(View::FactRevenue);
    enter(quantities, Product, 1, 8);
    EXPECT_FALSE(canEnter(form, Product, 1));
    enter(form, Product, 0, 100);
    EXPECT_EQ(valueAt(form, Product, 2), 12.5);
    EXPECT_FALSE(canEnter(form, Product, 2));

    choose(form, u"Сменить расчетный"_s);
    enter(form, Product, 2, 20);
    enter(quantities, Product, 1, 10);
    EXPECT_EQ(valueAt(form, Revenue), 200);
    EXPECT_EQ(valueAt(form, u"Разница"_s), 200); // the report is empty
}

TEST_F(FactRevenueForms, StocksAreTypedOrWorkedOut)
{
    fact();
    TPrimaryGridForm &form = window(View::FactProducts);
    enter(form, Opening, 0, -5); // the sign is dropped
    enter(form, Product, 0, 20);
    enter(form, Product, 1, 12);
    enter(form, Product, 3, 15);
    EXPECT_EQ(valueAt(form, Closing, 1), 13);
    enter(form, Opening, 2, 99);
    EXPECT_EQ(valueAt(form, Closing, 1), 99);
    EXPECT_FALSE(canEnter(form, Closing, 1));

    click(form, u"Пересчет остатков на складе"_s);
    EXPECT_EQ(valueAt(form, Opening, 2), 13);
    EXPECT_EQ(valueAt(form, Closing, 3), -2);
    EXPECT_EQ(form.table().look(cellOf(form, Closing, 3)).ink, CellLook::Ink::Fault);

    choose(form, u"Автоматический пересчет"_s);
    enter(form, Product, 2, 10);
    EXPECT_EQ(valueAt(form, Closing, 3), 8);
    EXPECT_TRUE(canEnter(form, Opening, 0));
    EXPECT_FALSE(canEnter(form, Opening, 2));

    shell.answers = {Answer::Yes};
    choose(form, u"Удаление остатков"_s);
    EXPECT_EQ(valueAt(form, Closing, 3), 3);
}

TEST_F(FactRevenueForms, TheClosingStockIsThereThoughNobodyCanTypeIt)
{
    const struct {
        int activity, view;
        QString row;
    } cases[] = {{ProjectCreateStruct::Production, View::FactProducts, Product},
        {ProjectCreateStruct::Trade, View::FactGoods, Goods}};
    constexpr int In = 6, Out = 7; // of the last quarter
    for (const auto &[activity, view, row] : cases) {
        fact(activity);
        TPrimaryGridForm &form = window(view);
        enter(form, Opening, In, 5);
        enter(form, row, In, 20);
        enter(form, row, Out, 12);
        EXPECT_EQ(valueAt(form, Closing, Out), 13);
        EXPECT_FALSE(canEnter(form, Closing, Out));
    }
}

TEST_F(FactRevenueForms, TheStockBandShowsTheCurrentRowAndExportsHaveLinesForEach)
{
    fact();
    TPrimaryGridForm &form = window(View::FactProducts);
    enter(form, Opening, 0, 5);
    enter(form, Product, 0, 20);
    choose(form, u"Добавление"_s, naming(u"Прокат"_s, u"Выручка от реализации"_s));
    EXPECT_EQ(valueAt(form, Opening), 0);
    select(form, Product);
    EXPECT_EQ(valueAt(form, Opening), 5);

    const Printout printout = form.printouts(ExportTarget::Document).front();
    EXPECT_EQ(printout.title, u"Производство и реализация продукции (количество)");
    QStringList lines;
    for (const PrintRow &row : printout.tables.front().rows)
        lines += row.cells[0].text + u' ' + NumberText::edited(row.cells[1].value.value_or(Fixed()));
    EXPECT_EQ(lines.first(5),
        (QStringList{u"Продукция 1 0"_s, u"- остаток на начало периода 5"_s, u"- произведено 20"_s,
            u"- реализовано 0"_s, u"Прокат 0"_s}));
    EXPECT_EQ(lines.size(), 8) << "the total has no quantity, hence no line";
}

TEST_F(FactRevenueForms, OutputIsTransferredToSalesFromTheCurrentPeriodOn)
{
    fact();
    TPrimaryGridForm &form = window(View::FactProducts);
    enter(form, Product, 0, 20);
    choose(form, u"Копирование данных по строке"_s);
    select(form, Product, 2);
    EXPECT_FALSE(commandOf(form, u"Перенос данных в производство"_s));
    choose(form, u"Перенос данных в реализацию"_s);
    EXPECT_EQ(valueAt(form, Product, 1), 0);
    EXPECT_EQ(valueAt(form, Product, 3), 20);
    EXPECT_EQ(valueAt(form, Product, 7), 20);
}

TEST_F(FactRevenueForms, ServicesAddUpTheirQuantitiesOnRequest)
{
    fact(ProjectCreateStruct::Services);
    TPrimaryGridForm &form = window(View::FactServiceRevenue);
    choose(form, u"Добавление"_s, naming(u"Ремонт"_s));
    enter(form, u"Услуга 1"_s, 1, 3);
    enter(form, u"Ремонт"_s, 1, 4);
    EXPECT_EQ(valueAt(form, Revenue, 1), 0);
    EXPECT_FALSE(commandOf(form, u"Однородная группа"_s));
    choose(form, u"Сложение по количественному"_s);
    EXPECT_EQ(valueAt(form, Revenue, 1), 7);
}

TEST_F(FactRevenueForms, OtherRevenueHasSumsAlone)
{
    fact(ProjectCreateStruct::OtherActivity);
    TPrimaryGridForm &form = window(View::FactOtherRevenue);
    enter(form, u"Статья 1"_s, 0, 70);
    choose(form, u"Добавление"_s, naming(u"Аренда"_s, u"Выручка от реализации"_s));
    enter(form, u"Аренда"_s, 0, 30);
    EXPECT_EQ(valueAt(form, Revenue), 100);
}

TEST_F(FactRevenueForms, ThePurchaseCostOfGoodsSoldEntersTheCostsOfTrade)
{
    fact(ProjectCreateStruct::Trade);
    TPrimaryGridForm &goods = window(View::FactGoods), &purchases = window(View::FactGoodsCost);
    TPrimaryGridForm &costs = window(View::FactTradeCosts);
    choose(goods, u"Автоматический пересчет"_s);
    enter(goods, Goods, 0, 15);
    enter(goods, Goods, 1, 10);
    EXPECT_EQ(valueAt(goods, Closing, 1), 5);
    enter(purchases, Goods, 0, 800);
    EXPECT_EQ(valueAt(purchases, Goods, 2), 80);
    enter(costs, u"Расходы на рекламу"_s, 0, 50);
    EXPECT_EQ(valueAt(costs, u"Полная себестоимость реализованных товаров"_s), 850);
    EXPECT_EQ(costs.table().look(cellOf(costs, u"Разница"_s)).ink, CellLook::Ink::Fault) << "the report is empty";
    picture(costs, u"trade-costs"_s);

    const QString goodsSold = u"Закупочная стоимость реализованных товаров"_s;
    EXPECT_TRUE(costs.table().whyLocked(cellOf(costs, goodsSold)).contains(viewCaption(View::FactGoodsCost)));
    select(costs, goodsSold);
    EXPECT_FALSE(commandOf(costs, u"Добавление"_s));
    EXPECT_FALSE(commandOf(window(View::FactGoodsRevenue), u"Добавление"_s));
}

TEST_F(FactRevenueForms, AChartShowsOneColumnOfSeveralProductsOrAllColumnsOfOne)
{
    fact();
    TPrimaryGridForm &form = window(View::FactProducts);
    choose(form, u"Добавление"_s, naming(u"Прокат"_s, u"Выручка от реализации"_s));
    const auto chart = [&] {
        const auto list = form.GetGraphicReflectors();
        QStringList texts{list->title};
        for (const TGraphicReflector &series : list->series)
            texts += series.caption;
        return texts.join(u'|');
    };
    form.table().toggleMark(cellOf(form, u"Прокат"_s).row);
    choose(form, u"Сменить колонку"_s);
    choose(form, u"Сменить колонку"_s);
    EXPECT_EQ(chart(), u"Прокат. Количество|Произведено|Реализовано");
    form.table().toggleMark(cellOf(form, Product).row);
    EXPECT_EQ(chart(), u"Произведено. Количество|Продукция 1|Прокат");
}
