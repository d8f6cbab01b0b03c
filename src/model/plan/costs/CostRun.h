#pragma once

#include "CostSources.h"
#include "ExpenseResults.h"

class TOwnMaterialItem;

// One evaluation of the cost price. It takes the periods in their order and leaves its results in the rows: the
// products, their norms, the own materials, the mineral taxes and, at the end, all expenses.
class CostRun {
public:
    explicit CostRun(TFamily &costs);

    // Before the resources are evaluated: what work in progress takes, and so the stocks of the semi-products.
    void workOutConsumption(PeriodRange periods);
    void costPeriods(PeriodRange periods); // after they are

    bool hasChangedSpending() const { return m_changedSpending; } // of own materials or mineral taxes
    void finish();

private:
    struct OwnMaterial {
        TOwnMaterialItem *row;
        std::size_t product, resource;
    };
    struct Progress { // of a norm that passes through work in progress, in one period
        double passed, quantity, money;
    };

    void workBack(std::size_t product, PeriodRange periods);
    void costBatch(PeriodRange periods);
    void costWithOwnMaterials(int period);
    void storeOpening(std::size_t product);
    void storeProduct(std::size_t product, int period);
    void storeFlow(Norm &norm, const Costing::Use &use, int period);
    void storeProgress(PeriodRange periods);
    void storeSemiProduct(TPlanProductItem &semi, int period);

    TFamily &m_costs;
    TCustomProductItem &m_products; // their total
    CostSources m_sources;
    ExpenseResults m_expenses;
    std::vector<Progress> m_progress; // of the batch: period after period, in the order of the products' norms
    std::vector<OwnMaterial> m_ownMaterials;
    bool m_changedSpending = false;
};
