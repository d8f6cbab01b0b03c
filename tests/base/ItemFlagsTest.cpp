#include "base/text/ItemFlags.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ItemFlags, AreLettersInFiles)
{
    const struct {
        std::uint32_t flags;
        QString letters;
    } cases[] = {
        {0x10005, u"ACB"_s},
        {0x30, {}},
        {0x8, u"a"_s},
        {0x20000, u"\u0430"_s},
        {0x3ffcf, u"AaCxoM\u0436\u0434B0QUcRb\u0430"_s},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(ItemFlagsToLetters(c.flags), c.letters);
        EXPECT_EQ(LettersToItemFlags(c.letters), c.flags & 0x3ffcf);
    }
    EXPECT_EQ(LettersToItemFlags(u"BCAzz"), 0x10005u);
}
