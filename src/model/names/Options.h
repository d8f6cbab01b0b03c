#pragma once

// The options of a variant. Files store each as one letter of code page 1251.
namespace Option {

enum Letter : char {
    AgriculturalTax = 'E', // the single agricultural tax replaces VAT, profit and property tax
    AutomaticWriteOff = 'e', // under that tax the costs of assets follow the legal schedule
    WorkInProgress = 'Z',
    OwnMaterials = 'F', // products are used in production
    SemiProducts = 'H',
    PropertyTaxInCosts = '\xC8', // И; else among the other expenses
    LandTaxInCosts = '\xC7', // З
    CalculatedMaterialStocks = 'm',
    CalculatedProductStocks = 'p',
    WagesRepaidInMoney = 'A', // repayments of payables are planned as amounts, else as shares
    TaxesRepaidInMoney = 'T',
    CalendarYear = '5', // a year of interest has 365 days, not 360
    HasWorkStart = 'j', // the day on which the enterprise began to work is known
    Liquidation = 'l', // of the enterprise, at the end of the plan
    ExtendedBalance = 'b',
    FullBalance = '1', // the extended view with the additional rows
    // When a debt changes, its repayments keep their percentages, else their amounts
    ReceivablesInPercent = 'D',
    PayablesInPercent = 'K',
    AssetPayablesInPercent = 'I',
    // For the analysis programs
    SimpleBankAnalysis = 'n',
    StrategicIndicators = 'f', // the second way to work out the key indicators of a strategic plan
    Transient = 'U', // never handed on to another variant
};

} // namespace Option
