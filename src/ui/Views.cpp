#include "Views.h"

#include "statements/BalanceForm.h"
#include "statements/FinInputReductiveForm.h"

#include "model/variant/ViewKinds.h"

void registerViews()
{
    RegisterViewClass<TBalanceForm>(2);
    RegisterViewClass<TFinInputIncomeAndExpensesForm>(606);
    RegisterViewClass<TFinInputPropertyForm>(607);
}
