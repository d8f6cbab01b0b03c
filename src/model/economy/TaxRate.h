#pragma once

#include "base/money/Fixed.h"

#include <QDate>

// A tax row keeps its rate as a thousand times the percentage: 20 % is 20000.
namespace TaxRate {

inline constexpr Fixed Whole = Fixed::whole(100'000); // 100 %
inline constexpr Fixed OnePercent = Fixed::whole(1000);

inline Fixed taxOn(Fixed base, Fixed rate) { return Fixed::muldiv(base, rate, Whole); }

} // namespace TaxRate

// In 2010 insurance contributions to four funds, with a yearly ceiling for each person, replaced the social tax.
inline bool hasFundContributions(QDate periodEnd) { return periodEnd > QDate(2010, 1, 1); }
