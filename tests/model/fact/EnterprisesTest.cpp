#include "Enterprises.h"

#include "model/economy/expenses/SharedCosts.h"
#include "model/queries/Queries.h"

// One enterprise of each activity, with figures that were worked out by hand.

using Wishes = ProjectCreateStruct;

TEST(Joinery, ShowsTheTotalsOfItsBooks)
{
    const Joinery books;
    EXPECT_EQ(Books::of(books.revenue()), (Values{1300, 1420}));
    EXPECT_EQ(books.of(FactRevenueRow::Difference), (Values{0, 0}));
    EXPECT_EQ(Books::of(*books.joinery), (Values{1300, 1380}));
    EXPECT_EQ(Books::of(*books.joinery, EcoCode::Price), (Values{8.6667, 8.625}));
    EXPECT_EQ(Books::of(*books.doors, ProductCode::Stock), (Values{30, 20}));
    EXPECT_EQ(Books::of(*books.shutters, ProductCode::Stock), (Values{0, 10}));

    EXPECT_EQ(Books::of(*books.boards, Material::UsedQuantity), (Values{100, 100}));
    EXPECT_EQ(Books::of(*books.boards, Material::StockQuantity), (Values{50, 50}));
    EXPECT_EQ(Books::of(*books.boards, Material::StockSum), (Values{100, 100}));
    EXPECT_EQ(Books::of(*books.hinges, Material::StockQuantity), (Values{100, 100}));
    EXPECT_EQ(books.of(CostRow::Materials, Material::StockSum), (Values{110, 110}));

    EXPECT_EQ(Books::of(*books.assemblers), (Values{180, 180}));
    EXPECT_EQ(Books::of(*books.assemblers, EcoCode::Price), (Values{36, 36}));
    EXPECT_EQ(books.of(CostRow::OverheadWages), (Values{200, 200}));
    EXPECT_EQ(books.of(CostRow::Staff, EcoCode::Quantity), (Values{10, 10}));
    EXPECT_EQ(books.of(CostRow::Contributions), (Values{114, 114}));
    EXPECT_EQ(books.of(CostRow::DirectContributions, EcoCode::Price), (Values{0.3, 0.3}));

    EXPECT_EQ(books.of(CostRow::Total), (Values{950, 964}));
    EXPECT_EQ(books.of(CostRow::Direct), (Values{514, 524}));
    EXPECT_EQ(books.of(CostRow::Overheads), (Values{436, 440}));
    EXPECT_EQ(books.of(CostRow::ByReport), (Values{890, 974}));
    EXPECT_EQ(books.of(CostRow::Coefficient), (Values{1.0072, 1.0273}));
    EXPECT_EQ(Books::of(*books.doors, ProductCode::UnitCostOfSales), (Values{5.3212, 5.3267}));
    EXPECT_EQ(books.of(CostRow::ProfitChange), (Values{410, 446}));
    EXPECT_EQ(books.of(TotalRow::Profit), (Values{319, 349}));
    EXPECT_EQ(books.of(TotalRow::OtherOverheads), Books::of(*books.rent, EcoCode::ReportedSum));
    EXPECT_EQ(books.problems(), Texts());
}

TEST(Joinery, SharesOutAllCostsByEveryMethod)
{
    Joinery books;
    for (int method : {CostSharing::Materials, CostSharing::Wages, CostSharing::DirectCosts, CostSharing::Revenue,
             CostSharing::Output}) {
        books.project->command([&] { books.revenue().SetEcoFlags({EcoFlag::CommonUnit}, true); });
        books.project->SetCostSharing(method);
        const auto &products = dynamic_cast<const TGainItem &>(books.revenue());
        for (int period : {1, 2}) {
            SCOPED_TRACE(testing::Message() << "method " << method << ", period " << period);
            const auto expectSame = [&](Fixed shared, RowKey cost) {
                EXPECT_NEAR(
                    double(shared.toReal()), double(books.row(cost).GetData(period, EcoCode::Sum).toReal()), 0.002);
            };
            expectSame(products.GetData(period, ProductCode::CostOfSales), CostRow::ByReport);
            expectSame(products.GetData(period, ProductCode::OutputCost), CostRow::Total);
            for (RowKey cost : {CostRow::Direct, CostRow::Materials, CostRow::DirectContributions, CostRow::Overheads})
                expectSame(GetResourceCost(products, books.row(cost), period), cost);
            const int materials = books.row(CostRow::Materials).id().packed();
            expectSame(
                std::get<Fixed>(*products.GetParam(ExpenseQuery::InOwnOutput, materials, period)), CostRow::Materials);
        }
    }
    // By output: 120 of 170 pieces bear 516, beside boards 120, wages 120 and contributions 36.
    EXPECT_EQ(Books::of(*books.doors, ProductCode::OutputCost).front(), 640.2353);
}

