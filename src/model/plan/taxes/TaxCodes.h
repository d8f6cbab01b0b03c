#pragma once

#include "model/names/TaxRows.h"

// Value codes of a tax row.
namespace TaxCode {
enum : int {
    Sum = 0, // accrued in the period, money
    Base = 1, // money; a quantity in rows with the flag CommonUnit
    Rate = 2, // per cent x 1000; money for one unit in rows with the flag CommonUnit
    CadastralValue = 60, // the base of a land tax, in every period
    Paid = 61, // in the period, money
    FederalShare = 62, // of the budgets, per cent
    RegionalShare = 63,
    LocalShare = 64,
};
}

// The contribution to one of the four funds.
constexpr bool isFundContribution(ItemId id)
{
    return id >= TaxRow::PensionFund.id() && id <= TaxRow::TerritorialMedicalFund.id();
}

constexpr bool isBudgetShare(int code) { return code >= TaxCode::FederalShare && code <= TaxCode::LocalShare; }
