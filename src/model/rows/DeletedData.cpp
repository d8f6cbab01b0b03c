#include "DeletedData.h"

#include "VyrItem.h"

bool holdsAmounts(const TVyrItem &row)
{
    return std::ranges::any_of(row.rowClass().columns, [&row](const ValueColumn &column) {
        const auto isAmount = [](Fixed value) { return value != Fixed(); };
        return column.kind != Kind::Percent && !column.real && std::ranges::any_of(row.values(column.column), isAmount);
    });
}
