#include "BenchVariants.h"
#include "LargePlan.h"

#include "model/economy/MaterialCodes.h"
#include "model/economy/ProductCode.h"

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

// The multiplications of that plan on bare arrays: revenue, purchases, use by norms, shares of the overheads, and each
// expense's way through the stock into the cost of sales.
void PlainLoop(benchmark::State &state)
{
    const auto products = std::size_t(state.range(0)), periods = std::size_t(state.range(1));
    constexpr std::size_t Materials = 200, NormsPerProduct = 10, Overheads = 50;
    constexpr std::size_t Parts = NormsPerProduct + Overheads;
    const std::vector<double> made(products * periods, 100), sold(products * periods, 90),
        price(products * periods, 2000), norms(products * periods * NormsPerProduct, 0.5),
        bought(Materials * periods, 10000), boughtPrice(Materials * periods, 50), overheads(Overheads * periods, 10000);
    std::vector<double> revenue(products * periods), vat(products * periods),
        costOfSales((Materials + Overheads) * periods);
    for (auto _ : state) {
        std::vector<double> stock(products), parts(products * Parts), store(Materials), storeValue(Materials);
        for (std::size_t period = 0; period < periods; ++period) {
            double allRevenue = 0,
                   materialPrice[Materials], *const ofSales = &costOfSales[period * (Materials + Overheads)];
            for (std::size_t m = 0, at = period * Materials; m < Materials; ++m, ++at) {
                storeValue[m] += bought[at] * boughtPrice[at];
                materialPrice[m] = storeValue[m] / (store[m] += bought[at]);
            }
            for (std::size_t at = period * products; at < (period + 1) * products; ++at) {
                allRevenue += revenue[at] = sold[at] * price[at];
                vat[at] = revenue[at] * 0.18;
            }
            for (std::size_t p = 0, at = period * products; p < products; ++p, ++at) {
                const double share = revenue[at] / allRevenue, leaving = sold[at] / (stock[p] + made[at]);
                const auto pass = [&](std::size_t part, std::size_t expense, double added) {
                    const double held = parts[p * Parts + part] + added;
                    ofSales[expense] += held * leaving;
                    parts[p * Parts + part] = held * (1 - leaving);
                };
                for (std::size_t n = 0; n < NormsPerProduct; ++n) {
                    const std::size_t m = LargePlan::materialOf(p, n);
                    const double used = norms[at * NormsPerProduct + n] * made[at];
                    store[m] -= used;
                    storeValue[m] -= used * materialPrice[m];
                    pass(n, m, used * materialPrice[m]);
                }
                for (std::size_t o = 0; o < Overheads; ++o)
                    pass(NormsPerProduct + o, Materials + o, overheads[period * Overheads + o] * share);
                stock[p] += made[at] - sold[at];
            }
        }
        benchmark::DoNotOptimize(costOfSales.data());
        benchmark::DoNotOptimize(vat.data());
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
        Owned<TProject> plan = openVariant(file, &benchHost());
        state.PauseTiming();
        state.counters["heap_MB"] = megabytesInUse();
        plan.reset();
        state.ResumeTiming();
    }
}

void usualSize(benchmark::internal::Benchmark *run) { run->Args({500, 60})->Unit(benchmark::kMillisecond); }
void withDoubles(benchmark::internal::Benchmark *run) { run->Apply(usualSize)->Args({1000, 60})->Args({500, 120}); }

} // namespace

BENCHMARK(PlainLoop)->Apply(usualSize);

BENCHMARK_CAPTURE(FullCalculation, Production, Production)->Apply(withDoubles);
BENCHMARK_CAPTURE(EditProductPrice, Production, Production)->Apply(usualSize);
BENCHMARK_CAPTURE(EditMaterialPrice, Production, Production)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, Production, Production)->Apply(usualSize);

BENCHMARK_CAPTURE(FullCalculation, Enterprise, Enterprise)->Apply(withDoubles);
BENCHMARK_CAPTURE(EditProductPrice, Enterprise, Enterprise)->Apply(usualSize);
BENCHMARK_CAPTURE(EditMaterialPrice, Enterprise, Enterprise)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, Enterprise, Enterprise)->Apply(usualSize);

BENCHMARK_CAPTURE(FullCalculation, Workshops, Workshops)->Apply(withDoubles);
BENCHMARK_CAPTURE(EditProductPrice, Workshops, Workshops)->Apply(usualSize);
BENCHMARK_CAPTURE(EditMaterialPrice, Workshops, Workshops)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, Workshops, Workshops)->Apply(usualSize);
