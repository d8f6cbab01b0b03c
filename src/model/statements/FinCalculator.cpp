#include "FinCalculator.h"

#include "FormulaOperands.h"
#include "Statements.h"

#include "model/economy/ChildSums.h"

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
    bool startsYear(int period) const override { return ::startsYear(m_variant, period); }
    bool isReported(int period) const override
    {
        return std::ranges::any_of(m_step.operands,
            [&](const TVyrItem *row) { return row && hasEntries(*row->GetFamily(), period, m_column); });
    }

    const VariantContext &m_variant;
    const Step &m_step;
    const int m_column;
};

// Sums what formulas take from other families. Both sides of a posting name the same values: each is fetched once.
class TFinCalculator::Imports {
public:
    explicit Imports(PeriodRange periods) : m_periods(periods) { }

    ColumnSum sumFor(const Step &step, int column)
    {
        ColumnSum sum(m_periods);
        for (const auto &[operand, isSubtracted] : step.formula->imports()) {
            const TVyrItem *const row = step.operands[operand];
            const int code = step.formula->operands()[operand].code;
            if (!row)
                continue;
            const ColumnSum &values = fetch(*row, code < 0 ? column : code);
            for (int period : m_periods)
                sum.addIn(period, isSubtracted ? Fixed() - values(period) : values(period));
        }
        return sum;
    }

private:
    const ColumnSum &fetch(const TVyrItem &row, int code)
    {
        const auto [place, isNew] = m_fetched.try_emplace({&row, code}, m_periods);
        if (isNew)
            place->second.addData(row, code);
        return place->second;
    }

    const PeriodRange m_periods;
    std::map<std::pair<const TVyrItem *, int>, ColumnSum> m_fetched;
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
    const int lastByForms = variant.GetIsFact() ? periods.to : std::min(periods.to, 0);
    evaluateByForms(variant, {periods.from, lastByForms});
    if (periods.to > lastByForms)
        evaluatePlanned(variant, {std::max(periods.from, 1), periods.to});
}

void TFinCalculator::evaluateByForms(const VariantContext &variant, PeriodRange periods)
{
    // Editions whose operands are known to stand: rows of other families may have gone since.
    std::unordered_set<int> found;
    for (int period : periods) {
        const int edition = variant.editionAt(period);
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

// Here every step has a formula, and all periods have the same.
void TFinCalculator::evaluatePlanned(const VariantContext &variant, PeriodRange periods)
{
    struct Cell {
        const Step &step;
        int column;
        ColumnSum imported;
    };
    std::vector<Cell> cells;
    Imports imports(periods);
    for (Step &step : steps(PlannedPeriods)) {
        findOperands(step);
        for (int column = 0; column < step.row->rowClass().columnCount(); ++column)
            cells.push_back({step, column, imports.sumFor(step, column)});
    }
    for (int period : periods) {
        for (const auto &[step, column, imported] : cells) {
            const Fixed rest = step.formula->evaluateWithoutImports(Numbers(variant, step, column), period);
            step.row->store(period, column, imported(period) + rest);
        }
    }
}
