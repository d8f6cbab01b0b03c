#include "Queries.h"

#include "model/economy/CalendarPoints.h"
#include "model/economy/RowSeries.h"
#include "model/names/TaxRows.h"
#include "model/rates/RateFamily.h"
#include "model/rates/RateItems.h"

namespace {

// The average of the year so far, for a whole year. Periods before the variant count with the rate of period 0.
double yearlyRefinancingRate(const TServiceFamily &rates, int period)
{
    const TDateManager &periods = rates.variant()->periods();
    const RowSeries rate(rates.FindItem(RateRow::Refinancing));
    Fixed sum;
    int count = 0;
    do {
        sum += rate[std::max(period - count, 0)];
        ++count;
    } while (!closesYear(periods.GetDate(period - count)));
    return double(sum.toReal() * periodsPerYear(periods.kind()) / count);
}

} // namespace

std::optional<Param> TServiceFamily::GetParam(int question, int, int period) const
{
    const auto rate = [&](RowKey key) { return double(RowSeries(FindItem(key))[period].toReal()); };
    switch (question) {
    case RowQuery::StepMaximum: // of the exchange rate; there is no guide of those
    case RowQuery::StepMinimum:
    case RowQuery::StepAverage:
    case Query::ExchangeRate: return Fixed();
    case Query::YearlyRefinancingRate: return yearlyRefinancingRate(*this, period);
    case Query::YearlyCurrencyRate: return rate(RateRow::CurrencyLoans) * periodsPerYear(variant()->periods().kind());
    case Query::InterestNorm: {
        const double norm = rate(RateRow::InterestNorm);
        return rate(RateRow::Refinancing) * (norm == 0 ? double(UsualInterestNorm.toReal()) : norm);
    }
    case Query::CurrencyInterestNorm: return rate(RateRow::CurrencyLoans);
    default: return std::nullopt;
    }
}

std::optional<Param> TInflationItem::GetParam(int question, int period, int code) const
{
    constexpr int IndexOverPeriods = 210, RiseOverPeriods = 2108, SinceBase = 400;
    switch (question) {
    case RowQuery::Name:
        if (code == SinceBase)
            return period != 0 ? QStringLiteral("Базисная инфляция") : QStringLiteral("Инфляция за период");
        break;
    case IndexOverPeriods: return indexSince(period, code);
    case RiseOverPeriods: return period == code ? GetRate(period) : Product(period, code);
    case RowQuery::StepMaximum:
    case RowQuery::StepMinimum:
    case RowQuery::StepAverage: // as per cent
        return (std::get<Fixed>(*TOneDataItem::GetParam(question, period, RowQuery::Sum)) - Fixed::whole(1))
            * Fixed::whole(100);
    }
    return TOneDataItem::GetParam(question, period, code);
}
