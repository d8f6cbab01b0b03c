#include "TableSpec.h"

bool always(const TVyrItem &, const Cell &) { return true; }

bool never(const TVyrItem &, const Cell &) { return false; }

bool storable(const TVyrItem &row, const Cell &cell) { return row.CanStoreValue(cell.period, cell.code); }

bool leaf(const TVyrItem &row, const Cell &) { return row.branches().empty(); }

bool living(const TVyrItem &row, const Cell &) { return !row.IsDeleted(); }

bool sumOnly(const TVyrItem &row, const Cell &) { return row.HasEcoFlag(EcoFlag::SumOnly); }

Kind ownKind(const TVyrItem &row, const Cell &cell) { return row.GetValueKind(cell.code); }

RowLook ecoLook(const TVyrItem &row, const Cell &)
{
    const bool isHeading = row.Flags() & EcoSet{EcoFlag::Total, EcoFlag::Section}.word();
    return {.name = row.GetName(), .ink = isHeading ? CellLook::Ink::Heading : CellLook::Ink::Plain, .bold = isHeading};
}
