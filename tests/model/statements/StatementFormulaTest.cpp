#include "model/statements/Formula.h"

#include <gtest/gtest.h>

namespace {

constexpr Fixed f(int value) { return Fixed::whole(value); }

// Every operand is worth ident × 10 + period, plus its code in thousands. The periods are quarters; 3 and 7 begin a
// year.
class Numbers final : public Formula::Source {
public:
    explicit Numbers(const Formula &formula) : m_formula(formula) { }
    Fixed value(std::size_t operand, int period) const override
    {
        const Formula::Operand &o = m_formula.operands()[operand];
        return f(o.ident * 10 + period + (o.code > 0 ? o.code * 1000 : 0));
    }
    bool startsYear(int period) const override { return period % 4 == 3; }
    bool isReported(int period) const override { return period != 9 && period < 14; }

private:
    const Formula &m_formula;
};

} // namespace

TEST(Formula, IsWorkedOutForAPeriod)
{
    const struct {
        const char16_t *text;
        int period, value;
    } cases[] = {
        {u"1+2-3", 5, 5},
        {u"-1+2", 5, 10},
        {u"104/0/7:4", 2, 4072},
        {u"1@0", 5, 10},
        {u"1@-1", 5, 14},
        {u"1@-1", 0, 0},
        {u"0.5*4-2*(1+2)", 0, -40},
        {u"pos(1-2)+neg(1-3)", 1, -20},
        {u"inc(1)", 5, 1},
        {u"inc(1)", 3, 13},
        {u"inc(1+2)", 0, 30},
        {u"inc(1)", 9, 0},
        {u"inc(1)", 10, 2}, // since the 8th
        {u"inc(1)", 14, 0},
        {u"sum(1)", 3, 36},
        {u"2-pos(inc(1))", 4, 23},
    };
    for (const auto &c : cases) {
        const Formula formula = Formula::parse(QString::fromUtf16(c.text));
        EXPECT_EQ(formula.evaluate(Numbers(formula), c.period), f(c.value))
            << qPrintable(QString::fromUtf16(c.text)) << ' ' << c.period;
    }
}

TEST(Formula, IsTheSumOfItsImportsAndTheRest)
{
    const struct {
        const char16_t *text;
        std::size_t imports;
    } cases[] = {
        {u"1@-1+(21/0/2-23/0/3:4)-(21/0/5-(6-23/0/7))", 4},
        {u"-(21/0/2@-1+21/0/3@0-pos(21/0/4))", 0},
        {u"21/0/1-(0.5*21/0/2+2*(21/0/3-4))", 1},
    };
    for (const auto &c : cases) {
        const Formula formula = Formula::parse(QString::fromUtf16(c.text));
        const Numbers numbers(formula);
        Fixed sum = formula.evaluateWithoutImports(numbers, 5);
        for (const auto &[operand, isSubtracted] : formula.imports())
            sum += numbers.value(operand, 5) * f(isSubtracted ? -1 : 1);
        EXPECT_EQ(sum, formula.evaluate(numbers, 5)) << qPrintable(QString::fromUtf16(c.text));
        EXPECT_EQ(formula.imports().size(), c.imports) << qPrintable(QString::fromUtf16(c.text));
    }
}

TEST(Formula, RefusesWhatItCannotRead)
{
    for (const char16_t *text : {u"", u"1+", u"1 + 2", u"max(1)", u"(1+2", u"1/2/3/4", u"1@1", u"1)", u"99999", u"2*"})
        EXPECT_THROW(Formula::parse(QString::fromUtf16(text)), Error) << qPrintable(QString::fromUtf16(text));
}
