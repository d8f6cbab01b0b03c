#include "StatementColumn.h"

#include "FinLocalInFamily.h"
#include "FormChanges.h"

// What a formula names, in the edition to which the column is being restated.
class StatementColumn::Parts final : public Formula::Source {
public:
    Parts(StatementColumn &column, const Formula &formula) : m_column(column), m_formula(formula) { }

private:
    Fixed value(std::size_t place, int) const override
    {
        const TFinLocalInpItem *row = m_column.m_statement.inputRow(m_formula.operands()[place].ident);
        return row ? m_column.total(*row) : Fixed();
    }
    bool startsYear(int) const override { return false; }

    StatementColumn &m_column;
    const Formula &m_formula;
};

void StatementColumn::restate(int edition)
{
    while (m_edition != edition) {
        const int next = m_edition < edition ? m_edition + 1 : m_edition - 1;
        if (hasFormChanges(m_statement.section(), std::max(m_edition, next)))
            restateInNeighbour(next);
        m_edition = next;
    }
}

// Every figure goes to its new line. The totals follow from these.
void StatementColumn::restateInNeighbour(int edition)
{
    const auto rows = m_statement.rows();
    if (m_values.empty()) {
        for (const TVyrItem *row : rows)
            m_entered[row->GetIdentNo()] = m_source(static_cast<const TFinLocalInpItem &>(*row));
        addUp(); // during a command the totals may be out of date
    }
    m_entered.clear();
    for (const TVyrItem *item : rows) {
        const auto &row = static_cast<const TFinLocalInpItem &>(*item);
        if (row.master().GetItemName(m_edition).isEmpty() || !row.subRowsIn(m_edition).empty())
            continue;
        const int line = lineInNeighbour(row.master(), m_edition, edition);
        const TFinLocalInpItem *target = line == 0 ? nullptr : m_statement.inputRow(std::abs(line));
        if (!target)
            continue;
        for (auto below = target->subRowsIn(edition); !below.empty(); below = target->subRowsIn(edition))
            target = below.front();
        Fixed &sum = m_entered[target->GetIdentNo()];
        sum = line < 0 ? sum - (*this)[row] : sum + (*this)[row];
    }
    m_edition = edition;
    addUp();
}

void StatementColumn::addUp()
{
    m_values.clear();
    for (const TVyrItem *item : m_statement.rows())
        total(static_cast<const TFinLocalInpItem &>(*item));
}

Fixed StatementColumn::total(const TFinLocalInpItem &row)
{
    if (const auto known = m_values.find(row.GetIdentNo()); known != m_values.end())
        return known->second;
    Fixed sum;
    const auto below = row.subRowsIn(m_edition);
    for (const TFinLocalInpItem *part : below)
        sum += total(*part);
    const Formula &formula = row.master().GetFormula(m_edition);
    if (below.empty())
        sum = formula.isEmpty() ? m_entered[row.GetIdentNo()] : formula.evaluate(Parts(*this, formula), 0);
    return m_values[row.GetIdentNo()] = sum;
}
