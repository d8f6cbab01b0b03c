#include "BudgetShares.h"

#include "LawfulFigures.h"
#include "TaxCodes.h"

#include "model/economy/CalendarPoints.h"
#include "model/names/CostRows.h"

namespace {

constexpr BudgetShares budgetSplit(int federal, int regional, int local)
{
    return {Fixed::whole(federal), Fixed::whole(regional), Fixed::whole(local)};
}

constexpr BudgetShares FederalTax = budgetSplit(100, 0, 0), RegionalTax = budgetSplit(0, 100, 0),
                       LocalTax = budgetSplit(0, 0, 100);

constexpr struct {
    ItemId tax;
    BudgetShares shares;
} usualSplits[] = {
    {TaxRow::Vat, FederalTax},
    {TaxRow::Excise, FederalTax},
    {TaxRow::ImportDuties, FederalTax},
    {TaxRow::ExportDuties, FederalTax},
    {TaxRow::PensionFund, FederalTax},
    {TaxRow::SocialFund, FederalTax},
    {TaxRow::FederalMedicalFund, FederalTax},
    {CostRow::MineralTax, FederalTax},
    {TaxRow::PropertyTax, RegionalTax},
    {CostRow::TransportTax, RegionalTax},
    {TaxRow::LandTax, LocalTax},
    {TaxRow::TerritorialMedicalFund, LocalTax},
    {TaxRow::FarmTax, budgetSplit(0, 30, 70)},
    {TaxRow::IncomeTax, budgetSplit(0, 70, 30)},
};

// The local part is that of the territorial medical fund: 2 of 26 per cent, in agriculture 1.2 of 20.
BudgetShares splitOfSocialTax(const VariantContext &variant)
{
    if (variant.GetEntType() != Activity::Agriculture)
        return {.federal = Fixed::fromRaw(92'3077), .local = Fixed::fromRaw(7'6923)};
    return variant.GetOptionE() ? FederalTax : budgetSplit(94, 0, 6);
}

} // namespace

std::optional<BudgetShares> usualBudgetShares(ItemId tax, const VariantContext &variant, int period)
{
    if (tax.ident >= FirstUserRowIdent)
        return LocalTax;
    if (tax == TaxRow::Contributions.id())
        return splitOfSocialTax(variant);
    const int year = yearOfPeriod(variant.periods(), period);
    if (const auto federal = lawfulFigure(tax, year, variant.GetEntType(), Lawful::FederalShare))
        return BudgetShares{.federal = *federal, .regional = Fixed::whole(100) - *federal};
    for (const auto &usual : usualSplits) {
        if (usual.tax == tax)
            return usual.shares;
    }
    return std::nullopt;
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
