#include "ModelClasses.h"

#include "model/cashflow/FactInputFlowFamily.h"
#include "model/economy/EconomyClasses.h"
#include "model/fact/FactClasses.h"
#include "model/leasing/LeasingFamily.h"
#include "model/loans/LoansFamily.h"
#include "model/objects/ClassRegistry.h"
#include "model/partners/PartnersFamily.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/costs/CostPriceFamily.h"
#include "model/plan/materials/PlanMaterials.h"
#include "model/plan/products/ProductFamily.h"
#include "model/plan/profit/ProfitFamily.h"
#include "model/plan/services/ServiceFamilies.h"
#include "model/plan/taxes/TaxFamily.h"
#include "model/plan/trade/TradeFamilies.h"
#include "model/rates/RateFamily.h"
#include "model/rates/RateItems.h"
#include "model/statements/Statements.h"

// Files name the classes of their rows and families. Each room registers its own.
void registerModelClasses()
{
    registerEconomyClasses();
    registerFactClasses();
    registerCashFlow();
    registerRateItems();
    ClassRegistry::add<TServiceFamily>();
    registerStatements();
    registerTaxes();
    registerProfit();
    registerLoans();
    registerLeasing();
    registerPartners();
    registerPlanMaterials();
    registerProducts();
    registerPlanCosts();
    registerTrade();
    registerServices();
    registerAssets();
}
