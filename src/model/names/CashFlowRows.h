#pragma once

#include "Families.h"
#include "RowKey.h"

// The editions of the cash-flow report. The number of an edition is the group of its rows.
namespace FlowEdition {
inline constexpr int Data = 0; // no edition: the rows that hold the amounts of all
inline constexpr int Form2003 = 16, Form2011 = 35;
} // namespace FlowEdition

// The quantities of the cash-flow report. Each has the same ident in every edition.
namespace FlowLine {

enum Ident : int {
    Root = 0,
    Inflows = 1, // these two stand in no form
    Outflows = 2,
    Opening = 100,
    NetFlow = 4200,
    Closing = 4300,
    ExchangeDifferences = 4400,

    OperatingHeading = 10,
    OperatingInflows = 1200,
    FromCustomers = 200,
    TaxesFromCustomers = 700,
    Rent = 950,
    BudgetFunding = 3700,
    OtherIncome = 1000,
    OtherReceipts = 1100,
    OperatingOutflows = 1400,
    ToSuppliers = 1500,
    AdvancesPaid = 1550,
    DividendsAndInterest = 1700,
    InterestPaid = 1710,
    OperatingDividends = 1730,
    PaidFromProfit = 1750,
    OperatingFlow = 2000,

    InvestingHeading = 20,
    InvestingInflows = 2700,
    DividendsReceived = 2300,
    InterestReceived = 2400,
    InvestingOutflows = 3300,
    SubsidiariesBought = 2800,
    AssetsBought = 2900,
    Construction = 2950,
    SecuritiesBought = 3000,
    LoansGranted = 3100,
    OtherInvestments = 3200,
    InvestingFlow = 3400,

    FinancingHeading = 30,
    FinancingInflows = 4600,
    OwnersDeposits = 3500,
    SharesIssued = 3550,
    FinancingOutflows = 4800,
    FinancingDividends = 4500,
    LeasesRepaid = 4000,
    OtherFinancingPayments = 4050,
    FinancingFlow = 4100,

    FirstOfUser = 16000,
};

} // namespace FlowLine

// Settlements of a fact variant with the budget.
namespace BudgetRow {
inline constexpr RowKey FromBudget{Family::Budget, 16, 0};
inline constexpr RowKey ToBudget{Family::Budget, 32, 0};
} // namespace BudgetRow

// The sections of the analysis form of the cash flows. Each stands in the group of inflows and in that of outflows.
namespace FlowAnalysisSection {
inline constexpr int Operating = 100, Investing = 110, Financing = 120;
}
