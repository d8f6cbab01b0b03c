#pragma once

#include "base/money/Currency.h"
#include "base/periods/DateManager.h"

#include <QString>

#include <optional>

struct TOrgExtInfo;

// The parameters of a variant, as passed between the program, its variants and the wizard.
struct ProjectCreateStruct {
    enum StoredActivity : int {
        Production = 1,
        Trade = 2,
        Services = 3,
        Agriculture = 4,
        OtherActivity = 100,
        SimplifiedTaxation = 101
    };
    enum Kind : int {
        FactVariant = 0,
        Plan = 1,
        OperatingEnterpriseProject = 2,
        NewEnterpriseProject = 3,
        StrategicPlan = 4
    };

    static constexpr int LongestPrjName = 40;

    // Kind
    int EntType = 0; // a StoredActivity
    int ActivityCode = -1;
    bool IsFact = false;
    int PlanKind = FactVariant; // a Kind
    int PlanOption = 0; // number of variants joined into this one
    QString FlagLetters = {}; // options, each letter once, in ascending order

    // Periods
    PeriodKind TimeType = PeriodKind::None;
    QDate FromTime = {}, ToTime = {}; // the first day after the first and after the last period
    QDate BeginningWorkDate = {}; // first day of the month in which the enterprise began to work, with option j

    // Name and number
    QString PrjName = {};
    std::optional<int> VarNum = {}; // none: not yet numbered

    // Money
    int ScaleID = 0; // a power of ten: 0, 3, 6 or 9
    double ScaleValue = 1;
    int CurrencyID = Currency::Rouble;
    int CurrencyRateKind = -1; // that of the guide; none is installed
    int InTotal = 0;

    // Other variants
    std::optional<int> LinkedVarNum = {};
    std::optional<int> BaseVarNum = {}; // the variant without the investment project
    QDate ImportDate = {}; // of the data taken over from a pattern variant

    // Enterprise
    std::optional<int> EntNum = {};
    QString EntName = {}, CodeINN = {}, CodeOKPO = {}, CodeKPP = {}, CodeOGRN = {};
    int CodeOKFS = 0, CodeOKOPF = 0;
    QString OKFSTitle = {}, OKOPFTitle = {};
    int OKVEDID = 0;
    QString CodeOKVED = {};
    QString ExtraCode = {}; // of old variants
    int ExtraCodeID = 0;
    TOrgExtInfo *OrgExtInfo = nullptr; // the variant's own

    // Filled by an existing variant
    bool ProjectOption = false, ProjectFlag = false;

    bool operator==(const ProjectCreateStruct &) const = default;
};
