#include "TypedPeriods.h"

#include "Agreement.h"

void TypedPeriods::copyTo(TypedPeriods &copy, const TDateManager &own, const TDateManager &other) const
{
    for (int period = 1; period <= other.lastIndex(); ++period) {
        const PeriodRange same{
            periodOfDate(own, other.GetDate(period - 1).addDays(1)), periodOfDate(own, other.GetDate(period))};
        if (std::ranges::any_of(m_periods, [same](const auto &typed) { return same.contains(typed.first); }))
            copy.m_periods[period] = Settled;
    }
}

Fixed TypedPeriods::asValue() const
{
    std::int64_t bits = 0;
    for (const auto &[period, state] : m_periods)
        bits |= period <= MostBits ? std::int64_t(1) << (period - 1) : 0;
    return Fixed::fromRaw(bits);
}

void TypedPeriods::read(Fixed value, PeriodRange periods)
{
    for (int period : periods) {
        const bool isMarked = period <= MostBits && (value.raw() >> (period - 1) & 1) != 0;
        m_periods[period] = isMarked ? Settled : Read;
    }
}
