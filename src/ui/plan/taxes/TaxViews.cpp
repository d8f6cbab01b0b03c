#include "TaxViews.h"

#include "model/economy/TaxRate.h"
#include "model/plan/taxes/TaxCodes.h"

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
    column.unit = [](const TVyrItem &row, const Cell &cell) {
        return NumberText::Unit{isPercentRate(row, cell) ? TaxRate::OnePercent.raw() / Fixed::Scale : 1};
    };
    column.kind = [](const TVyrItem &row, const Cell &cell) {
        return isPercentRate(row, cell) ? Kind::Percent : ownKind(row, cell);
    };
    return column;
}

bool isEnteredAmount(const TVyrItem &row, const Cell &cell)
{
    return storable(row, cell) && !row.HasEcoFlag(EcoFlag::Computed);
}
