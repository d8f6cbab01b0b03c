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
