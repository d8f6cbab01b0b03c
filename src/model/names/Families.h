#pragma once

// The numbers of the families of rows. Files store them, so they never change.
namespace Family {

enum Number : int {
    // Economic data of fact variants
    FactCosts = 1,
    FactRevenue = 2,
    FactProfit = 3,
    CashFlow = 8, // the cash-flow report, form 4
    Budget = 9, // settlements with the budget
    FactProfitUse = 11,
    CashFlowAnalysis = 44,

    // Plans
    Revenue = 20, // products, services or other revenue; trade has Goods instead
    Costs = 21, // asked for this, a variant answers its main cost family: FactCosts, Costs or TradeCosts
    OtherOperations = 22, // other income and expenses
    Taxes = 23,
    Profit = 24,
    FixedAssets = 25,
    Investments = 26,
    ConstructionInterest = 27,
    Loans = 29,
    LoanService = 30,
    OtherCashFlows = 31,
    OpeningDebts = 32,
    RevenueByPayment = 33,
    ProfitUse = 34,
    TradeCosts = 36,
    Payments = 37, // terms on which wages and taxes are paid
    Leasing = 38,
    KeyFigures = 41, // only the analysis programs have it
    Partners = 80,

    // Both
    Goods = 35,
    Totals = 60, // leads to the totals of revenue, costs and profit, whichever family holds them
    Rates = 99, // interest rates and inflation

    // Statements
    Balance = 104, // in a plan: the opening balance sheet
    Report = 105, // profit and loss
    ReportAddition = 106,
    Shares = 107,
    BalanceOutput = 108, // the analytical balance sheet; in a plan: the forecast
    ReportOutput = 109, // the report's figures of each single period
    PlannedPayments = 110,
    AdditionalData = 111,
    IncomeAndExpenses = 127, // simplified tax
    Property = 128, // simplified tax

    // Shared by all variants
    FirstGlobal = 10000,
    GlobalStatementInput = 10103,
    GlobalStatementOutput = 10113,
};

// The global family whose rows are the pattern for those of a variant's family.
constexpr int globalOf(int family) { return FirstGlobal + family; }

// The place of a family in the order of evaluation. Files store it as the family's second number.
constexpr int evaluationOrder(Number family, bool isFact = false)
{
    switch (family) {
    case Balance: return 1;
    case Report: return 2;
    case ReportAddition: return 3;
    case Shares: return 4;
    case AdditionalData: return 5;
    case IncomeAndExpenses: return 6;
    case Property: return 7;
    case Rates: return 9;
    case Loans: return 10;
    case Goods: return isFact ? 100 : 10;
    case LoanService: return 11;
    case Investments: return 20;
    case ConstructionInterest: return 21;
    case FixedAssets: return 25;
    case Revenue: return 30;
    case Leasing: return 35;
    case Costs:
    case TradeCosts: return 40;
    case OpeningDebts: return 54;
    case OtherCashFlows: return 55;
    case ProfitUse: return 56;
    case Partners: return 59;
    case RevenueByPayment: return 61;
    case Taxes: return 63;
    case OtherOperations: return 65;
    case Payments: return 67;
    case Profit: return 75;
    case FactRevenue: return 100;
    case FactCosts: return 101;
    case FactProfit: return 102;
    case CashFlow: return 105;
    case Budget: return 106;
    case FactProfitUse: return 107;
    case CashFlowAnalysis: return 108;
    case Totals: return 110;
    case PlannedPayments: return 115;
    case ReportOutput: return isFact ? 8 : 116;
    case BalanceOutput: return 117;
    default: return 0;
    }
}

} // namespace Family