TEST(Joinery, UnlikeProductsStillBearTheirCosts)
{
    Joinery books;
    books.project->command([&] { books.windows->SetUnitCode(UnitCode::Piece); });
    EXPECT_EQ(Books::of(*books.joinery, EcoCode::Quantity), (Values{0, 0}));
    EXPECT_EQ(Books::of(*books.doors, ProductCode::UnitCostOfSales), (Values{5.3212, 5.3267}));
    EXPECT_NEAR(Books::of(*books.joinery, ProductCode::CostOfSales).front(), 890, 0.001);
}

TEST(Joinery, AMaterialThatBecomesAGroupKeepsNoOpeningPrice)
{
    Joinery books;
    const auto openingPrice = [&] { return books.boards->GetData(0, Material::BoughtPrice); };
    EXPECT_EQ(openingPrice(), Fixed::whole(2));
    books.addMaterial(*books.boards, u"Сосна");
    EXPECT_EQ(openingPrice(), Fixed());
}

TEST(Joinery, KeepsItsFiguresWithOtherCharacteristics)
{
    Joinery books;
    const auto changed = createVariant(
        {.templateName = QStringLiteral(TEMPLATES "/") + templateFor(books.wishes), .changed = books.project.get()},
        books.wishes, &books.host);
    changed->setOption(Option::CalculatedMaterialStocks, true);
    changed->setOption(Option::CalculatedProductStocks, true);
    changed->EvaluateAll();
    EXPECT_TRUE(sameFigures(*books.project, *changed));
}

TEST(Farm, HasAGroupOfMaterialsByNorms)
{
    using namespace Material;
    Books books(Wishes::Agriculture, PeriodKind::Year, QDate(2013, 1, 1), 1);
    books.removeSamples();
    books.calculateStocks();
    books.enterReport(2110, {11600});
    books.enterReport(2120, {7050});
    books.enterReport(2220, {700});
    TVyrItem &milk = books.addProduct(books.revenue(), u"Молоко"),
             &wheat = books.addProduct(books.revenue(), u"Пшеница");
    books.enter(milk, ProductCode::Produced, {400});
    books.enter(wheat, ProductCode::Produced, {900});
    books.enter(wheat, ProductCode::Stock, {100}, 0);
    books.enterBoth(milk, {6000}, {400});
    books.enterBoth(wheat, {5600}, {800});

    books.setEntry(CostRow::RawMaterials, Entry::Unit);
    TVyrItem &fodder = books.addMaterial(books.row(CostRow::RawMaterials), u"Корма");
    TVyrItem &hay = books.addMaterial(fodder, u"Сено"), &feed = books.addMaterial(fodder, u"Комбикорм");
    TVyrItem &fuel = books.addMaterial(books.row(CostRow::Fuel), u"Дизельное топливо");
    books.enterNorms(hay, milk, {1});
    books.enterNorms(feed, milk, {0.25});
    const struct {
        TVyrItem &row;
        int period, code;
        double value;
    } entries[] = {{hay, 0, StockQuantity, 200}, {hay, 0, StockSum, 600}, {hay, 1, BoughtQuantity, 500},
        {hay, 1, BoughtSum, 1500}, {hay, 1, UsedSum, 1200}, {hay, 1, SoldQuantity, 100}, {hay, 1, SoldAtCost, 300},
        {feed, 1, BoughtQuantity, 120}, {feed, 1, BoughtSum, 1200}, {feed, 1, UsedSum, 1000},
        {fuel, 0, StockQuantity, 5}, {fuel, 0, StockSum, 150}, {fuel, 1, BoughtQuantity, 45},
        {fuel, 1, BoughtSum, 1350}, {fuel, 1, UsedQuantity, 40}, {fuel, 1, UsedSum, 1200}};
    for (const auto &entry : entries)
        books.enter(entry.row, entry.code, {entry.value}, entry.period);

    books.setEntry(CostRow::DirectWages, Entry::Unit);
    TVyrItem &workers = books.addStaff(books.row(CostRow::DirectWages), u"Животноводы");
    books.enterNorms(workers, milk, {3});
    books.enterNorms(workers, wheat, {1});
    books.enter(books.addCost(books.row(CostRow::OtherVariable), u"Ветеринар"), EcoCode::Sum, {150});
    books.enter(CostRow::ManagementWages, {700});
    books.enter(CostRow::DirectContributions, {630});
    books.enter(CostRow::Depreciation, {900});
    books.enter(CostRow::LandTax, {60});
    books.enter(CostRow::OverheadContributions, {210});

    EXPECT_EQ(Books::of(wheat, ProductCode::Stock), Values{200});
    EXPECT_EQ(Books::of(fodder), Values{2200});
    EXPECT_EQ(Books::of(hay, UsedQuantity), Values{400});
    EXPECT_EQ(books.of(CostRow::Materials, StockSum), Values{1100});
    EXPECT_EQ(books.of(CostRow::DirectWages), Values{2100});
    EXPECT_EQ(books.of(CostRow::Direct), Values{6280});
    EXPECT_EQ(books.of(CostRow::Total), Values{8150});
    EXPECT_EQ(books.of(CostRow::Coefficient), Values{0.9484});
    EXPECT_EQ(books.problems(), Texts());

    books.project->SetOption199(false);
    EXPECT_EQ(books.of(CostRow::Total), Values{8090}) << "the land tax is no cost now";
}

