#pragma once

#include "ByGlbFamily.h"
#include "FinCalculator.h"

// From which group of which global family a statement takes its rows, and of what class they are.
struct StatementSection {
    int family, group;
    const char *rowClass;
};

// A statement of a variant.
class TFinLocalBaseFamily : public TByGlbFamily {
public:
    TFinLocalBaseFamily(int familyNo, int second, StatementSection section) :
        TByGlbFamily(familyNo, second), m_section(section)
    {
    }

    int section() const { return m_section.group; }
    TFinLocalBaseItem *row(int ident) const;

    bool IsItemApplicable(const TVyrItem &) const override { return true; } // its flags have other meanings
    void Evaluate(int from, int to) override;
    bool isEmpty(int period, int column) const; // all its totals are 0

protected:
    int templateFamily() const override { return m_section.family; }
    bool wants(const TVyrItem &master) const override;
    const char *rowClass() const override { return m_section.rowClass; }

    virtual void check(PeriodRange) { } // files the problems of these periods

private:
    const StatementSection m_section;
    TFinCalculator m_calculator;
    bool m_bound = false;
};
