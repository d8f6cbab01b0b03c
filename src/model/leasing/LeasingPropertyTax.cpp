#include "LeasingPropertyTax.h"

#include "base/money/Percent.h"

namespace {

constexpr int QuartersInYear = 4, MonthsInQuarter = 3, December = 12;
constexpr int FirstYearOfAdvances = 2004; // chapter 30 of the Tax Code

// A period at whose end the tax falls due.
struct TaxPeriod {
    int period;
    PeriodKind kind;
    QDate lastDay;

    PeriodRange yearSoFar() const { return {period - lastDay.month() / monthsPerPeriod(kind) + 1, period}; }
    PeriodRange quarter() const { return {period - MonthsInQuarter / monthsPerPeriod(kind) + 1, period}; }
};

int lengthOf(PeriodRange periods) { return periods.to - periods.from + 1; }

// The object's mean value over the period, or a quarter of that over the quarter.
Fixed baseWithInitialValue(const LeasingSeries &series, const TaxPeriod &due)
{
    if (due.kind == PeriodKind::Year)
        return series.value(due.period, &LeasingPeriod::averageValue);
    const PeriodRange quarter = due.quarter();
    return series.sum(quarter, &LeasingPeriod::averageValue) / Fixed::whole(lengthOf(quarter) * QuartersInYear);
}

// The same from the values at the two ends, where the object counts 0 on the first day of its term.
// A plan by months knows the values on the first days of its quarters, and takes these.
Fixed baseWithoutInitialValue(const LeasingSeries &series, const TaxPeriod &due)
{
    const Fixed ends = due.kind == PeriodKind::Month
        ? series.value(due.quarter().from, &LeasingPeriod::startValue)
            + series.value(due.period + 1, &LeasingPeriod::startValue)
        : series.sum({due.period - 1, due.period}, &LeasingPeriod::endValue);
    return ends / Fixed::whole(due.kind == PeriodKind::Year ? 2 : 2 * QuartersInYear);
}

// The mean of the values on 1 January and at the end of each period since; before its term the object counts 0.
Fixed meanSinceJanuary(const LeasingSeries &series, const TaxPeriod &due)
{
    const PeriodRange year = due.yearSoFar();
    const Fixed first = series.value(std::max(year.from, series.term.from), &LeasingPeriod::startValue);
    return (first + series.sum(year, &LeasingPeriod::endValue)) / Fixed::whole(lengthOf(year) + 1);
}

// Three advances of a quarter of the rate; December settles the year, which may give money back.
Fixed advanceOrSettlement(const LeasingSeries &series, const TaxPeriod &due, Fixed base, Fixed rate)
{
    if (due.lastDay.month() != December)
        return Fixed::muldiv(base, rate, Fixed::whole(100 * QuartersInYear));
    const Fixed advances = series.sum({due.yearSoFar().from, due.period - 1}, &LeasingPeriod::propertyTax);
    return percentOf(base, rate) - advances;
}

} // namespace

void evaluateLeasingPropertyTax(LeasingSeries &series, const LeasingTerms &terms, const TDateManager &calendar)
{
    for (int period : series.term) {
        LeasingPeriod &now = series[period];
        const TaxPeriod due{period, calendar.kind(), calendar.GetDate(period).addDays(-1)};
        if (due.lastDay.month() % MonthsInQuarter != 0) {
            now.taxBase = now.propertyTax = {};
        } else if (terms.taxOnInitialValue && due.kind != PeriodKind::Year
            && due.lastDay.year() >= FirstYearOfAdvances) {
            now.taxBase = meanSinceJanuary(series, due);
            now.propertyTax = advanceOrSettlement(series, due, now.taxBase, now.propertyTaxRate);
        } else {
            now.taxBase =
                terms.taxOnInitialValue ? baseWithInitialValue(series, due) : baseWithoutInitialValue(series, due);
            now.propertyTax = percentOf(now.taxBase, now.propertyTaxRate);
        }
    }
}
