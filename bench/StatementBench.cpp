#include "model/variant/PlainHost.h"
#include "model/variant/VariantLife.h"

#include <benchmark/benchmark.h>

// An edit should cost next to nothing, however long the variant is: a frame on the screen lasts 16 ms.

namespace {

constexpr int Months = 120;

struct Variant {
    Variant()
    {
        registerModelClasses();
        info.LoadFromFile(QStringLiteral(TEMPLATES "/InputGlobalInfo.MNG"));
        const ProjectCreateStruct wishes = {.EntType = ProjectCreateStruct::Production,
            .IsFact = true,
            .TimeType = PeriodKind::Month,
            .FromTime = QDate(2003, 2, 1),
            .ToTime = QDate(2013, 1, 1)};
        project = createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes)}, wishes, &host);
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
    GlobalInfo info;
    PlainHost host{info};
    Owned<TProject> project;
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
