#pragma once

#include "NumberText.h"

#include <array>

// What a value measures. It decides the decimals shown and whether the money unit applies. The numbers are stored in
// files.
enum class ValueKind : std::uint8_t {
    None = 0,
    Money = 1,
    Quantity = 2,
    Salary = 3,
    Price = 4,
    Coefficient = 5,
    Percent = 6,
    Days = 7,
    Text = 10,
    OneDecimal = 11,
    TwoDecimals = 12,
    FourDecimals = 13,
    Total = 14,
};

// True if values of this kind are shown divided by the variant's money unit.
constexpr bool isMoney(ValueKind kind)
{
    return kind == ValueKind::Money || kind == ValueKind::Price || kind == ValueKind::Total;
}

// How many decimals are shown of each kind of value, in all windows, charts and exports. The user sets them.
class TDataPrecision {
public:
    void Load(); // with the separators of NumberText
    void Save() const;

    void SetPrecision(ValueKind kind, int decimals); // of the kinds from Money to Days
    int GetPrecision(ValueKind kind) const;

    enum class Zero { Hidden, Shown };
    QString FormatValue(ValueKind kind, Fixed value, NumberText::Grouping grouping = NumberText::Grouping::Thousands,
        Zero zero = Zero::Hidden) const;

    enum class SignStyle { Minus, NegativeInBrackets, PositiveInBrackets };
    QString FormatValueSigned(ValueKind kind, SignStyle style, Fixed value, Zero zero = Zero::Hidden) const;

private:
    std::array<int, 7> m_decimals = {3, 1, 0, 3, 3, 1, 1}; // from Money on
};

TDataPrecision &DataPrecision();
