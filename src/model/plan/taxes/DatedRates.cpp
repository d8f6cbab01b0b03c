#include "DatedRates.h"

#include "TaxRate.h"

#include "base/Activity.h"
#include "model/names/TaxRows.h"

namespace {

struct DatedRate {
    ItemId tax;
    int firstYear;
    double percent;
    unsigned activities = Activities::All;
};

constexpr DatedRate datedRates[] = {
#include "../../../../data/tax-rates.inc"
};

} // namespace

std::optional<Fixed> lawfulRate(ItemId tax, int year, int activity)
{
    const DatedRate *found = nullptr;
    for (const DatedRate &rate : datedRates) {
        if (rate.tax != tax || (rate.activities & Activities::of(activity, false)) == 0)
            continue;
        if (!found || rate.firstYear <= std::max(year, found->firstYear))
            found = &rate;
    }
    if (!found)
        return std::nullopt;
    return Fixed::fromReal(found->percent).value_or(Fixed()) * TaxRate::OnePercent;
}
