#pragma once

#include "model/rows/PeriodRange.h"

class TFamily;

// Works out the base of the single agricultural tax in the family of profit: income received less expenses paid,
// counted from 1 January and taxed after each half of the year.
void evaluateFarmTaxBase(TFamily &profit, PeriodRange periods);
