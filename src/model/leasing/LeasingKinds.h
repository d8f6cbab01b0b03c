#pragma once

#include "LeasingSchedule.h"

#include "model/rows/RowClass.h"

// The rows of a leasing agreement. A row's kind is its ident; its group is that of the agreement.
namespace LeasingKind {

enum Number : int {
    Agreement = 0, // its value: payments and VAT to pay
    Accrued = 1,
    ToPay = 2,
    VatRate = 3,
    Vat = 4,
    Depreciation = 5,
    CreditFee = 6,
    CommissionOnAverageValue = 7,
    CommissionOnCost = 8,
    Services = 9,
    CommissionOnEndValue = 10,
    Cost = 11,
    Norm = 12,
    BorrowedShare = 13,
    StartValue = 14,
    EndValue = 15,
    AverageValue = 16,
    CreditRate = 17,
    CommissionRate = 18,
    PropertyTax = 20,
    PropertyTaxRate = 21,
    PropertyTaxBase = 22,
    CreditReturn = 23,
    CreditRest = 24,
    VatToPay = 25,
    Totals = 80,
    TotalWithVat = 81,
    GrandTotal = 82,
    Insurance = 256, // the first of the services
    OtherServices = 257, // those behind it are the user's
};

// A mirror shows the row of another kind where that one is used.
inline constexpr int MirrorOffset = 100;
constexpr int mirrorOf(Number kind) { return kind + MirrorOffset; }

} // namespace LeasingKind

// Bits of a leasing row's flag word.
namespace LeasingFlag {

enum Bit : std::uint32_t {
    Deleted = 0x10,
    SumOfRowsAbove = 0x100,
    Service = 0x200,
    Main = 0x400,
    Hidden = 0x800,
    Percent = 0x1000,
    Computed = 0x2000,
    PropertyTax = 0x4000,
    Total = 0x40000,

    // Of the agreement
    WithPropertyTax = 0x8000,
    TaxOnInitialValue = 0x10000,
    CopyVat = 0x80000, // set by other programs: all the VAT that accrues is to pay
};

} // namespace LeasingFlag

enum class LeasingRole { Entered, EnteredOnce, Computed, Mirror, Total };

struct LeasingKindInfo {
    int kind;
    const char *className;
    LeasingRole role;
    std::uint32_t flags;
    Fixed LeasingPeriod::*field = nullptr; // where the schedule has its value
    const char16_t *caption = u"";
};

std::span<const LeasingKindInfo> leasingKinds();
const LeasingKindInfo &leasingKind(int kind); // the user's services are like the last of ours

std::vector<int> leasingKindsBelow(int kind, const LeasingTerms &terms); // the standard rows, in their order
