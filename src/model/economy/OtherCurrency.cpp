#include "OtherCurrency.h"

#include "base/money/Currency.h"
#include "model/objects/VyrItem.h"

void checkCurrency(TVyrItem &row, int currency)
{
    constexpr int OtherCurrency = 11445;
    row.DeleteErrorsWithId(OtherCurrency, {0, 0});
    if (currency != row.variant()->GetCurrencyID())
        row.AddError(0, OtherCurrency, row.GetName(), QString::fromUtf16(Currency::byCode(currency).shortName));
}
