#include "CostSteps.h"

// Most products are made of bought resources within one period, and are sold from their stock. While no details are
// wanted, their steps come down to one short loop. Whatever is unusual is left to the steps; a test compares the two
// ways.
namespace Costing {
namespace {

// All that a period's cost needs and that does not depend on the periods before. The processor works it out for
// several periods at once.
class Spending {
public:
    enum Line : std::size_t {
        Made,
        Materials,
        Wages,
        Other,
        WageBase, // of the contributions
        Share, // of the shared expenses
        Output, // its full cost
        Available, // the opening stock and the output
        PerUnit, // 1 ÷ Available
        Once,
        FirstSlot,
    };

    Spending(Model &model, const Product &product, PeriodRange periods) : m_lines(model.scratch)
    {
        m_lines.reshape(FirstSlot + product.resources.size(), periods.to);
        for (int period : periods) {
            for (Line sum : {Materials, Wages, Other, WageBase})
                m_lines(sum, period) = 0;
            const auto at = std::size_t(period);
            m_lines(Made, period) = realOf(product.plan.made[at]);
            m_lines(Available, period) = realOf(product.plan.stock[at - 1]) + m_lines(Made, period);
            m_lines(PerUnit, period) = quotient(1, m_lines(Available, period));
            m_lines(Once, period) = 1;
        }
        for (const ResourceUse &use : product.uses)
            add(model, use, periods);
        for (int period : periods)
            addIndirectCosts(model, product, period);
    }

    double operator()(Line line, int period) const { return m_lines(line, period); }
    double inSlot(std::size_t slot, int period) const { return m_lines(FirstSlot + slot, period); }

private:
    void add(const Model &model, const ResourceUse &use, PeriodRange periods)
    {
        const Resource::Kind kind = model.resources[use.source].kind;
        const Line sum = kind == Resource::Kind::Material ? Materials : kind == Resource::Kind::Wages ? Wages : Other;
        const Line times = use.perUnit ? Made : Once;
        for (int period : periods) {
            const double consumed = use.norms[std::size_t(period)] * m_lines(times, period);
            const double money = moneyOf(consumed, model.price(use.source, period));
            m_lines(FirstSlot + use.slot, period) = money;
            m_lines(sum, period) += money;
        }
        for (int period : sum == Wages ? periods : PeriodRange{1, 0})
            m_lines(WageBase, period) += inSlot(use.slot, period) * model.contributionBase(use.source, period);
    }

    void addIndirectCosts(const Model &model, const Product &product, int period)
    {
        const Expenses &expenses = model.expenses[std::size_t(period)];
        const double materials = m_lines(Materials, period), wages = m_lines(Wages, period);
        const double contributions = std::max(m_lines(WageBase, period), 0.0) * expenses.contributionRate;
        const DirectCosts spent{
            materials + wages + m_lines(Other, period) + contributions, materials, wages, contributions};
        const double base = isSharedByCosts(model.sharing) ? baseOfKind(model.sharing, spent)
                                                           : baseByPlan(model.sharing, product.plan, period);
        m_lines(FirstSlot + Contributions, period) = contributions;
        m_lines(Share, period) = quotient(base, expenses.sharingBase);
        m_lines(Output, period) = spent.total + expenses.allShared * m_lines(Share, period);
    }

    PeriodTable &m_lines;
};

// False, with nothing changed: the stock is overdrawn, or there is revenue but nothing leaves the stock.
bool costUsualPeriod(Model &model, Product &product, const Spending &spending, int period)
{
    using enum Spending::Line;
    const auto at = std::size_t(period);
    const Product::Plan &plan = product.plan;
    const double output = spending(Output, period), perUnit = spending(PerUnit, period);
    const double value = product.cost.stock + output;
    const double sold = value * perUnit > 0 ? std::max(realOf(plan.sold[at]), 0.0) : 0;
    if (plan.stock[at - 1] < Fixed() || (sold == 0 && plan.revenue[at] > Fixed()))
        return false;

    const Shares shares{sold * perUnit, perUnit > 0 ? (spending(Available, period) - sold) * perUnit : 1};
    product.cost.stock = value * shares.kept;
    product.values[at] = {.output = output, .stock = product.cost.stock, .unit = std::max(value * perUnit, 0.0)};

    const Amounts &shared = model.expenses[at].shared;
    const double share = spending(Share, period);
    Amounts &sharedSales = model.sold.shared[at];
#pragma GCC unroll 4
    for (std::size_t i = 0; i < sharedSales.size(); ++i)
        shares.turnOver(product.stock.shared[i], shared[i] * share, sharedSales[i]);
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

// Built twice; processors that multiply four numbers at once take the second version, with the very same results.
#if defined(__x86_64__) && defined(NDEBUG) && !defined(__clang__)
[[gnu::flatten, gnu::target_clones("default", "avx2")]]
#endif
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
