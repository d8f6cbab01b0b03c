#include "base/money/DataPrecision.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(DataPrecision, ShowsEachKindWithItsDecimals)
{
    const struct {
        ValueKind kind;
        std::int64_t raw;
        QString text;
    } cases[] = {
        {ValueKind::Percent, 123450, u"12,3"_s},
        {ValueKind::Total, 12345678, u"1\u00a0234,568"_s},
        {ValueKind::Salary, -15000, u"−2"_s},
        {ValueKind(8), 123450, u"12"_s},
        {ValueKind::FourDecimals, 1, u"0,0001"_s},
        {ValueKind::Percent, 1, u"0,0"_s},
        {ValueKind::Percent, 0, {}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(TDataPrecision().FormatValue(c.kind, Fixed::fromRaw(c.raw)), c.text) << c.raw;
    EXPECT_EQ(
        TDataPrecision().FormatValue(ValueKind::Money, Fixed::whole(-1234), NumberText::Grouping::None), u"−1234,000");
    EXPECT_EQ(
        TDataPrecision().FormatValue(ValueKind::Days, Fixed(), NumberText::Grouping::None, TDataPrecision::Zero::Shown),
        u"0,0");
}

TEST(DataPrecision, PutsSignsInBrackets)
{
    using Style = TDataPrecision::SignStyle;
    const struct {
        Style style;
        int value;
        QString text;
    } cases[] = {
        {Style::Minus, -5, u"−5"_s},
        {Style::NegativeInBrackets, -5, u"(5)"_s},
        {Style::NegativeInBrackets, 5, u"5"_s},
        {Style::NegativeInBrackets, 0, {}},
        {Style::PositiveInBrackets, -5, u"5"_s},
        {Style::PositiveInBrackets, 5, u"(5)"_s},
        {Style::PositiveInBrackets, 0, u"(\u00a0)"_s},
    };
    for (const auto &c : cases)
        EXPECT_EQ(TDataPrecision().FormatValueSigned(ValueKind::Salary, c.style, Fixed::whole(c.value)), c.text);
}