TEST(Shop, CountsGoodsAtTwoPrices)
{
    using namespace GoodsCode;
    Books books(Wishes::Trade, PeriodKind::Month, QDate(2014, 1, 1), 2);
    books.removeSamples();
    books.calculateStocks();
    books.enterReport(2110, {237725, 508975});
    books.enterReport(2120, {144537.5, 309192.5});
    books.enterReport(2210, {85200.5, 169201});
    const auto addGoods = [&](TVyrItem &group, double stock, Values bought, Values sold, Values revenue,
                              Values cost) -> TVyrItem & {
        TVyrItem &goods = books.addProduct(group, u"Товар");
        books.enter(goods, Stock, {stock}, 0);
        books.enter(goods, BoughtQuantity, bought);
        books.enterBoth(goods, revenue, sold);
        books.enter(goods, PurchaseSum, cost);
        return goods;
    };
    TVyrItem &tea = books.addProduct(books.revenue(), u"Чай");
    TVyrItem &black = addGoods(tea, 100, {500, 400}, {450, 500}, {112725, 125250}, {67500, 75000});
    addGoods(tea, 0, {200, 200}, {150, 220}, {45000, 66000}, {27037.5, 39655});
    TVyrItem &coffee = addGoods(books.revenue(), 20, {100, 90}, {100, 100}, {80000, 80000}, {50000, 50000});
    books.enterBoth(books.addStaff(books.row(CostRow::DirectWages), u"Продавцы"), {40000, 40000}, {2, 2});
    books.enterBoth(books.addStaff(books.row(CostRow::OverheadWages), u"Директор"), {20000, 20000}, {1, 1});
    books.enter(books.addCost(books.row(CostRow::TradeCosts), u"Аренда"), EcoCode::Sum, {6200.5, 5000.5});
    books.enter(CostRow::OverheadContributions, {18000, 18000});
    books.enter(CostRow::Depreciation, {1000, 1000});

    EXPECT_EQ(Books::of(black, Stock), (Values{150, 50}));
    EXPECT_EQ(Books::of(tea, Stock), (Values{200, 80}));
    EXPECT_EQ(Books::of(coffee, Stock), (Values{20, 10}));
    EXPECT_EQ(Books::of(tea, PurchasePrice), (Values{157.5625, 159.2431}));
    EXPECT_EQ(Books::of(books.revenue(), EcoCode::Quantity), (Values{0, 0})) << "tea and coffee have no common unit";
    EXPECT_EQ(books.of(GoodsRow::PurchaseCost), (Values{144537.5, 164655}));
    EXPECT_EQ(books.of(GoodsRow::Markup), (Values{93187.5, 106595}));
    EXPECT_EQ(books.of(CostRow::Wages), (Values{60000, 60000}));
    EXPECT_EQ(books.of(CostRow::Total), (Values{229738, 248655.5}));
    EXPECT_EQ(books.of(CostRow::Difference), (Values{0, 0}));
    EXPECT_EQ(books.of(FactRevenueRow::Difference.in(Family::Goods)), (Values{0, 0}));
    EXPECT_EQ(books.of(FactProfitRow::MainActivity), (Values{7987, 22594.5}));
    EXPECT_EQ(books.problems(), Texts());
}

