#include "base/files/TagReader.h"
#include "base/periods/DateManager.h"
#include "base/periods/FinCalendar.h"

#include <gtest/gtest.h>

TEST(DateManager, BeginsOnePeriodBeforeTheFirst)
{
    const struct {
        PeriodKind kind;
        QDate first, last;
        std::vector<QDate> dates;
        QDate before, after;
    } cases[] = {
        {PeriodKind::Quarter, {2008, 5, 15}, {2008, 12, 31}, {{2008, 1, 1}, {2008, 4, 1}, {2008, 7, 1}, {2008, 10, 1}},
            {2007, 10, 1}, {2009, 1, 1}},
        {PeriodKind::Year, {2007, 3, 1}, {2009, 12, 31}, {{2006, 1, 1}, {2007, 1, 1}, {2008, 1, 1}, {2009, 1, 1}},
            {2005, 1, 1}, {2010, 1, 1}},
        {PeriodKind::Month, {2008, 1, 1}, {2008, 3, 1}, {{2007, 12, 1}, {2008, 1, 1}, {2008, 2, 1}, {2008, 3, 1}},
            {2007, 11, 1}, {2008, 4, 1}},
        {PeriodKind::Month, {2009, 1, 1}, {2008, 3, 1}, {{2008, 2, 1}, {2008, 3, 1}}, {2008, 1, 1}, {2008, 4, 1}},
    };
    for (const auto &c : cases) {
        TDateManager axis;
        axis.Setup(c.kind, c.first, c.last);
        ASSERT_EQ(axis.lastIndex() + 1, int(c.dates.size()));
        for (int i = 0; i <= axis.lastIndex(); ++i)
            EXPECT_EQ(axis.GetDate(i), c.dates[std::size_t(i)]);
        EXPECT_EQ(axis.GetMinDate(), c.dates[1]);
        EXPECT_EQ(axis.GetMaxDate(), c.dates.back());
        EXPECT_EQ(axis.GetDate(-1), c.before);
        EXPECT_EQ(axis.GetDate(axis.lastIndex() + 1), c.after);
        EXPECT_EQ(axis.IndexOfDate(c.after), axis.lastIndex() + 1);
        EXPECT_EQ(axis.IndexOf(c.before), -1);
    }
}

TEST(DateManager, FindsPeriodsByDay)
{
    TDateManager axis;
    axis.Setup(PeriodKind::Quarter, {2008, 5, 15}, {2008, 12, 31}); // January, April, July, October
    const struct {
        QDate date;
        std::optional<int> entry, beyond, covering;
    } cases[] = {
        {{2007, 10, 1}, -1, -1, {}},
        {{2008, 1, 1}, 0, 0, 0},
        {{2008, 1, 2}, {}, {}, 1},
        {{2008, 10, 1}, 3, 3, 3},
        {{2009, 4, 1}, {}, 5, {}},
        {{2009, 5, 1}, {}, {}, {}},
        {{2009, 4, 2}, {}, {}, {}},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(axis.IndexOf(c.date), c.entry) << qPrintable(c.date.toString());
        EXPECT_EQ(axis.IndexOfDate(c.date), c.beyond) << qPrintable(c.date.toString());
        EXPECT_EQ(axis.GetPeriodIndex(c.date), c.covering) << qPrintable(c.date.toString());
    }
}

TEST(DateManager, KnowsWhereYearsBegin)
{
    TDateManager axis;
    axis.Setup(PeriodKind::Quarter, {2008, 10, 1}, {2010, 1, 1}); // period 1 ends on 1 October 2008
    const struct {
        QDate end;
        int first;
    } cases[] = {{{2008, 10, 1}, 1}, {{2009, 1, 1}, 1}, {{2009, 4, 1}, 3}, {{2010, 1, 1}, 3}};
    for (const auto &c : cases)
        EXPECT_EQ(axis.GetYearStartIndex(c.end), c.first) << qPrintable(c.end.toString());
}

TEST(DateManager, RefusesMorePeriodsThanACenturyHas)
{
    TDateManager axis;
    axis.Setup(PeriodKind::Month, {1950, 1, 1}, {2049, 12, 1});
    EXPECT_EQ(axis.lastIndex(), 1200);
    EXPECT_THROW(axis.Setup(PeriodKind::Month, {1950, 1, 1}, {9999, 1, 1}), EDateOutOfRange);
    EXPECT_THROW(axis.Setup(PeriodKind::None, {2008, 1, 1}, {2009, 1, 1}), EDateOutOfRange);
    EXPECT_EQ(axis.lastIndex(), 1200);
}

