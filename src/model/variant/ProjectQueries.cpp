#include "Project.h"
#include "VariantHost.h"

#include "base/files/DataFolder.h"
#include "base/files/TextTable.h"
#include "model/economy/EcoFamily.h"
#include "model/names/ProfitRows.h"
#include "model/names/Queries.h"
#include "model/names/RevenueRows.h"
#include "model/objects/ExchangeProcs.h"
#include "model/statements/FinLocalInFamily.h"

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

// Code, dash, title; the bare code when the classifier doesn't know it.
QString activityCaption(const QString &classifier, const QString &code)
{
    if (code.isEmpty())
        return {};
    const TextTable table = TextTable::readFixedWidth(dataFolder(QStringLiteral("Templates")) + u'/' + classifier);
    const int codeAt = table.column(u"CODE"), titleAt = table.column(u"TITLE");
    const auto found = std::find_if(
        table.rows.begin(), table.rows.end(), [&](const QStringList &row) { return row.value(codeAt) == code; });
    return found == table.rows.end() ? code : code + QStringLiteral(" — ") + found->value(titleAt);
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

} // namespace

QString GetOKVEDCaption(const QString &code) { return activityCaption(QStringLiteral("OKVED.dbf"), code); }
QString GetOKONXCaption(const QString &code) { return activityCaption(QStringLiteral("OKONX.dbf"), code); }

QString TProject::oldActivityCaption() const { return extraCodeId > 0 ? GetOKONXCaption(extraCode) : QString(); }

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

// The rates and the forecast balance of a plan have values in every period, so its revenue and costs tell.
bool TProject::HasItemThat(int period) const
{
    const auto holds = [period](const TVyrItem *row) { return row && row->GetData(period, 0) != Fixed(); };
    if (!isFact)
        return holds(findRow(TotalRow::Revenue)) || holds(findRow(TotalRow::Costs));
    const TFamily *statement = family(IsSimplifiedTax() ? Family::Property : Family::Balance);
    return statement && std::ranges::any_of(statement->rows(), holds);
}

// The program fills in the rates and the usual terms of payment by itself.
bool TProject::hasEntriesIn(int period) const
{
    const auto isEntered = [&](const TVyrItem *row) {
        const bool isPlannedTax = !isFact && row->HasEcoFlag(EcoFlag::Tax);
        return !row->IsDeleted() && !isPlannedTax
            && std::ranges::any_of(row->rowClass().columns, [&](const ValueColumn &column) {
                   return column.entered && row->GetData(period, column.code) != Fixed()
                       && row->CanStoreValue(period, column.code);
               });
    };
    return HasItemThat(period) || std::ranges::any_of(m_families, [&](const TFamily *family) {
        constexpr int filledIn[] = {Family::Rates, Family::Taxes, Family::Payments, Family::Partners};
        return std::ranges::count(filledIn, family->GetFamilyNo()) == 0
            && std::ranges::any_of(family->rows(), isEntered);
    });
}

Fixed TProject::GetSumPlus(int from, int to) const
{
    return costsOf(*this) ? costsOf(*this)->GetSumPlus({.current = to, .base = from}) : Fixed();
}

Fixed TProject::GetSumMinus(int from, int to) const
{
    return costsOf(*this) ? costsOf(*this)->GetSumMinus({.current = to, .base = from}) : Fixed();
}

int TProject::GetItemCount() const
{
    return 1 + int(std::ranges::count_if(m_families, [](const TFamily *family) {
        return bool(VyrGetStoreProcToObject(*family));
    }));
}

int TProject::GetDateCount() const
{
    int count = m_periods.lastIndex() + 1;
    for (const TFamily *family : m_families) {
        if (family->errors.GetCount() > 0)
            count = std::min(count, family->errors.MinDateIndex());
    }
    return count;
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
    if (const TFamily *asked = familyAsked(code, index))
        return asked->GetParam(code, index, extra);
    return m_host ? m_host->GetParam(code, index, extra) : std::nullopt;
}

const TFamily *TProject::familyAsked(int code, int index) const
{
    switch (code) {
    case Query::RepaysInPercent:
    case Query::Partners: return family(Family::Partners);
    case Query::HasUserEconomicRows:
        return family(index == FactProfitUseRow::Total.group ? Family::FactProfitUse : Family::FactCosts);
    case Query::HasUserCashFlowRows: return family(Family::CashFlow);
    default: return code >= Query::FirstRate && code <= Query::LastRate ? family(Family::Rates) : nullptr;
    }
}
