#include "base/text/Cp1251.h"
#include "model/import/FedHead.h"
#include "model/import/FedImport.h"
#include "tests/model/StatementHost.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

// A year of a plant's months, from the bytes of its file to the evaluated variant. Time and memory for one product
// should stay the same however many there are.

using namespace Qt::StringLiterals;

namespace {

constexpr int Months = 12, Materials = 100, NormsOfProduct = 5;

QString section(const QString &name, int count, const QString &line)
{
    QString text = u"[%1]\n"_s.arg(name);
    for (int code = 0; code < count; ++code)
        text += line.arg(code) + u'\n';
    return text;
}

// With `sold` above the output every product is short of stock, which is a problem for each.
QByteArray plantFile(int products, int sold)
{
    QString block = u"[Отчет]\n2120;9000000\n"_s + section(u"Продукция"_s, products, u"%1;Изделие %1"_s)
        + section(u"Материальные ресурсы"_s, Materials, u"%1;Материал %1;1"_s)
        + section(u"Производство"_s, products, u"%1;110"_s)
        + section(u"Реализация"_s, products, u"%1;1 900,50;"_s + QString::number(sold))
        + section(u"Приобретение"_s, Materials, u"%1;2000;1000000"_s) + section(u"Ресурсы"_s, Materials, u"%1;1000"_s)
        + u"[Нормативы]\n"_s;
    for (int norm = 0; norm < products * NormsOfProduct; ++norm)
        block += u"%1;%2;0,5\n"_s.arg(norm / NormsOfProduct).arg(norm % Materials);
    QString text = u"[Версия]\n2.2\n[Предприятие]\nЗавод\n1;2;3\nруб.\n1\n"_s;
    for (int month = 1; month <= Months; ++month)
        text += u"[Период]\n1.%1.2012\n%2.%1.2012\n"_s.arg(month).arg(QDate(2012, month, 1).daysInMonth()) + block;
    return Cp1251::encode(text).value();
}

double heapBytes()
{
    const struct mallinfo2 heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd);
}

void ImportAYear(benchmark::State &state)
{
    const int products = int(state.range(0));
    const QByteArray bytes = plantFile(products, int(state.range(1)));
    statementHost();
    for (auto _ : state) {
        const double before = heapBytes();
        TFEDFile file(bytes);
        const ProjectCreateStruct wishes = ReadFEDHead(file);
        const auto fill = [&file](TProject &made) { fillFromFedFile(made, file); };
        const auto project =
            createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes), fill}, wishes, &statementHost());
        if (file.protocol.ErrorCount() > 0)
            state.SkipWithError("the file has faults");
        state.counters["bytes/product"] = (heapBytes() - before) / products;
    }
    state.counters["time/product"] =
        benchmark::Counter(products, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

} // namespace

BENCHMARK(ImportAYear)
    ->ArgNames({"products", "sold"})
    ->ArgsProduct({{500, 1500, 5000}, {100, 120}})
    ->Unit(benchmark::kMillisecond);
