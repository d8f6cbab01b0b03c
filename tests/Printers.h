#pragma once

#include "base/money/Fixed.h"

#include <QString>

#include <iomanip>
#include <ostream>

// How a failed expectation shows texts and amounts. The build puts this before every test file.

inline void PrintTo(const QString &text, std::ostream *out) { *out << '"' << text.toStdString() << '"'; }
inline void PrintTo(Fixed amount, std::ostream *out)
{
    *out << std::fixed << std::setprecision(Fixed::Decimals) << amount.toReal();
}
