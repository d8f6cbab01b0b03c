#include "EconomyClasses.h"

#include "AnlEcoFamily.h"
#include "OneDataEcoItem.h"

#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/expenses/VarExpensesItems.h"
#include "model/economy/revenue/GainItem.h"
#include "model/economy/revenue/ServiceItems.h"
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