TEST(Garage, ChargesServicesByNormsAndRevenue)
{
    Books books(Wishes::Services, PeriodKind::Quarter, QDate(2008, 1, 1), 2);
    books.removeSamples();
    books.enterReport(10, {1400, 3200});
    books.enterReport(20, {1000, 2193});
    books.enterReport(40, {120, 240});
    TVyrItem &repair = books.addProduct(books.revenue(), u"Ремонт"),
             &wash = books.addProduct(books.revenue(), u"Мойка");
    books.enterBoth(repair, {1000, 1200}, {200, 240});
    books.enterBoth(wash, {400, 600}, {1000, 1500});
    books.setEntry(CostRow::DirectWages, Entry::Unit);
    TVyrItem &fitters = books.addStaff(books.row(CostRow::DirectWages), u"Слесари");
    books.enterNorms(fitters, repair, {1.5, 1.5});
    books.enterNorms(fitters, wash, {0.1, 0.1});
    books.enterBoth(books.addStaff(books.row(CostRow::OverheadWages), u"Контора"), {120, 120}, {2, 2});
    books.enter(books.addCost(books.row(CostRow::Materials), u"Запасные части"), EcoCode::Sum, {250, 300});
    books.enter(books.addCost(books.row(CostRow::OtherVariable), u"Вывоз отходов"), EcoCode::Sum, {10, 10});
    books.enter(books.addCost(books.row(CostRow::Overheads), u"Аренда"), EcoCode::Sum, {150, 150});
    books.enter(CostRow::DirectContributions, {120, 153});
    books.enter(CostRow::ThirdPartyServices, {30, 30});
    books.enter(CostRow::PropertyTax, {4, 4});
    books.enter(CostRow::OverheadContributions, {36, 36});

    EXPECT_EQ(Books::of(wash, EcoCode::Price), (Values{0.4, 0.4}));
    EXPECT_EQ(Books::of(fitters), (Values{400, 510}));
    EXPECT_EQ(books.of(CostRow::Direct), (Values{780, 973}));
    EXPECT_EQ(books.of(CostRow::Total), (Values{1120, 1313}));
    EXPECT_EQ(books.of(CostRow::Difference), (Values{0, 0}));
    EXPECT_EQ(books.of(FactRevenueRow::Difference), (Values{0, 0}));
    // Two thirds of the revenue: wages 360, and two thirds of 463 direct costs and 340 overheads.
    EXPECT_EQ(Books::of(repair, ProductCode::SoldWithoutOverheads).back(), 668.6667);
    EXPECT_EQ(Books::of(repair, ProductCode::UnitCostOfSales).back(), 3.7306);
    EXPECT_NEAR(Books::of(books.revenue(), ProductCode::CostOfSales).back(), 1313, 0.001);
}

