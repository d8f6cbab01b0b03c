#pragma once

#include "model/rows/VyrItem.h"

// Works out a standard tax or base that follows a rule of its own. False: the row has none, and is left as it is.
bool evaluateStandardTax(TVyrItem &row, PeriodRange periods);

// From 2010 on the rate of all contributions is the sum of the funds' rates.
void sumFundRates(TVyrItem &contributions, PeriodRange periods);
