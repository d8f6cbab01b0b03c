#pragma once

#include <array>

class IniFile;

// Which problems of fact variants the user wants to see: one choice for all of them.
class ProblemsFilter {
public:
    enum Group { Form1, Form2, Form4, Eva, Property, IncomeAndExpenses, TaxRisk, Other };
    enum Check { YearBeginAndPeriodEnd1, AnalogAndReportPeriod2, YearBeginAndPeriodEnd4 }; // of the forms 1, 2 and 4

    bool shows(Group group) const { return m_groups[group]; }
    bool shows(Check check) const { return m_checks[check] && m_groups[check]; }
    bool showsFamily(int number) const;
    bool showsMessage(int id) const;

    void set(Group group, bool shown) { m_groups[group] = shown; }
    void set(Check check, bool shown) { m_checks[check] = shown; }

    void load(const IniFile &settings); // all is shown until the user has chosen
    void save(IniFile &settings) const;

private:
    std::array<bool, 8> m_groups = {true, true, true, true, true, true, true, true};
    std::array<bool, 3> m_checks = {true, true, true};
};

// The filter in effect.
ProblemsFilter &problemsFilter();
