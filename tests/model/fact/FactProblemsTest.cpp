#include "Enterprises.h"

#include "model/economy/revenue/ProductItems.h"

// Problems come with their cause and go with it.

TEST(FactProblems, AMaterialRunsShortOnce)
{
    Joinery books;
    books.enter(*books.hinges, Material::UsedQuantity, {403});
    EXPECT_EQ(
        books.problems(), Texts{"1: \"Петли\": в 1 кв. 2012 г. израсходовано 403 при наличии 400, не хватает 3."});
    books.enter(*books.hinges, Material::UsedQuantity, {300});
    books.enter(*books.hinges, Material::UsedSum, {51}, 2);
    EXPECT_EQ(books.problems(), Texts{"2: \"Петли\" (2 кв. 2012 г.): остаток на складе отрицателен."});
    books.remove(*books.hinges);
    EXPECT_EQ(books.problems(), Texts());
}

TEST(FactProblems, EnteredStocksAreCheckedUntilTheyAreRecalculated)
{
    Joinery books;
    books.calculateStocks(false);
    books.enter(*books.hinges, Material::StockQuantity, {90});
    books.enter(*books.doors, ProductCode::Stock, {31});
    EXPECT_EQ(books.problems(),
        (Texts{"1: \"Двери\": на конец 1 кв. 2012 г. расчетный остаток 30, введено 31.",
            "1: \"Петли\": в 1 кв. 2012 г. расчетный остаток 100, введено 90."}));
    dynamic_cast<TProductItem &>(*books.doors).CheckRest(1, StockAt::NextStart);
    EXPECT_EQ(books.problems().front(), "1: \"Двери\": на начало 2 кв. 2012 г. введен остаток 31, расчетный 30.");
    books.project->command([&] {
        books.joinery->RecalcStocks(1);
        books.row(CostRow::Materials).RecalcStocks(1);
    });
    EXPECT_EQ(books.problems(), Texts());
    Joinery untouched;
    untouched.calculateStocks(false);
    EXPECT_TRUE(sameFigures(*books.project, *untouched.project));
}

TEST(FactProblems, StocksAreComparedWithTheBalanceSheet)
{
    Joinery books;
    books.project->SetBalanceViewType(BalanceView::Extended);
    books.enter(StockLine::Materials, {109.9995});
    EXPECT_EQ(books.problems(), Texts());
    books.enter(StockLine::Materials, {100});
    books.enter(StockLine::FinishedGoods, {0});
    EXPECT_EQ(books.problems(),
        (Texts{"2: На 31.03.2012 стоимость материалов 110 руб. больше данных баланса 100 руб. на 10 руб.",
            "2: На начало 2 кв. 2012 г. в балансе нет готовой продукции, но есть остатки \"Двери\"."}));
    books.enter(StockLine::Materials, {110});
    books.enter(StockLine::FinishedGoods, {90});
    EXPECT_EQ(books.problems(), Texts());
}

TEST(FactProblems, NameTheMoneyUnitInLowerCase)
{
    constexpr int GermanMark = 48; // DEM
    Joinery books;
    books.project->SetBalanceViewType(BalanceView::Extended);
    books.project->currency = GermanMark;
    books.calculateStocks(false);
    books.enter(*books.hinges, Material::StockSum, {90});
    books.enter(StockLine::Materials, {80});
    EXPECT_EQ(books.problems(),
        (Texts{"1: \"Петли\" (1 кв. 2012 г.): расчетная стоимость остатка 10 dem, введено 90 dem.",
            "2: На 31.03.2012 стоимость материалов 190 dem больше данных баланса 80 dem на 110 dem."}));
}

TEST(FactProblems, StocksMayStandInOneLineOfTheBalanceSheet)
{
    Joinery books;
    const auto problemsIn = [&](int view) {
        books.project->SetBalanceViewType(view);
        return books.problems().size();
    };
    TVyrItem &all = books.row(StockLine::All);
    books.enter(StockLine::FinishedGoods, {0});
    books.enter(all, EcoCode::Sum, {200});
    EXPECT_EQ(books.of(StockLine::Materials).front(), 200);
    EXPECT_EQ(problemsIn(BalanceView::Standard), 0u);
    EXPECT_EQ(problemsIn(BalanceView::Extended), 1u) << "no finished goods";
    EXPECT_EQ(problemsIn(BalanceView::Full), 1u);
    EXPECT_EQ(problemsIn(BalanceView::Standard), 0u);
    books.enter(StockLine::Materials, {50});
    books.enter(StockLine::FinishedGoods, {150});
    EXPECT_EQ(problemsIn(BalanceView::Standard), 0u);
    EXPECT_EQ(problemsIn(BalanceView::Extended), 1u) << "too few materials";
    books.enter(StockLine::FinishedGoods, {0});
    books.enter(all, EcoCode::Sum, {0});
    books.enter(key(BalanceLine::OtherNonCurrent), {1}); // the balance sheet is filled in
    EXPECT_EQ(problemsIn(BalanceView::Standard), 2u);
}

