#include "MaterialPlan.h"

#include "model/economy/expenses/VarExpensesItems.h"

#include <QScopedValueRollback>

using namespace Material;

namespace {

Numbers normValues(const NormList &norms, const TVyrItem &product)
{
    Numbers values;
    for (int period = 1; period <= product.lastPeriod(); ++period)
        values.push_back(norms.find(product)->norm[period]);
    return values;
}

} // namespace

TEST_F(MaterialPlan, UseFollowsNormsAndOutput)
{
    TVyrItem &table = product({100, 50}), &chair = product({10});
    TMatResourcesItem &steel = material();
    EXPECT_EQ(steel.norms().size(), 2); // a new material may go into every product
    enterNorms(steel, table, {2, 2});
    enterNorms(steel, chair, {0.00005});
    EXPECT_EQ(steel.GetData(1, UsedQuantity), number(200.0005));
    EXPECT_FALSE(steel.CanStoreValue(1, UsedQuantity));

    enter(table, ProductCode::Produced, {70}, 2);
    EXPECT_EQ(steel.GetData(2, UsedQuantity), number(140));
    plan->command([&] { deleteRow(table); });
    EXPECT_EQ(steel.norms().size(), 1);
    EXPECT_TRUE(holds(steel, UsedQuantity, {}));
}

TEST_F(MaterialPlan, NormsKeepTheirMeaningWhenTheGroupChangesItsSettings)
{
    TVyrItem &table = product({50});
    TMatResourcesItem &steel = material(), &apart = material(Entry::Unit);
    buyFor(steel, {100}, {1000});
    for (TMatResourcesItem *resource : {&steel, &apart})
        enterNorms(*resource, table, {2, 2});
    auto &group = dynamic_cast<TExpensesItem &>(row(CostRow::RawMaterials));

    plan->command([&] { group.SetInTotal(Entry::Volume); });
    EXPECT_EQ(normValues(steel.norms(), table), (Numbers{100, 0, 0, 0}));
    EXPECT_EQ(normValues(apart.norms(), table), (Numbers{2, 2, 0, 0}));
    plan->command([&] { group.SetNormsInMoney(true); });
    EXPECT_EQ(normValues(steel.norms(), table), (Numbers{1000, 0, 0, 0}));
    EXPECT_TRUE(holds(steel, EcoCode::Sum, {1000}));
    plan->command([&] { group.SetNormsInMoney(false), group.SetInTotal(Entry::Unit); });
    EXPECT_EQ(normValues(steel.norms(), table), (Numbers{2, 2, 2, 2}));

    plan->command([&] { group.SetInTotal(Entry::Whole); });
    EXPECT_TRUE(steel.norms().empty());
    EXPECT_TRUE(holds(steel, UsedQuantity, {100})); // now as if it had been typed
    plan->command([&] { apart.SetEcoFlags({EcoFlag::OwnEntry}, false); });
    EXPECT_TRUE(apart.norms().empty());
    plan->command([&] { group.SetInTotal(Entry::Unit); });
    EXPECT_EQ(normValues(steel.norms(), table), (Numbers{0, 0, 0, 0}));
    EXPECT_TRUE(holds(steel, UsedQuantity, {}));
}

TEST_F(MaterialPlan, WagesComeFromNormsAndThePayFromTheHeadCount)
{
    TVyrItem &table = product({50, 100});
    auto &workers = add<TVarExpenseItem>(row(CostRow::DirectWages), "TVarExpenseItem",
        {.flags = EcoSet{EcoFlag::Leaf, EcoFlag::Staff, EcoFlag::CommonUnit}});
    enter(workers, EcoCode::SpentQuantity, {4, 5});
    enterNorms(workers, table, {2, 3});
    EXPECT_TRUE(holds(row(CostRow::DirectWages), EcoCode::Sum, {100, 300}));
    EXPECT_TRUE(holds(workers, EcoCode::Price, {25, 60}));
    EXPECT_FALSE(workers.CanStoreValue(1, EcoCode::Sum));

    plan->command([&] { row(CostRow::DirectWages).SetInTotal(Entry::Volume); });
    EXPECT_EQ(normValues(workers.norms(), table), (Numbers{100, 300, 0, 0}));
    EXPECT_EQ(plan->GetInTotal(), int(Entry::Volume));
}

