#include "BenchVariants.h"
#include "LargePlan.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/plan/assets/AssetCodes.h"

#include <benchmark/benchmark.h>

#include <QFileInfo>
#include <QTemporaryDir>

#include <malloc.h>

// Large plans of production; the arguments are the numbers of products and of months. Every calculation goes through
// all families, down to the forecast balance. Compare each size with its double. A frame on the screen lasts 16 ms.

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

// It changes the depreciation and the property tax of all later periods, which the products bear.
void EditAsset(benchmark::State &state, Scope scope)
{
    const MeasuredPlan large(state, scope);
    int cost = 0;
    for (auto _ : state)
        large.plan->command(
            [&] { large.rows.firstAsset().SetData(0, AssetCode::Cost, Fixed::whole(500'000 + ++cost % 100)); });
}

void EditWithProblems(benchmark::State &state)
{
    const MeasuredPlan large(state, Unfinished);
    editPrice(state, *large.plan, large.rows.lastProduct(), ProductCode::OnlyCustomerPrice);
    state.counters["problems"] = double(large.plan->family(Family::Costs)->errors.GetCount());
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
BENCHMARK_CAPTURE(EditAsset, Enterprise, Enterprise)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, Enterprise, Enterprise)->Apply(usualSize);

BENCHMARK_CAPTURE(FullCalculation, Workshops, Workshops)->Apply(withDoubles);
BENCHMARK_CAPTURE(EditProductPrice, Workshops, Workshops)->Apply(usualSize);
BENCHMARK_CAPTURE(EditMaterialPrice, Workshops, Workshops)->Apply(usualSize);
BENCHMARK_CAPTURE(EditAsset, Workshops, Workshops)->Apply(usualSize);
BENCHMARK_CAPTURE(OpenPlan, Workshops, Workshops)->Apply(usualSize);

BENCHMARK(EditWithProblems)->Args({80, 60})->Args({320, 60})->Unit(benchmark::kMillisecond);
