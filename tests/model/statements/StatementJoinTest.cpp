#include "tests/model/Books.h"

#include "model/names/TaxRows.h"

namespace {

using Wishes = ProjectCreateStruct;
using Values = Books::Values;

constexpr int Cash = 2610, OtherAssets = 2700, Assets = 3990; // rows of the balance sheet
const QDate April(2012, 4, 1), July(2012, 7, 1), October(2012, 10, 1), January(2013, 1, 1);

struct Statements : Books {
    Statements(int month, int quarters, int activity = Wishes::Production, bool isFact = true) :
        Books(activity, PeriodKind::Quarter, QDate(2012, month, 1), quarters, isFact)
    {
    }
    TFinLocalInFamily &balance() const { return familyOf<TFinLocalInFamily>(*project, Family::Balance); }
    TFinLocalInpItem &at(int ident) const { return balanceRow(*project, ident); }
    TFinLocalInpItem &addUserRow(const char16_t *name)
    {
        auto &templates = familyOf<TFinGlobalInpFamily>(*project, TFinGlobalInpFamily::Number);
        TFinLocalInpItem *added = nullptr;
        project->command([&] {
            added = &balance().AddUserRow(
                at(OtherAssets), templates.GetNewGlobalUserInpItem(at(OtherAssets).master(), QString::fromUtf16(name)));
        });
        return *added;
    }
};

} // namespace

TEST(StatementJoin, TwoHalvesMakeTheYear)
{
    Statements first(1, 2), second(7, 2), year(1, 4);
    first.enter(first.at(OtherAssets), 0, {10, 20});
    first.enterReport(2110, {100, 250});
    TFinLocalInpItem &losses = second.addUserRow(u"Недостачи"), &claims = second.addUserRow(u"Претензии");
    second.enter(losses, 0, {1, 2});
    second.enter(claims, 0, {30, 40});
    second.enter(claims, BalanceColumn::YearStart, {7, 7});
    second.enterReport(2110, {400, 700});

    first.project->JoinTo(*year.project, {.dates = {April, July}});
    second.project->JoinTo(*year.project, {.dates = {July, October, January}}); // it knows nothing of July

    EXPECT_EQ(Books::of(year.at(Assets)), (Values{10, 20, 31, 42}));
    EXPECT_EQ(Books::of(year.at(claims.GetIdentNo())), (Values{0, 0, 30, 40}));
    EXPECT_EQ(Books::of(year.at(Assets), BalanceColumn::YearStart), (Values{0, 0, 7, 7}));
    EXPECT_EQ(Books::of(line(*year.project, StatementGroup::Report, 2110, 1)), (Values{100, 250, 400, 700}));
    EXPECT_TRUE(year.project->GetDataChanged());
    EXPECT_EQ(Books::of(balanceRow(*year.reopened(), Assets)), (Values{10, 20, 31, 42}));

    first.project->JoinTo(*year.project, {.dates = {April, July}}); // now the target has sub-rows that it lacks
    EXPECT_EQ(Books::of(year.at(Assets)), (Values{10, 20, 31, 42}));
}

TEST(StatementJoin, RowsOfTheUserGoWhereTheRecordSays)
{
    Statements source(1, 2), target(1, 2);
    TFinLocalInpItem &losses = source.addUserRow(u"Недостачи"), &claims = source.addUserRow(u"Претензии");
    TFinLocalInpItem &disputed = target.addUserRow(u"Спорное"), &own = target.addUserRow(u"Свое");
    source.enter(losses, 0, {1, 2});
    source.enter(claims, 0, {10, 20});
    target.enter(disputed, 0, {300, 300});
    target.enter(own, 0, {500, 500});
    source.project->JoinTo(
        *target.project, {.dates = {July}, .rows = {{losses.id(), disputed.id()}, {claims.id(), disputed.id()}}});

    EXPECT_EQ(target.at(OtherAssets).branches().size(), 2u);
    EXPECT_EQ(Books::of(disputed), (Values{300, 22}));
    EXPECT_EQ(Books::of(target.at(Assets)), (Values{800, 22})) << "the statement of that date is the source's";
}

