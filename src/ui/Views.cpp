#include "Views.h"

#include "model/variant/ViewKinds.h"
#include "statements/BalanceForm.h"

void registerViews()
{
    RegisterViewClass<TBalanceForm>(2);
}
