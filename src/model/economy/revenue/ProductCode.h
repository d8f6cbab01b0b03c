#pragma once

#include "model/economy/EcoCode.h"

// The value codes of products, beside those of EcoCode: there the sum is the revenue and the quantity what was sold.
// Quantities are in the product's unit.
namespace ProductCode {

enum Code : int {
    Produced = 3,
    Stock = 7, // quantity at the end of the period; period 0: the opening stock
    OutputCost = 14, // money: what the period's output has cost
    CostOfSales = 15, // money
    SoldAtUnitCost = 16, // money: the same without the costs of selling
    StockValue = 17, // money
    OutputAtPrice = 32, // money: the output at the price of sale
    ClosingStock = 107, // quantity at the end of the period, also where Stock is typed but was left blank

    // Of planned products
    ToMaterials = 4, // quantity handed to the store of materials
    UsedAsSemi = 5, // quantity that other products took as a semi-product
    InProgress = 6, // money: work in progress at the end of the period
    Lost = 8, // quantity; kept, but no calculation reads it
    CustomersSum = 10, // the names that customers' rows have for sum and price
    CustomersPrice = 12,
    ExportDuty = 13, // money
    Excise = 18, // money
    SemiCost = 19, // of a semi-product: the cost of one unit; period 0: the value of its opening stock
    Spare = 20, // kept for other programs
    OtherTotalInThousands = 21, // the next one, divided by 1000
    OtherTotal = 22, // of the total of all products; kept for other programs
    WipPercent = 23, // of the opening work in progress and the period's costs, what stays in progress
    UsedInProduction = 24, // quantity: as a material or as a semi-product
    SemiInOutput = 25, // quantity of a semi-product in the finished output of other products
    SemiInProgress = 26, // and in their work in progress
    SemiUsedCost = 36, // money
    OnlyCustomerSum = 40, // read as sum, quantity and price; written to the only customer
    OnlyCustomerQuantity = 41,
    OnlyCustomerPrice = 42,
    SemiStockValue = 55, // money: of all semi-products in a group
    SemiOutputCost = 56,
    Unfinished = 58, // money: semi-products and work in progress together
    SemiSoldAtUnitCost = 119,

    // The cost price. Shares are fractions, "unit" is money for one unit, the rest is money.
    BaseShare = 151,
    IndirectShare = 152,
    UnitCostOfSales = 153,
    UnitCostWithoutOverheads = 154,
    DirectCosts = 155,
    IndirectCosts = 156,
    UnitDirectCosts = 157,
    UnitIndirectCosts = 158,
    UnitOverheads = 159,
    WageContributions = 160,
    PassedShare = 161, // of the indirect costs in progress, what went into the output
    UnitCost = 162,
    SemiUnitDirectCosts = 170, // of a semi-product that is used in the period
    SemiUnitMaterials = 171,
    SemiUnitWages = 172,
    SemiUnitContributions = 173,
    DirectCostsBase = 181, // by which the indirect costs are shared
    MaterialsBase = 182,
    WagesBase = 183,
    SharingBase = 184, // of all products, by the variant's method
    SoldWithoutOverheads = 185,

    // Over the displayed period that ends with the one asked for
    ShownProduced = 203,
    ShownStock = 207,
    ShownUsed = 224,
    ShownOpeningStock = 267,
    ShownCalculatedStock = 287,
};

} // namespace ProductCode

// Every product row has these columns behind those of EcoColumn.
namespace ProductColumn {
enum Column : int { Produced = 3, Stock = 4, OutputCost = 5, StockValue = 6 };
}

inline constexpr auto productColumns = withColumns(ecoColumns,
    {
        {.code = ProductCode::Produced,
            .column = ProductColumn::Produced,
            .kind = Kind::Quantity,
            .role = Role::Quantity},
        {.code = ProductCode::Stock,
            .column = ProductColumn::Stock,
            .kind = Kind::Quantity,
            .role = Role::Quantity,
            .firstPeriod = 0},
        {.code = ProductCode::OutputCost,
            .column = ProductColumn::OutputCost,
            .money = Money::Variant,
            .entered = false},
        {.code = ProductCode::StockValue,
            .column = ProductColumn::StockValue,
            .role = Role::Sum,
            .money = Money::Variant,
            .firstPeriod = 0,
            .entered = false},
    });

// A product that keeps its cost price in its columns, as those of fact variants do.
inline constexpr auto costedProductColumns = [] {
    constexpr int Count = ProductCode::WageContributions - ProductCode::BaseShare + 1;
    ValueColumn table[Count] = {};
    for (int i = 0; i < Count; ++i) {
        const int code = ProductCode::BaseShare + i;
        table[i] = {.code = code,
            .column = ProductColumn::StockValue + 1 + i,
            .firstPeriod = 0,
            .entered = false,
            .real = code <= ProductCode::UnitCostOfSales,
            .stored = false};
    }
    return withColumns(productColumns, table);
}();
