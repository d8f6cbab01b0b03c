#pragma once

#include "base/periods/DateManager.h"

#include <gtest/gtest.h>

#include <array>
#include <map>
#include <set>

class TErrorList;
class TProject;
class TVyrItem;

// All that a variant shows at one moment: the values of its rows and norms, and its problems.
class PlanValues {
public:
    explicit PlanValues(const TProject &plan);

    static constexpr double Exact = 1e-6; // norms are reals
    static constexpr double LastDigit = 0.00015; // a sum just between two may be rounded either way

    testing::AssertionResult areThoseOf(const TProject &other, double tolerance = Exact) const
    {
        return areThoseOf(other, m_periods, tolerance);
    }
    // In the periods that a third variant has too. Variants match by the days on which their periods end. Where the
    // third begins, it only has what is entered for that day. The problems count if it has all periods.
    testing::AssertionResult areThoseOf(
        const TProject &other, const TDateManager &periods, double tolerance = Exact) const;
    testing::AssertionResult areValuesOf(const PlanValues &theirs, double tolerance = Exact) const
    {
        return areValuesOf(theirs, m_periods, tolerance);
    }

private:
    // The family's place in the order of evaluation, so that a cause is found before its effects; then family, group,
    // ident and code, and the product of a norm.
    using Place = std::array<int, 6>;
    using Series = std::vector<double>; // from period 0 on
    using Problem = std::pair<QDate, std::string>; // the day on which its period ends

    testing::AssertionResult areValuesOf(const PlanValues &theirs, const TDateManager &periods, double tolerance) const;
    void addRow(const TVyrItem &row);
    void addProblems(const TErrorList &list);

    std::map<Place, Series> m_series; // without those that are all 0
    std::set<Place> m_states; // that are entered for the end of a period
    std::vector<Problem> m_problems;
    TDateManager m_periods;
};

std::vector<std::string> errorsOf(const TProject &plan); // as "number period: text"
