#include "ProblemFilter.h"

#include "base/IniFile.h"

#include <algorithm>

namespace {

const QString section = QStringLiteral("ProblemsView");

constexpr struct {
    const char16_t *name;
    int family;
    bool shown = true;              // unless the settings say otherwise
    const char16_t *check = nullptr;
    int checkBit = 0;
} switches[] = {
    {u"FactF1", 104, true, u"FactF1YearBeginAndPeriodEnd", 1},
    {u"FactF2", 105, true, u"FactF2AnalogAndReportPeriod", 2},
    {u"FactF4", 8, true, u"FactF4YearBeginAndPeriodEnd", 4},
    {u"FactEVA", 126},
    {u"FactProperty", 128},
    {u"FactIncomeAndExpenses", 127},
    {u"TaxRisk", 162, false},
    {u"FactOther", 0},
};

} // namespace

void ProblemFilter::load(const IniFile &settings)
{
    families.clear();
    checks = 0;
    if (settings.names(section).isEmpty())
        return;
    for (const auto &s : switches) {
        const bool shown = settings.boolean(section, QString::fromUtf16(s.name), s.shown);
        if (!shown)
            families.insert(s.family);
        if (s.check && !(shown && settings.boolean(section, QString::fromUtf16(s.check))))
            checks |= s.checkBit;
    }
}

void ProblemFilter::save(IniFile &settings) const
{
    for (const auto &s : switches) {
        settings.set(section, QString::fromUtf16(s.name), !families.contains(s.family));
        if (s.check)
            settings.set(section, QString::fromUtf16(s.check), (checks & s.checkBit) == 0);
    }
}

bool ProblemFilter::hides(int family) const
{
    const bool ownSwitch = std::any_of(std::begin(switches), std::end(switches), [&](const auto &s) { return s.family == family; });
    return families.contains(ownSwitch ? family : 0);
}
