#include "VatRates.h"

#include "model/economy/CustomEcoItem.h"
#include "model/economy/GeneralVatRate.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"

namespace {

const TFamily *familyWithRates(const TVyrItem &tax)
{
    const VariantContext &plan = *tax.variant();
    const TVyrItem *total =
        tax.id() == TaxRow::VatOnSales.id() ? plan.GainTotalItem() : plan.findRow(CostRow::Materials);
    return total ? total->GetFamily() : nullptr;
}

} // namespace

bool isGeneralVatRate(const TVyrItem &tax)
{
    return tax.id() == TaxRow::VatOnSales.id() || tax.id() == TaxRow::VatOnResources.id();
}

bool takesVatRate(const TVyrItem &tax)
{
    return tax.id() != TaxRow::VatOnResources.id() || tax.variant()->GetEntType() != Activity::Trade;
}

void passVatRateOn(const TVyrItem &tax, Fixed before)
{
    const Fixed now = generalVatRate(tax, tax.id().in(Family::Taxes));
    const TFamily *const family = now == before ? nullptr : familyWithRates(tax);
    for (TVyrItem *row : family ? family->keptRows() : std::vector<TVyrItem *>()) {
        if (auto *taxed = dynamic_cast<TCustomEcoItem *>(row))
            taxed->followVatRate(before, now);
    }
}
