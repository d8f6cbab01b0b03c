#include "ViewClasses.h"

#include "cashflow/CashFlowViews.h"
#include "fact/FactViews.h"
#include "loans/LoanViews.h"
#include "materials/MaterialsForm.h"
#include "partners/PartnerViews.h"
#include "plan/assets/AssetViews.h"
#include "plan/costs/PlannedCosts.h"
#include "plan/materials/PlanMaterialForms.h"
#include "plan/products/ProductForms.h"
#include "plan/services/ServiceForms.h"
#include "plan/taxes/TaxViews.h"
#include "plan/trade/TradeForms.h"
#include "problems/ProblemsForm.h"
#include "statements/BalanceForm.h"
#include "statements/BalancePlanView.h"
#include "statements/FinInputDopView.h"
#include "statements/FinInputReductiveForm.h"
#include "statements/ReportAddView.h"
#include "statements/ReportView.h"
#include "statements/StocksView.h"

#include "model/session/ViewKinds.h"

void registerViews()
{
    registerPartnerViews();
    registerProductViews();
    registerPlanCostViews();
    registerFactRevenueViews();
    registerFactCostViews();
    registerAssetViews();
    RegisterViewClass<TfmProblems>(View::Problems);
    RegisterViewClass<TBalanceForm>(View::Balance);
    RegisterViewClass<TReportForm>(View::Report);
    RegisterViewClass<TReportAddForm>(View::ReportAddition);
    RegisterViewClass<TStocksForm>(View::Shares);
    RegisterViewClass<TBalanceDopForm>(View::BalanceAdditions);
    RegisterViewClass<TReportDopForm>(View::ReportAdditions);
    registerCashFlowViews();
    RegisterViewClass<TBalancePlanForm>(View::Forecast);
    RegisterViewClass<TFinInputIncomeAndExpensesForm>(View::IncomeAndExpenses);
    RegisterViewClass<TFinInputPropertyForm>(View::Property);
    registerLoanViews();
    registerMaterialViews();
    registerPlanMaterialViews();
    registerTradeViews();
    registerServiceViews();
    registerTaxViews();
}
