#pragma once

#include <cstdint>

// The value codes of material rows. Sums are money, quantities are in the row's unit, prices money for one unit.
// Code 0 is what the use costs the enterprise, with customs and excise; code 2 the price that goes with it.
namespace Material {

enum Code {
    BoughtSum = 4,
    BoughtQuantity = 5,
    BoughtPrice = 6,
    SuppliersSum = 7, // the names that suppliers' rows have for sum and price
    SuppliersPrice = 8,
    SaleProceeds = 9,
    SoldAtCost = 10,
    SoldQuantity = 11,
    SoldPrice = 12, // at cost

    ExciseUsed = 13, // on what was used: the next two together
    ExciseOffset = 16, // set off against the excise on sales
    ExciseInCost = 17,
    ExciseSold = 18,
    ExciseInStock = 19,
    ExciseToSuppliers = 20,
    CustomsPayments = 21, // the next four together
    ImportDuty = 22,
    CustomsFee = 23,
    ImportVat = 24,
    ImportExcise = 25,

    UsedSum = 26, // at the price of the store
    UsedPrice = 27,
    Vat = 28, // on purchases
    IssuedQuantity = 29, // used and sold
    UsedQuantity = 34,

    StockSum = 37, // at the end of the period; period 0: the opening stock
    StockQuantity = 38,
    StockPrice = 39,

    ReceivedSum = 40, // from own production
    ReceivedQuantity = 41,
    ReceivedPrice = 42,
    OnlySupplierSum = 44, // read as bought; written to the only supplier
    OnlySupplierQuantity = 45,
    OnlySupplierPrice = 46,

    ExcisePaid = 58, // by the suppliers' terms, and to the customs
    SoldWithTaxes = 59, // at cost, with the excise or VAT that is not recovered
    SaleResult = 60,
    VatInCost = 71, // under the agricultural tax
    InProgressQuantity = 132, // in the products' work in progress

    ClosingSum = 137, // the stock at the end of the period, also where it is typed but was left blank
    ClosingQuantity = 138,
    ClosingPrice = 139,

    ShownBoughtSum = 204, // over the periods that are shown as one
    ShownBoughtQuantity = 205,
    ShownBoughtPrice = 206,
    ShownOpeningQuantity = 267,
    ShownOpeningSum = 277,
    ShownStockQuantity = 287,
    ShownStockSum = 297,

    PeriodBefore = 10000, // added to any code of a planned material
};

} // namespace Material

// The bits of a material's options.
namespace MaterialOption {

inline constexpr std::uint32_t Imported = 0x1, ExciseOffset = 0x4, ExciseInCost = 0x8,
                               Excise = ExciseOffset | ExciseInCost,
                               InMoney = 0x8000; // norms and stock are kept in money alone

} // namespace MaterialOption
