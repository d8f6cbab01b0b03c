#pragma once

#include "Families.h"
#include "RowKey.h"

// The standard rows of the costs. Through the variant they lead to its main cost family, in facts and plans alike.
namespace CostRow {
inline constexpr RowKey Total{Family::Costs, 6, 0}; // full cost price
inline constexpr RowKey TradeCosts{Family::Costs, 6, 1}; // costs of circulation
inline constexpr RowKey Wages{Family::Costs, 6, 2}; // of all staff
inline constexpr RowKey Contributions{Family::Costs, 6, 9}; // on all wages

inline constexpr RowKey Purchases{Family::Costs, 6, 92}; // plans: what is bought of all materials

inline constexpr RowKey Direct{Family::Costs, 2, 0};
inline constexpr RowKey Materials{Family::Costs, 2, 91}; // all material resources
inline constexpr RowKey RawMaterials{Family::Costs, 2, 1};
inline constexpr RowKey OtherMaterials{Family::Costs, 2, 2};
inline constexpr RowKey Components{Family::Costs, 2, 3};
inline constexpr RowKey Fuel{Family::Costs, 2, 4};
inline constexpr RowKey Energy{Family::Costs, 2, 5};
inline constexpr RowKey OwnMaterials{Family::Costs, 2, 6}; // made by the enterprise itself
inline constexpr RowKey DirectWages{Family::Costs, 2, 7};
inline constexpr RowKey DirectContributions{Family::Costs, 2, 27};
inline constexpr RowKey OtherVariable{Family::Costs, 2, 51};

inline constexpr RowKey Overheads{Family::Costs, 4, 0};
inline constexpr RowKey OverheadWages{Family::Costs, 4, 33}; // management and auxiliary workers
inline constexpr RowKey AuxiliaryWages{Family::Costs, 4, 8};
inline constexpr RowKey ManagementWages{Family::Costs, 4, 29};
inline constexpr RowKey OverheadContributions{Family::Costs, 4, 9};
inline constexpr RowKey Depreciation{Family::Costs, 4, 12};
inline constexpr RowKey ThirdPartyServices{Family::Costs, 4, 10};
inline constexpr RowKey OtherCosts{Family::Costs, 4, 23};
inline constexpr RowKey OtherOverheads{Family::Costs, 4, 15};
inline constexpr RowKey Commercial{Family::Costs, 4, 32};
inline constexpr RowKey Advertising{Family::Costs, 4, 14};
inline constexpr RowKey Selling{Family::Costs, 4, 11};
inline constexpr RowKey Packaging{Family::Costs, 4, 30};
inline constexpr RowKey Storage{Family::Costs, 4, 31};
inline constexpr RowKey Delivery{Family::Costs, 4, 44};
inline constexpr RowKey Taxes{Family::Costs, 4, 35}; // those that count as costs
inline constexpr RowKey TransportTax{Family::Costs, 4, 25};
inline constexpr RowKey PropertyTax{Family::Costs, 4, 46};
inline constexpr RowKey LandTax{Family::Costs, 4, 47};
inline constexpr RowKey VatInCosts{Family::Costs, 4, 40};
inline constexpr RowKey MineralTax{Family::Costs, 4, 41};
inline constexpr RowKey Leasing{Family::Costs, 4, 55};

inline constexpr RowKey Staff{Family::Costs, 0, 2}; // a second number of Wages
inline constexpr RowKey AuxiliaryContributions{Family::Costs, 4, 49}; // a second number of OverheadContributions
inline constexpr RowKey ByReport{Family::Costs, 0, 4}; // facts: the full cost of sales as the report has it
inline constexpr RowKey Difference{Family::Costs, 0, 6}; // facts: against the report
inline constexpr RowKey Coefficient{Family::Costs, 0, 7}; // facts: scales the costs to the report
inline constexpr RowKey PositiveFactors{Family::Costs, 0, 10};
inline constexpr RowKey NegativeFactors{Family::Costs, 0, 11};
inline constexpr RowKey ProfitChange{Family::Costs, 0, 100}; // revenue less costs
inline constexpr RowKey VatBase{Family::Costs, 0, 3}; // costs that bear VAT, materials aside
} // namespace CostRow
