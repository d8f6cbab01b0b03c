#include "LawfulFigures.h"

#include "base/Activity.h"
#include "model/names/TaxRows.h"

namespace {

struct DatedFigure {
    ItemId row;
    int firstYear;
    double value;
    unsigned activities = Activities::All;
    Lawful figure = Lawful::Amount;
};

constexpr DatedFigure datedFigures[] = {
#include "../../../../data/law.inc"
};

} // namespace

std::optional<Fixed> lawfulFigure(ItemId row, int year, int activity, Lawful figure)
{
    const DatedFigure *found = nullptr;
    for (const DatedFigure &each : datedFigures) {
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
