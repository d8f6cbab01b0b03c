#include "EcoIndices.h"
#include "Queries.h"

#include "base/UnitsGuide.h"
#include "model/economy/EcoFamily.h"
#include "model/names/ProfitRows.h"
#include "model/session/ProjectManager.h"
#include "model/statements/FinLocalInFamily.h"
#include "model/variant/Project.h"

namespace {

const TFinLocalBaseFamily *statement(const TProject &project, int number)
{
    return dynamic_cast<const TFinLocalBaseFamily *>(project.family(number));
}

bool hasUserRows(const TProject &project, int number)
{
    const auto *entered = dynamic_cast<const TFinLocalInFamily *>(project.family(number));
    return entered && entered->hasUserRows();
}

std::optional<Param> detail(const TOrgExtInfo &info, int index)
{
    if (index < 1 || index > int(std::size(orgDetails)))
        return std::nullopt;
    return info.*orgDetails[index - 1];
}

const TEcoFamily *costsOf(const TProject &project)
{
    return dynamic_cast<const TEcoFamily *>(project.family(Family::Costs));
}

// The family that answers a question; none for all others.
const TFamily *familyAsked(const TProject &project, int question, int index)
{
    switch (question) {
    case Query::RepaysInPercent:
    case Query::Partners: return project.family(Family::Partners);
    case Query::HasUserEconomicRows:
        return project.family(index == FactProfitUseRow::Total.group ? Family::FactProfitUse : Family::FactCosts);
    case Query::HasUserCashFlowRows: return project.family(Family::CashFlow);
    default:
        return question >= Query::FirstRate && question <= Query::LastRate ? project.family(Family::Rates) : nullptr;
    }
}

QString storedActivityName(int code)
{
    const int kind = Activity::fromStored(code);
    const bool isListed =
        kind != Activity::Mixed && kind != Activity::SimplifiedTax && Activity::toStored(kind) == code;
    const QString name = isListed ? Activity::name(kind) : QString();
    return name.isEmpty() ? QStringLiteral(" Не определен ") : name;
}

} // namespace

bool TProject::IsBalanceEmpty(int period, int column) const
{
    const auto *balance = statement(*this,
        !isFact                 ? Family::BalanceOutput
            : IsSimplifiedTax() ? Family::Property
                                : Family::Balance);
    return !balance || balance->isEmpty(period, column);
}

bool TProject::IsReportEmpty(int period, int column) const
{
    const auto *report = statement(*this,
        !isFact                 ? Family::ReportOutput
            : IsSimplifiedTax() ? Family::IncomeAndExpenses
                                : Family::Report);
    return !report || report->isEmpty(period, column);
}

int TProject::GetYearEndIndex() const
{
    int index = m_periods.lastIndex();
    if (timeType != PeriodKind::Year && toTime.month() != 1) {
        while (m_periods.GetDate(index) < QDate(toTime.year() + 1, 1, 1))
            ++index;
    }
    return index;
}

Fixed TProject::GetSumPlus(int from, int to) const
{
    return costsOf(*this) ? costsOf(*this)->growthFactors({.current = to, .base = from}).plus : Fixed();
}

Fixed TProject::GetSumMinus(int from, int to) const
{
    return costsOf(*this) ? costsOf(*this)->growthFactors({.current = to, .base = from}).minus : Fixed();
}

std::optional<Param> TProject::GetParam(int code, int index, int extra) const
{
    const auto number = [](std::optional<int> value) { return value ? std::optional<Param>(*value) : std::nullopt; };
    const auto pair = [&](int first) { return analysis.pairs.at(std::size_t(first + std::clamp(extra, 0, 1))); };
    switch (code) {
    case Query::FullName: return GetFullPrjName();
    case Query::Remark:
    case Query::ReservedText: return QString();
    case Query::FamilyCount: return Count();
    case Query::BaseVariant: return number(baseVarNum);
    case Query::UnionCount: return unionCount;
    case Query::LinkedVariant: return number(linkedVarNum);
    case Query::VariantNumber: return number(varNum);
    case Query::EnterpriseNumber: return number(entNum);
    case Query::Notes: return notes;
    case Query::FirstAnalysisPair: return pair(0);
    case Query::SecondAnalysisPair: return pair(2);
    case Query::EnterpriseDetail: return detail(m_orgRecord, index);
    case Query::AttachedFile: return attachedFileName;
    case Query::Reserved: return 0;
    case Query::YearEndPeriod: return GetYearEndIndex();
    case Query::ActivityCaption: return GetOKVEDCaption(index == 0 ? m_orgRecord.okved : okved);
    case Query::OldActivityCaption: return oldActivityCaption();
    case Query::LegalForm: return opfTitle;
    case Query::Ownership: return kfsTitle;
    case Query::Kpp: return kpp;
    case Query::Ogrn: return ogrn;
    case Query::EnterpriseName: return entName;
    case Query::EnterpriseFullName: return m_orgRecord.fullTitle;
    case Query::VariantName: return prjName;
    case Query::PlanKind: return planKind;
    case Query::Activity: return entType;
    case Query::ShownPeriodKind: return int(GetLookUpTimeType());
    case Query::FirstShownDate: return m_periods.GetDate(m_lookUp.from);
    case Query::LastShownDate: return m_periods.GetDate(m_lookUp.to);
    case Query::ShownMoneyUnit: return GetLookUpScaledCurrencyName();
    case Query::Inn: return inn;
    case Query::Okpo: return okpo;
    case Query::Okopf: return QString::number(okopf);
    case Query::Okfs: return QString::number(okfs);
    case Query::HasUserStatementRows:
        return int(!IsSimplifiedTax() && (hasUserRows(*this, Family::Balance) || hasUserRows(*this, Family::Report)));
    case Query::HasUserBalanceRows: return int(hasUserRows(*this, Family::Balance));
    case Query::HasUserReportRows: return int(hasUserRows(*this, Family::Report));
    case Query::IsReportEmpty: return int(IsReportEmpty(index, extra));
    case Query::IsBalanceEmpty: return int(IsBalanceEmpty(index, extra));
    }
    if (const TFamily *asked = familyAsked(*this, code, index))
        return asked->GetParam(code, index, extra);
    return m_host ? m_host->GetParam(code, index, extra) : std::nullopt;
}

std::optional<Param> TProjectManager::GetParam(int code, int index, int extra) const
{
    const int current = Count() > 0 ? GetCurrentProject()->activityCode : 0;
    switch (code) {
    case HostQuery::ChooseUnit: {
        const std::optional<int> unit = chooseUnit ? chooseUnit(index) : std::nullopt;
        return unit ? std::optional<Param>(*unit) : std::nullopt;
    }
    case HostQuery::UnitName: return unitsGuide().GetUnitShortTitle(index);
    case HostQuery::BasicUnit: return unitsGuide().GetBasicUnitID(index);
    case HostQuery::UnitFactor: return unitsGuide().GetConversionFactor(index, extra);
    case HostQuery::ActivityCode: return current;
    case HostQuery::ActivityName: return storedActivityName(index < 0 ? current : index);
    case HostQuery::IsOtherActivity:
        return int(Count() > 0 && (current == Activity::Mixed || current == ProjectCreateStruct::OtherActivity));
    case HostQuery::GrowthOptions: return int(GrowthOptions);
    case HostQuery::SharedList: return QStringList();
    default: return std::nullopt;
    }
}
