#include "model/objects/ClassRegistry.h"
#include "model/objects/DescItem.h"
#include "model/objects/TreeFamily.h"
#include "model/variant/FamilyLists.h"
#include "model/variant/VariantLife.h"

#include <benchmark/benchmark.h>

#include <QFile>
#include <QTemporaryDir>

#include <unistd.h>

namespace {

constexpr ValueColumn threeFactors[] = {{.code = 0, .column = 0}, {.code = 1, .column = 1}, {.code = 2, .column = 2}};
constexpr RowClass rows[] = {{"TBenchProduct", makeRow<TDescItem>, threeFactors}};
constexpr int Groups = 50, RowsOfGroup = 100; // with 120 months and three values each 15 MB

// Stands in the place of a family that every variant has, so that opening keeps it.
class BenchProducts final : public TTreeFamily {
public:
    BenchProducts() : TTreeFamily(20, 30) { }
    const char *className() const override { return "TServiceFamily"; }
    void Evaluate(int, int) override { }
};

struct Variant {
    QTemporaryDir folder;
    QString name = folder.filePath(QStringLiteral("000001.var"));
    Owned<TProject> project = makeOwned<TProject>();

    Variant()
    {
        registerRows(rows);
        ClassRegistry::add("TServiceFamily", [] { return Owned<TStreamable>(new BenchProducts); });
        registerModelClasses();
        project->timeType = PeriodKind::Month;
        project->fromTime = QDate(2008, 2, 1);
        project->toTime = QDate(2018, 1, 1);
        project->entType = 1;
        project->InitPeriods();
        auto &family = static_cast<TFamily &>(project->CreateObjectByClassName(QStringLiteral("TServiceFamily")));
        for (std::int16_t group = 1; group <= Groups; ++group) {
            for (std::int16_t ident = 0; ident < RowsOfGroup; ++ident) {
                TVyrItem *row = family.ensureRow({.className = "TBenchProduct",
                    .id = {group, ident},
                    .parent = {group, 0},
                    .name = u"Выручка от реализации продукции"});
                for (int period = 1; period <= row->lastPeriod(); ++period)
                    row->SetData(period, period % 3, Fixed::fromRaw(group * ident * period));
            }
        }
        project->SaveToFile(name);
    }
    static Variant &get()
    {
        static Variant variant;
        return variant;
    }
};

QByteArray read(const QString &name)
{
    QFile file(name);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

void ReadBytes(benchmark::State &state)
{
    const QString name = Variant::get().name;
    for (auto _ : state) {
        QByteArray bytes = read(name);
        benchmark::DoNotOptimize(bytes.data());
    }
}

void OpenVariant(benchmark::State &state)
{
    const QString name = Variant::get().name;
    for (auto _ : state) {
        auto project = openVariant(name);
        benchmark::DoNotOptimize(project.get());
        state.PauseTiming(); // closing it is another matter
        project.reset();
        state.ResumeTiming();
    }
}

void WriteBytes(benchmark::State &state)
{
    const QByteArray bytes = read(Variant::get().name);
    state.counters["MB"] = double(bytes.size()) / 1e6;
    for (auto _ : state) {
        QFile file(Variant::get().folder.filePath(QStringLiteral("copy")));
        benchmark::DoNotOptimize(file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size() && file.flush()
            && fdatasync(file.handle()) == 0); // as saving does
    }
}

void SaveVariant(benchmark::State &state)
{
    const QString name = Variant::get().folder.filePath(QStringLiteral("000002.var"));
    for (auto _ : state)
        Variant::get().project->SaveToFile(name);
}

} // namespace

// Opening and saving together are to stay within four times reading and writing.
BENCHMARK(ReadBytes)->Unit(benchmark::kMillisecond);
BENCHMARK(OpenVariant)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteBytes)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(SaveVariant)->Unit(benchmark::kMillisecond)->UseRealTime();
