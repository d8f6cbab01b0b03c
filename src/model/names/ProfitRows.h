#pragma once

#include "Families.h"
#include "RowKey.h"

// Profit of a fact variant.
namespace FactProfitRow {
inline constexpr RowKey Total{Family::FactProfit, 128, 0};
inline constexpr RowKey MainActivity{Family::FactProfit, 128, 1};
inline constexpr RowKey OtherActivity{Family::FactProfit, 4096, 0};
inline constexpr RowKey PaymentsFromProfit{Family::FactProfit, 2048, 10};
} // namespace FactProfitRow

// How a fact variant used its profit.
namespace FactProfitUseRow {
inline constexpr RowKey Total{Family::FactProfitUse, 8192, 0};
inline constexpr RowKey AccumulationFund{Family::FactProfitUse, 8192, 10};
inline constexpr RowKey ConsumptionFund{Family::FactProfitUse, 8192, 20};
inline constexpr RowKey SocialFund{Family::FactProfitUse, 8192, 30};
inline constexpr RowKey ReserveFund{Family::FactProfitUse, 8192, 40};
inline constexpr RowKey OtherPurposes{Family::FactProfitUse, 8192, 60};
} // namespace FactProfitUseRow

// Planned income and expenses outside the main activity.
namespace OperationRow {
inline constexpr RowKey Result{Family::OtherOperations, 48, 0};
inline constexpr RowKey Income{Family::OtherOperations, 16, 0};
inline constexpr RowKey Rent{Family::OtherOperations, 16, 4};
inline constexpr RowKey ExchangeGains{Family::OtherOperations, 16, 11};
inline constexpr RowKey AssetSaleGains{Family::OtherOperations, 16, 26};
inline constexpr RowKey ExchangeGainsOnCash{Family::OtherOperations, 16, 31};
inline constexpr RowKey ExchangeGainsOnLoans{Family::OtherOperations, 16, 32};
inline constexpr RowKey Expenses{Family::OtherOperations, 32, 0};
inline constexpr RowKey ExchangeLosses{Family::OtherOperations, 32, 14};
inline constexpr RowKey BankCharges{Family::OtherOperations, 32, 19};
inline constexpr RowKey RoubleInterest{Family::OtherOperations, 32, 20};
inline constexpr RowKey CurrencyInterest{Family::OtherOperations, 32, 21};
inline constexpr RowKey AssetSaleLosses{Family::OtherOperations, 32, 27};
inline constexpr RowKey ExchangeLossesOnCash{Family::OtherOperations, 32, 33};
inline constexpr RowKey ExchangeLossesOnLoans{Family::OtherOperations, 32, 34};
} // namespace OperationRow

// Planned profit and the base of the tax on it.
namespace ProfitRow {
inline constexpr RowKey Net{Family::Profit, 128, 0};
inline constexpr RowKey BeforeTax{Family::Profit, 128, 1};
inline constexpr RowKey TaxBase{Family::Profit, 128, 2};
inline constexpr RowKey Taxable{Family::Profit, 128, 3}; // before the corrections
inline constexpr RowKey BaseIncrease{Family::Profit, 64, 10};
inline constexpr RowKey BaseDecrease{Family::Profit, 64, 20};
inline constexpr RowKey Taxes{Family::Profit, 128, 20};
} // namespace ProfitRow

// The base of the single agricultural tax: income received less expenses paid.
namespace FarmTaxRow {
inline constexpr RowKey Income{Family::Profit, 16, 0};
inline constexpr RowKey Sales{Family::Profit, 16, 10};
inline constexpr RowKey AssetSales{Family::Profit, 16, 11};
inline constexpr RowKey OtherIncome{Family::Profit, 16, 20};
inline constexpr RowKey Expenses{Family::Profit, 32, 0};
inline constexpr RowKey FixedAssets{Family::Profit, 32, 30};
inline constexpr RowKey Materials{Family::Profit, 32, 40};
inline constexpr RowKey OtherProduction{Family::Profit, 32, 50};
inline constexpr RowKey VatAndLeasing{Family::Profit, 32, 60};
inline constexpr RowKey Wages{Family::Profit, 32, 70};
inline constexpr RowKey Contributions{Family::Profit, 32, 80};
inline constexpr RowKey Taxes{Family::Profit, 32, 90};
inline constexpr RowKey OtherExpenses{Family::Profit, 32, 100};
inline constexpr RowKey IncomeLessExpenses{Family::Profit, 128, 5};
inline constexpr RowKey Base{Family::Profit, 128, 6};
inline constexpr RowKey EarlierLosses{Family::Profit, 128, 9};
inline constexpr RowKey LossesDeducted{Family::Profit, 128, 10};
} // namespace FarmTaxRow

// Planned use of the net profit.
namespace ProfitUseRow {
inline constexpr RowKey NetProfit{Family::ProfitUse, 96, 0};
inline constexpr RowKey Total{Family::ProfitUse, 96, 1};
inline constexpr RowKey ToFunds{Family::ProfitUse, 96, 20};
inline constexpr RowKey ToReserveFund{Family::ProfitUse, 96, 21};
inline constexpr RowKey ToAccumulationFund{Family::ProfitUse, 96, 22};
inline constexpr RowKey PaidOut{Family::ProfitUse, 96, 30};
inline constexpr RowKey Dividends{Family::ProfitUse, 96, 31};
inline constexpr RowKey OtherPayments{Family::ProfitUse, 96, 32};
} // namespace ProfitUseRow

// Planned receipts and payments that are neither income nor expense.
namespace OtherCashRow {
inline constexpr RowKey Receipts{Family::OtherCashFlows, 16, 0};
inline constexpr RowKey TargetFinancing{Family::OtherCashFlows, 16, 1};
inline constexpr RowKey OwnersContributions{Family::OtherCashFlows, 16, 2};
inline constexpr RowKey LoansReturned{Family::OtherCashFlows, 16, 3}; // that the enterprise had granted
inline constexpr RowKey Donations{Family::OtherCashFlows, 16, 6};
inline constexpr RowKey Payments{Family::OtherCashFlows, 32, 0};
inline constexpr RowKey LoansGranted{Family::OtherCashFlows, 32, 1};
inline constexpr RowKey FinancialInvestments{Family::OtherCashFlows, 32, 2};
inline constexpr RowKey OtherPayments{Family::OtherCashFlows, 32, 3};
inline constexpr RowKey SocialCosts{Family::OtherCashFlows, 32, 6};
} // namespace OtherCashRow
