#include "Views.h"

#include "loans/LoanViews.h"
#include "problems/ProblemsForm.h"
#include "statements/BalanceForm.h"
#include "statements/FinInputReductiveForm.h"

#include "model/session/ViewKinds.h"

void registerViews()
{
    RegisterViewClass<TfmProblems>(View::Problems);
    RegisterViewClass<TBalanceForm>(View::Balance);
    RegisterViewClass<TFinInputIncomeAndExpensesForm>(View::IncomeAndExpenses);
    RegisterViewClass<TFinInputPropertyForm>(View::Property);
    registerLoanViews();
}
