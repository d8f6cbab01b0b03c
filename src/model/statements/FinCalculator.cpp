#include "FinCalculator.h"

#include "FormulaOperands.h"

// What the formula of a step names, for one column.
class TFinCalculator::Numbers final : public Formula::Source {
public:
    Numbers(const VariantContext &variant, const Step &step, int column) :
        m_variant(variant), m_step(step), m_column(column)
    {
    }

    Fixed result(int period) const
    {
        if (m_step.formula)
            return m_step.formula->evaluate(*this, period);
        Fixed sum;
        for (const TVyrItem *row : m_step.operands)
            sum += row->value(period, m_column);
        return sum;
    }

private:
    Fixed value(std::size_t place, int period) const override
    {
        const TVyrItem *row = m_step.operands[place];
        const int code = m_step.formula->operands()[place].code;
        return row ? row->GetData(period, code < 0 ? m_column : code) : Fixed();
    }
    bool startsYear(int period) const override { return FormulaOperands::startsYear(m_variant, period); }

    const VariantContext &m_variant;
    const Step &m_step;
    const int m_column;
};

void TFinCalculator::rebuild(std::span<TVyrItem *const> rows)
{
    m_steps.clear();
    m_rows.clear();
    for (TVyrItem *row : rows)
        m_rows.push_back(static_cast<TFinLocalBaseItem *>(row));
}

std::vector<TFinCalculator::Step> &TFinCalculator::steps(int edition)
{
    const auto [place, isNew] = m_steps.try_emplace(edition);
    if (isNew) {
        std::unordered_set<const TVyrItem *> done;
        for (TFinLocalBaseItem *row : m_rows)
            add(*row, edition, place->second, done);
    }
    return place->second;
}

void TFinCalculator::add(
    TFinLocalBaseItem &row, int edition, std::vector<Step> &steps, std::unordered_set<const TVyrItem *> &done) const
{
    if (!done.insert(&row).second)
        return;
    Step step{.row = &row, .formula = nullptr, .operands = {}};
    for (TVyrItem *branch : row.branches()) {
        auto &below = static_cast<TFinLocalBaseItem &>(*branch);
        if (edition != PlannedPeriods && !below.master().GetItemName(edition).isEmpty())
            step.operands.push_back(&below);
    }
    if (step.operands.empty()) {
        step.formula = edition == PlannedPeriods ? &row.master().GetPlanFormula() : &row.master().GetFormula(edition);
        if (step.formula->isEmpty())
            return;
        findOperands(step);
    }
    for (std::size_t i = 0; i < step.operands.size(); ++i) {
        TVyrItem *operand = step.operands[i];
        const bool earlier = step.formula && step.formula->operands()[i].when == Formula::When::Before;
        if (operand && !earlier && operand->GetFamily() == row.GetFamily())
            add(static_cast<TFinLocalBaseItem &>(*operand), edition, steps, done);
    }
    steps.push_back(std::move(step));
}

void TFinCalculator::findOperands(Step &step)
{
    step.operands.clear();
    for (const Formula::Operand &operand : step.formula->operands())
        step.operands.push_back(FormulaOperands::find(*step.row, operand));
}

void TFinCalculator::evaluate(const VariantContext &variant, PeriodRange periods)
{
    // Editions whose operands are known to stand: rows of other families may have gone since.
    std::unordered_set<int> found;
    for (int period : periods) {
        const bool planned = !variant.GetIsFact() && period > 0;
        const int edition = planned ? PlannedPeriods : variant.editionAt(period);
        std::vector<Step> &order = steps(edition);
        if (found.insert(edition).second) {
            for (Step &step : order) {
                if (step.formula)
                    findOperands(step);
            }
        }
        for (const Step &step : order) {
            for (int column = 0; column < step.row->rowClass().columnCount(); ++column)
                step.row->store(period, column, Numbers(variant, step, column).result(period));
        }
    }
}
