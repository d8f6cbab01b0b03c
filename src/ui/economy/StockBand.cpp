#include "EcoTables.h"

#include "base/Shell.h"
#include "model/economy/Stock.h"
#include "model/session/ViewManager.h"
#include "ui/dialogs/Losses.h"
#include "ui/views/PrimaryGridForm.h"

using namespace Qt::StringLiterals;

// The stocks below a table of quantities, and the commands that work them out.

namespace {

RowRule stockLine(const QString &caption, const std::vector<int> &codes)
{
    return {.take = Take::Current, .caption = caption, .codes = {codes.begin(), codes.end()}, .editable = never};
}

// The cursor never stands in the band; this leads there without a mouse.
ViewButton entersOpeningStock(int footLine)
{
    const auto cellOf = [footLine](const TPrimaryGridForm &form) {
        const TableModel &table = form.table();
        const GridCell below{form.current().column, table.rowCount() + footLine};
        return table.canEdit(below) ? below : GridCell{below.column - table.subColumnOf(below.column), below.row};
    };
    return {.text = u"Ввод остатка на начало периода"_s,
        .run = [cellOf](TPrimaryGridForm &form) { form.grid().edit(cellOf(form)); },
        .offered = [cellOf](const TPrimaryGridForm &form) { return form.table().canEdit(cellOf(form)); }};
}

ViewButton switchesStocks(const StockSwitch &stocks, bool isOn)
{
    const auto run = [stocks, isOn](TPrimaryGridForm &form) {
        TProject &facts = form.GetProject();
        const auto change = [&](TProject &variant) { calculateStocks(variant, stocks.option, !isOn); };
        if (runUnlessRefused(form.shell(), facts, change, {totalOfStocks(facts, stocks.option)},
                u"Введенные остатки всех периодов будут рассчитаны заново."_s))
            SendCommand(form.ViewLink(), {.id = Vm::UpdateView});
    };
    return {.text = stocks.text, .run = run, .enabled = isWritable, .pressed = isOn};
}

ViewButton recalculatesStocks(const StockSwitch &stocks, bool isOn)
{
    const auto run = [stocks](TPrimaryGridForm &form) {
        TVyrItem &row = stocks.scope ? stocks.scope(*form.currentRow()) : *form.currentRow();
        form.GetProject().command([&] { row.RecalcStocks(form.table().periodAt(form.current().column)); });
    };
    return {.text = u"Пересчет"_s,
        .hint = u"Пересчет остатков на складе"_s,
        .run = run,
        .enabled = [isOn](const TPrimaryGridForm &form) { return !isOn && isWritable(form) && form.currentRow(); }};
}

} // namespace

void addStockBand(TableSpec &table, const StockBand &band)
{
    RowRule opening = stockLine(u"Остаток на начало периода"_s, band.opening);
    opening.shift = -1;
    opening.editable = band.editable;
    opening.magnitude = true;
    table.menu << gap() << entersOpeningStock(int(table.foot.size()));
    table.foot.push_back(opening);
    table.foot.push_back(stockLine(u"Остаток на конец периода"_s, band.closing));

    if (band.enteredIn)
        table.entry.explain([band](const TVyrItem &, const Cell &cell) {
            const bool isOpening = cell.period == 0 && std::ranges::count(band.opening, cell.code) > 0;
            return isOpening ? enteredInWindow(band.enteredIn) : QString();
        });
    table.look = [look = table.look, band](const TVyrItem &row, const Cell &cell) {
        RowLook shown = look(row, cell);
        const bool isStock = cell.code != Cell::Name
            && (std::ranges::count(band.opening, cell.code) > 0 || std::ranges::count(band.closing, cell.code) > 0);
        if (isStock && row.GetData(cell.period, cell.code) < Fixed())
            shown.ink = CellLook::Ink::Fault;
        return shown;
    };
}

void exportColumnsAsLines(TableSpec &table, const ExportedBlock &block)
{
    std::vector<ExportLine> &lines = table.exported.lines;
    lines = {{u"Остаток на начало периода"_s, {block.stock}, -1, block.hasStock, 0}};
    for (const SubColumn &column : table.columns)
        lines.push_back({column.caption, {column.code}, 0, block.listed, int(lines.size())});
    if (block.closes)
        lines.push_back({u"Остаток на конец периода"_s, {block.stock}, 0, block.hasStock, int(lines.size())});
    table.exported.linesAlone = true;
}

void addStockSwitch(TableSpec &table, const TProject &project, const StockSwitch &stocks)
{
    const bool isOn = project.hasOption(stocks.option);
    table.buttons << recalculatesStocks(stocks, isOn);
    table.menu << switchesStocks(stocks, isOn);
}
