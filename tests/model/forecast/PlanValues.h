#pragma once

#include <gtest/gtest.h>

#include <array>
#include <map>

class TProject;
class TVyrItem;

// All that a variant shows at one moment: the values of its rows and norms, and its problems.
class PlanValues {
public:
    explicit PlanValues(const TProject &plan);

    testing::AssertionResult areThoseOf(const TProject &other) const;

private:
    // The family's place in the order of evaluation, so that a cause is found before its effects; then family, group,
    // ident and code, and the product of a norm.
    using Place = std::array<int, 6>;
    using Series = std::vector<double>; // from period 0 on

    void addRow(const TVyrItem &row);

    std::map<Place, Series> m_series; // without those that are all 0
    std::vector<std::string> m_problems;
};

std::vector<std::string> errorsOf(const TProject &plan); // as "number period: text"
