#include "ProblemsFilter.h"

#include "ProblemTable.h"

#include "base/settings/IniFile.h"
#include "model/names/Families.h"

using namespace Qt::StringLiterals;

namespace {

const QString section = u"ProblemsView"_s;

constexpr int ValueAdded = 126, TaxRisk = 162; // families that only other programs make
constexpr int Others = 0;

struct GroupKey {
    const char16_t *name;
    int family; // whose problems they are
    bool shown; // when the file has the section without the key
};
constexpr GroupKey groupKeys[] = {
    {u"FactF1", Family::Balance, true},
    {u"FactF2", Family::Report, true},
    {u"FactF4", Family::CashFlow, true},
    {u"FactEVA", ValueAdded, true},
    {u"FactProperty", Family::Property, true},
    {u"FactIncomeAndExpenses", Family::IncomeAndExpenses, true},
    {u"TaxRisk", TaxRisk, false},
    {u"FactOther", Others, true},
};

struct CheckKey {
    const char16_t *name;
    int problem;
};
constexpr CheckKey checkKeys[] = {{u"FactF1YearBeginAndPeriodEnd", Problem::BalanceDiffersFromYearEnd.number},
    {u"FactF2AnalogAndReportPeriod", Problem::ReportDiffersFromYearBefore.number},
    {u"FactF4YearBeginAndPeriodEnd", Problem::CashFlowDiffersFromYearBefore.number}};

} // namespace

ProblemsFilter &problemsFilter()
{
    static ProblemsFilter filter;
    return filter;
}

bool ProblemsFilter::showsFamily(int number) const
{
    for (int group = Form1; group < TaxRisk; ++group) {
        if (groupKeys[group].family == number)
            return shows(Group(group));
    }
    return shows(Other) && (number != groupKeys[TaxRisk].family || shows(TaxRisk));
}

bool ProblemsFilter::showsMessage(int id) const
{
    for (int check = YearBeginAndPeriodEnd1; check <= YearBeginAndPeriodEnd4; ++check) {
        if (checkKeys[check].problem == id)
            return shows(Check(check));
    }
    return true;
}

void ProblemsFilter::load(const IniFile &settings)
{
    *this = ProblemsFilter();
    if (settings.names(section).isEmpty())
        return;
    for (std::size_t i = 0; i < m_groups.size(); ++i)
        m_groups[i] = settings.boolean(section, QString::fromUtf16(groupKeys[i].name), groupKeys[i].shown);
    for (std::size_t i = 0; i < m_checks.size(); ++i)
        m_checks[i] = settings.boolean(section, QString::fromUtf16(checkKeys[i].name), false);
}

void ProblemsFilter::save(IniFile &settings) const
{
    for (std::size_t i = 0; i < m_groups.size(); ++i)
        settings.set(section, QString::fromUtf16(groupKeys[i].name), m_groups[i]);
    for (std::size_t i = 0; i < m_checks.size(); ++i)
        settings.set(section, QString::fromUtf16(checkKeys[i].name), m_checks[i]);
}
