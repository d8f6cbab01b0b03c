#include "model/families/TreeFamily.h"
#include "model/names/TaxRows.h"
#include "model/objects/ClassRegistry.h"
#include "model/rows/DescItem.h"
#include "model/session/Problems.h"
#include "model/variant/Project.h"

#include <gtest/gtest.h>

namespace {

enum Column { Sum, Base, Rate, Share };

// A tax: an edit keeps its sum in step. Its share of all taxes is worked out anew after opening.
class Tax final : public TDescItem {
public:
    using TDescItem::TDescItem;
    void evaluate(PeriodRange periods) override
    {
        for (int p : periods)
            store(p, Share, value(p, Sum));
    }

protected:
    void stored(int period, int column) override
    {
        if (column != Sum)
            store(period, Sum, value(period, Base) * value(period, Rate));
    }
};

constexpr ValueColumn columns[] = {{.code = 0, .column = Sum}, {.code = 1, .column = Base}, {.code = 2, .column = Rate},
    {.code = 100, .column = Share, .entered = false, .stored = false}};
constexpr RowClass rows[] = {{"TTestTax", makeRow<Tax>, columns}};

// Stands for a family of a plan and notes from which period it was evaluated.
template<int Number, int Second> class StandIn final : public TTreeFamily {
public:
    static constexpr const char *ClassName = Number == 21 ? "TTestCosts" : "TTestTaxes";
    StandIn() : TTreeFamily(Number, Second) { }
    const char *className() const override { return ClassName; }
    void Evaluate(int from, int to) override
    {
        evaluatedFrom = from;
        for (const auto &child : children())
            static_cast<TVyrItem &>(*child).evaluate({std::max(from, 1), to});
    }
    int evaluatedFrom = -1; // not at all
};

constexpr Fixed two = Fixed::whole(2), three = Fixed::whole(3), six = Fixed::whole(6);

struct Calculation : testing::Test {
    Calculation()
    {
        registerRows(rows);
        ClassRegistry::add<StandIn<21, 40>>();
        ClassRegistry::add<StandIn<23, 63>>();
        project->isFact = false;
        project->timeType = PeriodKind::Quarter;
        project->fromTime = QDate(2010, 4, 1);
        project->toTime = QDate(2011, 1, 1);
        project->InitPeriods();
    }
    TVyrItem &tax(ItemId id) { return *taxes.ensureRow({.className = "TTestTax", .id = id}); }

    // From which period the costs were evaluated after this.
    template<class Body> int costsAfter(Body body)
    {
        project->calculator().run();
        costs.evaluatedFrom = -1;
        project->command(body);
        return costs.evaluatedFrom;
    }

    Owned<TProject> project = makeOwned<TProject>();
    StandIn<21, 40> &costs = project->add(makeOwned<StandIn<21, 40>>());
    StandIn<23, 63> &taxes = project->add(makeOwned<StandIn<23, 63>>());
};

} // namespace

TEST_F(Calculation, EvaluatesWhatReadsTheRowAndItsColumn)
{
    const struct {
        ItemId id;
        int column, from;
    } cases[] = {
        {{6, 9}, Rate, 3},
        {{6, 9}, Sum, -1},
        {{48, 9}, Sum, 3},
        {{48, 12}, Rate, -1},
        {{64, 1}, Sum, -1},
    };
    for (const auto &c : cases) {
        TVyrItem &row = tax(c.id);
        EXPECT_EQ(costsAfter([&] { row.store(3, c.column, row.value(3, c.column) + two); }), c.from)
            << c.id.group << ' ' << c.column;
    }
}

TEST_F(Calculation, StartsAnewWhenRowsComeMoveOrGo)
{
    TVyrItem *row = nullptr;
    EXPECT_EQ(costsAfter([&] { row = &tax({6, 9}); }), 0);
    EXPECT_EQ(costsAfter([&] { row->SetFlags(0x80); }), 0);
    EXPECT_EQ(costsAfter([&] { tax({6, 101}).SetParent(row); }), 0);
    EXPECT_EQ(costsAfter([&] { taxes.Remove(*row); }), 0);
}

TEST_F(Calculation, FollowsUpEditsAlone)
{
    TVyrItem &row = tax({6, 9});
    project->command([&] { row.store(1, Sum, two); });
    EXPECT_EQ(row.value(1, Share), two);
    EXPECT_EQ(row.value(1, Sum), two); // though the run stored the share
    row.store(1, Base, two), row.store(1, Rate, three);
    EXPECT_EQ(row.value(1, Sum), six);
    project->SetInUse(true);
    row.store(1, Base, three);
    EXPECT_EQ(row.value(1, Sum), six);
}

TEST_F(Calculation, WorksOutAnewWhatNoFileKeeps)
{
    project->command([&] { tax({6, 9}).store(1, Sum, two); });
    TagWriter writer;
    project->SaveToStream(writer);

    const auto read = makeOwned<TProject>();
    TagReader reader(writer.bytes());
    read->LoadFromStream(reader);
    const TVyrItem &row = requireRow(*read, {23, 6, 9});
    EXPECT_EQ(row.value(1, Sum), two);
    EXPECT_EQ(row.value(1, Share), Fixed());
    read->calculator().run();
    EXPECT_EQ(row.value(1, Share), two);
}

TEST_F(Calculation, ThatNeverSettlesIsAnErrorUntilItDoes)
{
    struct Echo final : TDescItem { // always one more than its source
        using TDescItem::TDescItem;
        void evaluate(PeriodRange) override
        {
            store(1, Sum, source ? source->value(1, Sum) + Fixed::whole(1) : Fixed());
        }
        const TVyrItem *source = nullptr;
    };
    Echo &cost = project->family(Family::Costs)->add(makeOwned<Echo>(rows[0]));
    Echo &levy = project->family(Family::Taxes)->add(makeOwned<Echo>(rows[0]));
    levy.setId(TaxRow::PropertyTax);
    cost.source = &levy, levy.source = &cost;
    project->EvaluateAll();
    EXPECT_EQ(GetProblemCount(*project), 1);
    cost.source = nullptr;
    project->EvaluateAll();
    EXPECT_EQ(GetProblemCount(*project), 0);
}

TEST(EcoSet, HasTheBitsOfOlderFiles)
{
    const struct {
        EcoSet set;
        std::uint32_t word;
    } cases[] = {
        {{0, 4, 5, 7}, 0x71},
        {{8, 20, 24}, 0x18080},
        {{35, 36, 41, 44}, 0x47000000},
        {{14}, 0x80000000},
        {{46}, 0x80000000},
        {{6, 12, 15, 63}, 0},
    };
    for (const auto &c : cases)
        EXPECT_EQ(c.set.word(), c.word);
}
