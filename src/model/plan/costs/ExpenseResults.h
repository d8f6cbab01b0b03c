#pragma once

#include "CostSources.h"

#include <unordered_map>

// Collects, period by period, where the cost price finds each expense, and hands that to the rows and their totals.
class ExpenseResults {
public:
    ExpenseResults(const CostSources &sources, int lastPeriod);

    void take(int period); // from the model, once it has costed that period
    void storeIn(TFamily &costs);

private:
    // In money, but for the last
    struct Found {
        double sold = 0, finished = 0, inProgress = 0, toMaterials = 0;
        double ofOwnNorms = 0; // finished by the products that name it, semi-products too
        double finishedQuantity = 0;

        Found &operator+=(const Found &other);
    };
    using Series = std::vector<Found>; // by period

    Series &seriesOf(const TVyrItem *row);
    void takeNorms(int period);
    Series storeTree(TVyrItem &row);
    void storeSeries(TVyrItem &row, const Series &series) const;
    void storeAlreadyDeducted(TFamily &costs);

    const CostSources &m_sources;
    const int m_lastPeriod;
    std::unordered_map<const TVyrItem *, Series> m_rows;
    std::vector<Series *> m_shared, m_resources; // in the order of the model
};