TEST_F(MaterialPlan, NormsGoToAProductsFirstRowAndFollowItsUnit)
{
    TVyrItem &furniture = product({50});
    TMatResourcesItem &steel = material();
    enterNorms(steel, furniture, {2});
    TVyrItem &table = product({}, &furniture);
    EXPECT_EQ(steel.norms().find(furniture), nullptr);
    plan->command([&] { table.SetNewUnitValue(Kilogram, 10); });
    EXPECT_EQ(normValues(steel.norms(), table), (Numbers{0.2, 0, 0, 0}));
    EXPECT_TRUE(holds(steel, UsedQuantity, {100}));
}

TEST_F(MaterialPlan, NormsSurviveSavingAndOtherPeriods)
{
    TVyrItem &table = product({1, 1, 1, 1}), &chair = product({});
    TMatResourcesItem &steel = material(Entry::Volume, MaterialOption::ExciseInCost);
    buyFor(steel, {100}, {1000});
    enterNorms(steel, table, {1, 2, 3, 4});
    plan->command([&] {
        steel.MasterList()->move(1, 0);
        steel.norms().find(table)->SetValue(0, NormValue::OpeningInProgress, 0);
    });
    const RowKey key{Family::Costs, steel.GetGroupNo(), steel.GetIdentNo()};

    const TestPlan opened = reopened();
    const auto &read = dynamic_cast<TMatResourcesItem &>(*opened->findRow(key));
    ASSERT_EQ(read.norms().size(), 2);
    EXPECT_EQ(read.norms().begin()[0]->product().id(), chair.id());
    EXPECT_EQ(read.norms().begin()[0]->openingInProgress, std::nullopt);
    EXPECT_EQ(read.norms().begin()[1]->openingInProgress, 0.0);
    EXPECT_TRUE(holds(read, EcoCode::Sum, {10, 20, 30, 40}));
    EXPECT_EQ(std::tuple(read.GetInTotal(), read.GetOptions(), read.GetUnitCode(), read.GetNDSRate()),
        std::tuple(Entry::Volume, MaterialOption::ExciseInCost, Tonne, Fixed::whole(18)));

    const TestPlan later = changedTo({PeriodKind::Quarter, 3, QDate(2012, 7, 1)});
    EXPECT_TRUE(holds(*later->findRow(key), EcoCode::Sum, {30, 40}));
    EXPECT_EQ(later->findRow(key)->GetData(0, StockSum), number(970));
}

// Files of version 21 hold one fixed-point number for each period.
TEST_F(MaterialPlan, OldNormsAreReadAndThoseWithoutAProductDropped)
{
    TVyrItem &table = product({});
    NormList norms(material());
    TagWriter writer;
    writer.WriteInteger(0), writer.WriteBoolean(false), writer.WriteBoolean(true), writer.WriteInteger(2);
    writer.WriteListBegin();
    for (int ident : {table.GetIdentNo(), 999}) {
        writer.WriteString("TProductSlaveItem");
        writer.WriteInteger(20), writer.WriteInteger(1), writer.WriteInteger(ident);
        writer.writeRaw(std::array<std::int64_t, 4>{25000, 0, 0, 10000});
    }
    writer.WriteListEnd();

    const QScopedValueRollback opened(plan->formatVersion, 21);
    TagReader reader(writer.bytes());
    norms.load(reader);
    norms.bind();
    EXPECT_EQ(norms.size(), 1);
    EXPECT_EQ(normValues(norms, table), (Numbers{2.5, 0, 0, 1}));
}
