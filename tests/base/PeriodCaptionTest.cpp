#include "base/periods/PeriodCaption.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
constexpr PeriodKind year = PeriodKind::Year, quarter = PeriodKind::Quarter, month = PeriodKind::Month;
constexpr Language english = Language::English;
}

TEST(PeriodCaption, NamesAPeriodByItsEnd)
{
    const QDate january(2012, 1, 1), april(2011, 4, 1);
    const struct {
        QString caption, expected;
    } cases[] = {
        {PeriodCaption(year, january), u"2011 г."_s},
        {PeriodCaption(quarter, january), u"4-й кв. 2011 г."_s},
        {PeriodCaption(month, january), u"Декабрь 2011 г."_s},
        {PeriodCaption(month, january, Language::Russian, MonthForm::Short), u"Дек 2011 г."_s},
        {PeriodCaption(PeriodKind::None, january), {}},
        {PeriodCaption(year, january, english), u"2011"_s},
        {PeriodCaption(quarter, january, english), u"4-th quart. 2011"_s},
        {PeriodCaption(month, april, english), u"March 2011"_s},
        {ForPeriodCaption(month, april), u"за март 2011 г."_s},
        {ForPeriodCaption(quarter, april, english), u"over 1-st quart. 2011"_s},
        {MakePeriodCaption(month, u"Март 2010 г."_s), u"Январь-март 2010 г."_s},
        {MakePeriodCaption(month, u"за март 2010 г."_s), u"за январь-март 2010 г."_s},
        {MakePeriodCaption(month, u"за январь 2010 г."_s), u"за январь 2010 г."_s},
        {MakePeriodCaption(quarter, u"за 3-й кв. 2010 г."_s), u"за 1-3-й кв. 2010 г."_s},
        {MakePeriodCaption(year, u"2010 г."_s), u"2010 г."_s},
        {MakePeriodCaption(month, u"March 2010"_s, english), u"January-March 2010"_s},
        {OnDateCaption(january), u"на 31.12.2011 г."_s},
        {OnDateCaption(january, english), u"on 12/31/2011"_s},
        {DateToText({2008, 1, 1}), u"31.12.2007"_s},
    };
    for (const auto &c : cases)
        EXPECT_EQ(c.caption, c.expected);
}

TEST(PeriodCaption, NamesARunOfPeriods)
{
    const QDate february(2011, 2, 1), april(2011, 4, 1), july(2011, 7, 1), january(2012, 1, 1), next(2012, 4, 1);
    const struct {
        PeriodKind kind;
        QDate first, last;
        QString russian, english;
    } cases[] = {
        {year, {2011, 1, 1}, {2013, 1, 1}, u"2010-2012 гг."_s, u"2010-2012"_s},
        {year, january, january, u"2011 г."_s, u"2011"_s},
        {quarter, april, july, u"1-2-й кв. 2011 г."_s, u"1-2-nd quart. 2011"_s},
        {quarter, january, next, u"4-1-й кв. 2012 г."_s, u"4-1-st quart. 2011"_s},
        {month, february, april, u"янв-март 2011 г."_s, u"Jan-Mar 2011"_s},
        {month, april, april, u"март 2011 г."_s, u"March 2011"_s},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(PeriodRangeCaption(c.kind, Prefix::None, c.first, c.last), c.russian);
        EXPECT_EQ(PeriodRangeCaption(c.kind, Prefix::None, c.first, c.last, english), c.english);
    }
    EXPECT_EQ(PeriodRangeCaption(month, Prefix::For, february, april), u"за янв-март 2011 г.");
}

TEST(PeriodCaption, NamesThePartOfAYear)
{
    const struct {
        PeriodKind kind;
        QDate end;
        CumulativeCaption which;
        QString caption;
    } cases[] = {
        {quarter, {2011, 10, 1}, {.fromYearStart = true}, u"За 9 месяцев\n2011 г."_s},
        {quarter, {2012, 1, 1}, {.fromYearStart = true}, u"За 2011 г."_s},
        {month, {2011, 5, 1}, {.previousYear = true, .fromYearStart = true, .singleLine = true}, u"4 месяца 2010 г."_s},
        {month, {2011, 2, 1}, {.fromYearStart = true, .singleLine = true}, u"январь 2011 г."_s},
        {month, {2011, 6, 1}, {.singleLine = true}, u"май 2011 г."_s},
        {quarter, {2011, 7, 1}, {}, u"За II квартал\n2011 г."_s},
        {year, {2012, 1, 1}, {}, u"За 2011 г."_s},
    };
    for (const auto &c : cases)
        EXPECT_EQ(CumulativePeriodCaption(c.kind, c.end, c.which), c.caption);
}
