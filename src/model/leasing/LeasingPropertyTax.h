#pragma once

#include "LeasingSchedule.h"

// The property tax on a leased object and its base, from the object's residual values. It falls due at the end of each
// quarter; in a plan by years, once a year.
void evaluateLeasingPropertyTax(LeasingSeries &series, const LeasingTerms &terms, const TDateManager &calendar);
