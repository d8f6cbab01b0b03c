#pragma once

#include "Families.h"
#include "Groups.h"
#include "RowKey.h"

// The lines of the forecast balance. data/seed/global/postings.tsv says how a plan moves them.
namespace ForecastRow {

constexpr RowKey line(int ident) { return {Family::BalanceOutput, StatementGroup::BalanceOutput, ident}; }

inline constexpr RowKey IntangibleAssets = line(1100);
inline constexpr RowKey FixedAssets = line(1200);
inline constexpr RowKey UnfinishedInvestments = line(1300);
inline constexpr RowKey OtherNonCurrent = line(1800);
inline constexpr RowKey NonCurrentAssets = line(1900);
inline constexpr RowKey Stocks = line(2100);
inline constexpr RowKey VatOnPurchases = line(2200);
inline constexpr RowKey Receivables = line(2300);
inline constexpr RowKey FinancialInvestments = line(2500);
inline constexpr RowKey Cash = line(2600);
inline constexpr RowKey CurrentAssets = line(2800);
inline constexpr RowKey Assets = line(2960);
inline constexpr RowKey Capital = line(4000);
inline constexpr RowKey EarlierProfit = line(4650);
inline constexpr RowKey PlannedProfit = line(4750);
inline constexpr RowKey Equity = line(4870);
inline constexpr RowKey LongTermLoans = line(5100);
inline constexpr RowKey LongTermLiabilities = line(5900);
inline constexpr RowKey ShortTermLoans = line(6100);
inline constexpr RowKey Payables = line(6200);
inline constexpr RowKey OtherShortTerm = line(6500);
inline constexpr RowKey ShortTermLiabilities = line(6800);
inline constexpr RowKey Liabilities = line(7000);
inline constexpr RowKey VatDue = line(9010); // this and the next two are not shown
inline constexpr RowKey VatDeductible = line(9020);
inline constexpr RowKey VatSetOff = line(9030);

} // namespace ForecastRow
