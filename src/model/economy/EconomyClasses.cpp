#include "EconomyClasses.h"

#include "AnlEcoFamily.h"
#include "ExpensesItem.h"
#include "GainItem.h"
#include "OneDataEcoItem.h"
#include "ServiceItems.h"
#include "VarExpensesItems.h"

#include "model/objects/ClassRegistry.h"

namespace {

constexpr RowClass commonRowClasses[] = {
    {"TCustomEcoItem", makeRow<TCustomEcoItem>, ecoColumns},
    {"TPlanEcoItem", makeRow<TPlanEcoItem>, ecoColumns},
    {"TOneDataEcoItem", makeRow<TOneDataEcoItem>, oneValueColumns},
    {"TGainItem", makeRow<TGainItem>, ecoColumns},
    {"TServiceGainItem", makeRow<TServiceGainItem>, serviceColumns},
    {"TMainServiceItem", makeRow<TServiceGainItem>, serviceColumns},
    {"TSimpleGainItem", makeRow<TSimpleGainItem>, oneValueColumns},
    {"TOneDataCostItem", makeRow<TOneDataCostItem>, oneValueColumns},
    {"TCostItem", makeRow<TCostItem>, ecoColumns},
    {"TExpensesItem", makeRow<TExpensesItem>, expenseColumns},
    {"TCommercialItem", makeRow<TExpensesItem>, expenseColumns},
    {"TVarExpenseItem", makeRow<TVarExpenseItem>, expenseColumns},
    {"TSumVarExpenseItem", makeRow<TSumVarExpenseItem>, expenseColumns},
    {"TSumCostItem", makeRow<TSumCostItem>, costTotalColumns},
    {"TCostPriceItem", makeRow<TSumCostItem>, costTotalColumns},
    {"TProductionCostItem", makeRow<TSumCostItem>, costTotalColumns},
};

} // namespace

void registerEconomyClasses()
{
    registerRows(commonRowClasses);
    ClassRegistry::add<TAnlEcoFamily>();
}
