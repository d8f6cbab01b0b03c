#pragma once

#include <cstdint>

// The group of an economic row tells what kind of amount it holds. Groups are bits: a total of direct costs and
// overheads has both.
namespace RowGroup {

inline constexpr std::int16_t Auxiliary = 0, Revenue = 1, DirectCosts = 2, Overheads = 4,
                              Costs = DirectCosts | Overheads, Income = 16, Expenses = 32,
                              OtherResult = Income | Expenses, ProfitTaxes = 64, Profit = 128, Purchases = 2048,
                              Investments = 4096, FixedAssets = 8192, Rates = 16384;

// Partner rows: these numbers plus the ident of the row that is sold, bought or owed.
inline constexpr std::int16_t Customers = 12000, Suppliers = 18000, AssetSuppliers = 24000, Debts = 28000;

} // namespace RowGroup

// Each statement keeps its rows in one group, in the variant and in the global family of their masters.
namespace StatementGroup {

inline constexpr std::int16_t Balance = 0, Report = 1, ReportAddition = 2, Shares = 3, AdditionalData = 4,
                              IncomeAndExpenses = 6, Property = 7, PlannedPayments = 6, BalanceOutput = 10,
                              ReportOutput = 11;

} // namespace StatementGroup
