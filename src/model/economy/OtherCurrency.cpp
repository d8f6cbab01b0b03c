#include "OtherCurrency.h"

#include "base/money/Currency.h"
#include "model/problems/ProblemTable.h"
#include "model/rows/VyrItem.h"

void checkCurrency(TVyrItem &row, int currency)
{
    row.DeleteErrorsWithId(Problem::AmountsInOtherCurrency, {0, 0});
    if (currency != row.variant()->GetCurrencyID())
        row.AddError(0, Problem::AmountsInOtherCurrency, row.GetName(),
            QString::fromUtf16(Currency::byCode(currency).shortName));
}
