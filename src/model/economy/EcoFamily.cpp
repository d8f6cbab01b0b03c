#include "EcoFamily.h"

#include "model/names/CostRows.h"

namespace {

constexpr StdRow factorRows[] = {
    {.className = "TAnlStorageItem", .id = CostRow::PositiveFactors, .listed = false},
    {.className = "TAnlStorageItem", .id = CostRow::NegativeFactors, .listed = false},
};

} // namespace

// Some rows answer to a second number. All costs of trading are overheads, and all contributions are on their wages.
TVyrItem *TEcoFamily::FindItem(ItemId id) const
{
    const auto trades = [this] { return variant()->GetEntType() == Activity::Trade; };
    if (id == CostRow::Staff.id())
        id = CostRow::Wages;
    else if (id == CostRow::Overheads.id() && trades())
        id = CostRow::TradeCosts;
    else if ((id == CostRow::Contributions.id() && trades())
        || (id == CostRow::AuxiliaryContributions.id() && !trades()))
        id = CostRow::OverheadContributions;
    return TTreeFamily::FindItem(id);
}

void TEcoFamily::Parse()
{
    for (const StdRow &row : factorRows)
        ensureRow(row);
    TTreeFamily::Parse();
}
