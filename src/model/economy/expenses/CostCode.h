#pragma once

// The value codes of cost rows, beside those of EcoCode.
namespace CostCode {

enum Code : int {
    PayInYear = 50, // money: paid to one person since the start of the year
    WagesWithinCeiling = 51, // money: the wages on which contributions are due
    ContributionBase = 52, // money: the same with the row's part of the correction of that base
    ContributionShare = 53, // that base as a fraction of the wages
    WithSemiProducts = 57, // money: in the finished output, before semi-products pass theirs on
    VatBase = 72, // money: the costs that bear VAT
    InProgress = 133, // money: in the work in progress at the end of the period
    OutputQuantity = 1001, // the column behind EcoCode::Quantity where work in progress is planned
};

} // namespace CostCode
