#include "base/files/SafeFile.h"
#include "model/problems/ProblemTable.h"

#include <gtest/gtest.h>

#include <QRegularExpression>

using namespace Qt::StringLiterals;

// A wrong number or kind of arguments isn't compiled.
constexpr auto text = ProblemText::Argument::Text, amount = ProblemText::Argument::Amount;
static_assert(Problem::BalanceSidesDiffer.takes({text, amount, text}));
static_assert(!Problem::BalanceSidesDiffer.takes({text, amount}));
static_assert(!Problem::BalanceSidesDiffer.takes({text, amount, text, text}));
static_assert(!Problem::BalanceSidesDiffer.takes({text, text, text}));

TEST(ProblemText, PutsArgumentsInTheirPlaces)
{
    const QString name = u"{1} и {2}"_s;
    EXPECT_EQ(problemText(Problem::NoDepreciationRate, name, u"1 кв. 2012 г."),
        u"\"{1} и {2}\" (1 кв. 2012 г.): не задана норма амортизации.");
    EXPECT_EQ(problemText(Problem::BalanceSidesDiffer, u"01.01.2012", Fixed::fromRaw(12345000), u"тыс. руб."),
        u"На 01.01.2012 актив и пассив баланса не равны: разница 1\u00a0234,5 тыс. руб.");
    EXPECT_EQ(problemText(Problem::ProductStocksBelowBalance, Fixed(), u"руб.", Fixed::whole(-1), u"руб."),
        u"Запасы готовой продукции (0 руб.) меньше данных баланса (−1 руб.).");
}

// Settings and lists tell problems apart by their numbers.
TEST(ProblemTable, HasOneTextForANumber)
{
    const QString table =
        QString::fromUtf8(SafeFile::read(QStringLiteral(TESTS "/../src/model/problems/ProblemTable.h")));
    int last = 0, count = 0;
    for (const QRegularExpressionMatch &entry :
        QRegularExpression(u"ProblemText \\w+\\{\\s*(\\d+),"_s).globalMatch(table)) {
        const int number = entry.captured(1).toInt();
        EXPECT_GT(number, last);
        last = number;
        ++count;
    }
    EXPECT_EQ(count, table.count(u"inline constexpr"_s));
    EXPECT_GT(count, 0);
}
