#pragma once

#include "Families.h"
#include "RowKey.h"

// Totals over all counterparties.
namespace PartnerRow {
inline constexpr RowKey Sales{Family::Partners, 12000, 1};
inline constexpr RowKey Purchases{Family::Partners, 18000, 2};
inline constexpr RowKey AssetPurchases{Family::Partners, 24000, 3};
inline constexpr RowKey Debts{Family::Partners, 28000, 4};
inline constexpr RowKey All{Family::Partners, 0, -1}; // money received and paid
// The revenue, split by its VAT
inline constexpr RowKey RevenueWithVat{Family::Partners, 1, 1};
inline constexpr RowKey ExportRevenue{Family::Partners, 1, 2};
inline constexpr RowKey VatFreeRevenue{Family::Partners, 1, 3};
} // namespace PartnerRow

// Debts that exist when the plan starts, and their repayment.
namespace DebtRow {
inline constexpr RowKey Payables{Family::OpeningDebts, 48, 0};
inline constexpr RowKey Suppliers{Family::OpeningDebts, 48, 1};
inline constexpr RowKey ForMaterials{Family::OpeningDebts, 48, 21};
inline constexpr RowKey ForAssets{Family::OpeningDebts, 48, 22};
inline constexpr RowKey ForServices{Family::OpeningDebts, 48, 23};
inline constexpr RowKey Staff{Family::OpeningDebts, 48, 2};
inline constexpr RowKey Funds{Family::OpeningDebts, 48, 3};
inline constexpr RowKey Taxes{Family::OpeningDebts, 48, 4};
inline constexpr RowKey OtherCreditors{Family::OpeningDebts, 48, 5};
inline constexpr RowKey AdvancesPaid{Family::OpeningDebts, 48, 10};
inline constexpr RowKey AdvancesByPartner{Family::OpeningDebts, 48, 11};
inline constexpr RowKey AccumulatedProfit{Family::OpeningDebts, 48, 91};
inline constexpr RowKey AccumulatedDepreciation{Family::OpeningDebts, 48, 92};
inline constexpr RowKey LongReceivables{Family::OpeningDebts, 24, 100};
inline constexpr RowKey LongByPartner{Family::OpeningDebts, 24, 110};
inline constexpr RowKey ShortReceivables{Family::OpeningDebts, 24, 200};
inline constexpr RowKey ShortByPartner{Family::OpeningDebts, 24, 210};
inline constexpr RowKey Receivables{Family::OpeningDebts, 24, 310};
} // namespace DebtRow
