#include "Enterprises.h"

// The report counts from the start of the year. What a single quarter has earned and cost follows from two of them.

namespace {

struct YearOfQuarters : Books {
    YearOfQuarters() : Books(ProjectCreateStruct::Production, PeriodKind::Quarter, QDate(2024, 1, 1), 6)
    {
        removeSamples();
    }
    Values reportedRevenue() const { return of(FactRevenueRow::ByReport); }
    Values reportedCost() const { return of(CostRow::ByReport); }
};

} // namespace

TEST(ReportedPeriods, AQuarterWithoutAReportHasEarnedNothing)
{
    YearOfQuarters books;
    books.enterReport(2110, {10000.005, 25000.015});
    books.enterReport(2120, {4000, 9000});
    EXPECT_EQ(books.reportedRevenue(), (Values{10000.005, 15000.01, 0, 0, 0, 0}));
    EXPECT_EQ(books.reportedCost(), (Values{4000, 5000, 0, 0, 0, 0}));

    books.enter(books.row(CostRow::ManagementWages), EcoCode::Sum, {100}, 3);
    EXPECT_EQ(books.problems(), Texts()); // the costs wait for their report
}

TEST(ReportedPeriods, TheNextReportCountsFromTheLastOne)
{
    YearOfQuarters books;
    books.enterReport(2110, {100, 250, 0, 700, 0, 90});
    books.enterReport(2120, {40, 90, 0, 250, 0, 30});
    EXPECT_EQ(books.reportedRevenue(), (Values{100, 150, 0, 450, 0, 90}));
    EXPECT_EQ(books.reportedCost(), (Values{40, 50, 0, 160, 0, 30}));
}

TEST(ReportedPeriods, ALineMayFallBackToNothing)
{
    YearOfQuarters books;
    books.enterReport(2110, {100, 0}); // all of it was returned
    books.enterReport(2120, {40, 40});
    EXPECT_EQ(books.reportedRevenue(), (Values{100, -100, 0, 0, 0, 0}));
}

TEST(ReportedPeriods, WhatCameBeforeTheEnterpriseBeganIsHiddenAndCountsNowhere)
{
    Books books(ProjectCreateStruct::Production, PeriodKind::Quarter, QDate(2012, 7, 1), 2);
    for (int code : {2110, 2120})
        books.enter(line(*books.project, StatementGroup::Report, code, 0), 0, {100, 250, 300}, 0);
    const auto reported = [&](QDate workStart) {
        const ProjectCreateStruct wishes = withWorkStart(books.wishes, workStart);
        books.project = createVariant(
            {.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = books.project.get()},
            wishes, &books.host);
        EXPECT_EQ(books.of(FactRevenueRow::ByReport), books.of(CostRow::ByReport));
        return books.of(CostRow::ByReport);
    };
    for (QDate workStart : {QDate(2012, 7, 1), QDate(2012, 9, 1)}) {
        EXPECT_EQ(reported(workStart), (Books::Values{250, 50}));
        for (QDate earlier : {QDate(2012, 6, 1), QDate()})
            EXPECT_EQ(reported(earlier), (Books::Values{150, 50}));
    }
}

TEST(ReportedPeriods, TheYearBeforeIsComparedAlsoWithTheMonthsBeforeTheVariant)
{
    const struct {
        QDate workStart;
        double yearAgo;
        int warnings;
    } cases[] = {{{}, 90, 1}, {{}, 100, 0}, {{2012, 6, 1}, 90, 1}, {{2012, 7, 1}, 90, 0}};
    for (const auto &[workStart, yearAgo, warnings] : cases) {
        Books books(withWorkStart(wishesFor(true, ProjectCreateStruct::Production, PeriodKind::Quarter,
                                      QDate(2012, 10, 1), QDate(2013, 10, 1)),
            workStart));
        TVyrItem &revenue = line(*books.project, StatementGroup::Report, 2110, 0);
        books.enter(revenue, 1, {yearAgo}, 4);
        books.enter(revenue, 0, {100}, 0);
        EXPECT_EQ(revenue.GetFamily()->warnings.GetCount(), warnings)
            << qPrintable(workStart.toString()) << ", " << yearAgo;
    }
}
