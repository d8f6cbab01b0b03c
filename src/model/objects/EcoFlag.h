#pragma once

// What the elements of a row's flags mean. Rows of statements have meanings of their own: FinFlag.h.
namespace EcoFlag {

enum Element {
    Total = 0, Section = 1,
    Deduction = 4,       // subtracted in the sum of its parent
    Computed = 5,        // can't be entered
    Permanent = 7,       // can't be deleted
    Deleted = 8,
    AddsDeductions = 11, // of a total that subtracts nothing
    NotInTrade = 26, NotInProduction = 27,
    AgriculturalTax = 29, GeneralTax = 32, // only for enterprises that pay it
    CommonUnit = 36,     // of the rows below, whose quantities add up
    OwnValue = 40,       // of a total that is not the sum of the rows below
};

} // namespace EcoFlag
