#include "OldTradeFiles.h"

#include "model/families/Family.h"
#include "model/families/RemakeRow.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/plan/taxes/TaxItems.h"

namespace {

constexpr int FullCostOfGoodsAdded = 13; // format version
constexpr ItemId formerTradeCosts[] = {{RowGroup::Overheads, 20}, {RowGroup::Overheads, 21}};

// The total of the costs of trading had the number that the full cost of the goods has now.
void makeRoomForFullCost(TFamily &costs)
{
    if (TVyrItem *total = costs.FindItem(CostRow::Total)) {
        renumberRow(*total, CostRow::TradeCosts);
        total->setParentId(CostRow::Total);
        total->AssignEcoFlags({EcoFlag::Total, EcoFlag::Computed, EcoFlag::Permanent, EcoFlag::SumOnly});
    }
    removeRows(costs, formerTradeCosts);
}

// The property and the land tax are copies of rows of the taxes, and paid there.
bool isTaxOfItsOwn(const TVyrItem &row)
{
    return row.parentId() == CostRow::Taxes.id() && row.id() != CostRow::PropertyTax.id()
        && row.id() != CostRow::LandTax.id();
}

} // namespace

void convertOldPlanOfTrade(TFamily &costs)
{
    if (costs.isFromBefore(FullCostOfGoodsAdded))
        makeRoomForFullCost(costs);
    for (TVyrItem *row : costs.rows()) {
        if (row->HasEcoFlag(EcoFlag::Staff))
            changeClass(*row, "TCostItem");
        else if (isTaxOfItsOwn(*row))
            changeClass(*row, TTaxesItem::ClassName);
    }
}
