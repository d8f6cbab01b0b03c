#include "base/Fixed.h"
#include "base/RealText.h"

#include <gtest/gtest.h>

using enum RealText::Style;

TEST(RealText, ReadsWhatBelongsToANumber)
{
    const struct { const char16_t *text, *number; std::optional<long double> value; } cases[] = {
        {u"(1 234,50)", u"-1234,50", -1234.5L}, {u"1,2,3", u"1,2", 1.2L}, {u"1e-5", u"1e-5", 0.00001L}, {u"−5 руб.", u"-5,", -5},
        {u"+7", u"+7", 7}, {u"12-", u"-12", -12}, {u"-", u"-", {}}, {u"e", u"e", {}}, {u"", u"", {}},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(RealText::normalized(c.text), c.number);
        EXPECT_EQ(RealText::parse(c.text), c.value) << RealText::normalized(c.text).toStdString();
    }
}

TEST(RealText, ShowsTheDigitsThatUsersSee)
{
    const struct { long double value; RealText::Style style; int decimals; const char16_t *text; } cases[] = {
        {1234567.5L, General, 2, u"1\u00a0234\u00a0567,5"}, {0, General, 2, u"0"}, {1e30L, General, 2, u"1e+30"},
        {-1234.5L, Number, 2, u"−1\u00a0234,50"}, {2.345L, Fixed, 2, u"2,35"}, {-0.005L, Fixed, 2, u"−0,01"}, {-0.001L, Fixed, 2, u"0,00"},
        {2008, Fixed, 0, u"2008"}, {100, Currency, 2, u"100,00\u00a0₽"}, {1234.5L, Exponent, 2, u"1,23e+03"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(RealText::shown(c.value, c.style, c.decimals), c.text);
}

TEST(RealText, KeepsEveryDecimalOfALargeAmount)
{
    const auto amount = ::Fixed::fromRaw(9'223'372'036'854'775'801);
    EXPECT_EQ(RealText::edited(amount.toReal()), u"922337203685477,5801");
    EXPECT_EQ(::Fixed::fromReal(*RealText::parse(u"922337203685477,5801")), amount);
}
