#pragma once

// The versions of the file format in which the head of a variant got or lost a field.
namespace HeadVersion {

enum : int {
    EntryOfWages = 4, // before, the stored value meant something else
    CostSharing = 9,
    Options = 10, // and the dates of saving and of import
    LegalCodes = 11,
    SpareNumberDropped = 12,
    RepaymentOptions = 14,
    PlanKind = 15, // and the activity by OKVED
    LegalTitles = 17, // and the choice of the balance sheet's view
    Notes = 18,
    Creator = 19,
    EnterpriseDetails = 21,
    Kpp = 25, // in place of the activity by OKONX
    PlanKindWithFacts = 26, // before, 0 was the ordinary plan
    Ogrn = 27, // and the day on which work began
    ActivityCode = 28,
    FarmCosts = 31, // farms got the cost family of production
};

} // namespace HeadVersion
