#pragma once

// Questions that a variant answers through GetParam. The analysis programs ask them by number.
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

// Questions that a row answers through GetParam.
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
    Sum = 200, // also the value code under which the row keeps it
    IsAlive = 249,
    StepMaximum = 280,
    StepMinimum = 281,
    StepAverage = 282,
    ShownSum = 283,
    BranchCount = 651,
};

} // namespace RowQuery
