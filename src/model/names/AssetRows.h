#pragma once

#include "Families.h"
#include "RowKey.h"

// Groups of fixed assets.
namespace AssetRow {
inline constexpr RowKey Total{Family::FixedAssets, 8192, 0};
inline constexpr RowKey Depreciation{Family::FixedAssets, 8192, 12};
inline constexpr RowKey Land{Family::FixedAssets, 8192, 100};
inline constexpr RowKey Buildings{Family::FixedAssets, 8192, 200};
inline constexpr RowKey Structures{Family::FixedAssets, 8192, 300};
inline constexpr RowKey Machinery{Family::FixedAssets, 8192, 400};
inline constexpr RowKey Vehicles{Family::FixedAssets, 8192, 500};
inline constexpr RowKey Other{Family::FixedAssets, 8192, 600};
inline constexpr RowKey Intangible{Family::FixedAssets, 8192, 900};
} // namespace AssetRow

// Investments in fixed assets.
namespace InvestmentRow {
inline constexpr RowKey Total{Family::Investments, 4096, 0};
} // namespace InvestmentRow

// What the interest during construction is worked out from.
namespace ConstructionRow {
inline constexpr RowKey Domestic{Family::ConstructionInterest, 0, 1}; // bought without import
inline constexpr RowKey Unfinished{Family::ConstructionInterest, 0, 2};
inline constexpr RowKey Invested{Family::ConstructionInterest, 0, 4}; // in objects that are commissioned at once
} // namespace ConstructionRow

// The lines of the balance sheet that hold the assets of the plan's start.
namespace AssetLine {
inline constexpr RowKey Intangibles{Family::Balance, 0, 1100};
inline constexpr RowKey FixedAssets{Family::Balance, 0, 1220}; // without land
inline constexpr RowKey Construction{Family::Balance, 0, 1300};
} // namespace AssetLine
