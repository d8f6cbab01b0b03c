#include "LawfulRates.h"

#include "TaxCodes.h"
#include "Taxes.h"

#include "model/economy/CalendarPoints.h"
#include "model/economy/TaxRate.h"

namespace {

bool isVat(const TVyrItem &tax) { return tax.HasEcoFlag(EcoFlag::Vat) || tax.id() == TaxRow::Vat.id(); }

} // namespace

// A plan has one rate of VAT, that of its start, for all its periods and at first for all VAT rows.
std::optional<Fixed> lawfulRate(const TVyrItem &tax, int period)
{
    const VariantContext &plan = *tax.variant();
    const std::optional<Fixed> rate = lawfulFigure(isVat(tax) ? TaxRow::Vat.id() : tax.id(),
        yearOfPeriod(plan.periods(), isVat(tax) ? 1 : period), plan.GetEntType());
    if (!rate || tax.HasEcoFlag(EcoFlag::CommonUnit)) // money for one unit
        return rate;
    return *rate * TaxRate::OnePercent;
}

void fillLawfulRates(TVyrItem &tax)
{
    const UpdateLock lock(tax);
    for (int period = 1; period <= tax.lastPeriod(); ++period) {
        if (const auto rate = lawfulRate(tax, period))
            tax.SetData(period, TaxCode::Rate, *rate);
    }
}

std::optional<Fixed> lawfulAmount(const TVyrItem &row, int period)
{
    const VariantContext &plan = *row.variant();
    return lawfulFigure(row.id(), yearOfPeriod(plan.periods(), period), plan.GetEntType());
}

bool hasLawfulAmount(const TVyrItem &row)
{
    for (int period : PeriodRange{1, row.lastPeriod()}) {
        if (row.GetData(period, 0) == lawfulAmount(row, period))
            return true;
    }
    return false;
}

void continueOverAddedPeriods(const TVyrItem &source, TVyrItem &target, int code, LawfulValue lawful, QDate earliest)
{
    const TDateManager &known = source.variant()->periods(), &periods = target.variant()->periods();
    for (int period = 1; period <= target.lastPeriod(); ++period) {
        const QDate end = periods.GetDate(period);
        if (end < earliest || known.IndexOf(end).value_or(0) > 0)
            continue;
        const int nearest = known.GetPeriodIndex(std::clamp(end, known.GetMinDate(), known.GetMaxDate())).value_or(1);
        const Fixed value = source.GetData(nearest, code);
        const bool isLawful = lawful && lawful(source, nearest) == value;
        target.SetData(period, code, isLawful ? lawful(target, period).value_or(value) : value);
    }
}

void continueRates(const TVyrItem &source, TVyrItem &target)
{
    continueOverAddedPeriods(source, target, TaxCode::Rate, isVat(source) ? nullptr : lawfulRate);
}
