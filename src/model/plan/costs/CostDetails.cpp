#include "CostDetails.h"

#include "CostSources.h"

namespace {

class CostDetails final : private Costing::CostObserver {
public:
    explicit CostDetails(const TFamily &costs) : m_sources(costs, CostSources::Details::Wanted)
    {
        for (const CostSources::Product &product : m_sources.products)
            m_costs.push_back(product.row->costsToFill());
    }

    void workOut()
    {
        Costing::Model &model = m_sources.model;
        const PeriodRange planned{1, int(model.expenses.size()) - 1};
        m_sources.read(planned);
        costPeriods(model, planned, this);
        for (std::span<ProductCost> costs : m_costs) {
            for (std::size_t period = 1; period < costs.size(); ++period)
                costs[period].selling = model.expenses[period].sellingCostsOf(costs[period]);
        }
    }

private:
    void costed(std::size_t index) override
    {
        const Costing::Product &product = m_sources.model.products[index];
        m_costs[index][std::size_t(product.period.number)] = product.cost;
        if (product.isInFirstPeriod())
            m_costs[index][0] = {.passedShare = product.openingWipShare, .unit = product.openingUnitCost()};
    }

    CostSources m_sources;
    std::vector<std::span<ProductCost>> m_costs; // of each product
};

} // namespace

void workOutProductCosts(const TFamily &costs) { CostDetails(costs).workOut(); }
