#include "CostSteps.h"

// Most products are made of bought resources within one period, and are sold from their stock. While no details are
// wanted, their steps come down to one short loop. Whatever is unusual is left to the steps; a test compares the two
// ways.
namespace Costing {
namespace {

// What the resources of one product cost, period by period.
class Spending {
public:
    Spending(const Model &model, const Product &product, PeriodRange periods) :
        m_bySlot(product.resources.size(), periods.to), m_sums(SumCount, periods.to)
    {
        for (int period : periods) {
            m_sums(Made, period) = realOf(product.plan.made[std::size_t(period)]);
            m_sums(Once, period) = 1;
        }
        for (const ResourceUse &use : product.uses)
            add(model, use, periods);
        for (int period : periods) {
            m_bySlot(Contributions, period) =
                std::max(m_sums(WageBase, period), 0.0) * model.expenses[std::size_t(period)].contributionRate;
        }
    }

    double made(int period) const { return m_sums(Made, period); }
    double inSlot(std::size_t slot, int period) const { return m_bySlot(slot, period); }
    DirectCosts costs(int period) const
    {
        const double materials = m_sums(Materials, period), wages = m_sums(Wages, period);
        const double contributions = m_bySlot(Contributions, period);
        return {materials + wages + m_sums(Other, period) + contributions, materials, wages, contributions};
    }

private:
    enum Sum : std::size_t { Materials, Wages, Other, WageBase, Made, Once, SumCount };

    void add(const Model &model, const ResourceUse &use, PeriodRange periods)
    {
        const Resource::Kind kind = model.resources[use.source].kind;
        const Sum sum = kind == Resource::Kind::Material ? Materials : kind == Resource::Kind::Wages ? Wages : Other;
        const Sum times = use.perUnit ? Made : Once;
        for (int period : periods) {
            const double consumed = use.norms[std::size_t(period)] * m_sums(times, period);
            m_bySlot(use.slot, period) = moneyOf(consumed, model.price(use.source, period));
        }
        for (int period : periods)
            m_sums(sum, period) += m_bySlot(use.slot, period);
        for (int period : sum == Wages ? periods : PeriodRange{1, 0})
            m_sums(WageBase, period) += m_bySlot(use.slot, period) * model.contributionBase(use.source, period);
    }

    PeriodTable m_bySlot, m_sums;
};

// False, with nothing changed: the stock is overdrawn, or there is revenue but nothing leaves the stock.
bool costUsualPeriod(Model &model, Product &product, const Spending &spending, int period)
{
    const auto at = std::size_t(period);
    const Product::Plan &plan = product.plan;
    const Expenses &expenses = model.expenses[at];
    const DirectCosts spent = spending.costs(period);
    const double share = quotient(
        isSharedByCosts(model.sharing) ? baseOfKind(model.sharing, spent) : baseByPlan(model.sharing, plan, period),
        expenses.sharingBase);
    const double output = spent.total + expenses.allShared * share;

    const double available = realOf(plan.stock[at - 1]) + spending.made(period), perUnit = quotient(1, available);
    const double value = product.cost.stock + output;
    const double sold = value * perUnit > 0 ? std::max(realOf(plan.sold[at]), 0.0) : 0;
    if (plan.stock[at - 1] < Fixed() || (sold == 0 && plan.revenue[at] > Fixed()))
        return false;

    const Shares shares{sold * perUnit, perUnit > 0 ? (available - sold) * perUnit : 1};
    product.cost.stock = value * shares.kept;
    product.values[at] = {.output = output, .stock = product.cost.stock, .unit = std::max(value * perUnit, 0.0)};

    Amounts &sharedSales = model.sold.shared[at];
#pragma GCC unroll 4
    for (std::size_t i = 0; i < sharedSales.size(); ++i)
        shares.turnOver(product.stock.shared[i], expenses.shared[i] * share, sharedSales[i]);
    for (std::size_t i = Contributions; i < product.resources.size(); ++i) {
        double &sales = model.sold.direct(product.resources[i], period);
        const double money = spending.inSlot(i, period);
        double change = -money; // they keep what no product takes
        shares.turnOver(product.stock.direct[i], money, change);
        sales += change;
    }
    return true;
}

} // namespace

bool isSimple(const Model &model, const Product &product)
{
    return !model.outputDiffers && !model.wantsDetails && !product.mineralTax && product.plan.toMaterials.empty()
        && !product.values.empty();
}

void costSimpleProduct(Model &model, Product &product, PeriodRange periods)
{
    const Spending spending(model, product, periods);
    for (int period : periods) {
        if (costUsualPeriod(model, product, spending, period))
            continue;
        costDirectly(model, product, period);
        costFully(model, product);
    }
}

} // namespace Costing
