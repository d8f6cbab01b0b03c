#include "model/economy/ExpensesItem.h"
#include "model/economy/MaterialCodes.h"
#include "model/economy/RowEdits.h"
#include "model/names/CostRows.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/variant/PlainHost.h"
#include "model/variant/VariantLife.h"

#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include <malloc.h>

// A large plan of production: 200 materials, 10 norms a product, 50 overheads; the arguments are the numbers of
// products and of months. Every calculation goes through all families, down to the profit. Compare it with PlainLoop,
// and each size with its double. A frame on the screen lasts 16 ms.

namespace {

constexpr std::size_t Materials = 200, NormsPerProduct = 10, Overheads = 50;

std::size_t materialOf(std::size_t product, std::size_t norm) { return (product * 7 + norm * 19) % Materials; }

PlainHost &planHost()
{
    static const GlobalInfo info = [] {
        registerModelClasses();
        GlobalInfo read;
        read.LoadFromFile(QStringLiteral(TEMPLATES "/InputGlobalInfo.MNG"));
        return read;
    }();
    static PlainHost host(info);
    return host;
}

struct LargePlan {
    explicit LargePlan(const benchmark::State &state)
    {
        const QDate start(2013, 1, 1);
        const ProjectCreateStruct wishes{.EntType = ProjectCreateStruct::Production,
            .IsFact = false,
            .PlanKind = ProjectCreateStruct::Plan,
            .TimeType = PeriodKind::Month,
            .FromTime = start.addMonths(1),
            .ToTime = start.addMonths(int(state.range(1)))};
        plan = createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes)}, wishes, &planHost());
        plan->command([&] {
            for (std::size_t i = 0; i < Materials; ++i)
                addMaterial(int(i));
            for (std::size_t i = 0; i < Overheads; ++i)
                fill(add(CostRow::Overheads, "TExpensesItem", {EcoFlag::SumOnly}), EcoCode::Sum, 10000 + int(i));
            for (std::size_t i = 0; i < std::size_t(state.range(0)); ++i)
                addProduct(i);
        });
    }

    TVyrItem &add(RowKey group, const char *className, EcoSet flags) const
    {
        return insertRow(requireRow(*plan, group), QString::fromLatin1(className),
            {.name = QStringLiteral("Статья"), .flags = flags, .vatRate = Fixed::whole(18)});
    }
    static void fill(TVyrItem &row, int code, int value)
    {
        for (int period = 1; period <= row.lastPeriod(); ++period)
            row.SetData(period, code, Fixed::whole(value + period % 7));
    }
    void addMaterial(int number)
    {
        materials.push_back(&add(CostRow::RawMaterials, "TMatResourcesItem", {EcoFlag::Material, EcoFlag::CommonUnit}));
        fill(*materials.back(), Material::OnlySupplierQuantity, 10000);
        fill(*materials.back(), Material::OnlySupplierPrice, 10 + number);
    }
    void addProduct(std::size_t number)
    {
        TVyrItem &product = *products.emplace_back(&add(RevenueRow::Total, TPlanProductItem::ClassName, {}));
        fill(product, ProductCode::Produced, 100);
        fill(product, ProductCode::OnlyCustomerQuantity, 90);
        fill(product, ProductCode::OnlyCustomerPrice, 2000 + int(number));
        for (std::size_t i = 0; i < NormsPerProduct; ++i) {
            Norm &norm = static_cast<TExpensesItem *>(materials[materialOf(number, i)])->MasterList()->ensure(product);
            for (int period = 1; period <= product.lastPeriod(); ++period)
                norm.SetValue(period, NormValue::Entered, 0.1 * double(i + 1));
        }
    }

    Owned<TProject> plan;
    std::vector<TVyrItem *> materials, products;
};

// The multiplications of that plan on bare arrays: revenue, purchases, use by norms, shares of the overheads, and each
// expense's way through the stock into the cost of sales.
void PlainLoop(benchmark::State &state)
{
    const auto products = std::size_t(state.range(0)), periods = std::size_t(state.range(1));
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
                    const std::size_t m = materialOf(p, n);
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

void FullCalculation(benchmark::State &state)
{
    const LargePlan large(state);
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
void EditProductPrice(benchmark::State &state)
{
    const LargePlan large(state);
    editPrice(state, *large.plan, *large.products.front(), ProductCode::OnlyCustomerPrice);
}

void EditMaterialPrice(benchmark::State &state)
{
    const LargePlan large(state);
    editPrice(state, *large.plan, *large.materials.front(), Material::OnlySupplierPrice);
}

double megabytesInUse()
{
    const struct mallinfo2 heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd) / (1 << 20);
}

void OpenPlan(benchmark::State &state)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(QStringLiteral("000001.var"));
    LargePlan(state).plan->SaveToFile(file);
    for (auto _ : state) {
        Owned<TProject> plan = openVariant(file, &planHost());
        state.PauseTiming();
        state.counters["MB"] = megabytesInUse();
        plan.reset();
        state.ResumeTiming();
    }
}

void usualSize(benchmark::internal::Benchmark *run) { run->Args({500, 60})->Unit(benchmark::kMillisecond); }

} // namespace

BENCHMARK(PlainLoop)->Apply(usualSize);
BENCHMARK(FullCalculation)->Apply(usualSize)->Args({1000, 60})->Args({500, 120});
BENCHMARK(EditProductPrice)->Apply(usualSize);
BENCHMARK(EditMaterialPrice)->Apply(usualSize);
BENCHMARK(OpenPlan)->Apply(usualSize);