TEST(IntegerList, KeepsItsRangeAndOrder)
{
    TIntegerList list;
    for (int value : {5, 7, 5})
        list.Add(value);
    EXPECT_EQ(list.IndexOf(5), 2);
    list.Remove(5);
    EXPECT_EQ(list.IndexOf(5), 0);
    EXPECT_EQ(list.IndexOf(8), -1);
    list.Min = 1, list.Max = 10;
    EXPECT_THROW(list.Add(11), EOutOfRange);
    EXPECT_EQ(list.Count(), 2);

    TagWriter writer;
    list.SaveToStream(writer);
    EXPECT_EQ(writer.bytes().toHex(),
        "0200"
        "0201"
        "020a"
        "08"
        "01"
        "0205"
        "0207"
        "00");
    TIntegerList loaded;
    TagReader reader(writer.bytes());
    loaded.LoadFromStream(reader);
    EXPECT_TRUE(std::equal(list.begin(), list.end(), loaded.begin(), loaded.end()));
    EXPECT_THROW(loaded.Add(11), EOutOfRange);
}

TEST(FinCalendar, AnEntryCoversTheDaysFromItsStart)
{
    TFinCalendar calendar;
    calendar.Add({2008, 1, 1});
    calendar.Add({2008, 7, 1});
    TagWriter writer;
    calendar.SaveToStream(writer);
    TFinCalendar loaded;
    TagReader reader(writer.bytes());
    loaded.LoadFromStream(reader);
    const struct {
        QDate date;
        int index;
    } cases[] = {{{2007, 12, 31}, -1}, {{2008, 1, 1}, 0}, {{2008, 6, 30}, 0}, {{2008, 7, 1}, 1}, {{2010, 1, 1}, 1}};
    for (const auto &c : cases)
        EXPECT_EQ(loaded.IndexOfDate(c.date), c.index);
    EXPECT_EQ(loaded.GetDate(1), QDate(2008, 7, 1));
}

TEST(DateManager, KeepsItsDatesWithinItsBounds)
{
    TDateManager dates;
    dates.Setup(PeriodKind::Quarter, QDate(2008, 5, 15), QDate(2008, 12, 31));
    EXPECT_THROW(dates.SetMaxDate(QDate(2008, 9, 30)), EDateOutOfRange);
    EXPECT_THROW(dates.SetMinDate(QDate(2008, 4, 2)), EDateOutOfRange);
    EXPECT_THROW(dates.Add(QDate(2009, 1, 1)), EDateOutOfRange);
    EXPECT_THROW(dates.Items(4), EDateOutOfRange);
    EXPECT_EQ(dates.Items(-1), QDate(2007, 10, 1));

    dates.SetMaxDate(QDate(2009, 2, 1));
    dates.Build(PeriodKind::Quarter);
    EXPECT_EQ(dates.Items(4), QDate(2009, 1, 1));
    EXPECT_EQ(dates.GetMinDate(), QDate(2008, 4, 1));
    EXPECT_EQ(dates.GetMaxDate(), QDate(2009, 1, 1));
}

TEST(FinCalendar, HasAValueFromEachStartOn)
{
    TFinCalendar calendar;
    calendar.Add(QDate(2008, 1, 1));
    calendar.Add(QDate(2008, 7, 1));
    calendar.Values.Add(24);
    EXPECT_EQ(calendar.GetValue(QDate(2008, 6, 30)), 24);
    EXPECT_THROW(calendar.GetValue(QDate(2007, 12, 31)), EOutOfRange);
    EXPECT_THROW(calendar.GetValue(QDate(2008, 7, 1)), EOutOfRange);
}

TEST(DateManager, FindsEntriesThatWereEditedOutOfOrder)
{
    const QDate january(2008, 1, 1), april(2008, 4, 1), may(2008, 5, 1), july(2008, 7, 1), october(2008, 10, 1);
    TDateManager dates;
    dates.Setup(PeriodKind::Quarter, april, october);
    EXPECT_THROW(dates.Insert(1, QDate(2009, 1, 1)), EDateOutOfRange);
    dates.Insert(1, may); // January, May, April, July, October
    dates.Exchange(0, 4); // October, May, April, July, January
    dates.Move(3, 1); // October, July, May, April, January
    dates.Delete(3);
    EXPECT_EQ(dates.IndexOf(july), 1);
    EXPECT_EQ(dates.IndexOf(january), 3);
    EXPECT_EQ(dates.IndexOf(april), std::nullopt);
    dates.Sort();
    EXPECT_EQ(dates.IndexOf(may), 1);
    EXPECT_EQ(dates.Find(april).index, 1);
}

TEST(IntegerList, IsEditedByIndexWithinItsRange)
{
    TIntegerList list;
    list.Min = 1, list.Max = 10;
    list.Add(1);
    list.Insert(0, 2);
    list.AddList(list); // 2 1 2 1
    list.Put(3, 4);
    list.Move(0, 2); // 1 2 2 4
    list.Exchange(0, 3);
    list.Delete(1);
    EXPECT_THROW(list.Put(0, 11), EOutOfRange);
    EXPECT_THROW(list.Insert(0, 0), EOutOfRange);
    EXPECT_THROW(list.Move(0, 3), std::out_of_range);
    EXPECT_EQ(std::vector(list.begin(), list.end()), (std::vector{4, 2, 1}));
}
