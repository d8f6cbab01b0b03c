#include "RandomUser.h"

#include "tests/model/Damage.h"

#include <QFile>

// Whatever the user does, the variant is at every moment what a fresh calculation of its file gives.

namespace {

using Wishes = ProjectCreateStruct;
class RandomEdits : public testing::TestWithParam<int> { };

} // namespace

TEST_P(RandomEdits, LeaveWhatOpeningTheFileGives)
{
    const struct {
        QDate start, workStart;
    } cases[] = {{{2012, 1, 1}, {}}, {{2012, 7, 1}, {}}, {{2012, 10, 1}, {2012, 11, 1}}};
    for (std::uint32_t seed : seeds(int(std::size(cases)))) {
        const auto &[start, workStart] = cases[seed % std::size(cases)];
        RandomUser user(withWorkStart(wishesFor(true, GetParam(), PeriodKind::Quarter, start.addMonths(3),
                                          start.addMonths(3 * RandomUser::Periods)),
                            workStart),
            seed);
        user.books.project->command([&] {
            familyOf<TFinReportAddInputFamily>(*user.books.project, Family::ReportAddition).setAutoDepreciation(true);
        });
        for (int step = 0; step < 120; ++step) {
            user.step();
            ASSERT_TRUE(sameFigures(*user.books.project, *user.books.reopened()))
                << "seed " << seed << ", step " << step;
            if (!workStart.isValid() || step % 8 != 0)
                continue;
            const Texts shown = allFigures(*user.books.project, 1);
            user.changeHiddenReport();
            ASSERT_TRUE(sameFigures(allFigures(*user.books.project, 1), shown))
                << "seed " << seed << ", step " << step << ": a report of before the enterprise began";
        }
    }
}

TEST_P(RandomEdits, MakeFilesThatDamageDoesNotTurnIntoACrash)
{
    RandomUser user(GetParam(), 7);
    for (int step = 0; step < 100; ++step)
        user.step();
    user.books.project->SaveToFile(user.books.fileName());
    QFile file(user.books.fileName());
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    const QByteArray whole = file.readAll();
    std::mt19937 random(1);
    int refused = 0;
    for (int attempt = 0; attempt < 40; ++attempt) {
        file.resize(0);
        file.write(attempt % 2 ? damaged(whole, random) : withWrongBytes(whole, random));
        file.flush();
        try {
            allFigures(*openVariant(file.fileName(), &user.books.host));
        } catch (const Error &) {
            ++refused;
        }
    }
    EXPECT_GT(refused, 0);
}

TEST_P(RandomEdits, MakeVariantsWhoseTotalsArriveInAnother)
{
    const std::vector<QDate> dates = {{2012, 4, 1}, {2012, 7, 1}, {2012, 10, 1}};
    for (std::uint32_t seed : seeds(9)) {
        RandomUser user(GetParam(), seed);
        for (int step = 0; step < 80; ++step)
            user.step();
        Books target(GetParam(), PeriodKind::Quarter, QDate(2012, 1, 1), int(dates.size()));
        target.removeSamples();
        user.books.project->JoinTo(*target.project, {.dates = dates});
        for (RowKey key : {TotalRow::Revenue, TotalRow::Costs, FactProfitUseRow::Total})
            EXPECT_EQ(target.of(key), user.books.of(key)) << "seed " << seed << ", group " << key.group;
        EXPECT_TRUE(sameFigures(*target.project, *target.reopened())) << "seed " << seed;
    }
}

INSTANTIATE_TEST_SUITE_P(EachActivity, RandomEdits,
    testing::Values(Wishes::Production, Wishes::Agriculture, Wishes::Trade, Wishes::Services, Wishes::OtherActivity));
