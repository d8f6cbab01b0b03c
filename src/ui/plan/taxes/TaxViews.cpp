#include "TaxViews.h"

#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/taxes/TaxRate.h"

namespace {

// With the flag CommonUnit a rate is money for one unit of the base.
bool isPercentRate(const TVyrItem &row, const Cell &cell)
{
    return cell.code == TaxCode::Rate && row.GetValueKind(cell.code) == Kind::Coefficient;
}

} // namespace

void registerTaxViews()
{
    registerTaxesForm();
    registerContributionsForm();
    registerBudgetSplitForm();
    registerOilSectionsForm();
    registerFarmTaxForm();
    registerVatCorrectionForm();
    registerOtherActivityForms();
}

SubColumn withRatesInPercent(SubColumn column)
{
    column.convert = {.divisor = TaxRate::OnePercent};
    column.converted = isPercentRate;
    column.kindOf = [](const TVyrItem &row, const Cell &cell) {
        return isPercentRate(row, cell) ? Kind::Percent : row.GetValueKind(cell.code);
    };
    return column;
}

bool isEnteredAmount(const TVyrItem &row, const Cell &cell)
{
    return storable(row, cell) && !row.HasEcoFlag(EcoFlag::Computed);
}