TEST(StatementJoin, BringsTheRowsInUseOfTheSimplifiedTax)
{
    Statements source(1, 2, Wishes::SimplifiedTaxation), target(1, 4, Wishes::SimplifiedTaxation);
    const auto rows = source.project->family(Family::IncomeAndExpenses)->rows();
    auto &optional = static_cast<TFinLocalInpMonoItem &>(**std::ranges::find_if(
        rows, [](TVyrItem *row) { return !static_cast<TFinLocalInpMonoItem *>(row)->isInUse(); }));
    optional.setInUse(true);
    source.enter(optional, 0, {5, 9});
    source.project->JoinTo(*target.project, {.dates = {April, July}});

    const auto &same = static_cast<TFinLocalInpMonoItem &>(
        *target.project->family(Family::IncomeAndExpenses)->FindItem(optional.id()));
    EXPECT_TRUE(same.isInUse());
    EXPECT_EQ(Books::of(same), (Values{5, 9, 0, 0}));
}

TEST(StatementJoin, OfAPlanTakesTheOpeningBalance)
{
    Statements source(1, 2, Wishes::Trade, false), target(1, 4, Wishes::Trade, false);
    source.project->command([&] { source.at(Cash).SetData(0, 0, Fixed::whole(70)); });
    source.project->JoinTo(*target.project, {.dates = {April, July}});
    EXPECT_EQ(target.at(Assets).GetData(0, 0), Fixed::whole(70));
    EXPECT_FALSE(source.project->JoinData(*target.project));
}

TEST(StatementJoin, LeavesAVariantOfAnotherKindAlone)
{
    Statements source(1, 2), trade(1, 2, Wishes::Trade);
    source.enter(source.at(Cash), 0, {1, 2});
    EXPECT_THROW(source.project->JoinTo(*trade.project, {.dates = {April, July}}), EDataObjError);
    EXPECT_EQ(Books::of(trade.at(Assets)), (Values{0, 0}));
    EXPECT_THROW(trade.project->AddProjectListEntry({1, {}}), EDataObjError);
}

TEST(StatementJoin, WithoutATargetHandsOutBalanceSheetAndReport)
{
    Statements source(1, 2);
    source.enter(source.at(Cash), 0, {1, 2});
    std::set<int> families;
    Values cash;
    source.project->JoinTo({.dates = {July}, .receive = [&](const TVyrItem &row, int period) {
                                families.insert(row.GetFamily()->GetFamilyNo());
                                if (&row == &source.at(Cash))
                                    cash.push_back(double(row.GetData(period, 0).toReal()));
                            }});
    EXPECT_EQ(families, (std::set<int>{Family::Balance, Family::Report}));
    EXPECT_EQ(cash, Values{2});
}

TEST(OldestPlans, BringTheirInterestRatesAmongTheTaxes)
{
    Statements plan(1, 2, Wishes::Production, false);
    plan.project->bulk([&] {
        for (RowKey rate : {RateRow::Refinancing, RateRow::CurrencyLoans})
            plan.project->family(Family::Taxes)
                ->ensureRow({.className = "TRateItem", .id = rate})
                ->SetData(2, 0, Fixed::whole(rate.ident + 2));
    });
    plan.project->SetInUse(true);
    plan.project->Remove(*plan.project->family(Family::Rates));

    const auto opened = plan.reopened();
    EXPECT_EQ(Books::of(requireRow(*opened, RateRow::Refinancing)), (Values{0, 3}));
    EXPECT_EQ(Books::of(requireRow(*opened, RateRow::CurrencyLoans)), (Values{0, 4}));
    EXPECT_FALSE(opened->findRow(RateRow::Refinancing.in(Family::Taxes)));
    EXPECT_TRUE(opened->findRow(RateRow::OilTax));
}
