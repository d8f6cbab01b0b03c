#include "model/families/TreeFamily.h"
#include "model/objects/ClassRegistry.h"
#include "model/objects/ExchangeProcs.h"
#include "model/rows/DescItem.h"
#include "model/rows/HeaderItem.h"
#include "model/variant/VariantLife.h"

#include <gtest/gtest.h>

namespace {

class Costs final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TCosts";
    Costs() : TTreeFamily(21, 40) { }
    const char *className() const override { return ClassName; }
    void Evaluate(int, int) override { }
};

// Has a second row of its own, as a tax has its payment.
class Twin final : public TDescItem {
public:
    using TDescItem::TDescItem;
    void Init() override { GetFamily()->ensureRow({.className = "TCost", .id = {37, std::int16_t(GetIdentNo())}}); }
};

constexpr ValueColumn sum[] = {{.code = 0, .column = 0, .role = Role::Sum, .money = Money::Variant}};
constexpr RowClass rows[] = {{"TCost", makeRow<TDescItem>, sum}, {"TTwin", makeRow<Twin>, sum}};

struct Tree : testing::Test {
    Tree()
    {
        registerRows(rows);
        ClassRegistry::add<Costs>();
        project->fromTime = project->toTime = QDate(2009, 1, 1);
        project->InitPeriods();
    }
    TVyrItem &row(std::int16_t group, std::int16_t ident, ItemId parent = {})
    {
        return *costs.ensureRow({.className = "TCost", .id = {group, ident}, .parent = parent});
    }

    Owned<TProject> project = makeOwned<TProject>();
    Costs &costs = project->add(makeOwned<Costs>());
};

} // namespace

TEST_F(Tree, HangsRowsUnderTheirParents)
{
    TVyrItem &total = row(6, 0), &direct = row(2, 0, {6, 0}), &wages = row(2, 7, {2, 0});
    costs.Parse();
    costs.Parse();
    ASSERT_EQ(total.branches().size(), 1u);
    EXPECT_EQ(total.branches()[0], &direct);
    EXPECT_EQ(wages.GetLevel(), 1); // a group's head counts as its top
}

TEST_F(Tree, StandsAsItsTableDoesAndTakesRowsThatRowsAdd)
{
    static constexpr StdRow table[] = {{.className = "TTwin", .id = {6, 3}}, {.className = "TTwin", .id = {6, 1}},
        {.className = "TTwin", .id = {6, 2}}};
    costs.ensureRows(table);
    costs.Parse();
    std::vector<int> idents;
    for (const auto &child : costs.children())
        idents.push_back(static_cast<const TVyrItem &>(*child).GetIdentNo());
    EXPECT_EQ(idents, (std::vector{3, 1, 2, 2, 1, 3}));
}

TEST_F(Tree, SortsRowsThatWereHungUpBeforeByTheirOrder)
{
    TVyrItem &total = row(6, 0), &second = row(2, 1), &first = row(2, 2);
    second.setOrder(2);
    first.setOrder(1);
    second.SetParent(&total);
    first.SetParent(&total);
    costs.Parse();
    EXPECT_EQ(total.rowsBelow(), (std::vector{&first, &second}));
}

TEST_F(Tree, IsFilledByTheProcedureOfItsClass)
{
    RunLoadHook(costs);
    EXPECT_FALSE(VyrGetStoreProcToClassName(QStringLiteral("TCosts")));
    registerExchangeProcs(QStringLiteral("TCosts"), [this](TVyrObject &) { row(2, 1), row(2, 2); }, {});
    int changes = 0;
    costs.OnChange = [&](TStreamable &) { ++changes; };
    RunLoadHook(costs);
    RunStoreHook(costs);
    costs.OnChange = {};
    EXPECT_EQ(costs.Count(), 2);
    EXPECT_EQ(changes, 1);
}

TEST_F(Tree, ThousandsOfRowsOfADozenClassesComeBackAndAreCloned)
{
    static constexpr const char *names[] = {"TKind1", "TKind2", "TKind3", "TKind4", "TKind5", "TKind6", "TKind7",
        "TKind8", "TKind9", "TKind10", "TKind11", "TKind12"};
    static const auto classes = [] {
        std::vector<RowClass> made;
        for (const char *name : names)
            made.push_back({name, made.size() % 2 ? makeRow<THeaderItem> : makeRow<TDescItem>,
                made.size() % 3 ? std::span(sum) : std::span<const ValueColumn>()});
        return made;
    }();
    registerRows(classes);
    for (std::int16_t ident = 1; ident <= 5000; ++ident) {
        TVyrItem *made = costs.ensureRow({.className = names[ident % 12],
            .id = {2, ident},
            .parent = {2, std::int16_t(ident / 20)},
            .name = u"Статья"});
        made->SetData(1, 0, Fixed::fromRaw(ident));
        made->SetEcoFlags({ident % 4}, true);
    }
    costs.Parse();
    const auto saved = [](Costs &family) {
        TagWriter writer;
        family.SaveToStream(writer);
        return writer.bytes();
    };
    saved(costs); // numbers the rows
    costs.Parse();
    const QByteArray bytes = saved(costs);
    const auto other = makeOwned<TProject>();
    other->fromTime = other->toTime = QDate(2009, 1, 1);
    other->InitPeriods();
    Costs &loaded = other->add(makeOwned<Costs>());
    TagReader reader(bytes);
    loaded.LoadFromStream(reader);
    loaded.Parse();
    EXPECT_EQ(loaded.Count(), 5000);
    EXPECT_TRUE(saved(loaded) == bytes);
    costs.CloneTo(loaded);
    loaded.Parse();
    EXPECT_TRUE(saved(loaded) == bytes);
}

