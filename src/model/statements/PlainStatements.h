#pragma once

#include "FinLocalInFamily.h"

// Statement families that differ in name, numbers and rows alone.
struct PlainStatement {
    const char *className;
    int familyNo, section; // where its rows stand among the global ones
    int factSecond, planSecond;
    const char *rowClass;
};

class TFinPlainInFamily final : public TFinLocalInFamily {
public:
    explicit TFinPlainInFamily(const PlainStatement &kind) : TFinLocalInFamily(kind.familyNo, kind.factSecond, kind.section, kind.rowClass), m_kind(kind) {}
    const char *className() const override { return m_kind.className; }

private:
    const PlainStatement &m_kind;
};

// A statement that the program works out.
class TFinLocalOutFamily final : public TFinLocalBaseFamily {
public:
    explicit TFinLocalOutFamily(const PlainStatement &kind)
        : TFinLocalBaseFamily(kind.familyNo, kind.factSecond, {TFinGlobalOutFamily::Number, kind.section, kind.rowClass}), m_kind(kind)
    {
    }
    const char *className() const override { return m_kind.className; }
    int second() const override { return variant()->GetIsFact() ? m_kind.factSecond : m_kind.planSecond; }

private:
    const PlainStatement &m_kind;
};

void registerPlainStatements();
