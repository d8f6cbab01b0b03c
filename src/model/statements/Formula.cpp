#include "Formula.h"

#include "base/money/NumberText.h"

#include <algorithm>

class FormulaParser {
public:
    explicit FormulaParser(QStringView text) : m_text(text) { }

    Formula read()
    {
        m_formula.m_terms = terms();
        if (m_at < m_text.size())
            fail();
        m_formula.separateImports(m_formula.m_terms, false);
        return std::move(m_formula);
    }

private:
    using Term = Formula::Term;

    // Deep brackets would overflow the stack, and each function over periods multiplies the work.
    static constexpr int MostDepth = 16, OverPeriods = 6;

    [[noreturn]] void fail() const
    {
        throw Error(QStringLiteral("Ошибка в формуле \"%1\", позиция %2").arg(m_text, QString::number(m_at + 1)));
    }
    bool take(QChar character)
    {
        const bool found = m_at < m_text.size() && m_text[m_at] == character;
        m_at += found;
        return found;
    }
    void demand(QChar character)
    {
        if (!take(character))
            fail();
    }
    QStringView takeWhile(bool (*fits)(QChar))
    {
        const qsizetype start = m_at;
        while (m_at < m_text.size() && fits(m_text[m_at]))
            ++m_at;
        return m_text.sliced(start, m_at - start);
    }
    int number()
    {
        bool ok = false;
        const int value = takeWhile([](QChar c) { return c.isDigit(); }).toInt(&ok);
        if (!ok || value > INT16_MAX)
            fail();
        return value;
    }

    std::vector<Term> terms()
    {
        std::vector<Term> terms;
        bool minus = take(u'-');
        do {
            Term next = term();
            if (minus)
                next.factor = Fixed() - next.factor;
            terms.push_back(std::move(next));
            minus = take(u'-');
        } while (minus || take(u'+'));
        return terms;
    }

    Term term()
    {
        Term term;
        const qsizetype start = m_at;
        const QStringView factor = takeWhile([](QChar c) { return c.isDigit() || c == u'.'; });
        if (!factor.isEmpty() && take(u'*')) {
            bool isNumber = false; // whatever separators the user has chosen
            const double number = factor.toDouble(&isNumber);
            const std::optional<Fixed> value = isNumber ? Fixed::fromReal(number) : std::nullopt;
            if (!value)
                fail();
            term.factor = *value;
        } else {
            m_at = start;
        }
        const QStringView name = takeWhile([](QChar c) { return c.isLetter(); });
        if (!name.isEmpty())
            term.function = function(name);
        if (!name.isEmpty() || (m_at < m_text.size() && m_text[m_at] == u'(')) {
            demand(u'(');
            const int weight =
                term.function == Formula::Function::Sum || term.function == Formula::Function::Inc ? OverPeriods : 1;
            if ((m_depth += weight) > MostDepth)
                fail();
            term.inside = terms();
            m_depth -= weight;
            demand(u')');
        } else {
            term.operand = operand();
        }
        return term;
    }

    Formula::Function function(QStringView name)
    {
        static constexpr struct {
            const char16_t *name;
            Formula::Function function;
        } known[] = {{u"pos", Formula::Function::Pos}, {u"neg", Formula::Function::Neg},
            {u"inc", Formula::Function::Inc}, {u"sum", Formula::Function::Sum}};
        const auto found = std::find_if(
            std::begin(known), std::end(known), [&](const auto &k) { return name == QStringView(k.name); });
        if (found == std::end(known))
            fail();
        return found->function;
    }

    int operand()
    {
        Formula::Operand operand{.ident = number()};
        if (take(u'/')) {
            operand.group = std::exchange(operand.ident, number());
            if (take(u'/')) {
                operand.family = std::exchange(operand.group, operand.ident);
                operand.ident = number();
            }
        }
        if (take(u':'))
            operand.code = number();
        if (take(u'@')) {
            operand.when = take(u'-') ? Formula::When::Before : Formula::When::Opening;
            demand(operand.when == Formula::When::Before ? u'1' : u'0');
        }
        m_formula.m_operands.push_back(operand);
        return int(m_formula.m_operands.size()) - 1;
    }

    QStringView m_text;
    qsizetype m_at = 0;
    int m_depth = 0;
    Formula m_formula;
};

Formula Formula::parse(QStringView text) { return FormulaParser(text).read(); }

void Formula::separateImports(const std::vector<Term> &terms, bool areSubtracted)
{
    for (Term term : terms) {
        if (areSubtracted)
            term.factor = Fixed() - term.factor;
        const bool isSubtracted = term.factor == Fixed::whole(-1);
        const bool isPlain = term.function == Function::None && (isSubtracted || term.factor == Fixed::whole(1));
        const Operand *const operand = term.operand < 0 ? nullptr : &m_operands[std::size_t(term.operand)];
        if (isPlain && !operand)
            separateImports(term.inside, isSubtracted);
        else if (isPlain && operand->family >= 0 && operand->when == When::Now)
            m_imports.push_back({std::size_t(term.operand), isSubtracted});
        else
            m_otherTerms.push_back(std::move(term));
    }
}

bool Formula::adds(std::size_t operand) const
{
    return std::any_of(m_terms.begin(), m_terms.end(), [&](const Term &term) {
        return term.operand == int(operand) && term.factor == Fixed::whole(1) && term.function == Function::None;
    });
}

Fixed Formula::sum(const std::vector<Term> &terms, const Source &source, int period) const
{
    Fixed sum;
    for (const Term &term : terms) {
        const Fixed part = value(term, source, period);
        if (term.factor == Fixed::whole(1))
            sum += part;
        else if (term.factor == Fixed::whole(-1))
            sum = sum - part;
        else
            sum += term.factor * part;
    }
    return sum;
}

Fixed Formula::value(const Term &term, const Source &source, int period) const
{
    if (term.operand >= 0) {
        const std::size_t place = std::size_t(term.operand);
        switch (m_operands[place].when) {
        case When::Now: return source.value(place, period);
        case When::Opening: return source.value(place, 0);
        case When::Before: return period > 0 ? source.value(place, period - 1) : Fixed();
        }
    }
    if (term.function == Function::Inc)
        return increase(term, source, period);
    const Fixed now = sum(term.inside, source, period);
    switch (term.function) {
    case Function::None: return now;
    case Function::Pos: return std::max(now, Fixed());
    case Function::Neg: return std::min(now, Fixed());
    case Function::Inc:
    case Function::Sum: break;
    }
    Fixed total;
    for (int p = 1; p <= period; ++p)
        total += sum(term.inside, source, p);
    return total;
}

Fixed Formula::increase(const Term &term, const Source &source, int period) const
{
    if (!source.isReported(period))
        return {};
    const Fixed now = sum(term.inside, source, period);
    for (int next = period; next > 0 && !source.startsYear(next); --next) {
        if (source.isReported(next - 1))
            return now - sum(term.inside, source, next - 1);
    }
    return now;
}
