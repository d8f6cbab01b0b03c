#pragma once

#include "Families.h"
#include "RowKey.h"

// Totals of the loans. Their value codes are LoanTotalValue.
namespace LoanRow {
inline constexpr RowKey OpeningDebts{Family::Loans, 0, 1}; // owed when the plan starts
inline constexpr RowKey NewAgreements{Family::Loans, 0, 2};
inline constexpr RowKey Credits{Family::Loans, 0, 3};
inline constexpr RowKey Loans{Family::Loans, 0, 4};
inline constexpr RowKey BudgetLoans{Family::Loans, 0, 5};
inline constexpr RowKey Total{Family::Loans, 0, 6};
} // namespace LoanRow

namespace LoanTotalValue {
enum Code : int { Balance = 0, Obtained = 1, Repaid = 2, InterestToPay = 3 }; // money
}

// What the plan reads of the loans: one amount a period, under code 0. Interest is always the interest to pay.
namespace LoanServiceRow {
inline constexpr RowKey NewInvestmentInterest{Family::LoanService, 0, 1}; // on new agreements for investments

inline constexpr RowKey LongCreditsObtained{Family::LoanService, 0, 2};
inline constexpr RowKey LongLoansObtained{Family::LoanService, 0, 3};
inline constexpr RowKey LongBudgetLoansObtained{Family::LoanService, 0, 4};
inline constexpr RowKey ShortCreditsObtained{Family::LoanService, 0, 5};
inline constexpr RowKey ShortLoansObtained{Family::LoanService, 0, 6};
inline constexpr RowKey ShortBudgetLoansObtained{Family::LoanService, 0, 7};
inline constexpr RowKey Obtained{Family::LoanService, 0, 8};

inline constexpr RowKey LongCreditsRepaid{Family::LoanService, 0, 9};
inline constexpr RowKey LongLoansRepaid{Family::LoanService, 0, 10};
inline constexpr RowKey LongBudgetLoansRepaid{Family::LoanService, 0, 11};
inline constexpr RowKey ShortCreditsRepaid{Family::LoanService, 0, 12};
inline constexpr RowKey ShortLoansRepaid{Family::LoanService, 0, 13};
inline constexpr RowKey ShortBudgetLoansRepaid{Family::LoanService, 0, 14};
inline constexpr RowKey Repaid{Family::LoanService, 0, 15};

inline constexpr RowKey Interest{Family::LoanService, 0, 16};
inline constexpr RowKey NationalInterestWithinNorm{Family::LoanService, 0, 17}; // deductible for the profit tax
inline constexpr RowKey ForeignInterestWithinNorm{Family::LoanService, 0, 18};
inline constexpr RowKey NationalNewInvestmentInterest{Family::LoanService, 0, 19};
inline constexpr RowKey ForeignNewInvestmentInterest{Family::LoanService, 0, 20};
inline constexpr RowKey NationalOtherInterest{Family::LoanService, 0, 21}; // on all but new investment loans
inline constexpr RowKey ForeignOtherInterest{Family::LoanService, 0, 22};
inline constexpr RowKey InvestmentInterest{Family::LoanService, 0, 23}; // opening debts too

inline constexpr RowKey FederalObtained{Family::LoanService, 0, 24}; // budget loans, by the lending budget
inline constexpr RowKey RegionalObtained{Family::LoanService, 0, 25};
inline constexpr RowKey LocalObtained{Family::LoanService, 0, 26};
inline constexpr RowKey FederalRepaid{Family::LoanService, 0, 27};
inline constexpr RowKey RegionalRepaid{Family::LoanService, 0, 28};
inline constexpr RowKey LocalRepaid{Family::LoanService, 0, 29};
inline constexpr RowKey FederalInterest{Family::LoanService, 0, 30};
inline constexpr RowKey RegionalInterest{Family::LoanService, 0, 31};
inline constexpr RowKey LocalInterest{Family::LoanService, 0, 32};

// Always 0: no exchange rates are installed. Budget loans count as credits here.
inline constexpr RowKey ExchangeDifferences{Family::LoanService, 0, 33};
inline constexpr RowKey LongCreditsExchangeDifferences{Family::LoanService, 0, 34};
inline constexpr RowKey LongLoansExchangeDifferences{Family::LoanService, 0, 35};
inline constexpr RowKey ShortCreditsExchangeDifferences{Family::LoanService, 0, 36};
inline constexpr RowKey ShortLoansExchangeDifferences{Family::LoanService, 0, 37};
} // namespace LoanServiceRow

// The lines of the balance sheet that hold the debts of the plan's start.
namespace BorrowingLine {
inline constexpr RowKey LongTermBorrowings{Family::Balance, 0, 5100};
inline constexpr RowKey LongTermCredits{Family::Balance, 0, 5110};
inline constexpr RowKey LongTermLoans{Family::Balance, 0, 5120};
inline constexpr RowKey ShortTermBorrowings{Family::Balance, 0, 6100};
inline constexpr RowKey ShortTermCredits{Family::Balance, 0, 6110};
inline constexpr RowKey ShortTermLoans{Family::Balance, 0, 6120};
} // namespace BorrowingLine

// Sums over all leasing agreements.
namespace LeasingRow {
inline constexpr RowKey Root{Family::Leasing, 0, 1}; // its value codes are LeasingRootValue
inline constexpr RowKey TotalWithVat{Family::Leasing, 0, 2}; // in the unit and the periods that windows show
inline constexpr RowKey GrandTotal{Family::Leasing, 0, 3}; // the same, cumulative
} // namespace LeasingRow

namespace LeasingRootValue {
enum Code : int { Payments = 0, Vat = 1 }; // money to pay: without VAT, and the VAT on it
}
