#pragma once

#include "EcoCode.h"

#include "model/rows/PeriodRange.h"

#include "base/money/Fixed.h"

// Values of an economic row over several periods, as reports and the analysis show them.

struct AmountCodes {
    int sum, quantity;
};
inline constexpr AmountCodes KeptCodes{EcoCode::Sum, EcoCode::SpentQuantity};
inline constexpr AmountCodes ReportedCodes{EcoCode::ReportedSum, EcoCode::ReportedQuantity};

// Of a code that stands in a run of three: 0, 1, 2 or 350, 351, 352.
constexpr Role roleOfCode(int code)
{
    return code % 10 == 0 ? Role::Sum : code % 10 == 1 ? Role::Quantity : Role::Price;
}

PeriodRange shownPeriods(const TVyrItem &row, int last); // those that are displayed as one
PeriodRange yearToDate(const TVyrItem &row, int last); // the same, unless the display settings ask for that

// Money is in the displayed unit. A head count is an average, a price the quotient of the other two.
Fixed shownValue(const TVyrItem &row, AmountCodes codes, Role role, PeriodRange periods);
Fixed totalQuantity(const TVyrItem &row, int code, PeriodRange periods); // unscaled
Fixed runningValue(const TVyrItem &row, int code, int last); // from the first displayed period on
