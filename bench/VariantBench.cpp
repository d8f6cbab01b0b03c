#include "BenchVariants.h"
#include "LargePlan.h"

#include <benchmark/benchmark.h>

#include <QFile>
#include <QTemporaryDir>

#include <unistd.h>

namespace {

struct Variant {
    QTemporaryDir folder;
    QString name = folder.filePath(QStringLiteral("000001.var"));
    Owned<TProject> project = newVariant(monthlyPlan(120));

    Variant()
    {
        LargePlan(*project, LargePlan::Enterprise, 500);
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
        auto project = openVariant(name, &statementHost());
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
