#include "tests/documents/SampleDocument.h"

#include "documents/writers/DocxFile.h"
#include "documents/writers/HtmlPage.h"
#include "documents/writers/RtfFile.h"

#include <benchmark/benchmark.h>
#include <xlsxwriter.h>

#include <QTemporaryDir>

#include <malloc.h>

namespace {

constexpr int Columns = 60;

Ref<TRTFExport> filled(int rows)
{
    const Ref<TRTFExport> document = emptyDocument();
    const Ref<IRTFTable> table = document->AddSection()->AddTable();
    table->SetPeriods(Columns - 1);
    table->SetHeaderRows(1);
    table->SetBodyRows(rows - 1);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < Columns; ++column)
            table->GetCell(row, column)->AddText(QString::number(row * 1000 + column));
    }
    return document;
}

void countCells(benchmark::State &state)
{
    state.counters["cells"] =
        benchmark::Counter(double(state.range(0)) * Columns, benchmark::Counter::kIsIterationInvariantRate);
}

void Fill(benchmark::State &state)
{
    const std::size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    const Ref<TRTFExport> kept = filled(int(state.range(0)));
    state.counters["bytes/cell"] =
        double(mallinfo2().uordblks + mallinfo2().hblkhd - before) / double(state.range(0) * Columns);
    for (auto _ : state)
        benchmark::DoNotOptimize(filled(int(state.range(0))));
    countCells(state);
}

template<class Write> void write(benchmark::State &state, Write writer)
{
    qsizetype size = 0;
    for (auto _ : state) {
        const Ref<TRTFExport> document = filled(int(state.range(0))); // the yardstick fills its sheet, too
        size = 0;
        writer(*document, [&](const QByteArray &bytes) { size += bytes.size(); });
    }
    state.counters["file"] = double(size);
    countCells(state);
}

void Docx(benchmark::State &state)
{
    write(state, [](const IRTFExport &document, const Sink &sink) {
        ExportProgress none;
        writeDocx(document, none, sink);
    });
}

void Rtf(benchmark::State &state)
{
    write(state, [](const IRTFExport &document, const Sink &sink) {
        ExportProgress none;
        writeRtf(document, {}, none, sink);
    });
}

void Html(benchmark::State &state) { write(state, writeHtml); }

// The yardstick: the same texts, written to a sheet by the library that spreadsheets are exported with.
void Xlsx(benchmark::State &state)
{
    const QTemporaryDir folder;
    const QByteArray file = folder.filePath(QStringLiteral("sheet.xlsx")).toLocal8Bit();
    for (auto _ : state) {
        lxw_workbook *book = workbook_new(file.constData());
        lxw_worksheet *sheet = workbook_add_worksheet(book, nullptr);
        for (int row = 0; row < state.range(0); ++row) {
            for (int column = 0; column < Columns; ++column)
                worksheet_write_string(sheet, lxw_row_t(row), lxw_col_t(column),
                    QByteArray::number(row * 1000 + column).constData(), nullptr);
        }
        workbook_close(book);
    }
    countCells(state);
}

} // namespace

BENCHMARK(Fill)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(Docx)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(Rtf)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(Html)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(Xlsx)->Arg(500)->Arg(5000)->Unit(benchmark::kMillisecond);