TEST(FactProblems, AReportBelowTheNormsLeavesNothingToShare)
{
    Joinery books;
    books.enterReport(2120, {200});
    EXPECT_EQ(books.problems(),
        Texts{"1: В 1 кв. 2012 г. коэффициент пересчета затрат отрицателен: проверьте себестоимость по отчету."});
    EXPECT_EQ(Books::of(*books.doors, ProductCode::UnitCostOfSales).front(), 0);
    for (int code : {EcoCode::ReportedSum, EcoCode::ReportedQuantity, EcoCode::ReportedPrice})
        EXPECT_EQ(books.of(CostRow::ManagementWages, code).front(), 0) << code;
    books.enterReport(2120, {760});
    EXPECT_TRUE(sameFigures(*books.project, *Joinery().project));
}

TEST(FactProblems, GoodsKeepATypedStockAndReportANegativeOne)
{
    Books books(ProjectCreateStruct::Trade, PeriodKind::Year, QDate(2012, 1, 1), 3);
    TVyrItem &goods = *books.revenue().branches().front();
    books.enter(goods, GoodsCode::Stock, {5, 7}, 0);
    books.enter(goods, GoodsCode::BoughtQuantity, {10, 0, 1});
    books.enter(goods, EcoCode::Quantity, {12, 3, 1});
    books.enter(goods, GoodsCode::Lost, {1});
    EXPECT_EQ(Books::of(goods, GoodsCode::Stock), (Values{7, 0, 0}));
    EXPECT_EQ(books.problems(),
        (Texts{"1: \"Товар 1\": на конец 2012 г. расчетный остаток 2, введено 7.",
            "2: \"Товар 1\": на конец 2013 г. расчетный остаток 4, введено 0."}));
    books.calculateStocks();
    EXPECT_EQ(Books::of(goods, GoodsCode::Stock), (Values{2, -1, -1}));
    EXPECT_EQ(books.problems(), Texts{"2: В 2013 г. остаток товара \"Товар 1\" отрицателен."});
    books.enter(goods, GoodsCode::Lost, {0});
    EXPECT_EQ(books.problems(), Texts());
}

// It can only be typed once a period follows, and nobody misses it before something is entered there.
TEST(FactProblems, ABlankClosingStockWaitsForEntriesOfALaterPeriod)
{
    Books shop(ProjectCreateStruct::Trade, PeriodKind::Year, QDate(2012, 1, 1), 4);
    TVyrItem &tables = *shop.revenue().branches().front(), &chairs = shop.addProduct(shop.revenue(), u"Стулья");
    tables.SetName(QStringLiteral("Столы"));
    shop.enter(tables, GoodsCode::BoughtQuantity, {50});
    EXPECT_EQ(shop.problems(), Texts());
    for (int later : {2, 4}) {
        shop.enter(chairs, GoodsCode::BoughtQuantity, {1}, later);
        EXPECT_EQ(shop.problems(), Texts{"1: \"Столы\": на конец 2012 г. расчетный остаток 50, введено 0."}) << later;
        shop.enter(chairs, GoodsCode::BoughtQuantity, {0}, later);
        EXPECT_EQ(shop.problems(), Texts()) << later;
    }
}

