#include "Enterprises.h"

#include "model/session/LostEntries.h"

// Facts that go on for some more periods. Nothing has happened in these yet.

namespace {

Owned<TProject> withPeriods(Books &books, TProject &facts, int periods)
{
    ProjectCreateStruct wishes;
    facts.AskParam(wishes);
    wishes.ToTime = wishes.FromTime.addMonths((periods - 1) * monthsPerPeriod(wishes.TimeType));
    return createVariant(
        {.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = &facts}, wishes, &books.host);
}

} // namespace

TEST(FactsWithALaterEnd, HaveNothingInTheAddedPeriods)
{
    const std::function<void(Books &)> ways[] = {
        [](Books &books) { books.calculateStocks(); },
        [](Books &books) { books.calculateStocks(false); },
    };
    for (const auto &keepStocks : ways) {
        SCOPED_TRACE(&keepStocks - ways);
        Joinery books;
        keepStocks(books);
        const Texts problems = books.problems();
        const auto later = withPeriods(books, *books.project, 5);
        ASSERT_EQ(later->periods().lastIndex(), 5);
        EXPECT_EQ(Books::problemsOf(*later), problems);
        ProjectCreateStruct wishes;
        books.project->AskParam(wishes);
        EXPECT_EQ(
            periodsLostWith(wishes, *later, QStringLiteral(TEMPLATES "/") + templateFor(wishes)), std::vector<int>());
        EXPECT_TRUE(sameFigures(*withPeriods(books, *later, 2), *books.project));
    }
}

// Nobody can type the last stock, so the one that was worked out before follows the movements.
TEST(FactsWithALaterEnd, EndTheFormerLastPeriodWithWhatItsMovementsLeave)
{
    for (bool isAskedAgain : {false, true}) { // to work the stocks out once
        Joinery books;
        books.calculateStocks(false);
        if (isAskedAgain) {
            for (RowKey stocks : {TotalRow::Revenue, CostRow::Materials})
                books.project->command([&] { books.row(stocks).RecalcStocks(1); });
        }
        books.enter(*books.doors, EcoCode::Quantity, {105}, 2);
        books.enter(*books.hinges, Material::BoughtQuantity, {405}, 2);
        const Texts problems = books.problems();
        const auto later = withPeriods(books, *books.project, 3);
        const auto closing = [&](int family, const TVyrItem &row, int code) {
            return later->family(family)->FindItem(row.id())->GetData(2, code);
        };
        EXPECT_EQ(closing(Family::FactRevenue, *books.doors, ProductCode::ClosingStock), Fixed::whole(25));
        EXPECT_EQ(closing(Family::FactCosts, *books.hinges, Material::ClosingQuantity), Fixed::whole(105));
        EXPECT_EQ(Books::problemsOf(*later), problems);
    }
}

// The last closing stocks can only be typed once a period follows. They are missed as soon as that is being filled in.
TEST(FactsWithALaterEnd, MissTheClosingStocksOnceSomethingIsEntered)
{
    Joinery books;
    books.calculateStocks(false);
    const Texts problems = books.problems();
    books.project = withPeriods(books, *books.project, 4);
    constexpr std::size_t Missing = 6; // two products, and two materials in quantity and in money
    const std::pair<RowKey, int> entries[] = {
        {CostRow::Components, Material::BoughtQuantity},
        {CostRow::Overheads, EcoCode::Sum},
        {TotalRow::Revenue, ProductCode::Produced},
    };
    for (const auto &[group, code] : entries) {
        for (int later : {3, 4}) {
            TVyrItem &row = *books.row(group).branches().back();
            books.enter(row, code, {1}, later);
            EXPECT_EQ(books.problems().size(), problems.size() + Missing);
            books.enter(row, code, {0}, later);
            EXPECT_EQ(books.problems(), problems);
        }
    }
}

// It was typed as the opening stock of the next one, and can't be corrected while that is gone.
TEST(FactsWithAnEarlierEnd, EndWithWhatIsLeftAndKeepTheTypedStockForTheNextPeriod)
{
    Joinery books;
    books.calculateStocks(false);
    books.enter(*books.doors, ProductCode::Stock, {31});
    const Texts problems = books.problems();
    EXPECT_EQ(problems, Texts{"1: \"Двери\": на конец 1 кв. 2012 г. расчетный остаток 30, введено 31."});
    const auto stockOf = [&](const TProject &facts, int code) {
        return facts.family(Family::FactRevenue)->FindItem(books.doors->id())->GetData(1, code);
    };
    const auto shorter = withPeriods(books, *books.project, 1);
    EXPECT_EQ(stockOf(*shorter, ProductCode::ClosingStock), Fixed::whole(30));
    EXPECT_EQ(Books::problemsOf(*shorter), Texts());
    const auto longer = withPeriods(books, *shorter, 2);
    EXPECT_EQ(stockOf(*longer, ProductCode::ClosingStock), Fixed::whole(31));
    EXPECT_EQ(Books::problemsOf(*longer), problems);
}
