#pragma once

#include "FinLocalItems.h"

#include <functional>
#include <unordered_map>

class TFinLocalInFamily;

// One column of a statement, which can be restated in the lines of another edition of the forms. Until then it copies
// nothing: most comparisons stay within one edition.
class StatementColumn {
public:
    using Source = std::function<Fixed(const TFinLocalInpItem &row)>;
    StatementColumn(const TFinLocalInFamily &statement, int edition, Source source) :
        m_statement(statement), m_source(std::move(source)), m_edition(edition)
    {
    }

    void restate(int edition);
    Fixed operator[](const TFinLocalInpItem &row) const
    {
        return m_values.empty() ? m_source(row) : m_values.at(row.GetIdentNo());
    }

private:
    class Parts;
    void restateInNeighbour(int edition);
    void addUp();
    Fixed total(const TFinLocalInpItem &row);

    const TFinLocalInFamily &m_statement;
    const Source m_source;
    int m_edition;
    std::unordered_map<int, Fixed> m_entered, m_values; // by ident
};
