#include "OldCostFiles.h"

#include "model/families/Family.h"
#include "model/families/RemakeRow.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"

namespace {

// Format versions
constexpr int MaterialClassesAdded = 5, VariableCostClassesAdded = 9, CostTaxClassesAdded = 11, MaterialFlagAdded = 16;

constexpr ItemId abolishedOverheads[] = {{RowGroup::Overheads, 20}, {RowGroup::Overheads, 21}};

bool isKindOfMaterials(ItemId id)
{
    return id.group == RowGroup::DirectCosts && id.ident >= CostRow::RawMaterials.ident
        && id.ident <= CostRow::Energy.ident;
}

bool isGroupOfVariableCosts(ItemId id) { return id == CostRow::DirectWages.id() || id == CostRow::OtherVariable.id(); }

void convertMaterial(TVyrItem &row)
{
    row.SetEcoFlags({EcoFlag::Material}, true);
    const bool hadNoClass = row.isFromBefore(MaterialClassesAdded);
    if (isKindOfMaterials(row.id())) {
        if (hadNoClass)
            changeClass(row, "TSumMatExpensesItem");
    } else if (hadNoClass || row.parentId() == CostRow::Energy.id()) {
        changeClass(row, "TMatResourcesItem");
    }
}

void convertVariableCost(TVyrItem &row)
{
    if (isGroupOfVariableCosts(row.id()))
        changeClass(row, "TSumVarExpenseItem", {.entry = Entry::Whole});
    else if (!row.IsStandard() && (row.parentId() == CostRow::Direct.id() || isGroupOfVariableCosts(row.parentId())))
        changeClass(row, "TVarExpenseItem");
}

void convertCostRow(TVyrItem &row)
{
    if (isKindOfMaterials(row.id()) || isKindOfMaterials(row.parentId()))
        convertMaterial(row);
    else if (row.GetGroupNo() == RowGroup::DirectCosts && row.isFromBefore(VariableCostClassesAdded))
        convertVariableCost(row);
    else if (row.parentId() == CostRow::Taxes.id() && row.isFromBefore(CostTaxClassesAdded))
        changeClass(row, "TExpensesTaxItem");
}

} // namespace

void convertOldPlanOfCosts(TFamily &costs)
{
    if (!costs.isFromBefore(MaterialFlagAdded))
        return;
    for (TVyrItem *row : costs.rows())
        convertCostRow(*row);
    if (costs.isFromBefore(CostTaxClassesAdded))
        removeRows(costs, abolishedOverheads);
}
