#pragma once

#include "Families.h"
#include "Groups.h"
#include "RowKey.h"

// The lines of the balance sheet that hold stocks.
namespace StockLine {
inline constexpr RowKey Materials{Family::Balance, StatementGroup::Balance, 2110};
inline constexpr RowKey WorkInProgress{Family::Balance, StatementGroup::Balance, 2130};
inline constexpr RowKey FinishedGoods{Family::Balance, StatementGroup::Balance, 2140};
inline constexpr RowKey FinishedGoodsBefore2000{Family::Balance, StatementGroup::Balance, 2150};
} // namespace StockLine

// The report's figures of each single period.
namespace PeriodReportRow {
inline constexpr RowKey Revenue{Family::ReportOutput, StatementGroup::ReportOutput, 100};
inline constexpr RowKey FullCost{Family::ReportOutput, StatementGroup::ReportOutput, 200};
inline constexpr RowKey PaymentsFromProfit{Family::ReportOutput, StatementGroup::ReportOutput, 1440};
} // namespace PeriodReportRow
