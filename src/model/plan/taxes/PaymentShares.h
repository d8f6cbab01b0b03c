#pragma once

#include "base/money/Fixed.h"
#include "base/periods/DateManager.h"

// When wages and taxes are paid. Shares are per cent, kept unrounded so that a typed amount comes out again.

struct PaymentShares {
    double atOnce = 0, fromAdvance = 0, later = 0; // of what is accrued in the period
    double repaid = 0; // of the payables that the period begins with

    bool operator==(const PaymentShares &) const = default;
    bool isBlank() const { return atOnce == 0 && fromAdvance == 0 && later == 0; }
    bool coverAccrual() const; // the three add up to 100 %, but for their rounding
};

Fixed amountOfPercent(Fixed amount, double share);
double percentOfAmount(Fixed part, Fixed amount); // 0 of nothing

// The usual deadlines.
enum class PaymentPreset {
    SamePeriod,
    NextMonth, // of a longer period only the last month is still owed at its end
    NextQuarter,
    AfterHalfYear, // for the first half in July, for the year in March
};
PaymentShares presetShares(PaymentPreset preset, const TDateManager &periods, int period);

// What is owed at the end of a period. A repayment beyond the payables is no claim.
Fixed payablesAfter(Fixed payablesBefore, Fixed repayment, Fixed leftForLater);
