#include "BenchVariants.h"

#include "model/economy/RowEdits.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/economy/resources/NormList.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/statements/FinLocalInFamily.h"

#include <benchmark/benchmark.h>

// The books of a plant. Twice the products, or twice the months, should take little more than twice the time.

namespace {

constexpr int Materials = 100, NormsOfProduct = 10, Overheads = 50;

void fill(TVyrItem &row, int code, int value)
{
    for (int period = 1; period <= row.lastPeriod(); ++period)
        row.SetData(period, code, Fixed::whole(value + period));
}

std::vector<TVyrItem *> addRows(TVyrItem &parent, int count, const char *className, EcoSet flags)
{
    std::vector<TVyrItem *> rows;
    while (int(rows.size()) < count)
        rows.push_back(&insertRow(parent, QString::fromLatin1(className), {.flags = flags}));
    return rows;
}

void fillPlant(TProject &project, int productCount)
{
    TVyrItem &group = requireRow(project, CostRow::RawMaterials);
    group.SetInTotal(Entry::Unit);
    const auto materials =
        addRows(group, Materials, "TFactMaterialExpensesItem", {EcoFlag::Material, EcoFlag::CommonUnit});
    for (TVyrItem *material : materials) {
        fill(*material, Material::BoughtQuantity, 1000000);
        fill(*material, Material::BoughtSum, 2000);
        fill(*material, Material::UsedSum, 1000);
    }
    for (TVyrItem *cost : addRows(requireRow(project, CostRow::Overheads), Overheads, "TEcoItem", {EcoFlag::SumOnly}))
        fill(*cost, EcoCode::Sum, 500);
    std::size_t next = 0;
    for (TVyrItem *product :
        addRows(*project.GainTotalItem(), productCount, "TFactProductItem", {EcoFlag::CommonUnit})) {
        fill(*product, ProductCode::Produced, 110);
        fill(*product, EcoCode::Quantity, 100);
        fill(*product, EcoCode::Sum, 900);
        for (int count = 0; count < NormsOfProduct; ++count) {
            Norm &norm = static_cast<TExpensesItem *>(materials[next++ % Materials])->MasterList()->ensure(*product);
            for (int period = 1; period <= product->lastPeriod(); ++period)
                norm.SetValue(period, NormValue::Entered, 0.5);
        }
    }
    constexpr int CostOfSalesLine = 2120;
    auto &report = dynamic_cast<TFinLocalInFamily &>(*project.family(Family::Report));
    for (int period = 1; period <= project.periods().lastIndex(); ++period)
        report.FindFamilyItemEx(StatementGroup::Report, CostOfSalesLine, period)
            ->SetData(period, 0, Fixed::whole(150000 * period));
}

Owned<TProject> plant(const benchmark::State &state)
{
    auto project = newVariant(monthlyFact(QDate(2012, 1, 1), int(state.range(1))));
    project->setOption(Option::CalculatedMaterialStocks, true);
    project->setOption(Option::CalculatedProductStocks, true);
    project->command([&] { fillPlant(*project, int(state.range(0))); });
    return project;
}

void CalculateTheBooks(benchmark::State &state)
{
    const auto project = plant(state);
    for (auto _ : state)
        project->EvaluateAll();
}

void EditTheLastMonth(benchmark::State &state)
{
    const auto project = plant(state);
    TVyrItem &product = *project->GainTotalItem()->branches().back();
    int output = 200;
    for (auto _ : state)
        project->command([&] { product.SetData(product.lastPeriod(), ProductCode::Produced, Fixed::whole(++output)); });
}

// Stocks are typed by hand, and nobody has done so yet. After the first year all periods are empty.
void EditWithoutStocks(benchmark::State &state)
{
    constexpr int Filled = 12;
    const auto project = newVariant(monthlyFact(QDate(2012, 1, 1), int(state.range(1))));
    std::vector<TVyrItem *> products;
    project->command([&] {
        products = addRows(*project->GainTotalItem(), int(state.range(0)), "TFactProductItem", {EcoFlag::CommonUnit});
        for (TVyrItem *product : products) {
            for (int period = 1; period <= Filled; ++period)
                product->SetData(period, ProductCode::Produced, Fixed::whole(period));
        }
    });
    int output = 200;
    for (auto _ : state)
        project->command([&] { products.back()->SetData(Filled, ProductCode::Produced, Fixed::whole(++output)); });
}

} // namespace

BENCHMARK(CalculateTheBooks)
    ->ArgNames({"products", "months"})
    ->Args({250, 30})
    ->Args({500, 30})
    ->Args({250, 60})
    ->Args({500, 60})
    ->Unit(benchmark::kMillisecond);
BENCHMARK(EditTheLastMonth)->ArgNames({"products", "months"})->Args({500, 60})->Unit(benchmark::kMillisecond);
BENCHMARK(EditWithoutStocks)->ArgNames({"products", "months"})->Args({500, 60})->Unit(benchmark::kMillisecond);
