#pragma once

#include <compare>
#include <cstdint>
#include <optional>

// A number with four decimals, kept as a whole number of ten-thousandths.
// Money, quantities and percentages are stored this way, so their sums are exact.
class Fixed {
public:
    static constexpr int Decimals = 4;
    static constexpr std::int64_t Scale = 10000;

    constexpr Fixed() = default;
    static constexpr Fixed fromRaw(std::int64_t raw) { return Fixed(raw); }
    static constexpr Fixed whole(int number) { return Fixed(number * Scale); }

    // Rounds to the nearest ten-thousandth, ties to the even one; nothing for a value out of range.
    static std::optional<Fixed> fromReal(long double value);

    // The same from ten-thousandths; a value out of range stops at the range's end.
    static Fixed nearest(long double raw);

    constexpr std::int64_t raw() const { return m_raw; }
    constexpr bool isAtLimit() const { return m_raw == INT64_MAX || m_raw <= -INT64_MAX; } // a result that did not fit
    constexpr long double toReal() const { return static_cast<long double>(m_raw) / Scale; }

    // A sum beyond the range stops at its end: a damaged file may hold any number.
    constexpr Fixed operator+(Fixed other) const
    {
        std::int64_t sum = 0;
        return __builtin_add_overflow(m_raw, other.m_raw, &sum) ? limit(m_raw) : Fixed(sum);
    }
    constexpr Fixed operator-(Fixed other) const
    {
        std::int64_t difference = 0;
        return __builtin_sub_overflow(m_raw, other.m_raw, &difference) ? limit(m_raw) : Fixed(difference);
    }
    constexpr Fixed &operator+=(Fixed other) { return *this = *this + other; }
    constexpr auto operator<=>(const Fixed &) const = default;

    // a × b ÷ c, exact until it is rounded once. A divisor of 0 gives 0, a result out of range the range's end.
    static Fixed muldiv(Fixed a, Fixed b, Fixed c)
    {
        std::int64_t product = 0; // most amounts need no wider type; inline, a constant divisor costs no division
        if (__builtin_mul_overflow(a.m_raw, b.m_raw, &product) || c.m_raw < 0)
            return wideMuldiv(a, b, c);
        return product == 0 || c.m_raw == 0 ? Fixed() : Fixed(roundedQuotient(product, c.m_raw));
    }
    friend Fixed operator*(Fixed a, Fixed b) { return muldiv(a, b, whole(1)); }
    friend Fixed operator/(Fixed a, Fixed b) { return muldiv(a, whole(1), b); }
    Fixed times(long double factor) const { return nearest(static_cast<long double>(m_raw) * factor); }
    // The amount in a larger money unit, such as thousands.
    Fixed inUnits(long double unit) const { return nearest(static_cast<long double>(m_raw) / unit); }

private:
    constexpr explicit Fixed(std::int64_t raw) : m_raw(raw) { }
    static constexpr Fixed limit(std::int64_t sign) { return Fixed(sign < 0 ? INT64_MIN : INT64_MAX); }
    static Fixed wideMuldiv(Fixed a, Fixed b, Fixed c);

    // Ties go to the even number. The divisor is positive. No processor could foresee a branch on the remainder.
    template<class Integer> static constexpr Integer roundedQuotient(Integer dividend, Integer divisor)
    {
        const Integer quotient = dividend / divisor, rest = dividend % divisor, sign = dividend < 0 ? -1 : 1;
        const Integer passed = rest * sign, lacking = divisor - passed, odd = quotient & 1;
        return quotient + sign * Integer(passed + odd > lacking);
    }

    std::int64_t m_raw = 0;
};
