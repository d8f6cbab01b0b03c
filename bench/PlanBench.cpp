#include "BenchVariants.h"
#include "LargePlan.h"

#include "model/economy/Stock.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/plan/products/ProductCost.h"

#include <benchmark/benchmark.h>

#include <QFileInfo>
#include <QTemporaryDir>

#include <malloc.h>

// Large plans of production; the arguments are the numbers of products and of months. Every calculation goes through
// all families, down to the forecast balance. Compare it with PlainLoop, and each size with its double. A frame on the
// screen lasts 16 ms.

namespace {

using Scope = LargePlan::Scope;
using enum LargePlan::Scope;

struct MeasuredPlan {
    MeasuredPlan(const benchmark::State &state, Scope scope) :
        plan(newVariant(monthlyPlan(int(state.range(1))))), rows(*plan, scope, std::size_t(state.range(0)))
    {
    }
    Owned<TProject> plan;
    LargePlan rows;
};

// The multiplications of the plan of production on bare arrays, each once and in the calculation's own arithmetic:
// Fixed for VAT and the stocks of materials, double for norms, shares of the overheads and each expense's way through
// the stock into the cost of sales. Sums of sales and purchases are multiplied out when they are entered, so not here.
class PlainPlan {
public:
    PlainPlan(std::size_t products, std::size_t periods) : m_products(products), m_periods(periods) { }

    void calculate()
    {
        std::ranges::fill(m_held, 0);
        std::ranges::fill(m_inStock, 0);
        std::ranges::fill(m_materialStock, Amount());
        for (std::size_t period = 0; period < m_periods; ++period) {
            useNorms(period);
            valueMaterials(period);
            costProducts(period);
        }
    }

private:
    static constexpr std::size_t Materials = LargePlan::Materials, Norms = LargePlan::NormsPerProduct,
                                 Overheads = LargePlan::Overheads;
    static constexpr Fixed VatRate = Fixed::fromRaw(1800);

    void useNorms(std::size_t period)
    {
        std::ranges::fill(m_materialUse, 0);
        for (std::size_t p = 0, at = period * m_products; p < m_products; ++p, ++at) {
            for (std::size_t n = 0; n < Norms; ++n)
                m_materialUse[LargePlan::materialOf(p, n)] += m_use[p * Norms + n] =
                    m_norms[at * Norms + n] * m_made[at];
        }
    }

    void valueMaterials(std::size_t period)
    {
        for (std::size_t m = 0, at = period * Materials; m < Materials; ++m, ++at) {
            const Amount available = m_materialStock[m] + m_bought[at];
            const Fixed price = available.value / available.quantity, used = roundedMoney(m_materialUse[m]);
            m_materialStock[m] = available - Amount{used, used * price};
            m_materialPrice[m] = realOf(price);
            m_purchaseVat[at] = m_bought[at].value * VatRate;
        }
    }

    void costProducts(std::size_t period)
    {
        double allRevenue = 0, *const ofSales = &m_costOfSales[period * (Materials + Overheads)];
        for (std::size_t at = period * m_products; at < (period + 1) * m_products; ++at) {
            allRevenue += realOf(m_revenue[at]);
            m_salesVat[at] = m_revenue[at] * VatRate;
        }
        for (std::size_t p = 0, at = period * m_products; p < m_products; ++p, ++at) {
            const double share = realOf(m_revenue[at]) / allRevenue, leaving = m_sold[at] / (m_inStock[p] + m_made[at]);
            const auto pass = [&](std::size_t part, std::size_t expense, double added) {
                double &held = m_held[p * (Norms + Overheads) + part];
                const double all = held + added;
                ofSales[expense] += all * leaving;
                held = all * (1 - leaving);
            };
            for (std::size_t n = 0; n < Norms; ++n) {
                const std::size_t m = LargePlan::materialOf(p, n);
                pass(n, m, m_use[p * Norms + n] * m_materialPrice[m]);
            }
            for (std::size_t o = 0; o < Overheads; ++o)
                pass(Norms + o, Materials + o, m_overheads[period * Overheads + o] * share);
            m_inStock[p] += m_made[at] - m_sold[at];
        }
    }

    using Reals = std::vector<double>;
    using Sums = std::vector<Fixed>;
    const std::size_t m_products, m_periods, m_cells = m_products * m_periods;

    // Entered, period after period
    const Reals m_made = Reals(m_cells, 100), m_sold = Reals(m_cells, 90), m_norms = Reals(m_cells * Norms, 0.5),
                m_overheads = Reals(Overheads * m_periods, 10000);
    const Sums m_revenue = Sums(m_cells, Fixed::whole(180000));
    const std::vector<Amount> m_bought{Materials * m_periods, {Fixed::whole(10000), Fixed::whole(500000)}};

    // Worked out
    Reals m_use = Reals(m_products * Norms), m_materialUse = Reals(Materials), m_materialPrice = Reals(Materials),
          m_inStock = Reals(m_products), m_held = Reals(m_products * (Norms + Overheads)),
          m_costOfSales = Reals((Materials + Overheads) * m_periods);
    Sums m_salesVat = Sums(m_cells), m_purchaseVat = Sums(Materials * m_periods);
    std::vector<Amount> m_materialStock = std::vector<Amount>(Materials);
};

// With what the enterprise has besides: payment terms with their VAT, depreciation and interest.
class PlainEnterprise {
public:
    PlainEnterprise(std::size_t products, std::size_t periods) : m_production(products, periods), m_periods(periods) { }

    void calculate()
    {
        m_production.calculate();
        for (std::size_t partner = 0; partner < Partners; ++partner)
            payByTerms(partner * m_periods);
        for (std::size_t at = 0; at < m_charges.size(); ++at)
            m_charges[at] = Fixed::muldiv(m_bases[at], m_rates[at], Fixed::whole(100));
    }

private:
    static constexpr std::size_t Partners = 2 * LargePlan::PartnersOfEachRole;
    static constexpr std::size_t Charged = LargePlan::Assets + LargePlan::Loans;

