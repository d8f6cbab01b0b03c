#pragma once

#include "FinLocalInFamily.h"

// The value codes of a line of the balance sheet.
namespace BalanceColumn {
enum Code : int { PeriodEnd, YearStart, YearBefore };
}

// The balance sheet. Columns: 0 the end of the period, 1 the beginning of the year, 2 the year before.
class TFinBalanceInputFamily : public TFinLocalInFamily {
public:
    static constexpr const char *ClassName = "TFinBalanceInputFamily";
    static constexpr int Number = Family::Balance;

    TFinBalanceInputFamily() :
        TFinLocalInFamily(Number, Family::evaluationOrder(Family::Balance), StatementGroup::Balance)
    {
    }
    const char *className() const override { return ClassName; }

    TFinLocalInpItem *total(FinFlag::Element side, int period) const; // Assets or Liabilities

    TFinLocalInpItem *workedOutRest(const TFinLocalInpItem &total, int period) const override;
    std::span<const CountedRow> countedRows() const override;
    void enter(TFinLocalInpItem &row, int period, int column, Fixed value) override;

protected:
    void check(PeriodRange periods) override;
};

// The opening balance of a plan.
class TFinPlanBalanceInputFamily final : public TFinBalanceInputFamily {
public:
    static constexpr const char *ClassName = "TFinPlanBalanceInputFamily";

    const char *className() const override { return ClassName; }
};
