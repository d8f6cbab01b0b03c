#pragma once

#include "base/money/Fixed.h"

#include <cstdint>
#include <optional>

class TVyrItem;

// Sums, averages and extremes of a row over several periods. Ranges are clipped to the variant's periods, except for
// the extremes. A displayed period spans as many periods as the display settings say.

Fixed GetScaledData(const TVyrItem &row, int period, int code); // money in the variant's unit: thousands, say
Fixed GetWeightedSum(const TVyrItem &row, int code, int from, int to); // in the unit that windows show
Fixed GetWeightedSumScaled(const TVyrItem &row, int code, int from, int to); // the same in whole units again
Fixed GetWeightedSValueSum(const TVyrItem &row, int from, int to); // of its main value, from period 1 on
Fixed GetWeightedAverage(const TVyrItem &row, int denominator, int numerator, int from, int to); // 0 for a divisor of 0
Fixed GetYearSum(const TVyrItem &row, int code, int period); // of the displayed period that ends there
Fixed GetYearWeightedSum(const TVyrItem &row, int code, int period);

Fixed GetMin(const TVyrItem &row, int code, int from, int to);
Fixed GetMax(const TVyrItem &row, int code, int from, int to);
Fixed GetStepMin(const TVyrItem &row, int code, int from, int to); // over the ends of displayed periods
Fixed GetStepMax(const TVyrItem &row, int code, int from, int to);
Fixed GetStepAverage(const TVyrItem &row, int code, int from, int to);

bool IsZeroAt(const TVyrItem &row, int period); // its main value
bool NoPeriodIsZero(const TVyrItem &row); // from period 1 on

// Options for showing growth when the starting value is zero or negative.
namespace Growth {
enum Option : std::uint8_t {
    RiseFromZero = 2,
    FallFromZero = 4,
    RiseToZero = 8,
    RiseFromNegative = 0x10,
    FallFromNegative = 0x20
};
}
std::optional<Fixed> CalcGrowthPercent(Fixed base, Fixed value, std::uint8_t options);
std::optional<Fixed> CalcGrowthPercent(const TVyrItem &row, Fixed base, Fixed value); // with the program's options

// Rounds the decimals alone, ties to the even digit: 3.5 without decimals is 3.
Fixed RoundFixedToDigits(int digits, Fixed value);
