#include "FactClasses.h"

#include "FactCostFamilies.h"
#include "FactGainFamily.h"
#include "FactGoodsItem.h"
#include "FactMaterialItems.h"
#include "FactProductItems.h"
#include "FactProfitFamilies.h"

#include "model/economy/OneDataEcoItem.h"
#include "model/economy/revenue/ServiceItems.h"
#include "model/objects/ClassRegistry.h"

namespace {

constexpr ValueColumn coefficientColumns[] = {
    {.code = EcoCode::Sum, .column = 0, .kind = Kind::Coefficient, .entered = false, .real = true}};
constexpr auto materialRowColumns = withExpenseTable(factMaterialColumns);
constexpr auto materialTotalRowColumns = withExpenseTable(factMaterialTotalColumns);

int storedOfMaterial(int version)
{
    constexpr int PurchasesAdded = 5;
    return (version < PurchasesAdded ? int(EcoColumn::Price) : int(FactMaterialColumn::SoldPrice)) + 1;
}

constexpr RowClass factRowClasses[] = {
    {"TEcoItem", makeRow<TEcoItem>, ecoColumns},
    {"TFactExpensesItem", makeRow<TEcoItem>, ecoColumns},
    {"TFactImportItem", makeRow<TEcoItem>, oneValueColumns},
    {"TFactDifferenceItem", makeRow<TFactDifferenceItem>, oneValueColumns},
    {"TFactCostToCostItem", makeRow<TFactCostToCostItem>, coefficientColumns},
    {"TFactOneDataCostItem", makeRow<InNewRoubles<TOneDataCostItem>>, oneValueColumns},
    {"TFactSumVarExpenseItem", makeRow<TFactSumVarExpenseItem>, ecoColumns},
    {"TFactVarExpenseItem", makeRow<TFactVarExpenseItem>, expenseColumns},
    {"TFactMaterialExpensesItem", makeRow<TFactMaterialExpensesItem>, materialRowColumns, storedOfMaterial},
    {"TFactSumMatExpensesItem", makeRow<TFactSumMatExpensesItem>, materialTotalRowColumns},
    {"TFactGainItem", makeRow<TFactGainItem>, productColumns},
    {"TFactProductItem", makeRow<TFactProductItem>, costedProductColumns},
    {"TFactMainServiceItem", makeRow<InNewRoubles<TServiceGainItem>>, serviceColumns},
    {"TFactServiceItem", makeRow<InNewRoubles<TServiceGainItem>>, serviceColumns},
    {"TFactSimpleGainItem", makeRow<InNewRoubles<TSimpleGainItem>>, oneValueColumns},
    {"TFactGoodsItem", makeRow<TFactGoodsItem>, factGoodsColumns},
};

} // namespace

void registerFactClasses()
{
    registerRows(factRowClasses);
    ClassRegistry::add<TFactGainFamily>();
    ClassRegistry::add<TFactGoodsFamily>();
    ClassRegistry::add<TFactExpensesFamily>();
    ClassRegistry::add<TFactEcoFamily>();
    ClassRegistry::add<TFactTradeFamily>();
    ClassRegistry::add<TFactProfitFamily>();
    ClassRegistry::add<TUseProfitFamily>();
}
