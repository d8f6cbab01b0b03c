#pragma once

#include <QString>

#include <optional>

// Numbers of any size as users read and type them; NumberText is its twin for stored amounts.
namespace RealText {

enum class Style { General, Exponent, Fixed, Number, Currency }; // Number and Currency group the thousands

QString shown(long double value, Style style, int decimals); // General: all decimals there are
QString edited(long double value);                           // the same without grouping

// What of a text belongs to a number: "(1 234,50)" is "-1234,50", "1,2,3" is "1,2".
QString normalized(QStringView text);
std::optional<long double> parse(QStringView text); // after normalizing it; nothing for an empty one

} // namespace RealText
