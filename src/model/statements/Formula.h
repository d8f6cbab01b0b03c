#pragma once

#include "base/Error.h"
#include "base/money/Fixed.h"

#include <QString>

#include <span>
#include <vector>

// How a statement row is worked out from others:
//
//     formula = ["-"] term { ("+" | "-") term }
//     term    = [ number "*" ] ( operand | function "(" formula ")" | "(" formula ")" )
//     operand = [ [ family "/" ] group "/" ] ident [ ":" code ] [ "@" ( "0" | "-1" ) ]
//
// @0 is the opening period, @-1 the one before. pos and neg keep only a positive or negative result, sum adds the
// periods from 1 to the present one. inc is for figures since the start of the calendar year: their increase since the
// last period that was reported. A period without a report has none.
class Formula {
public:
    enum class When { Now, Opening, Before };
    struct Operand {
        int family = -1, group = -1, ident = 0; // -1: the row's own
        int code = -1; // -1: the column that is being worked out
        When when = When::Now;
    };

    // Where the numbers come from.
    class Source {
    public:
        virtual ~Source() = default;
        virtual Fixed value(std::size_t operand, int period) const = 0; // by its place among the operands
        virtual bool startsYear(int period) const = 0;
        virtual bool isReported(int) const { return true; } // something is entered for the period
    };

    static Formula parse(QStringView text); // throws Error with the position of the fault

    bool isEmpty() const { return m_terms.empty(); }
    std::span<const Operand> operands() const { return m_operands; }
    bool adds(std::size_t operand) const; // true if the operand is added with factor 1

    Fixed evaluate(const Source &source, int period) const { return sum(m_terms, source, period); }

    // The same in two parts. Imports are values of the present period in other families that are merely added or
    // subtracted: they can be summed for many periods at once.
    struct Import {
        std::size_t operand;
        bool isSubtracted;
    };
    std::span<const Import> imports() const { return m_imports; }
    Fixed evaluateWithoutImports(const Source &source, int period) const { return sum(m_otherTerms, source, period); }

private:
    friend class FormulaParser;

    enum class Function { None, Pos, Neg, Inc, Sum };
    struct Term {
        Fixed factor = Fixed::whole(1);
        Function function = Function::None;
        int operand = -1; // -1: a bracket or function, see `inside`
        std::vector<Term> inside = {};
    };
    Fixed sum(const std::vector<Term> &terms, const Source &source, int period) const;
    Fixed value(const Term &term, const Source &source, int period) const;
    Fixed increase(const Term &term, const Source &source, int period) const;
    void separateImports(const std::vector<Term> &terms, bool areSubtracted);

    std::vector<Term> m_terms, m_otherTerms;
    std::vector<Import> m_imports;
    std::vector<Operand> m_operands;
};
