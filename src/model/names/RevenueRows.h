#pragma once

#include "Families.h"
#include "RowKey.h"

// Planned revenue from products, services or other activity.
namespace RevenueRow {
inline constexpr RowKey Total{Family::Revenue, 1, 0};
inline constexpr RowKey WithVat{Family::Revenue, 1, 10};
} // namespace RevenueRow

// Revenue of a fact variant. In trade the same rows stand among the goods.
namespace FactRevenueRow {
inline constexpr RowKey Total{Family::FactRevenue, 1, 0};
inline constexpr RowKey ByReport{Family::FactRevenue, 0, 3}; // net revenue as the report has it
inline constexpr RowKey Difference{Family::FactRevenue, 0, 6}; // against the report
} // namespace FactRevenueRow

// Goods of a trading enterprise, in facts and plans.
namespace GoodsRow {
inline constexpr RowKey Total{Family::Goods, 1, 0};
inline constexpr RowKey Markup{Family::Goods, 1, 2};
inline constexpr RowKey PurchaseCost{Family::Goods, 6, 5}; // of the goods sold
} // namespace GoodsRow

// The main totals, in whichever family the variant keeps them.
namespace TotalRow {
inline constexpr RowKey Revenue{Family::Totals, 1, 0};
inline constexpr RowKey Costs{Family::Totals, 6, 0};
inline constexpr RowKey TradeCosts{Family::Totals, 6, 1};
inline constexpr RowKey Profit{Family::Totals, 128, 0};
inline constexpr RowKey PlanKey{Family::KeyFigures, 48, 0};

// Kinds of overheads that the analysis asks for
inline constexpr RowKey OtherOverheads{Family::Totals, 4, 23};
inline constexpr RowKey OtherCostElements{Family::Totals, 0, 71};
inline constexpr RowKey UserOverheadWages{Family::Totals, 4, 52};
inline constexpr RowKey UserCommercial{Family::Totals, 4, 53};
} // namespace TotalRow
