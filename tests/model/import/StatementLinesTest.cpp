#include "Importing.h"

namespace {

struct StatementLines : Importing {
    void importYear(int year, const QString &sections)
    {
        imported(
            head(ProjectCreateStruct::Services).replace(u"01.01.2012|31.03.2012"_s, u"01.01.%1|31.12.%1"_s.arg(year))
            + sections);
        EXPECT_EQ(protocol, Texts());
    }
};

} // namespace

TEST_F(StatementLines, FollowTheColumnsOfTheirForm)
{
    importYear(2010, u"[Баланс]|110;500;700;900|9999;1;1|итого;1"_s);
    EXPECT_EQ((Values{balance(110)[0], balance(110, 1)[0], balance(110, 2)[0]}), (Values{700, 500, 0}));
    importYear(2011, u"[Баланс]|1110;500;;900"_s);
    EXPECT_EQ((Values{balance(1110)[0], balance(1110, 1)[0], balance(1110, 2)[0]}), (Values{500, 0, 900}));
}

TEST_F(StatementLines, OfLossesHaveNoSign)
{
    importYear(2002, u"[Баланс]|465;-1200;-900"_s);
    EXPECT_EQ(std::pair(balance(465, 1), balance(465)), std::pair(Values{1200}, Values{900}));
}

TEST_F(StatementLines, PerShareAreNotScaled)
{
    importYear(2012, u"[Отчет]|2900;1,5"_s);
    EXPECT_EQ(Books::of(line(*variant, StatementGroup::Report, 2900, 1)), Values{1.5});
}
