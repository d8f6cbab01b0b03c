#pragma once

#include "Families.h"
#include "RowKey.h"

// Planned taxes and their bases.
namespace TaxRow {
inline constexpr RowKey Vat{Family::Taxes, 0, 1}; // due less deductible
inline constexpr RowKey VatOnSales{Family::Taxes, 1, 1};
inline constexpr RowKey VatOnResources{Family::Taxes, 2048, 1};
inline constexpr RowKey VatOnAssets{Family::Taxes, 4096, 1};
inline constexpr RowKey VatOnOtherSales{Family::Taxes, 8192, 1};
inline constexpr RowKey VatOnOtherCosts{Family::Taxes, 6, 1};
inline constexpr RowKey OtherSalesBase{Family::Taxes, 2048, 0};

inline constexpr RowKey IncomeTax{Family::Taxes, 0, 15}; // withheld from wages
inline constexpr RowKey Excise{Family::Taxes, 0, 22};
inline constexpr RowKey ImportDuties{Family::Taxes, 0, 23};
inline constexpr RowKey ExportDuties{Family::Taxes, 0, 24};

inline constexpr RowKey Contributions{Family::Taxes, 6, 9};
inline constexpr RowKey PensionFund{Family::Taxes, 6, 101};
inline constexpr RowKey SocialFund{Family::Taxes, 6, 102};
inline constexpr RowKey FederalMedicalFund{Family::Taxes, 6, 103};
inline constexpr RowKey TerritorialMedicalFund{Family::Taxes, 6, 104};
inline constexpr RowKey ContributionBase{Family::Taxes, 0, 200};
inline constexpr RowKey WagesWithinCeiling{Family::Taxes, 0, 210};
inline constexpr RowKey BaseCorrection{Family::Taxes, 0, 220};
inline constexpr RowKey PayOutsideWages{Family::Taxes, 0, 221};
inline constexpr RowKey ExemptPay{Family::Taxes, 0, 222};

inline constexpr RowKey InCosts{Family::Taxes, 6, 35}; // total of the taxes that count as costs
inline constexpr RowKey InOtherExpenses{Family::Taxes, 48, 35};
inline constexpr RowKey PropertyTax{Family::Taxes, 48, 9};
inline constexpr RowKey PropertyTaxBase{Family::Taxes, 0, 9};
inline constexpr RowKey LandTax{Family::Taxes, 48, 12};
inline constexpr RowKey FromProfit{Family::Taxes, 64, 0};
inline constexpr RowKey ProfitTax{Family::Taxes, 64, 1};
inline constexpr RowKey FarmTax{Family::Taxes, 64, 2}; // the single agricultural tax
} // namespace TaxRow

// Taxes that only plans from older files have. Unlike the other standard taxes they can be deleted.
namespace OldTaxRow {
inline constexpr RowKey InCosts{Family::Costs, 4, 22};
inline constexpr RowKey InOtherExpenses{Family::Taxes, 48, 7};
inline constexpr RowKey Local{Family::Taxes, 48, 10};
inline constexpr RowKey Renumbered{Family::Taxes, 48, 11}; // becomes a tax of the user
inline constexpr RowKey RevenueBase{Family::Taxes, 1, 0}; // stands for RevenueRow::WithVat
} // namespace OldTaxRow

// Terms of payment. The row of a tax has the same id as the tax.
namespace PaymentRow {
inline constexpr RowKey Wages{Family::Payments, 0, 2};
} // namespace PaymentRow

// Rates and coefficients that hold for the whole variant.
namespace RateRow {
inline constexpr RowKey Refinancing{Family::Rates, 16384, 1};
inline constexpr RowKey CurrencyLoans{Family::Rates, 16384, 2};
inline constexpr RowKey Inflation{Family::Rates, 16384, 10};
inline constexpr RowKey OilTax{Family::Rates, 16384, 21};
inline constexpr RowKey OilPriceCoefficient{Family::Rates, 16384, 22};
// Times the refinancing rate: up to there interest is deductible.
inline constexpr RowKey InterestNorm{Family::Rates, 16384, 30};
inline constexpr RowKey ContributionCeiling{Family::Rates, 16384, 60};
} // namespace RateRow