TEST(FactProblems, AShortageIsFoundThoughNobodyCanTypeIt)
{
    const auto firstProduct = [](Books &books) { return books.revenue().branches().front(); };
    const auto material = [](Books &books) {
        books.setEntry(CostRow::RawMaterials, Entry::Whole);
        return &books.addMaterial(books.row(CostRow::RawMaterials), u"Стол");
    };
    const struct {
        int activity;
        std::function<TVyrItem *(Books &)> row;
        int in, out;
        const char *problem;
    } cases[] = {
        {ProjectCreateStruct::Trade, firstProduct, GoodsCode::BoughtQuantity, EcoCode::Quantity,
            "1: В 2012 г. остаток товара \"Стол\" отрицателен."},
        {ProjectCreateStruct::Production, firstProduct, ProductCode::Produced, EcoCode::Quantity,
            "1: В 2012 г. остаток продукции \"Стол\" становится отрицательным."},
        {ProjectCreateStruct::Production, material, Material::BoughtQuantity, Material::UsedQuantity,
            "1: \"Стол\": в 2012 г. израсходовано 12 при наличии 10, не хватает 2."},
    };
    for (const auto &[activity, rowOf, in, out, problem] : cases) {
        for (int periods : {1, 2}) {
            Books books(activity, PeriodKind::Year, QDate(2012, 1, 1), periods);
            TVyrItem &tables = *rowOf(books);
            tables.SetName(QStringLiteral("Стол"));
            books.enter(tables, in, periods == 1 ? Values{10} : Values{10, 5});
            books.enter(tables, out, {12});
            EXPECT_EQ(books.problems(), Texts{problem}) << periods;
            books.enter(tables, in, {12});
            EXPECT_EQ(books.problems(), Texts()) << periods;
        }
    }
}

// Its quantities may be incomplete: none of them hides or raises a problem.
TEST(FactProblems, AMaterialKeptInMoneyAloneIsCheckedInMoneyAlone)
{
    Books books(ProjectCreateStruct::Production, PeriodKind::Year, QDate(2012, 1, 1), 4);
    TVyrItem &group = books.row(CostRow::RawMaterials), &boards = books.addMaterial(group, u"Доска");
    books.setEntry(CostRow::RawMaterials, Entry::Whole);
    books.project->command([&] { dynamic_cast<TExpensesItem &>(group).SetNormsInMoney(true); });
    books.enter(boards, Material::BoughtSum, {50});
    books.enter(boards, Material::UsedQuantity, {3});
    EXPECT_EQ(books.problems(), Texts());
    books.enter(boards, Material::StockQuantity, {4});
    EXPECT_EQ(books.problems(), Texts());
    EXPECT_EQ(Books::of(boards, Material::ClosingSum), (Values{50, 0, 0, 0}));
    books.enter(boards, Material::StockQuantity, {0});
    books.enter(boards, Material::BoughtSum, {1}, 3);
    EXPECT_EQ(books.problems(), Texts{"1: \"Доска\" (2012 г.): расчетная стоимость остатка 50 руб., введено 0 руб."});
    books.enter(boards, Material::StockSum, {50, 50});
    EXPECT_EQ(books.problems(), Texts());
    books.enter(boards, Material::UsedQuantity, {3}, 2);
    books.enter(boards, Material::UsedSum, {52}, 3);
    EXPECT_EQ(books.problems(), Texts{"3: \"Доска\" (2014 г.): остаток на складе отрицателен."});
    books.calculateStocks();
    EXPECT_EQ(books.problems(), Texts{"3: \"Доска\" (2014 г.): остаток на складе отрицателен."});
}

TEST(CostSharing, FallsBackToRevenueWhenItsBaseIsGone)
{
    const struct {
        int method;
        std::function<void(Joinery &)> edit;
        const char *caption; // null: the method stays
    } cases[] = {
        {CostSharing::Wages, [](Joinery &b) { b.setEntry(CostRow::DirectWages, Entry::Whole); },
            "прямым затратам на заработную плату"},
        {CostSharing::Materials, [](Joinery &b) { b.setEntry(CostRow::RawMaterials, Entry::Whole); },
            "прямым материальным затратам"},
        {CostSharing::Materials, [](Joinery &b) { b.setEntry(CostRow::DirectWages, Entry::Whole); }, nullptr},
        {CostSharing::DirectCosts, [](Joinery &b) { b.setEntry(CostRow::RawMaterials, Entry::Whole); }, nullptr},
        {CostSharing::Output, [](Joinery &b) { b.addProduct(b.revenue(), u"Опилки", UnitCode::Tonne); },
            "объемам произведенной продукции"},
    };
    for (const auto &c : cases) {
        Joinery books;
        books.project->command([&] { books.revenue().SetEcoFlags({EcoFlag::CommonUnit}, true); });
        books.project->SetCostSharing(c.method);
        c.edit(books);
        EXPECT_EQ(books.project->GetCostSharing(), c.caption ? int(CostSharing::Revenue) : c.method) << c.method;
        ASSERT_EQ(books.host.user.texts.size(), c.caption ? 1 : 0) << c.method;
        if (c.caption) {
            EXPECT_TRUE(books.host.user.texts.front().contains(QString::fromUtf8(c.caption)));
        }
    }
}
