#pragma once

// The kinds of data windows. Settings files store their numbers.
namespace View {

enum Kind : int {
    // Statements
    Balance = 2,
    Report = 3,
    ReportAddition = 8,
    Shares = 9,
    Budget = 79,
    CashFlow = 81,
    BalanceAdditions = 520,
    ReportAdditions = 521,
    Forecast = 600,
    IncomeAndExpenses = 606,
    Property = 607,

    // Economic data of fact variants
    FactProducts = 10,
    FactRevenue = 15,
    FactCosts = 16,
    FactProfitUse = 17,
    FactMaterials = 84,
    FactStaff = 85,
    FactServiceRevenue = 301,
    FactOtherRevenue = 302,
    FactServiceCosts = 303,
    FactOtherStaff = 304,
    FactGoods = 360,
    FactGoodsCost = 361,
    FactGoodsRevenue = 362,
    FactTradeCosts = 363,

    // Norms, in facts and plans
    MaterialNorms = 36,
    VariableCostNorms = 77,

    // Plans of production
    Production = 21,
    Sales = 22,
    Materials = 23,
    MaterialStocks = 24,
    Staff = 26,
    Costs = 27,
    ProductStocks = 30,
    MaterialSales = 31,
    SemiProductNorms = 44,
    WorkInProgress = 78,

    // Plans of trade
    Goods = 60,
    GoodsPurchases = 61,
    GoodsSales = 62,
    TradeCosts = 63,
    GoodsStocks = 64,
    GoodsLosses = 65,
    TradeStaff = 68,

    // Plans of services and other activity
    ServiceRevenue = 321,
    OtherRevenue = 323,
    ServiceCosts = 324,
    OtherStaff = 326,
    ServiceMaterials = 327,

    // Fixed assets
    Investments = 28,
    AssetSales = 29,
    Depreciation = 37,
    AssetCustoms = 49,
    AssetWriteOff = 91,
    OpeningAssets = 92,
    OpeningInvestments = 93,
    OwnMeans = 97,
    OwnMeansInvested = 98,

    // Taxes and profit
    OtherActivity = 25,
    Taxes = 32,
    OtherCashFlows = 34,
    Rates = 38,
    FarmTaxBase = 41,
    Contributions = 42,
    OilSections = 43,
    ProfitUse = 94,
    TaxesByBudget = 95,
    VatCorrection = 96,

    // Customers, suppliers and debts
    Payables = 35,
    Receivables = 40,
    ProductExportDuties = 45,
    MaterialExcise = 46,
    MaterialCustoms = 47,
    ProductCustomers = 50,
    ProductCustomerSales = 51,
    MaterialSuppliers = 52,
    MaterialSupplierPurchases = 53,
    AssetSuppliers = 54,
    Debtors = 58,
    Creditors = 59,
    GoodsCustoms = 66,
    GoodsSalePayments = 67,
    PaymentTerms = 70,
    GoodsCustomers = 71,
    GoodsCustomerSales = 72,
    GoodsSuppliers = 73,
    GoodsSupplierPurchases = 74,
    CustomerExcise = 75,
    SupplierExcise = 76,
    ServiceCustomers = 322,
    ServiceSuppliers = 325,

    // Loans and leasing
    OpeningLoans = 55,
    Loans = 56,
    Leasing = 90,

    // Others
    Base = 0,
    Problems = 401,

    // Windows of the analysis programs, which share the settings files with this one
    ProblemsOfAnalysis = 402,
    InvestmentSummary = 450,
    FinancialSummary = 800,
    ShortSummary = 810,
    Chart = 1001,
    AnalysisReport = 1023,
    AnalysisConclusion = 1046,
};

} // namespace View
