#include "Enterprises.h"

#include "model/fact/FactCostFamilies.h"

namespace {

using Wishes = ProjectCreateStruct;
const QDate April(2012, 4, 1), July(2012, 7, 1);

TVyrItem *named(const Books &books, int family, const char16_t *name)
{
    for (TVyrItem *row : books.project->family(family)->rows()) {
        if (row->GetName() == QStringView(name))
            return row;
    }
    return nullptr;
}

} // namespace

TEST(FactJoin, BringsRowsValuesAndNormsInTheTargetsMeasure)
{
    Joinery source;
    source.enter(source.add(source.add(source.row(FactProfitUseRow::OtherPurposes), "TOneDataEcoItem", {}),
                     "TOneDataEcoItem", {}),
        0, {7, 8});
    Books target(Wishes::Production, PeriodKind::Quarter, QDate(2012, 1, 1), 2);
    target.removeSamples();
    target.calculateStocks();
    target.enterReport(2120, {890, 1864});
    target.setEntry(CostRow::RawMaterials, Entry::Volume);
    target.setEntry(CostRow::DirectWages, Entry::Unit);
    source.project->JoinTo(*target.project, {.dates = {April, July}});

    for (RowKey key :
        {TotalRow::Revenue, CostRow::Total, CostRow::Wages, CostRow::Coefficient, FactProfitUseRow::Total})
        EXPECT_EQ(target.of(key), source.of(key)) << key.group << '/' << key.ident;
    const TVyrItem *doors = named(target, Family::FactRevenue, u"Двери");
    ASSERT_TRUE(doors);
    EXPECT_EQ(doors->parent()->GetName(), source.joinery->GetName());
    EXPECT_EQ(Books::of(*doors, ProductCode::Stock), (Values{30, 20}));
    EXPECT_EQ(Books::of(*doors, ProductCode::UnitCostOfSales), (Values{5.3212, 5.3267}));
    EXPECT_TRUE(sameFigures(*target.project, *target.reopened()));
}

TEST(FactJoin, FillsMappedRowsForTheGivenDatesInTheirUnits)
{
    for (int activity : {Wishes::Agriculture, Wishes::Trade, Wishes::Services}) {
        Books source(activity, PeriodKind::Quarter, QDate(2012, 1, 1), 2),
            target(activity, PeriodKind::Quarter, QDate(2012, 1, 1), 2);
        source.removeSamples();
        target.removeSamples();
        TVyrItem &tonnes = source.addProduct(
            source.addProduct(source.revenue(), u"Группа", UnitCode::Tonne), u"Мука", UnitCode::Tonne);
        TVyrItem &kilograms = target.addProduct(target.revenue(), u"Мука", UnitCode::Kilogram);
        source.enterBoth(tonnes, {10000, 60000}, {1, 3});
        source.enter(CostRow::Depreciation, {1, 2});
        target.enterBoth(kilograms, {5}, {1});
        source.project->JoinTo(*target.project, {.dates = {July}, .rows = {{tonnes.id(), kilograms.id()}}});

        EXPECT_EQ(target.revenue().branches().size(), 1) << "the group needs no row";
        EXPECT_EQ(Books::of(kilograms, EcoCode::Quantity), (Values{1, 3000}));
        EXPECT_EQ(Books::of(kilograms, EcoCode::Price), (Values{5, 20}));
        EXPECT_EQ(target.of(CostRow::Total), (Values{0, 2}));
        EXPECT_EQ(Books::of(tonnes, EcoCode::Quantity), (Values{1, 3})) << "the source stays as it was";
    }
}

TEST(FactJoin, RefusesToTurnWholeSumsIntoNorms)
{
    Books whole(Wishes::Production, PeriodKind::Quarter, QDate(2012, 1, 1), 2);
    Joinery byNorms;
    ScriptedShell user;
    EXPECT_TRUE(familyOf<TFactExpensesFamily>(*byNorms.project, Family::FactCosts)
            .CanJoinInto(*whole.project->family(Family::FactCosts), user));
    EXPECT_FALSE(familyOf<TFactExpensesFamily>(*whole.project, Family::FactCosts)
            .CanJoinInto(*byNorms.project->family(Family::FactCosts), user));
    ASSERT_EQ(user.texts.size(), 1);
    EXPECT_TRUE(user.texts.front().contains(whole.row(CostRow::DirectWages).GetName()));
    EXPECT_TRUE(byNorms.project->JoinData(*whole.project));
    EXPECT_FALSE(whole.project->JoinData(*byNorms.project));

    const auto &boards = dynamic_cast<const TCustomEcoItem &>(*byNorms.boards);
    const auto &hinges = dynamic_cast<const TCustomEcoItem &>(*byNorms.hinges); // entered as a whole
    EXPECT_TRUE(boards.CanJoinInto(hinges, JoinCheck::Loose));
    EXPECT_FALSE(boards.CanJoinInto(hinges, JoinCheck::Strict));
    EXPECT_TRUE(boards.CanJoinInto(boards, JoinCheck::Strict));
}
