#include "base/problems/ErrorList.h"
#include "base/problems/NumberedText.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using NumberedTexts::takes;

constexpr auto text = NumberedTexts::Argument::Text, amount = NumberedTexts::Argument::Amount;
static_assert(takes(10001, {text, amount, text}));
static_assert(!takes(10001, {text, amount}));
static_assert(!takes(10001, {text, amount, text, text}));
static_assert(!takes(10001, {text, text, text}));
static_assert(!takes(10002, {}));

TEST(NumberedText, PutsArgumentsInTheirPlaces)
{
    const QString name = u"{1} и {2}"_s;
    EXPECT_EQ(
        numberedText(11391, name, u"1 кв. 2012 г."), u"\"{1} и {2}\" (1 кв. 2012 г.): не задана норма амортизации.");
    EXPECT_EQ(numberedText(10001, u"01.01.2012", Fixed::fromRaw(12345000), u"тыс. руб."),
        u"На 01.01.2012 актив и пассив баланса не равны: разница 1\u00a0234,5 тыс. руб.");
    const auto less = [](MessageId<Fixed, QString, Fixed, QString> id) {
        return numberedText(id, Fixed(), u"руб.", Fixed::whole(-1), u"руб.");
    };
    EXPECT_EQ(less(11501), u"Запасы готовой продукции (0 руб.) меньше данных баланса (−1 руб.).");
}

TEST(NumberedText, HasOneTextForANumber)
{
    int last = 0;
    for (const NumberedTexts::Entry &entry : NumberedTexts::table) {
        EXPECT_GT(entry.id, last);
        last = entry.id;
    }
}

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
