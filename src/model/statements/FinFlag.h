#pragma once

// The flags of statement rows, one letter each in the tables of rows. They share no meaning with those of other rows.
namespace FinFlag {

enum Element {
    // Forms list a row without a parent only if it has one of these three.
    M = 0, // not in the table of the report, nor in the forecast
    N = 1, // a heading: in the report of a tab or of its columns; not in the forecast
    H = 6, // not in the table of the report, nor in the forecast of a plan
    Unscaled = 2, // Z: whatever the money unit
    Subtotal = 3, // C
    Entered = 4, // E
    NotNegative = 5, // +
    Deduction = 7, // -: entered positive, subtracted
    Crossed = 8, // X: shows "X" in place of a value
    UserRows = 9, // U: the user may add rows below
    NoCode = 10, // n: documents show no line code
    Assets = 11, // A
    Liabilities = 12, // P
    Extended = 13, // f: in the extended views of the balance sheet
    Additional = 14, // 1: in the extended view with additional rows
    Unscaled2 = 15, // F
    Paired = 16, // 2: shares its line with the next row; a header with two captions
    End = 17, // 4: ends the first tab of the report
    Removable = 18, // p: in use only when the user wants it
    Annualised = 27, // an indicator that the analysis can show for a whole year
};

} // namespace FinFlag
