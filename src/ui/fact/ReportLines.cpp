#include "FactViews.h"

#include "model/names/CostRows.h"
#include "model/variant/Project.h"
#include "ui/economy/EcoTables.h"

void addReportLines(TableSpec &table, const TProject &project, std::initializer_list<RowKey> rows)
{
    for (const RowKey row : rows) {
        RowRule line = totalLine(requireRow(project, row.in(table.family)));
        line.codes = {table.columns.front().code, Cell::Name, Cell::Name}; // the report has no quantities
        table.foot.push_back(line);
    }
    // The revenue's difference has the same id as that of the costs.
    table.look = [usual = table.look](const TVyrItem &row, const Cell &cell) {
        RowLook look = usual(row, cell);
        if (row.id() == CostRow::Difference.id() && cell.code != Cell::Name)
            look.ink = CellLook::Ink::Fault;
        return look;
    };
}
