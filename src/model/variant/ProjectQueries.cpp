#include "Project.h"

#include "base/DataFolder.h"
#include "base/TextTable.h"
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
    const auto found = std::find_if(table.rows.begin(), table.rows.end(), [&](const QStringList &row) { return row.value(codeAt) == code; });
    return found == table.rows.end() ? code : code + QStringLiteral(" — ") + found->value(titleAt);
}

QString detail(const TOrgExtInfo &info, int index)
{
    return index >= 1 && index <= int(std::size(orgDetails)) ? info.*orgDetails[index - 1] : QString();
}

} // namespace

QString GetOKVEDCaption(const QString &code) { return activityCaption(QStringLiteral("OKVED.dbf"), code); }
QString GetOKONXCaption(const QString &code) { return activityCaption(QStringLiteral("OKONX.dbf"), code); }

bool TProject::IsBalanceEmpty(int period, int column) const
{
    const auto *balance = statement(*this, !isFact ? 108 : IsSimplifiedTax() ? 128 : 104);
    return !balance || balance->isEmpty(period, column);
}

bool TProject::IsReportEmpty(int period, int column) const
{
    const auto *report = statement(*this, !isFact ? 109 : IsSimplifiedTax() ? 127 : 105);
    return !report || report->isEmpty(period, column);
}

bool TProject::HasItemThat(int period) const
{
    const auto holds = [&](const TFamily *family) {
        const auto rows = family ? family->rows() : std::vector<TVyrItem *>();
        return std::any_of(rows.begin(), rows.end(), [&](const TVyrItem *row) { return row->GetData(period, 0) != Fixed(); });
    };
    return isFact ? holds(family(IsSimplifiedTax() ? 128 : 104)) : std::any_of(m_families.begin(), m_families.end(), holds);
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
    case 601: return number(linkedVarNum);
    case 602: return number(varNum);
    case 603: return number(entNum);
    case 606: return notes;
    case 607: return pair(0);
    case 608: return pair(2);
    case 610: return detail(m_orgRecord, index);
    case 611: return attachedFileName;
    case 612: return 0;
    case 614: return GetYearEndIndex();
    case 615: return GetOKVEDCaption(index == 0 ? m_orgRecord.okved : okved);
    case 616: return extraCodeId > 0 ? GetOKONXCaption(extraCode) : QString();
    case 617: return opfTitle;
    case 618: return kfsTitle;
    case 619: return kpp;
    case 620: return ogrn;
    case 630: return entName;
    case 631: return m_orgRecord.fullTitle;
    case 632: return prjName;
    case 633: return planKind;
    case 634: return entType;
    case 635: return int(m_lookUp.kind);
    case 636: return m_periods.GetDate(m_lookUp.from);
    case 637: return m_periods.GetDate(m_lookUp.to);
    case 638: return GetLookUpScaledCurrencyName();
    case 639: return inn;
    case 640: return okpo;
    case 641: return QString::number(okopf);
    case 642: return QString::number(okfs);
    case 660: return int(!IsSimplifiedTax() && (hasUserRows(*this, 104) || hasUserRows(*this, 105)));
    case 661: return int(hasUserRows(*this, 104));
    case 662: return int(hasUserRows(*this, 105));
    case 689: return int(IsReportEmpty(index, extra));
    case 690: return int(IsBalanceEmpty(index, extra));
    }
    const TFamily *asked = familyAsked(code, index);
    return asked ? asked->GetParam(code, index, extra) : std::nullopt;
}

const TFamily *TProject::familyAsked(int code, int index) const
{
    constexpr int UseOfProfit = 8192;
    switch (code) {
    case 655: return family(80);
    case 663: return family(index == UseOfProfit ? 11 : 1);
    case 664: return family(8);
    case 2100: case 2101: case 2102: case 2103: return family(99);
    default: return nullptr;
    }
}
