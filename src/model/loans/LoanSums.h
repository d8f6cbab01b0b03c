#pragma once

#include "LoanItem.h"

#include "model/economy/ChildSums.h"

#include <optional>

// Which loans a sum takes. What is not given does not matter.
struct LoanFilter {
    std::optional<LoanKind> kind = {};
    std::optional<bool> longTerm = {};
    std::optional<bool> newAgreement = {};
    std::optional<bool> forInvestments = {};
    std::optional<bool> newInvestment = {}; // both a new agreement and for investments
    std::optional<bool> national = {}; // its currency
    std::optional<LendingBudget> budget = {};

    std::vector<TLoanItem *> select(std::span<TLoanItem *const> loans) const;
};

Fixed sumOfLoans(std::span<TLoanItem *const> loans, int period, int code);
ColumnSum sumOfLoans(std::span<TLoanItem *const> loans, PeriodRange periods, TLoanItem::LoanSeriesCode column);
ColumnSum sumOfDebts(std::span<TLoanItem *const> loans, PeriodRange periods); // what is owed, also outside the terms
