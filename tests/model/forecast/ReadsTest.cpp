#include "RandomPlan.h"
#include "tests/model/fact/RandomUser.h"
#include "tests/model/variant/FilledFacts.h"

#include "model/variant/ReadCheck.h"

// An edit marks only the families that the table of reads names. One that it lacks would keep its old values.
TEST(Reads, AreAllInTheTable)
{
#ifndef TARVIK_CHECKED
    GTEST_SKIP() << "only checked builds watch what is read";
#endif
    for (int activity : FactActivities) {
        const FilledFacts facts(activity);
        if (activity == ProjectCreateStruct::SimplifiedTaxation)
            continue;
        RandomUser user(activity, 1);
        user.books.project->command([&] {
            familyOf<TFinReportAddInputFamily>(*user.books.project, Family::ReportAddition).setAutoDepreciation(true);
        });
        for (int step = 0; step < 100; ++step)
            user.step();
    }
    for (std::uint32_t seed = 0; seed < 24; ++seed) {
        RandomPlan plan(seed);
        for (int edit = 0; edit < 20; ++edit)
            plan.edit();
    }
    EXPECT_EQ(QStringList(ReadCheck::unlisted().begin(), ReadCheck::unlisted().end()).join(u'\n').toStdString(), "");
}
