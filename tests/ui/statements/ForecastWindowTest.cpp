#include "model/names/Views.h"
#include "tests/ui/EcoWindows.h"

#include "model/names/ForecastRows.h"
#include "model/names/ProfitRows.h"

using namespace Qt::StringLiterals;

namespace {

struct ForecastWindow : EcoWindows {
    ForecastWindow()
    {
        project.command([&] {
            for (const int cashAndCapital : {2600, 4100})
                requireRow(project, {Family::Balance, StatementGroup::Balance, cashAndCapital})
                    .SetData(0, 0, Fixed::whole(5000));
        });
    }
    void spend(int period, int amount)
    {
        project.command(
            [&] { requireRow(project, OtherCashRow::SocialCosts).SetData(period, 0, Fixed::whole(amount)); });
    }

    TProject &project = plan();
    const QString cash = u"Денежные средства"_s;
};

} // namespace

TEST_F(ForecastWindow, FollowsEditsAndShowsALackOfCashInRed)
{
    TPrimaryGridForm &form = window(View::Forecast);
    EXPECT_EQ(names(form).last(), u"ВСЕГО ПАССИВОВ"_s);
    spend(2, 7000);
    EXPECT_EQ(valueAt(form, cash, 0), 5000);
    EXPECT_EQ(valueAt(form, cash, 3), -2000);
    EXPECT_EQ(valueAt(form, u"ВСЕГО ПАССИВОВ"_s, 3), -2000);
    EXPECT_EQ(form.table().look(cellOf(form, cash, 1)).ink, CellLook::Ink::Fault);
    EXPECT_FALSE(canEnter(form, cash));
    click(form, u"И"_s);
    picture(form, u"forecast"_s);
}

TEST_F(ForecastWindow, ShowsThePeriodsAndTheUnitOfTheDisplaySettings)
{
    TPrimaryGridForm &form = window(View::Forecast);
    spend(3, 1000);
    click(form, u"И"_s);
    EXPECT_EQ(titles(form).mid(0, 2), (QStringList{u"на 31.12.2011 г."_s, u"на 31.03.2012 г."_s}));

    manager->CurrentViewManager()->SetLookUp(
        {.kind = PeriodKind::Year, .from = 4, .to = 4, .scale = 1000, .scaleId = 3});
    QCoreApplication::processEvents();
    EXPECT_EQ(titles(form), QStringList{u"на 31.12.2012 г."_s});
    EXPECT_EQ(valueAt(form, cash), 4);
    EXPECT_EQ(form.printouts(ExportTarget::Document).at(0).tables.at(0).columnCount(), 2);
}

TEST_F(ForecastWindow, AHiddenWindowExportsAllItsRows)
{
    TPrimaryGridForm &form = window(View::Balance);
    const auto printedRows = [&] { return form.printouts(ExportTarget::Workbook).at(0).tables.at(0).rows.size(); };
    const std::size_t all = printedRows();
    form.table().toggle(cellOf(form, u"Прочие внеоборотные активы"_s).row);
    EXPECT_LT(printedRows(), all);
    manager->CurrentViewManager()->HiddenMode = true;
    EXPECT_EQ(printedRows(), all);
}
