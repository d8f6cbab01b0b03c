#include "Enterprises.h"

#include "model/variant/LostEntries.h"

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
        [](Books &books) { books.typeStocks(); },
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

// The last closing stocks can only be typed once a period follows. They are missed as soon as that is being filled in.
TEST(FactsWithALaterEnd, MissTheClosingStocksOnceSomethingIsEntered)
{
    Joinery books;
    books.typeStocks();
    const Texts problems = books.problems();
    books.project = withPeriods(books, *books.project, 4);
    const struct {
        RowKey group;
        int code;
        std::size_t missing;
    } entries[] = {
        {CostRow::Components, Material::BoughtQuantity, 4}, // two materials, in quantity and in money
        {TotalRow::Revenue, ProductCode::Produced, 6}, // also two products
    };
    for (const auto &[group, code, missing] : entries) {
        for (int later : {3, 4}) {
            TVyrItem &row = *books.row(group).branches().back();
            books.enter(row, code, {1}, later);
            EXPECT_EQ(books.problems().size(), problems.size() + missing);
            books.enter(row, code, {0}, later);
            EXPECT_EQ(books.problems(), problems);
        }
    }
}
