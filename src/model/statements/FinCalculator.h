#pragma once

#include "FinLocalItems.h"

#include <unordered_set>

// Works out the rows of one statement family: each after those that it is made of, as the period's form says.
class TFinCalculator {
public:
    void rebuild(std::span<TVyrItem *const> rows); // rows came, went or moved
    void evaluate(const VariantContext &variant, PeriodRange periods);

    static constexpr int PlannedPeriods = -1; // in place of a form edition: the formulas of periods to come

private:
    struct Step {
        TFinLocalBaseItem *row;
        const Formula *formula; // nothing: the sum of its sub-rows
        std::vector<TVyrItem *> operands; // or sub-rows; nothing for a row that the variant lacks
    };
    class Numbers;
    class Imports;

    void evaluateByForms(const VariantContext &variant, PeriodRange periods);
    void evaluatePlanned(const VariantContext &variant, PeriodRange periods);
    std::vector<Step> &steps(int edition);
    void add(TFinLocalBaseItem &row, int edition, std::vector<Step> &steps,
        std::unordered_set<const TVyrItem *> &done) const;
    static void findOperands(Step &step);

    std::vector<TFinLocalBaseItem *> m_rows;
    std::map<int, std::vector<Step>> m_steps; // by edition
};