TEST_F(Tree, RefusesCirclesOfAFile)
{
    row(2, 1, {2, 3}), row(2, 2, {2, 1}), row(2, 3, {2, 2}), row(2, 4, {2, 4});
    costs.Parse();
    for (std::int16_t ident = 1; ident <= 4; ++ident)
        EXPECT_LT(costs.FindItem({2, ident})->GetLevel(), 3);
}

TEST_F(Tree, RefusesChainsThatNoStackCanFollow)
{
    constexpr std::int16_t Rows = 20000;
    for (std::int16_t ident = 1; ident <= Rows; ++ident)
        row(2, ident, {2, std::int16_t(ident + 1)});
    costs.Parse();
    EXPECT_EQ(costs.displayOrder().size(), std::size_t(Rows));
    EXPECT_EQ(costs.FindItem({2, Rows - 5})->GetLevel(), 5);
}

TEST_F(Tree, HasUnlistedRowsThatNoFileKeeps)
{
    static constexpr StdRow total = {.className = "TTwin", .id = {0, 100}, .listed = false};
    TVyrItem &first = row(2, 1, {0, 100}), &second = row(2, 2, {0, 100});
    TVyrItem *root = costs.ensureRow(total);
    costs.Parse();
    EXPECT_TRUE(costs.FindItem({37, 100})); // its second row: it was initialised like the others
    EXPECT_EQ(root->rowsBelow(), (std::vector{&first, &second}));

    first.SetParent(nullptr);
    first.SetParent(root); // behind the second
    TagWriter writer;
    costs.SaveToStream(writer);
    TagReader reader(writer.bytes());
    project->Remove(costs);
    Costs &loaded = project->add(makeOwned<Costs>());
    loaded.LoadFromStream(reader);
    EXPECT_EQ(loaded.FindItem({0, 100}), nullptr);
    loaded.ensureRow(total);
    loaded.Parse();
    EXPECT_EQ(loaded.FindItem({0, 100})->rowsBelow(), (std::vector{loaded.FindItem({2, 2}), loaded.FindItem({2, 1})}));
}

TEST_F(Tree, ACopyStandsAsTheRowsWereMoved)
{
    TVyrItem &total = row(6, 0), &first = row(2, 1, {6, 0});
    row(2, 2, {6, 0});
    costs.Parse();
    first.SetParent(nullptr);
    first.SetParent(&total);
    auto other = makeOwned<TProject>();
    other->fromTime = other->toTime = QDate(2009, 1, 1);
    other->InitPeriods();
    Costs &copy = other->add(makeOwned<Costs>());
    costs.CloneTo(copy);
    copy.Parse();
    EXPECT_EQ(copy.FindItem({6, 0})->rowsBelow(), (std::vector{copy.FindItem({2, 2}), copy.FindItem({2, 1})}));
}

TEST_F(Tree, ATotalShowsBorrowedRowsAtTheirPlaces)
{
    TVyrItem &total = row(6, 0), &first = row(2, 1, {6, 0}), &second = row(2, 2, {6, 0}), &last = row(3, 1),
             &middle = row(3, 2), &gone = row(3, 3);
    EXPECT_TRUE(total.CanStoreValue(1, 0));
    total.borrow(last);
    total.borrow(middle, 1);
    total.borrow(gone, 7); // before a branch that is no longer there
    EXPECT_FALSE(total.CanStoreValue(1, 0));
    costs.Parse();
    EXPECT_EQ(total.rowsBelow(), (std::vector{&first, &middle, &second, &last, &gone}));
}

TEST_F(Tree, ADyingRowLeavesTotalsAndTree)
{
    TVyrItem &total = row(6, 0), &wages = row(2, 7, {6, 0}), &below = row(2, 300, {2, 7});
    costs.Parse();
    total.borrow(wages);
    costs.Remove(wages);
    EXPECT_TRUE(total.branches().empty());
    EXPECT_TRUE(total.addends().empty());
    EXPECT_EQ(below.parent(), nullptr);
    EXPECT_EQ(costs.FindItem({2, 7}), nullptr);
}
