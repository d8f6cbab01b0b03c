#include "FactViews.h"

#include "model/variant/Project.h"
#include "ui/economy/EcoTables.h"

void addReportLines(TableSpec &table, const TProject &project, std::initializer_list<RowKey> rows)
{
    for (const RowKey row : rows) {
        RowRule line = totalLine(requireRow(project, row.in(table.family)));
        line.codes = {table.columns.front().code, Cell::Name, Cell::Name}; // the report has no quantities
        table.foot.push_back(line);
    }
}
