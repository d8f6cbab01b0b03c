#include "ItemSums.h"

#include "VyrItem.h"

#include <functional>

namespace {

constexpr int MainValue = 0; // the code under which every row answers its sum

int ratioOf(const TVyrItem &row)
{
    const VariantContext *context = row.variant();
    return context ? std::max(context->GetLookUpRatio(), 1) : 1;
}

// Rounded after each period, as a column of rounded numbers is added up.
Fixed scaledSum(const TVyrItem &row, int code, int from, int to, long double factor)
{
    Fixed sum;
    for (int period : PeriodRange{std::max(from, 0), std::min(to, row.lastPeriod())})
        sum = Fixed::nearest(
            static_cast<long double>(sum.raw()) + static_cast<long double>(row.GetData(period, code).raw()) * factor);
    return sum;
}

long double shownFactor(const TVyrItem &row)
{
    const VariantContext *context = row.variant();
    return context ? context->GetLookUpScaleFactor() : 1;
}

template<class Better> Fixed extreme(const TVyrItem &row, int code, int from, int to, int step, Better better)
{
    Fixed found = row.GetData(from, code);
    for (int period = from + step; period <= to; period += step) {
        const Fixed value = row.GetData(period, code);
        found = better(value, found) ? value : found;
    }
    return found;
}

} // namespace

Fixed GetScaledData(const TVyrItem &row, int period, int code)
{
    const Fixed value = row.GetData(period, code);
    const VariantContext *context = row.variant();
    return context && isMoney(row.GetValueKind(code)) ? value.inUnits(context->GetScaleValue()) : value;
}

Fixed GetWeightedSum(const TVyrItem &row, int code, int from, int to)
{
    return scaledSum(row, code, from, to, shownFactor(row));
}

// The shown unit is the same in all periods, so dividing by it and multiplying again leaves the plain sum.
Fixed GetWeightedSumScaled(const TVyrItem &row, int code, int from, int to) { return row.GetSum(code, from, to); }

Fixed GetWeightedSValueSum(const TVyrItem &row, int from, int to)
{
    return GetWeightedSum(row, MainValue, std::max(from, 1), to);
}

Fixed GetWeightedAverage(const TVyrItem &row, int denominator, int numerator, int from, int to)
{
    from = std::max(from, 1);
    return GetWeightedSum(row, numerator, from, to) / row.GetSum(denominator, from, to);
}

Fixed GetYearSum(const TVyrItem &row, int code, int period)
{
    return row.GetSum(code, std::max(period - ratioOf(row) + 1, 1), period);
}

Fixed GetYearWeightedSum(const TVyrItem &row, int code, int period)
{
    return GetWeightedSum(row, code, std::max(period - ratioOf(row) + 1, 1), period);
}

Fixed GetMin(const TVyrItem &row, int code, int from, int to) { return extreme(row, code, from, to, 1, std::less<>()); }
Fixed GetMax(const TVyrItem &row, int code, int from, int to)
{
    return extreme(row, code, from, to, 1, std::greater<>());
}
Fixed GetStepMin(const TVyrItem &row, int code, int from, int to)
{
    return extreme(row, code, from, to, ratioOf(row), std::less<>());
}
Fixed GetStepMax(const TVyrItem &row, int code, int from, int to)
{
    return extreme(row, code, from, to, ratioOf(row), std::greater<>());
}

Fixed GetStepAverage(const TVyrItem &row, int code, int from, int to)
{
    long double sum = 0;
    int count = 0;
    for (int period = from; period <= to; period += ratioOf(row), ++count)
        sum += static_cast<long double>(row.GetData(period, code).raw());
    return Fixed::nearest(count > 1 ? sum / count : sum);
}

bool IsZeroAt(const TVyrItem &row, int period) { return row.GetData(period, MainValue) == Fixed(); }

bool NoPeriodIsZero(const TVyrItem &row)
{
    for (int period : PeriodRange{1, row.lastPeriod()}) {
        if (IsZeroAt(row, period))
            return false;
    }
    return true;
}

std::optional<Fixed> CalcGrowthPercent(const TVyrItem &row, Fixed base, Fixed value)
{
    return CalcGrowthPercent(base, value, row.variant() ? row.variant()->GetGrowthOptions() : 0);
}

std::optional<Fixed> CalcGrowthPercent(Fixed base, Fixed value, std::uint8_t options)
{
    const Fixed hundred = Fixed::whole(100), zero;
    if (value == base)
        return zero;
    const auto allowed = [options](Growth::Option option) { return (options & option) != 0; };
    if (base > zero)
        return Fixed::muldiv(value - base, hundred, base);
    if (base == zero) {
        if (value > zero && allowed(Growth::RiseFromZero))
            return hundred;
        if (value < zero && allowed(Growth::FallFromZero))
            return zero - hundred;
        return std::nullopt;
    }
    if (value == zero)
        return allowed(Growth::RiseToZero) ? std::optional(hundred) : std::nullopt;
    if (!allowed(value > zero ? Growth::RiseFromNegative : Growth::FallFromNegative))
        return std::nullopt;
    return Fixed::muldiv(value - base, hundred, zero - base);
}

Fixed RoundFixedToDigits(int digits, Fixed value)
{
    std::int64_t step = Fixed::Scale;
    for (int digit = 0; digit < std::clamp(digits, 0, Fixed::Decimals); ++digit)
        step /= 10;
    const std::int64_t decimals = value.raw() % Fixed::Scale, rest = decimals % step, size = rest < 0 ? -rest : rest;
    std::int64_t kept = decimals / step;
    if (2 * size > step || (2 * size == step && kept % 2 != 0))
        kept += rest < 0 ? -1 : 1;
    return Fixed::fromRaw(value.raw() - decimals) + Fixed::fromRaw(kept * step);
}
