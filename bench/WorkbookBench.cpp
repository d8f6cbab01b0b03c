#include "printout/ToWorkbook.h"

#include <benchmark/benchmark.h>
#include <xlsxwriter.h>

#include <QTemporaryDir>

#include <chrono>

using namespace Qt::StringLiterals;

namespace {

constexpr int Rows = 5000, Periods = 60;

Fixed amount(int row, int period) { return Fixed::fromRaw(std::int64_t(row) * 123'456'789 + period * 1013); }

Printout largeTable()
{
    PrintTable table{.fixed = {{u"Статья"_s}}, .columns = {{}}, .periods = {}};
    for (int period = 0; period < Periods; ++period)
        table.periods += u"Период %1"_s.arg(period);
    for (int row = 0; row < Rows; ++row) {
        PrintRow &line = table.rows.emplace_back(PrintRow{.cells = {{.text = u"Статья %1"_s.arg(row)}}});
        for (int period = 0; period < Periods; ++period)
            line.cells.push_back({.value = amount(row, period), .kind = ValueKind::Money});
    }
    return {.title = u"Таблица"_s, .tables = {table}};
}

// The yardstick: the same cells, handed to the library and nothing else.
void libraryAlone(const QString &file)
{
    lxw_workbook *book = workbook_new(file.toLocal8Bit().constData());
    lxw_worksheet *sheet = workbook_add_worksheet(book, nullptr);
    lxw_format *money = workbook_add_format(book);
    format_set_num_format(money, "#,##0.00");
    for (int row = 0; row < Rows; ++row) {
        worksheet_write_string(sheet, lxw_row_t(row), 0, u"Статья %1"_s.arg(row).toUtf8().constData(), nullptr);
        for (int period = 0; period < Periods; ++period)
            worksheet_write_number(
                sheet, lxw_row_t(row), lxw_col_t(period + 1), double(amount(row, period).toReal()), money);
    }
    workbook_close(book);
}

template<class Work> double secondsOf(Work work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void Workbook(benchmark::State &state)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(u"table.xlsx"_s);
    double ours = 0, yardstick = 0;
    for (auto _ : state) {
        ours += secondsOf([&] { ExportToWorkbook(file, std::vector{largeTable()}, {}); });
        yardstick += secondsOf([&] { libraryAlone(file); });
    }
    state.counters["times the library alone"] = ours / yardstick;
}

} // namespace

BENCHMARK(Workbook)->Iterations(3)->Unit(benchmark::kMillisecond);
