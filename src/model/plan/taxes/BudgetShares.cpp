#include "BudgetShares.h"

#include "TaxCodes.h"
#include "Taxes.h"

#include "model/economy/CalendarPoints.h"

namespace {

// The local part is that of the territorial medical fund: 2 of 26 per cent, in agriculture 1.2 of 20.
BudgetShares splitOfSocialTax(const VariantContext &variant)
{
    if (variant.GetEntType() != Activity::Agriculture)
        return {.federal = Fixed::fromRaw(92'3077), .local = Fixed::fromRaw(7'6923)};
    const Fixed local = Fixed::whole(variant.GetOptionE() ? 0 : 6);
    return {.federal = Fixed::whole(100) - local, .local = local};
}

} // namespace

std::optional<BudgetShares> usualBudgetShares(ItemId tax, const VariantContext &variant, int period)
{
    if (tax.ident >= FirstUserRowIdent)
        return BudgetShares{.local = Fixed::whole(100)};
    if (tax == TaxRow::Contributions.id())
        return splitOfSocialTax(variant);
    const int year = yearOfPeriod(variant.periods(), period);
    if (const auto federal = lawfulFigure(tax, year, variant.GetEntType(), Lawful::FederalShare))
        return BudgetShares{.federal = *federal, .regional = Fixed::whole(100) - *federal};
    const Tax *known = findTax(tax);
    return known ? known->shares : std::nullopt;
}

BudgetShares budgetSharesOf(const TVyrItem &tax, int period)
{
    return {tax.GetData(period, TaxCode::FederalShare), tax.GetData(period, TaxCode::RegionalShare),
        tax.GetData(period, TaxCode::LocalShare)};
}

void setBudgetShares(TVyrItem &tax, int period, const BudgetShares &shares)
{
    tax.SetData(period, TaxCode::FederalShare, shares.federal);
    tax.SetData(period, TaxCode::RegionalShare, shares.regional);
    tax.SetData(period, TaxCode::LocalShare, shares.local);
}