    struct Terms {
        Fixed turnover = Fixed::whole(3600000), atOnce = Fixed::fromRaw(4000), deferred = Fixed::fromRaw(6000);
        double repaid = 0.7, vatRate = 0.18;
        Fixed received = {}, vat = {}, deferredVat = {};
    };

    void payByTerms(std::size_t first)
    {
        Fixed debt;
        for (Terms &terms : std::span(m_terms).subspan(first, m_periods)) {
            const Fixed atOnce = terms.turnover * terms.atOnce, deferred = terms.turnover * terms.deferred;
            const Fixed repaid = debt.times(terms.repaid);
            terms.received = atOnce + repaid;
            terms.vat = atOnce.times(terms.vatRate) + repaid.times(terms.vatRate);
            terms.deferredVat = deferred.times(terms.vatRate);
            debt += deferred - repaid;
        }
    }

    PlainPlan m_production;
    const std::size_t m_periods;
    std::vector<Terms> m_terms = std::vector<Terms>(Partners * m_periods);
    const std::vector<Fixed> m_bases = std::vector(Charged * m_periods, Fixed::whole(500000)),
                             m_rates = std::vector(Charged * m_periods, Fixed::fromRaw(8333));
    std::vector<Fixed> m_charges = std::vector<Fixed>(Charged * m_periods);
};

template<class Plan> void PlainLoop(benchmark::State &state)
{
    Plan plan(std::size_t(state.range(0)), std::size_t(state.range(1)));
    for (auto _ : state) {
        plan.calculate();
        benchmark::DoNotOptimize(&plan);
        benchmark::ClobberMemory();
    }
}

void FullCalculation(benchmark::State &state, Scope scope)
{
    const MeasuredPlan large(state, scope);
    for (auto _ : state)
        large.plan->EvaluateAll();
}

void editPrice(benchmark::State &state, TProject &plan, TVyrItem &row, int code)
{
    int price = 0;
    for (auto _ : state)
        plan.command([&] { row.SetData(1, code, Fixed::whole(100 + ++price % 100)); });
}

// It changes every product's share of the overheads, and so all stocks of all periods.
void EditProductPrice(benchmark::State &state, Scope scope)
{
    const MeasuredPlan large(state, scope);
    editPrice(state, *large.plan, large.rows.lastProduct(), ProductCode::OnlyCustomerPrice);
}

void EditMaterialPrice(benchmark::State &state, Scope scope)
{
    const MeasuredPlan large(state, scope);
    editPrice(state, *large.plan, large.rows.firstMaterial(), Material::OnlySupplierPrice);
}

double megabytesInUse()
{
    const struct mallinfo2 heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd) / (1 << 20);
}

void OpenPlan(benchmark::State &state, Scope scope)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(QStringLiteral("000001.var"));
    MeasuredPlan(state, scope).plan->SaveToFile(file);
    state.counters["file_MB"] = double(QFileInfo(file).size()) / (1 << 20);
    for (auto _ : state) {
        Owned<TProject> plan = openVariant(file, &statementHost());
        state.PauseTiming();
        state.counters["heap_MB"] = megabytesInUse();
        plan.reset();
        malloc_trim(0); // as in a program that has just started, the memory must come from the system
        state.ResumeTiming();
    }
}

void SavePlan(benchmark::State &state, Scope scope)
{
    const QTemporaryDir folder;
    const MeasuredPlan large(state, scope);
    for (auto _ : state)
        large.plan->SaveToFile(folder.filePath(QStringLiteral("000001.var")));
}

void usualSize(benchmark::internal::Benchmark *run) { run->Args({500, 60})->Unit(benchmark::kMillisecond); }
void withDoubles(benchmark::internal::Benchmark *run) { run->Apply(usualSize)->Args({1000, 60})->Args({500, 120}); }

} // namespace

BENCHMARK(PlainLoop<PlainPlan>)->Name("PlainLoop")->Apply(usualSize);
BENCHMARK(PlainLoop<PlainEnterprise>)->Name("PlainLoop/Enterprise")->Apply(usualSize);

BENCHMARK_CAPTURE(FullCalculation, Production, Production)->Apply(withDoubles);
BENCHMARK_CAPTURE(EditProductPrice, Production, Production)->Apply(usualSize);
BENCHMARK_CAPTURE(EditMaterialPrice, Production, Production)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, Production, Production)->Apply(usualSize);

BENCHMARK_CAPTURE(FullCalculation, ProductsFirst, ProductsFirst)->Apply(usualSize);
BENCHMARK_CAPTURE(EditProductPrice, ProductsFirst, ProductsFirst)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, ProductsFirst, ProductsFirst)->Apply(usualSize);
BENCHMARK_CAPTURE(SavePlan, ProductsFirst, ProductsFirst)->Apply(usualSize);

BENCHMARK_CAPTURE(FullCalculation, Enterprise, Enterprise)->Apply(withDoubles);
BENCHMARK_CAPTURE(EditProductPrice, Enterprise, Enterprise)->Apply(usualSize);
BENCHMARK_CAPTURE(EditMaterialPrice, Enterprise, Enterprise)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, Enterprise, Enterprise)->Apply(usualSize);

BENCHMARK_CAPTURE(FullCalculation, Workshops, Workshops)->Apply(withDoubles);
BENCHMARK_CAPTURE(EditProductPrice, Workshops, Workshops)->Apply(usualSize);
BENCHMARK_CAPTURE(EditMaterialPrice, Workshops, Workshops)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, Workshops, Workshops)->Apply(usualSize);
