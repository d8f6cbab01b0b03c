#pragma once

#include "base/money/Fixed.h"
#include "base/periods/DateManager.h"
#include "model/rows/PeriodRange.h"

// The schedule of a leasing agreement, by the Ministry of Economy's method of 1996: the lessor is owed the object's
// depreciation, a fee for his credit, a commission and his services. All rates are per cent for one period.

// On what the commission and the fee for the credit are charged. Files store the numbers.
enum class CommissionMethod { Cost = 0, AverageValue = 1, EndValue = 2 };
enum class CreditFeeMethod { AverageValue = 0, CreditRest = 1 };

struct LeasingTerms {
    Fixed cost = {}; // of the object
    Fixed credit = {}; // the lessor's, at the start
    CommissionMethod commission = CommissionMethod::Cost;
    CreditFeeMethod creditFee = CreditFeeMethod::AverageValue;
    bool propertyTax = true; // is part of the accrued payments
    bool taxOnInitialValue = true; // its base counts the object's initial value
    bool manualNorm = false; // else the object is written off evenly over the term

    bool operator==(const LeasingTerms &) const = default;
};

struct LeasingPeriod {
    // Given
    Fixed norm = {}; // of depreciation
    Fixed borrowedShare = {}; // of the object's value
    Fixed creditRate = {}, commissionRate = {};
    Fixed creditReturn = {}; // cut to the credit's rest
    Fixed services = {};
    Fixed propertyTaxRate = {}; // for a year
    Fixed vatRate = {}; // that of the first period holds for all
    Fixed toPay = {}, vatToPay = {};
    bool vatTyped = false; // what is to pay of it; else all that accrues is paid

    // Worked out
    Fixed cost = {}, depreciation = {};
    Fixed startValue = {}, endValue = {}, averageValue = {}; // residual values of the object
    Fixed creditRest = {}; // at the period's start
    Fixed creditFee = {}, commission = {};
    Fixed taxBase = {}, propertyTax = {};
    Fixed accrued = {};
    Fixed vat = {}; // on the payments to pay
    Fixed withVat = {};
};

// The periods of a term. Outside it every value is 0.
class LeasingSeries {
public:
    explicit LeasingSeries(PeriodRange periods) : term(periods), m_periods(std::size_t(count())) { }

    const PeriodRange term;
    int count() const { return std::max(term.to - term.from + 1, 0); }

    LeasingPeriod &operator[](int period) { return m_periods.at(std::size_t(period - term.from)); }
    Fixed value(int period, Fixed LeasingPeriod::*field) const
    {
        return term.contains(period) ? m_periods[std::size_t(period - term.from)].*field : Fixed();
    }
    Fixed sum(PeriodRange periods, Fixed LeasingPeriod::*field) const;

private:
    std::vector<LeasingPeriod> m_periods;
};

// Writes the object off evenly. The last period takes what rounding leaves, so that the norms add up to exactly 100.
Fixed automaticNorm(PeriodRange term, int period);

void runLeasing(LeasingSeries &series, const LeasingTerms &terms, const TDateManager &calendar);
