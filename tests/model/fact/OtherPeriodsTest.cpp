#include "Enterprises.h"

#include "model/session/LostEntries.h"

// What facts keep when they get other periods.

namespace {

Owned<TProject> withStart(Books &books, TProject &facts, QDate start)
{
    ProjectCreateStruct wishes;
    facts.AskParam(wishes);
    wishes.FromTime = start.addMonths(monthsPerPeriod(wishes.TimeType));
    wishes.ToTime = std::max(wishes.FromTime, wishes.ToTime);
    return createVariant(
        {.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = &facts}, wishes, &books.host);
}

} // namespace

TEST(FactsWithAnEarlierStart, OpenWithTheSameStocks)
{
    for (bool areCalculated : {true, false}) {
        SCOPED_TRACE(areCalculated);
        Joinery books;
        books.calculateStocks(areCalculated);
        const Texts problems = books.problems();
        const auto earlier = withStart(books, *books.project, QDate(2011, 7, 1));
        for (int period : {0, 1, 2}) { // nothing has moved before January
            const TVyrItem &doors = *earlier->family(Family::FactRevenue)->FindItem(books.doors->id()),
                           &boards = *earlier->family(Family::FactCosts)->FindItem(books.boards->id());
            EXPECT_EQ(doors.GetData(period, ProductCode::Stock), Fixed::whole(10));
            EXPECT_EQ(boards.GetData(period, Material::StockQuantity), Fixed::whole(50));
            EXPECT_EQ(boards.GetData(period, Material::StockSum), Fixed::whole(100));
        }
        EXPECT_EQ(Books::problemsOf(*earlier).size(), problems.size());
        EXPECT_TRUE(sameFigures(*withStart(books, *earlier, QDate(2012, 1, 1)), *books.project));
    }
}

TEST(FactsWithAnEarlierStart, WaitForTheBalanceSheetBeforeTheyCompareStocksWithIt)
{
    Joinery books;
    const auto earlier = withStart(books, *books.project, QDate(2011, 10, 1));
    earlier->SetBalanceViewType(BalanceView::Extended);
    EXPECT_EQ(Books::problemsOf(*earlier), Texts());
    earlier->command([&] { requireRow(*earlier, StockLine::Materials).SetData(1, 0, Fixed::whole(100)); });
    EXPECT_EQ(Books::problemsOf(*earlier),
        Texts{"2: На начало 1 кв. 2012 г. в балансе нет готовой продукции, но есть остатки \"Двери\"."});
}

TEST(FactsWithALaterStart, KeepTheOpeningStocksThatAreAllTheyHave)
{
    Books books(ProjectCreateStruct::Production, PeriodKind::Quarter, QDate(2025, 1, 1), 4);
    books.removeSamples();
    TVyrItem &doors = books.addProduct(books.revenue(), u"Двери");
    TVyrItem &boards = books.addMaterial(books.row(CostRow::RawMaterials), u"Доска");
    books.enter(doors, ProductCode::Stock, {51}, 0);
    books.enter(boards, Material::StockQuantity, {5}, 0);
    books.enter(boards, Material::StockSum, {10}, 0);

    ProjectCreateStruct wishes;
    books.project->AskParam(wishes);
    wishes.FromTime = QDate(2025, 7, 1);
    EXPECT_EQ(periodsLostWith(wishes, *books.project, QStringLiteral(TEMPLATES "/") + templateFor(wishes)),
        std::vector<int>());
    const auto later = withStart(books, *books.project, QDate(2025, 4, 1));
    const auto again = withStart(books, *later, QDate(2025, 1, 1));
    for (const TProject *facts : {later.get(), again.get()}) {
        EXPECT_EQ(
            facts->family(Family::FactRevenue)->FindItem(doors.id())->GetData(0, ProductCode::Stock), Fixed::whole(51));
        EXPECT_EQ(
            facts->family(Family::FactCosts)->FindItem(boards.id())->GetData(0, Material::StockSum), Fixed::whole(10));
    }
}

TEST(FactsWithALaterStart, DoNotMissAStockForTheSakeOfAnEntryThatWasTakenBack)
{
    Books books(ProjectCreateStruct::Production, PeriodKind::Quarter, QDate(2025, 1, 1), 3);
    books.removeSamples();
    TVyrItem &doors = books.addProduct(books.revenue(), u"Двери");
    books.enter(doors, ProductCode::Produced, {10});
    books.enter(doors, EcoCode::Quantity, {5});
    books.enter(CostRow::ManagementWages, {40}, 2);
    EXPECT_EQ(books.problems().size(), 1u);
    books.enter(CostRow::ManagementWages, {0}, 2);
    EXPECT_EQ(books.problems(), Texts());
    const auto later = withStart(books, *books.project, QDate(2025, 4, 1));
    EXPECT_EQ(
        later->family(Family::FactRevenue)->FindItem(doors.id())->GetData(0, ProductCode::Stock), Fixed::whole(5));
}

TEST(FactsWithALaterStart, OpenWithWhatIsLeftThoughNobodyHasTypedIt)
{
    Joinery books;
    books.calculateStocks(false);
    const auto later = withStart(books, *books.project, QDate(2012, 7, 1));
    const TVyrItem &doors = *later->family(Family::FactRevenue)->FindItem(books.doors->id()),
                   &boards = *later->family(Family::FactCosts)->FindItem(books.boards->id());
    EXPECT_EQ(doors.GetData(0, ProductCode::Stock), Fixed::whole(20));
    EXPECT_EQ(boards.GetData(0, Material::StockQuantity), Fixed::whole(50));
    EXPECT_EQ(boards.GetData(0, Material::StockSum), Fixed::whole(100));
}
