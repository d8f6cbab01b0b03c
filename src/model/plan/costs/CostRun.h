#pragma once

#include "CostPriceFamily.h"
#include "CostSources.h"

#include "model/economy/PeriodText.h"

class TOwnMaterialItem;

// The periods in which a norm does not agree with its work in progress; see WipFlow.
struct FlowProblems {
    TPeriodList consumptionNegative, overdrawn, finishedDespiteAll, openingDisagrees;
};

// One evaluation of the cost price. It takes the periods in their order and leaves its results in the rows: the
// products, their norms, the own materials, the mineral taxes and, at the end, all expenses.
class CostRun final : private Costing::CostObserver {
public:
    explicit CostRun(TFamily &costs);
    ~CostRun() override;

    // Before the resources are evaluated: what the products take of them, and the stocks of the semi-products.
    void workOutConsumption(PeriodRange periods);
    void costPeriods(PeriodRange periods); // after they are

    // False: it was given the right ones. Else the cost price has to run once more.
    bool findsFirstUnits(TCostPriceFamily::UnitCosts &given) const;
    bool hasChangedSpending() const { return m_changedSpending; } // of own materials or mineral taxes
    void finish();

private:
    struct OwnMaterial {
        TOwnMaterialItem *row;
        std::size_t product, resource;
    };

    void workBack(std::size_t product, PeriodRange periods);
    void costWithOwnMaterials(int period);
    Fixed receivedPrice(const OwnMaterial &own, int period) const;
    std::vector<OwnPrices> ownPrices(int period) const;
    void storeOpening(std::size_t product);
    void costed(std::size_t product) override;
    void storeNorm(Norm &norm, const Costing::Use &use, const Costing::Product &product) const;
    void storeFlow(Norm &norm, const Costing::Use &use, int period);
    void noteFlowProblems(const Norm &norm, const Costing::WipFlow &flow, int period);
    void storeSemiProduct(TPlanProductItem &semi, int period);

    TFamily &m_costs;
    TCustomProductItem &m_products; // their total
    CostSources m_sources;
    std::vector<OwnMaterial> m_ownMaterials;
    std::vector<Costing::Product> m_productsBefore; // a period with own materials, which is repeated
    std::unordered_map<const Norm *, FlowProblems> m_flowProblems;
    bool m_changedSpending = false;
};
