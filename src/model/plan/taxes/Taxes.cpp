#include "Taxes.h"

#include "model/names/CostRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"

namespace {

struct DatedFigure {
    ItemId row;
    int firstYear;
    double value;
    unsigned activities = Activities::All;
    Lawful figure = Lawful::Amount;
};

constexpr auto NotSplit = std::nullopt, PaidAtOnce = std::nullopt;

#include "../../../../data/taxes.inc"

} // namespace

std::span<const Tax> allTaxes() { return taxes; }

const Tax *findTax(ItemId row)
{
    const auto found = std::ranges::find(taxes, row, [](const Tax &tax) { return tax.row.id(); });
    return found == std::end(taxes) ? nullptr : found;
}

int placeInCosts(ItemId tax)
{
    constexpr int BehindAllTaxes = 10000;
    return BehindAllTaxes + int(findTax(tax) - std::begin(taxes));
}

bool Tax::isCost() const { return row.family == Family::Costs; }

EcoSet Tax::allFlags() const
{
    return flags.with(isCost() ? EcoSet{EcoFlag::Leaf, EcoFlag::Tax, EcoFlag::OutsideVatBase} : EcoSet{EcoFlag::Tax});
}

bool Tax::isPaidBy(const VariantContext &plan) const
{
    return (activities & Activities::of(plan.GetEntType(), false)) != 0
        && !flags.has(plan.GetOptionE() ? EcoFlag::GeneralTax : EcoFlag::AgriculturalTax);
}

std::optional<Fixed> lawfulFigure(ItemId row, int year, int activity, Lawful figure)
{
    const DatedFigure *found = nullptr;
    for (const DatedFigure &each : law) {
        if (each.row != row || each.figure != figure || (each.activities & Activities::of(activity, false)) == 0)
            continue;
        const bool isLater = !found || each.firstYear >= found->firstYear;
        if (isLater && (!found || each.firstYear <= std::max(year, found->firstYear)))
            found = &each;
    }
    return found ? Fixed::fromReal(found->value) : std::nullopt;
}

bool areMovablesTaxed(int year)
{
    return lawfulFigure(TaxRow::PropertyTax, year, Activity::Production, Lawful::TaxedMovables) != Fixed();
}
