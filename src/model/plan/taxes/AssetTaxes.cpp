#include "AssetTaxes.h"

#include "model/economy/CalendarPoints.h"
#include "model/economy/TaxRate.h"

namespace {

constexpr int QuartersPerYear = 4;

// The tax on one of so many equal parts of the base.
Fixed taxOnPart(Fixed base, Fixed rate, int parts)
{
    return Fixed::muldiv(base, rate, TaxRate::Whole * Fixed::whole(parts));
}

class RunningAverage {
public:
    explicit RunningAverage(Fixed first) : m_sum(first) { }

    void add(Fixed value)
    {
        m_sum += value;
        ++m_count;
    }
    Fixed value() const { return m_sum / Fixed::whole(m_count); }

private:
    Fixed m_sum;
    int m_count = 1;
};

struct YearSoFar {
    RunningAverage average;
    Fixed advances = {};
};

// Of the time before the plan only two values are known; those between them are taken to lie on a straight line.
YearSoFar yearBeforeStart(const TDateManager &periods, const PropertyTaxInput &input)
{
    const int count = periodsBeforeStart(periods);
    const Fixed atStart = input.valuesInNextYear[0];
    const Fixed first = count > 0 ? input.valueOnFirstOfJanuary : atStart;
    const Fixed change = atStart - first;
    YearSoFar year{RunningAverage(first)};
    for (int passed = 1; passed <= count; ++passed) {
        year.average.add(first + Fixed::muldiv(change, Fixed::whole(passed), Fixed::whole(count)));
        if (closesQuarter(periods.GetDate(passed - count)))
            year.advances += taxOnPart(std::max(year.average.value(), Fixed()), input.rates[1], QuartersPerYear);
    }
    return year;
}

} // namespace

std::vector<PropertyTaxPeriod> propertyTax(const TDateManager &periods, const PropertyTaxInput &input)
{
    std::vector<PropertyTaxPeriod> result(input.residualValues.size());
    if (result.size() < 2)
        return result;
    YearSoFar year = yearBeforeStart(periods, input);
    result[0].tax = year.advances;
    for (std::size_t period = 1; period < result.size(); ++period) {
        const QDate end = periods.GetDate(int(period));
        year.average.add(input.residualValues[period]);
        if (!closesQuarter(end))
            continue;
        auto &[base, tax] = result[period];
        base = std::max(year.average.value(), Fixed());
        if (closesYear(end)) {
            tax = std::max(TaxRate::taxOn(base, input.rates[period]) - year.advances, Fixed());
            year = {RunningAverage(input.valuesInNextYear[period])};
        } else {
            tax = taxOnPart(base, input.rates[period], QuartersPerYear);
            year.advances += tax;
        }
    }
    return result;
}

std::vector<Fixed> landTax(const TDateManager &periods, const LandTaxInput &input)
{
    std::vector<Fixed> tax(input.cadastralValues.size());
    if (tax.size() < 2)
        return tax;
    const int perYear = periodsPerYear(periods.kind());
    const int monthsOfQuarterBeforeStart = (periods.GetDate(0).month() - 1) % 3;

    // Each period of ownership adds the value once, so a year's sum is to be divided by the periods of a year.
    Fixed ofQuarter =
        input.ownedBeforeStart ? input.cadastralValues[1] * Fixed::whole(monthsOfQuarterBeforeStart) : Fixed();
    Fixed ofYear = ofQuarter;
    Fixed advances;
    for (std::size_t period = 1; period < tax.size(); ++period) {
        const QDate end = periods.GetDate(int(period));
        ofQuarter += input.cadastralValues[period];
        ofYear += input.cadastralValues[period];
        if (closesYear(end)) {
            tax[period] = std::max(taxOnPart(ofYear, input.rates[period], perYear) - advances, Fixed());
            ofQuarter = ofYear = advances = Fixed();
        } else if (closesQuarter(end)) {
            tax[period] = taxOnPart(ofQuarter, input.rates[period], perYear);
            advances += tax[period];
            ofQuarter = Fixed();
        }
    }
    return tax;
}
