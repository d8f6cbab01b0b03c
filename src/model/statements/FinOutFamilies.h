#pragma once

#include "FinGlobalFamilies.h"
#include "FinLocalBaseFamily.h"

// A statement that the program works out.
class TFinLocalOutFamily : public TFinLocalBaseFamily {
public:
    TFinLocalOutFamily(int familyNo, int second, int section)
        : TFinLocalBaseFamily(familyNo, second, {TFinGlobalOutFamily::Number, section, "TFinLocalOutItem"})
    {
    }
};

// The report's figures of each single period.
class TFinLocalReportOutFamily final : public TFinLocalOutFamily {
public:
    static constexpr const char *ClassName = "TFinLocalReportOutFamily";

    TFinLocalReportOutFamily() : TFinLocalOutFamily(109, 8, 11) {}
    const char *className() const override { return ClassName; }
    int second() const override { return variant()->GetIsFact() ? 8 : 116; } // plans read it last, facts first
};

// Planned payments by their terms. The counterparties fill it.
class TFinLocalBalanceDataFamily final : public TFinLocalOutFamily {
public:
    static constexpr const char *ClassName = "TFinLocalBalanceDataFamily";

    TFinLocalBalanceDataFamily() : TFinLocalOutFamily(110, 115, 6) {}
    const char *className() const override { return ClassName; }
};

// The forecast balance sheet.
class TFinLocalBalanceOutFamily final : public TFinLocalOutFamily {
public:
    static constexpr const char *ClassName = "TFinLocalBalanceOutFamily";

    TFinLocalBalanceOutFamily() : TFinLocalOutFamily(108, 117, 10) {}
    const char *className() const override { return ClassName; }
};
