#include "base/text/Words.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(Words, AreJoinedWhileTheyFit)
{
    const struct {
        QString text;
        int width;
        QString joined;
    } cases[] = {{u"ab cd"_s, 4, u"ab cd"_s}, {u"ab cd"_s, 3, u"ab"_s}, {u"abcde f"_s, 4, {}},
        {u" Мука, сахар/соль"_s, 12, u"Мука сахар"_s}, {u"план № 7"_s, 9, u"план 7"_s}};
    for (const auto &c : cases)
        EXPECT_EQ(JoinWordsToWidth(c.text, c.width), c.joined) << qPrintable(c.text);
}

TEST(Words, KeepTheFirstOfSeveralBlanks) { EXPECT_EQ(CollapseSpaces(u" a \u00a0b\u00a0  c "_s), u"a b\u00a0c"_s); }
