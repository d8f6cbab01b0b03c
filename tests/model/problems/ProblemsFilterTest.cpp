#include "model/problems/ProblemsFilter.h"
#include "base/settings/IniFile.h"
#include "model/names/Families.h"
#include "model/problems/ProblemTable.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(ProblemsFilter, KeepsWhatTheUserHasChosen)
{
    constexpr int TaxRisk = 162;
    const QTemporaryDir folder;
    IniFile file(folder.filePath(u"settings.ini"_s));
    ProblemsFilter filter;
    filter.load(file);
    EXPECT_TRUE(filter.showsFamily(TaxRisk));
    EXPECT_TRUE(filter.showsMessage(Problem::ReportDiffersFromYearBefore.number));

    file.set(u"ProblemsView"_s, u"FactF1"_s, false);
    file.set(u"ProblemsView"_s, u"FactF1YearBeginAndPeriodEnd"_s, true);
    file.set(u"ProblemsView"_s, u"FactF4YearBeginAndPeriodEnd"_s, true);
    filter.load(file);
    for (int hidden : {int(Family::Balance), TaxRisk})
        EXPECT_FALSE(filter.showsFamily(hidden)) << hidden;
    for (Family::Number shown : {Family::Report, Family::CashFlow, Family::Costs})
        EXPECT_TRUE(filter.showsFamily(shown)) << shown;
    for (const auto &[problem, shown] :
        {std::pair(Problem::BalanceDiffersFromYearEnd, false), {Problem::ReportDiffersFromYearBefore, false},
            {Problem::CashFlowDiffersFromYearBefore, true}, {Problem::NoDepreciationRate, true}})
        EXPECT_EQ(filter.showsMessage(problem.number), shown) << problem.number;

    filter.set(ProblemsFilter::Other, false);
    filter.save(file);
    filter.load(file);
    EXPECT_FALSE(filter.showsFamily(Family::Costs));
    EXPECT_TRUE(filter.showsFamily(Family::Report));
}
