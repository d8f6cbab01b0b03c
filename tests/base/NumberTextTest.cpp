#include "base/money/NumberText.h"

#include <gtest/gtest.h>

#include <random>

using namespace Qt::StringLiterals;

namespace {

struct WithSeparators {
    explicit WithSeparators(NumberText::Separators chosen) { NumberText::setSeparators(chosen); }
    ~WithSeparators() { NumberText::setSeparators({}); }
};

} // namespace

TEST(NumberText, ReadsSumsToTheLastDigit)
{
    const struct {
        QString typed;
        std::int64_t raw;
    } cases[] = {
        {u""_s, 0},
        {u"1 234,5"_s, 12345000},
        {u"1\u00a0234.5"_s, 12345000},
        {u"  −7 "_s, -70000},
        {u"+,5"_s, 5000},
        {u"5,"_s, 50000},
        {u"922337203685477,5807"_s, INT64_MAX},
        {u"-922337203685477,5808"_s, INT64_MIN},
        {u"900719925474099,3001"_s, 9007199254740993001},
        {u"0,00005"_s, 0},
        {u"0,00015"_s, 2},
        {u"0,000050000000000000000000001"_s, 1},
        {u"0,00004999999999999999999999"_s, 0},
        {u"-0,00025"_s, -2},
        {u"- 1 234 567"_s, -12345670000},
    };
    for (const auto &c : cases)
        EXPECT_EQ(NumberText::StrToCurrChecked(c.typed), Fixed::fromRaw(c.raw)) << qPrintable(c.typed);
}

TEST(NumberText, TellsThePlaceOfAFault)
{
    const struct {
        QString typed;
        int position;
        QString text;
    } cases[] = {
        {u"12.3.4"_s, 5, u"Недопустимый символ \".\" в строке <12.3.4>."_s},
        {u"-"_s, 1, u"Недопустимый символ \"-\""_s},
        {u"1 234ж"_s, 6, u"Недопустимый символ \"ж\" в строке <1 234ж>."_s},
        {u","_s, 1, u"Недопустимый символ \",\" в строке <,>."_s},
        {u"7 5"_s, 2, u"Недопустимый символ \" \" в строке <7 5>."_s},
        {u"1 2345"_s, 2, u"Недопустимый символ \" \" в строке <1 2345>."_s},
        {u"1,234 567"_s, 6, u"Недопустимый символ \" \" в строке <1,234 567>."_s},
        {u"922337203685477,58075"_s, 1, u"Слишком большое число: 922337203685477,58075"_s},
        {u"1844674407370955,16155"_s, 1,
            u"Слишком большое число: 1844674407370955,16155"_s}, // rounding it passes the end of 64 bits
        {u"1000000000000000"_s, 1, u"Слишком большое число: 1000000000000000"_s},
    };
    for (const auto &c : cases) {
        NumberText::Fault fault;
        EXPECT_FALSE(NumberText::StrToCurrChecked(c.typed, &fault));
        EXPECT_EQ(fault.position, c.position) << qPrintable(c.typed);
        EXPECT_EQ(fault.text, c.text);
    }
}

TEST(NumberText, ReadsBackWhatItShowsWithAnySeparators)
{
    const struct {
        QChar decimal, thousands;
        QString shown, faulty;
    } cases[] = {
        {u',', u'.', u"−1.234,5"_s, u"1 234"_s},
        {u'.', u',', u"−1,234.5"_s, u"1 2"_s},
        {u'.', u',', u"−1,234.5"_s, u"2,5"_s}, // would be 25
        {u'.', u'\'', u"−1'234.5"_s, u"1,5"_s},
    };
    for (const auto &c : cases) {
        const WithSeparators chosen({c.decimal, c.thousands});
        const Fixed value = Fixed::fromRaw(-12345000);
        EXPECT_EQ(NumberText::whole(value), c.shown);
        EXPECT_EQ(NumberText::StrToCurrChecked(c.shown), value);
        EXPECT_EQ(NumberText::StrToCurrChecked(NumberText::edited(value)), value);
        NumberText::Fault fault;
        EXPECT_FALSE(NumberText::StrToCurrChecked(c.faulty, &fault));
        EXPECT_EQ(fault.position, 2);
    }
    for (NumberText::Separators senseless :
        {NumberText::Separators{u',', u','}, {u'5', u' '}, {u'-', u' '}, {u' ', u'.'}, {u'\0', u' '}}) {
        const WithSeparators chosen(senseless);
        EXPECT_EQ(NumberText::separators().decimal, u',');
    }
}

TEST(NumberText, RoundsOnceInTheUnitThatIsStored)
{
    const struct {
        QString typed;
        NumberText::Unit unit;
        std::int64_t raw;
        QString edited;
    } cases[] = {
        {u"0,00235"_s, {1000}, 23500, u"0,00235"_s},
        {u"0,00000005"_s, {1000}, 0, u"0"_s}, // half a ten-thousandth
        {u"1234567,8901234"_s, {1000}, 12345678901234, u"1234567,8901234"_s},
        {u"0,333333"_s, {3}, 10000, u"0,33333"_s}, // a third of a quarter's amount
        {u"12"_s, {1, 12}, 10000, u"12"_s},
        {u"-13"_s, {1000}, -130000000, u"-13"_s},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(NumberText::StrToCurrChecked(c.typed, nullptr, c.unit), Fixed::fromRaw(c.raw)) << qPrintable(c.typed);
        EXPECT_EQ(NumberText::edited(Fixed::fromRaw(c.raw), c.unit), c.edited);
    }
    std::mt19937_64 random(1);
    for (const NumberText::Unit unit : {NumberText::Unit{1}, {1000}, {1'000'000}, {3}, {12'000}, {1, 4}, {3, 7}}) {
        for (int i = 0; i < 1000; ++i) {
            const Fixed value = Fixed::fromRaw(std::int64_t(random()) >> (4 + random() % 50));
            EXPECT_EQ(NumberText::StrToCurrChecked(NumberText::edited(value, unit), nullptr, unit), value);
        }
    }
}

TEST(NumberText, ReadsRealNumbers)
{
    EXPECT_EQ(NumberText::StrToFloatChecked(u"1 000,125"), 1000.125);
    EXPECT_EQ(NumberText::StrToFloatChecked(u"-1e-3"), -0.001);
    for (QStringView text : {u"1,2,3", u"nan", u"inf", u"1e999", u"ж"})
        EXPECT_FALSE(NumberText::StrToFloatChecked(text)) << qPrintable(text.toString());
}
