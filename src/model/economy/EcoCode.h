#pragma once

#include "model/rows/RowClass.h"

#include <array>

// The value codes that economic rows have in common. Row classes add their own.
namespace EcoCode {

enum Code : int {
    Sum = 0, // money
    Quantity = 1, // in the row's unit; of staff the head count, of a tax its base
    Price = 2, // money for one unit; of staff the average pay, of a tax its rate
    Vat = 9, // money: the VAT on the revenue
    InOutput = 14, // money: of an expense, the part that went into the finished output
    Spent = 33, // money: of an expense, what was spent on production in the period
    SpentQuantity = 34,
    SpentPrice = 35,
    RateFraction = 95, // of a tax: its rate as a fraction, 0.2 for 20 %
    AnalysedSum = 99, // money: the sum that the analysis of costs takes

    // As reports have them: of an expense, the part that lies in what was sold
    ReportedSum = 100,
    ReportedQuantity = 101,
    ReportedPrice = 102,

    // Money, by how the costs are entered; 0 for the other way
    SpentAsWhole = 156,
    ReportedByNorms = 157,
    ReportedAsWhole = 158,
    SpentByNorms = 163,

    // Over the displayed period that ends with the one asked for; money in the displayed unit
    ShownReportedSum = 200,
    ShownReportedQuantity = 201,
    ShownReportedPrice = 202,
    ShownOutputSum = 300,
    ShownOutputQuantity = 301,
    ShownOutputPrice = 302,
    ShownSum = 350,
    ShownQuantity = 351,
    ShownPrice = 352,

    // The same from the start of the year
    YearSum = 400,
    YearQuantity = 401,
    YearPrice = 402,
};

} // namespace EcoCode

// Every economic row begins with these columns; one-value rows have the first alone.
namespace EcoColumn {
enum Column : int { Sum = 0, Quantity = 1, Price = 2 };
}

constexpr ValueColumn sumColumn(int code, int column, int firstPeriod = 1)
{
    return {.code = code, .column = column, .role = Role::Sum, .money = Money::Variant, .firstPeriod = firstPeriod};
}
constexpr ValueColumn quantityColumn(int code, int column, int firstPeriod = 1)
{
    return {.code = code, .column = column, .kind = Kind::Quantity, .role = Role::Quantity, .firstPeriod = firstPeriod};
}
constexpr ValueColumn priceColumn(int code, int column, int firstPeriod = 1)
{
    return {.code = code,
        .column = column,
        .kind = Kind::Price,
        .role = Role::Price,
        .money = Money::Variant,
        .firstPeriod = firstPeriod};
}

inline constexpr std::array<ValueColumn, 1> oneValueColumns = {{
    {.code = EcoCode::Sum, .column = EcoColumn::Sum, .role = Role::Sum, .money = Money::Variant},
}};

inline constexpr std::array<ValueColumn, 4> ecoColumns = {{
    oneValueColumns[0],
    {.code = EcoCode::Quantity, .column = EcoColumn::Quantity, .kind = Kind::Quantity, .role = Role::Quantity},
    {.code = EcoCode::SpentQuantity, .column = EcoColumn::Quantity, .kind = Kind::Quantity, .role = Role::Quantity},
    {.code = EcoCode::Price,
        .column = EcoColumn::Price,
        .kind = Kind::Price,
        .role = Role::Price,
        .money = Money::Variant,
        .firstPeriod = 0},
}};

// The columns of a base class and those that a class adds: withColumns(ecoColumns, {{.code = ..., .column = 3}, ...}).
template<std::size_t Base, std::size_t More>
constexpr std::array<ValueColumn, Base + More> withColumns(
    const std::array<ValueColumn, Base> &base, const ValueColumn (&more)[More])
{
    std::array<ValueColumn, Base + More> all{};
    std::copy_n(more, More, std::copy(base.begin(), base.end(), all.begin()));
    return all;
}
