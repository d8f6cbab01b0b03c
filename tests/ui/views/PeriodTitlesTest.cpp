#include "tests/ui/TestTable.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(PeriodTitles, NameShownPeriods)
{
    constexpr PeriodKind year = PeriodKind::Year, quarter = PeriodKind::Quarter, month = PeriodKind::Month;
    const struct {
        PeriodKind kind;
        bool isFact;
        Titles titles;
        int periods;
        QDate end;
        const char16_t *title;
    } cases[] = {
        {quarter, true, Titles::Periods, 1, {2011, 7, 1}, u"за 2-й кв. 2011 г."},
        {quarter, false, Titles::Periods, 1, {2011, 7, 1}, u"2-й кв. 2011 г."},
        {month, false, Titles::Periods, 3, {2011, 4, 1}, u"1-й кв. 2011 г."},
        {month, false, Titles::Periods, 3, {2011, 3, 1}, u"янв-фев 2011 г."}, // begins before the variant
        {quarter, true, Titles::Periods, 4, {2012, 7, 1}, u"за 3-4-й кв. 2011 г."}, // ends after it
        {month, true, Titles::OnDate, 1, {2011, 4, 1}, u"на 31.03.2011 г."},
        {month, true, Titles::Cumulative, 1, {2011, 4, 1}, u"за январь-март 2011 г."},
        {month, true, Titles::Cumulative, 1, {2011, 2, 1}, u"за январь 2011 г."},
        {quarter, false, Titles::Cumulative, 1, {2011, 10, 1}, u"1-3-й кв. 2011 г."},
        {year, true, Titles::Cumulative, 1, {2012, 1, 1}, u"за 2011 г."},
    };
    for (const auto &c : cases) {
        const TestVariant variant(c.kind, c.isFact);
        EXPECT_EQ(periodTitle(*variant.project, c.titles, c.periods, c.end), QString::fromUtf16(c.title));
    }
    EXPECT_EQ(periodTitle(*TestVariant().project, Titles::Periods, 1, {2011, 4, 1}, Language::English),
        u"over 1-st quart. 2011");
}

TEST(PeriodTitles, OfAStrategicPlanAreThoseOfFactsBeforeItBegins)
{
    const TestVariant variant(PeriodKind::Year, false);
    TProject &plan = *variant.project;
    plan.planKind = ProjectCreateStruct::StrategicPlan;
    EXPECT_TRUE(periodTitle(plan, Titles::Periods, 1, plan.periods().GetDate(0)).startsWith(u"за "));
    EXPECT_FALSE(periodTitle(plan, Titles::Periods, 1, plan.periods().GetDate(1)).startsWith(u"за "));
}
