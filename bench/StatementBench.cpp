#include "BenchVariants.h"

#include <benchmark/benchmark.h>

// An edit should cost next to nothing, however long the variant is: a frame on the screen lasts 16 ms.

namespace {

constexpr int Months = 120;

struct Variant {
    Variant()
    {
        project->command([&] {
            for (const TFamily *family : project->families()) {
                for (TVyrItem *row : family->rows()) {
                    for (int period = 1; period <= Months; ++period) {
                        for (const ValueColumn &column : row->rowClass().columns) { // those for comparison, too
                            if (row->CanStoreValue(period, column.code))
                                row->SetData(period, column.code, Fixed::whole(row->GetIdentNo() + period));
                        }
                    }
                }
            }
        });
    }
    Owned<TProject> project = newVariant(monthlyFact(QDate(2003, 1, 1), Months));
};

TProject &variant()
{
    static Variant v;
    return *v.project;
}

void EditPeriod(benchmark::State &state)
{
    TProject &project = variant();
    TVyrItem &row = requireRow(project, {Family::Balance, 0, 1100});
    int value = 0;
    for (auto _ : state)
        project.command([&] { row.SetData(int(state.range(0)), 0, Fixed::whole(++value)); });
}

void RecalculateEverything(benchmark::State &state)
{
    TProject &project = variant();
    for (auto _ : state) {
        project.command([&] {
            for (TFamily *family : project.families())
                project.calculator().mark(*family, 0);
        });
    }
}

} // namespace

BENCHMARK(EditPeriod)->Arg(1)->Arg(Months - 5)->Arg(Months)->Unit(benchmark::kMicrosecond);
BENCHMARK(RecalculateEverything)->Unit(benchmark::kMicrosecond);
