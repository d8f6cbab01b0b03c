#include "Enterprises.h"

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
    for (bool areCalculated : {true, false}) {
        SCOPED_TRACE(areCalculated);
        Joinery books;
        books.calculateStocks(areCalculated);
        const Texts problems = books.problems();
        const auto later = withPeriods(books, *books.project, 5);
        ASSERT_EQ(later->periods().lastIndex(), 5);
        EXPECT_EQ(Books::problemsOf(*later), problems);
        for (int period : {3, 4, 5})
            EXPECT_FALSE(later->hasEntriesIn(period)) << period;
        EXPECT_TRUE(sameFigures(*withPeriods(books, *later, 2), *books.project));
    }
}
