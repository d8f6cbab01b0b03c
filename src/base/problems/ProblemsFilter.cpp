#include "ProblemsFilter.h"

#include "base/settings/IniFile.h"

using namespace Qt::StringLiterals;

namespace {

const QString section = u"ProblemsView"_s;

// The numbers of the families, which this layer knows nothing else of.
struct Subject {
    enum {
        Others = 0,
        CashFlow = 8,
        Balance = 104,
        Report = 105,
        ValueAdded = 126,
        IncomeAndExpenses = 127,
        Property = 128,
        TaxRisk = 162
    };
};

struct GroupKey {
    const char16_t *name;
    int family; // whose problems they are
    bool shown; // when the file has the section without the key
};
constexpr GroupKey groupKeys[] = {
    {u"FactF1", Subject::Balance, true},
    {u"FactF2", Subject::Report, true},
    {u"FactF4", Subject::CashFlow, true},
    {u"FactEVA", Subject::ValueAdded, true},
    {u"FactProperty", Subject::Property, true},
    {u"FactIncomeAndExpenses", Subject::IncomeAndExpenses, true},
    {u"TaxRisk", Subject::TaxRisk, false},
    {u"FactOther", Subject::Others, true},
};

struct CheckKey {
    const char16_t *name;
    int message;
};
constexpr CheckKey checkKeys[] = {{u"FactF1YearBeginAndPeriodEnd", 21001}, {u"FactF2AnalogAndReportPeriod", 21011},
    {u"FactF4YearBeginAndPeriodEnd", 21021}};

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
        if (checkKeys[check].message == id)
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
