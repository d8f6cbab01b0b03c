#include "PlanMaterials.h"

#include "OwnMaterialItems.h"
#include "PlanMatResItem.h"
#include "PlanSumMatItem.h"

void registerPlanMaterials()
{
    for (const RowClass *rowClass : {&TMatResourcesItem::Class, &TMatResourcesItem::EnergyClass,
             &TSumMatExpensesItem::Class, &TOwnMaterialItem::Class, &TSumOwnMaterialItem::Class})
        registerRows({rowClass, 1});
}
