#pragma once

#include "FinLocalInFamily.h"

// Statement families that differ in name, numbers and rows alone.
struct PlainStatement {
    const char *className;
    Family::Number familyNo;
    int section; // the group of its rows
    const char *rowClass;
};

class TFinPlainInFamily final : public TFinLocalInFamily {
public:
    explicit TFinPlainInFamily(const PlainStatement &kind) :
        TFinLocalInFamily(kind.familyNo, Family::evaluationOrder(kind.familyNo, true), kind.section, kind.rowClass),
        m_kind(kind)
    {
    }
    const char *className() const override { return m_kind.className; }

protected:
    void check(PeriodRange periods) override; // under the simplified tax: the property equals its sources

private:
    const PlainStatement &m_kind;
};

// A statement that the program works out.
class TFinLocalOutFamily final : public TFinLocalBaseFamily {
public:
    explicit TFinLocalOutFamily(const PlainStatement &kind) :
        TFinLocalBaseFamily(kind.familyNo, Family::evaluationOrder(kind.familyNo, true),
            {TFinGlobalOutFamily::Number, kind.section, kind.rowClass}),
        m_kind(kind)
    {
    }
    const char *className() const override { return m_kind.className; }
    int second() const override { return Family::evaluationOrder(m_kind.familyNo, variant()->GetIsFact()); }

    // A copy works out its own values. Those of the day on which a later plan starts would count twice: the profit
    // so far is in its opening balance sheet.
    void CloneTo(TFamily &) const override { }

private:
    const PlainStatement &m_kind;
};

void registerPlainStatements();
