#include "model/problems/ErrorList.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ErrorList, KeepsAProblemOnce)
{
    TErrorList errors;
    EXPECT_EQ(errors.MinDateIndex(), -1);
    const TErrorItem problem{.MessageID = 11391, .DateIndex = 3, .GroupNo = 1, .IdentNo = 7, .Text = u"a"_s};
    EXPECT_TRUE(errors.Add(problem));
    EXPECT_FALSE(errors.Add(problem));
    TErrorItem earlier = problem, other = problem;
    earlier.DateIndex = 2;
    other.IdentNo = 5;
    EXPECT_TRUE(errors.Add(earlier));
    EXPECT_TRUE(errors.Add(other));
    EXPECT_EQ(errors.MinDateIndex(), 2);
    EXPECT_EQ(errors.sorted(), (std::vector{earlier, other, problem}));
    EXPECT_TRUE(errors.AppendDescription(0, u"b"_s)); // entries stand by row
    EXPECT_FALSE(errors.AppendDescription(-1, u"c"_s));
    EXPECT_EQ(errors[0].IdentNo, 5);
    EXPECT_EQ(errors[0].Text, u"ab");
    errors.DeleteIf([](const TErrorItem &item) { return item.IdentNo == 7; });
    EXPECT_EQ(errors.GetCount(), 1);
}

TEST(ErrorList, ForgetsTheProblemsOfOneRow)
{
    TErrorList errors;
    for (int ident : {6, 7, 8}) {
        for (int period : {0, 1, 2, 3}) {
            for (int id : {11391, 11501})
                errors.Add({.MessageID = id, .DateIndex = period, .GroupNo = 1, .IdentNo = ident});
        }
    }
    errors.DeleteOf(1, 7, 1, 2, 11501);
    EXPECT_EQ(errors.GetCount(), 22);
    errors.DeleteOf(1, 7, 1, 2);
    EXPECT_EQ(errors.GetCount(), 20);
    errors.DeleteOf(1, 7, 0, 3);
    EXPECT_EQ(errors.GetCount(), 16);
    EXPECT_TRUE(std::ranges::none_of(errors, [](const TErrorItem &item) { return item.IdentNo == 7; }));
}
