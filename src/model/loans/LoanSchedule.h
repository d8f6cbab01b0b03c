#pragma once

#include "base/money/Fixed.h"
#include "model/rows/PeriodRange.h"

#include <vector>

// The schedule of a loan. Money that is obtained or repaid in a period bears interest for the whole period.

struct LoanPeriod {
    Fixed obtained = {}, repaid = {};
    Fixed balance = {}; // at the period's end
    Fixed rate = {}; // per cent for the period
    Fixed accrued = {}; // interest that falls due
    Fixed toPay = {};
    Fixed interestRest = {}; // due and not paid, at the period's end
    Fixed cumulative = {}; // all interest so far; in the compound regime less what was paid before this period
    bool rateTyped = false; // else it is the agreed one
    bool interestTyped = false; // what is to pay; else all that falls due is paid
    bool interestJustTyped = false; // by the command that is being evaluated
};
using LoanSeries = std::vector<LoanPeriod>; // period 0 holds the state in which the plan finds the loan

struct LoanTerms {
    Fixed annualRate = {}; // per cent
    PeriodRange term = {1, 0};
    int interestStart = 0; // the period in which all interest so far falls due; from then on it is due as it arises
    int periodsPerYear = 1;
    bool compound = false;
    double scale = 1; // of the loan's money unit
    double planScale = 1; // of the variant's
};

Fixed toKopecks(Fixed amount);

Fixed agreedRate(const LoanTerms &terms); // per cent for one period
void runLoan(LoanSeries &series, const LoanTerms &terms); // an agreement: everything outside its term becomes 0
void EvaluateExistingDebt(LoanSeries &series); // a debt of the start is only repaid; its interest is entered
