#pragma once

#include "Formula.h"
#include "ReportYears.h"

#include "model/rows/VyrItem.h"

// Finds what a formula names, as seen from the row that it belongs to. A row that the variant does not have counts 0.
class FormulaOperands final : public Formula::Source {
public:
    FormulaOperands(const TVyrItem &row, int column) : m_row(row), m_column(column) { }

    Fixed result(const Formula &formula, int period);

    static TVyrItem *find(const TVyrItem &row, const Formula::Operand &operand);

private:
    Fixed value(std::size_t operand, int period) const override;
    bool startsYear(int period) const override { return ::startsYear(*m_row.variant(), period); }

    const TVyrItem &m_row;
    int m_column;
    const Formula *m_formula = nullptr;
};
