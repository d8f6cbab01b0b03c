#pragma once

// What other programs ask by number, through GetParam. This program never does.

// Questions to a variant.
namespace Query {

enum Number : int {
    FullName = 2,
    Remark = 10, // always empty
    RepaysInPercent = 192, // of a group of partners, or a kind of payment rows
    LinkedVariant = 601,
    VariantNumber = 602,
    EnterpriseNumber = 603,
    BaseVariant = 604,
    UnionCount = 605,
    Notes = 606,
    FirstAnalysisPair = 607,
    SecondAnalysisPair = 608,
    EnterpriseDetail = 610,
    AttachedFile = 611,
    Reserved = 612, // always 0
    YearEndPeriod = 614,
    ActivityCaption = 615, // by the classifier OKVED
    OldActivityCaption = 616, // by the classifier OKONX
    LegalForm = 617,
    Ownership = 618,
    Kpp = 619,
    Ogrn = 620,
    EnterpriseName = 630,
    EnterpriseFullName = 631,
    VariantName = 632,
    PlanKind = 633,
    Activity = 634,
    ShownPeriodKind = 635,
    FirstShownDate = 636,
    LastShownDate = 637,
    ShownMoneyUnit = 638,
    Inn = 639,
    Okpo = 640,
    Okopf = 641,
    Okfs = 642,
    FamilyCount = 651,
    Partners = 655, // the list of the counterparties; the next two go to their family only
    PartnerTerms = 656, // the row of a counterparty, by its id and role
    LinkPartners = 657, // true if none is left without a link to the general list
    HasUserStatementRows = 660,
    HasUserBalanceRows = 661,
    HasUserReportRows = 662,
    HasUserEconomicRows = 663,
    HasUserCashFlowRows = 664,
    ReservedText = 677, // always empty
    IsReportEmpty = 689,
    IsBalanceEmpty = 690,
    YearlyRefinancingRate = 2100, // these four are per cent, of the period given as the second argument
    YearlyCurrencyRate = 2101,
    InterestNorm = 2102, // up to which interest on loans in roubles is deductible; 0: without a limit
    CurrencyInterestNorm = 2103,
    FirstRate = YearlyRefinancingRate, // the family of rates answers from here ...
    LastRate = CurrencyInterestNorm, // ... to here
    ExchangeRate = 2104, // at the end of a period; only the family of rates itself is asked
};

} // namespace Query

// Questions that a variant passes on to the program.
namespace HostQuery {

enum Number : int {
    ChooseUnit = 110, // asks the user, starting at the unit given; these four take the code of a unit of measure
    UnitName = 111,
    BasicUnit = 112,
    UnitFactor = 113, // to the unit given second
    ActivityCode = 621, // of the current variant, as files store it
    ActivityName = 622, // of that code; of the current variant's for a negative one
    IsOtherActivity = 623, // the current variant has none of the named activities
    GrowthOptions = 626,
    SharedList = 627, // only the analysis programs fill it
};

} // namespace HostQuery

// Questions to any row.
namespace RowQuery {

enum Number : int {
    Name = 2,
    Value = 3,
    Remark = 10, // always empty
    UnitName = 111,
    Code = 187,
    HasExcise = 181, // of a partner's row
    PartnerId = 195,
    CodeCaption = 190, // what the value of a code is called in a kind of window
    PrintedSign = 191, // how documents print the value
    ScaledValue = 197,
    ValueKind = 199,
    Sum = 200, // what the row answers as the value of that code
    IsAlive = 249,
    StepMaximum = 280,
    StepMinimum = 281,
    StepAverage = 282,
    ShownSum = 283,
    BranchCount = 651,
};

} // namespace RowQuery

// Questions to economic rows, with the current and the base period.
namespace EcoQuery {

enum Number : int {
    GroupCaption = 10, // a selector instead of the period
    ValueIndex = 210,
    VolumeIndex = 211,
    PriceIndex = 212,
    GrowthEffect = 220,
    VolumeEffect = 221,
    PriceEffect = 222,
    ValueGrowth = 230,
    VolumeGrowth = 231,
    PriceGrowth = 232,
    HoldsInput = 652,
};

} // namespace EcoQuery

// Questions to products.
namespace ProductQuery {
enum Number : int {
    ProductionIndex = 216, // of the second period against the first
    Consumers = 270, // the norms by which other products use it
    IsPlanned = 271,
};
} // namespace ProductQuery

// Questions to goods. The indices are of the second period against the first.
namespace GoodsQuery {
enum Number : int {
    FullUnitCost = 205, // from the second period to the first, with the costs of trading shared by revenue
    CostIndex = 213,
    UnitCostIndex = 215,
};
} // namespace GoodsQuery

// Questions to products and services: how much of an expense they hold (see ExpenseIn.h). They take its packed id, then
// the period.
namespace ExpenseQuery {
enum Number : int {
    InOneUnit = 170,
    InSales = 254,
    InOwnOutput = 260,
    Consumed = 264,
    InProgress = 266,
    MineralTax = 268,
    InOutput = 272,
    InFinalOutput = 274,

    // In the displayed money unit; the outputs over the displayed period that ends with the one asked for
    ShownInOwnOutput = 262,
    ShownConsumed = 265,
    ShownInProgress = 267,
    ShownInOutput = 273,
};
} // namespace ExpenseQuery

// Questions about the costs of a fact variant. Families take the period as their last argument.
namespace FactCostQuery {
enum Number : int {
    ShareOfCosts = 250, // of a row: its fraction of all costs of the period
    Coefficient = 251, // see costToCost
    CostsByNorms = 252, // those of the things sold for the code ReportedSum, else those that were spent
};
} // namespace FactCostQuery

// Questions to the costs of a plan, for a period. They hand an ExpenseQuery on to the products.
namespace CostQuery {
enum Number : int {
    // For a value code: the costs that follow norms, and all others
    ByNorms = 252,
    WithoutNorms = 253,
};
} // namespace CostQuery

// Questions to an asset or a group of them.
namespace AssetQuery {
enum Number : int {
    ShownRate = 301, // of the periods that are shown as one
    ShownAcquisition = 302,
    HoldsExisting = 310, // a group: assets of that origin
    HoldsUnfinished = 311,
    HoldsPlanned = 312,
    IsForSale = 313,
    LandPeriod = 314,
    CommissionPeriod = 315,
};
} // namespace AssetQuery

// Questions to loans, leases and their families.
namespace LoanQuery {
enum Number : int {
    IsDeleted = 9, // a loan, a row of a lease
    HoldsEnteredValues = 652, // a row of a lease: -1 or 0
    LeasingPayments = 704, // a lease: to pay in the period
    LeasingVat = 705,
    LeasingRowOfKind = 706, // any row of a lease: another one of the same lease
    ServiceCount = 707, // the row of a lease's additional services

    // The families
    LoanItem = 420, // by group and ident
    LeasingSum = 708, // by the ident of a LeasingRow
    LastLeasingGroup = 701,
    CurrentLeasingGroup = 702,
    Balance = 2301,
    InterestOnBalance = 2302, // the part of the interest that falls on what is still owed at the period's end
    Obtained = 2303,
    InterestToPay = 2304,
};
} // namespace LoanQuery

// Questions to the cash-flow report, with a period as the last argument.
namespace FlowQuery {
enum Number : int {
    ProposedCode = 185, // of a line: the code for a new row below it
    EditionRoot = 186,
    Switches = 401, // also changed under this number
    EditionOfPeriod = 692,
};
} // namespace FlowQuery