TEST(BusinessCentre, KeepsSumsAlone)
{
    Books books(Wishes::OtherActivity, PeriodKind::Year, QDate(2012, 1, 1), 2);
    books.removeSamples();
    books.enterReport(2110, {54, 60});
    books.enterReport(2120, {33.5, 35.3});
    books.enter(books.addProduct(books.revenue(), u"Аренда офисов"), EcoCode::Sum, {48, 52.5});
    books.enter(books.addProduct(books.revenue(), u"Стоянка"), EcoCode::Sum, {6, 7});
    books.enterBoth(books.addStaff(books.row(CostRow::DirectWages), u"Техники"), {5, 6}, {10, 12});
    books.enterBoth(books.addStaff(books.row(CostRow::OverheadWages), u"Управление"), {4, 4}, {4, 4});
    books.enter(books.addCost(books.row(CostRow::Materials), u"Тепло и вода"), EcoCode::Sum, {9, 9.5});
    books.enter(books.addCost(books.row(CostRow::OtherVariable), u"Уборка"), EcoCode::Sum, {2, 2});
    books.enter(books.addCost(books.row(CostRow::OtherCosts), u"Страхование"), EcoCode::Sum, {0.8, 0.8});
    books.enter(CostRow::DirectContributions, {1.5, 1.8});
    books.enter(CostRow::Depreciation, {10, 10});
    books.enter(CostRow::OverheadContributions, {1.2, 1.2});
    books.enter(FactProfitUseRow::ReserveFund, {0.5, 0});
    books.enter(FactProfitUseRow::OtherPurposes, {0, 3});

    EXPECT_EQ(books.of(FactRevenueRow::Difference), (Values{0, -0.5}));
    EXPECT_EQ(books.of(CostRow::Wages), (Values{9, 10}));
    EXPECT_EQ(books.of(CostRow::Wages, EcoCode::Quantity), (Values{14, 16}));
    EXPECT_EQ(books.of(CostRow::Total), (Values{33.5, 35.3}));
    EXPECT_EQ(books.of(CostRow::Difference), (Values{0, 0}));
    EXPECT_EQ(books.of(FactProfitUseRow::Total), (Values{0.5, 3}));
}

TEST(OldRoubles, AreReportedAsNewOnes)
{
    Books shop(Wishes::Trade, PeriodKind::Year, QDate(1997, 1, 1), 2);
    TVyrItem &goods = *shop.revenue().branches().front();
    shop.enter(goods, EcoCode::Sum, {9000, 9});
    shop.enter(goods, GoodsCode::PurchaseSum, {5000, 5});
    shop.enter(CostRow::Depreciation, {1000, 1});
    EXPECT_EQ(shop.of(CostRow::Total), (Values{6000, 6}));
    EXPECT_EQ(Books::of(goods, GoodsCode::CostOfSales), (Values{5, 5}));
    EXPECT_EQ(shop.of(CostRow::ProfitChange), (Values{3, 3}));

    Books plant(Wishes::Production, PeriodKind::Year, QDate(1997, 1, 1), 2);
    plant.calculateStocks();
    TVyrItem &product = *plant.revenue().branches().front();
    plant.enter(product, ProductCode::Produced, {10, 0});
    plant.enterBoth(product, {50000, 50}, {5, 5});
    plant.setEntry(CostRow::DirectWages, Entry::Unit);
    plant.enterNorms(*plant.row(CostRow::DirectWages).branches().front(), product, {2000});
    EXPECT_EQ(plant.of(CostRow::DirectWages, EcoCode::ReportedSum), (Values{10, 10})) << "half of it waited in stock";
}

// The report's addition takes the part of the depreciation that belongs to the sales, which the coefficient decides.
TEST(Joinery, TheReportsAdditionFollowsTheDepreciation)
{
    Joinery books;
    const auto sumOf = [](const TProject &project) {
        return Books::of(*familyOf<TFinReportAddInputFamily>(project, Family::ReportAddition)
                .inputRow(TFinReportAddInputFamily::Depreciation));
    };
    const auto expected = [&books] {
        constexpr int BelongsToSales = 100;
        const Values periods = books.of(CostRow::Depreciation, BelongsToSales);
        return Values{periods[0], periods[0] + periods[1]};
    };
    books.enter(CostRow::Depreciation, {40, 50});
    books.project->command(
        [&] { familyOf<TFinReportAddInputFamily>(*books.project, Family::ReportAddition).setAutoDepreciation(true); });
    const Values before = sumOf(*books.project);
    EXPECT_EQ(before, expected());
    books.enterReport(2120, {700, 1500});
    EXPECT_NE(sumOf(*books.project), before);
    EXPECT_EQ(sumOf(*books.project), expected());
    EXPECT_EQ(sumOf(*books.reopened()), expected());
}
