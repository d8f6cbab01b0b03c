#include "tests/model/Books.h"

#include "model/economy/EcoFamily.h"
#include "model/economy/PeriodText.h"
#include "model/economy/Stock.h"
#include "model/economy/ValueCaption.h"
#include "model/problems/ProblemTable.h"
#include "model/queries/EcoIndices.h"
#include "model/queries/Queries.h"

namespace {

using Values = Books::Values;
constexpr int Kilogram = 166, Tonne = 168;

Fixed fixed(double value) { return *Fixed::fromReal(value); }
Values tripleOf(const TVyrItem &row)
{
    return {Books::of(row, EcoCode::Sum)[0], Books::of(row, EcoCode::Quantity)[0], Books::of(row, EcoCode::Price)[0]};
}

// A tree of any economic rows, in a variant of any kind.
class LooseRows final : public TTreeFamily {
public:
    static constexpr int Number = 500;

    LooseRows() : TTreeFamily(Number, Number) { }
    const char *className() const override { return "LooseRows"; }
    void Evaluate(int from, int to) override { FindItem(Root)->evaluate({from, to}); }

    static TVyrItem &rootIn(Books &books, const char *className, EcoSet flags)
    {
        return *books.project->add(makeOwned<LooseRows>())
                    .ensureRow({.className = className, .id = Root, .flags = flags.with({EcoFlag::Total})});
    }

private:
    static constexpr ItemId Root{RowGroup::Overheads, 0};
};

struct Plan : Books {
    explicit Plan(int months = 1, QDate start = QDate(2012, 1, 1)) :
        Books(ProjectCreateStruct::Production, PeriodKind::Month, start, months, false)
    {
    }
};

struct Plant : Books {
    Plant() : Books(ProjectCreateStruct::Production, PeriodKind::Year, QDate(2012, 1, 1), 2) { removeSamples(); }
};

} // namespace

TEST(EcoRow, TheActiveFactorGivesWayToAnEdit)
{
    const struct {
        int code;
        double value;
        Values bySum, byQuantity, byPrice;
    } edits[] = {
        {EcoCode::Sum, 200, {200, 5, 40}, {200, 10, 20}, {200, 5, 40}},
        {EcoCode::Quantity, 10, {200, 10, 20}, {100, 10, 10}, {100, 10, 10}},
        {EcoCode::Price, 25, {125, 5, 25}, {100, 4, 25}, {125, 5, 25}},
    };
    Plant books;
    for (const auto &edit : edits) {
        for (int factor : {ActiveFactor::Sum, ActiveFactor::Quantity, ActiveFactor::Price}) {
            books.project->SetActiveFactor(Family::FactCosts, ActiveFactor::Price);
            TVyrItem &row = books.addStaff(books.row(CostRow::OverheadWages), u"Служащие");
            books.enterBoth(row, {100}, {5});
            books.project->SetActiveFactor(Family::FactCosts, factor);
            books.enter(row, edit.code, {edit.value});
            EXPECT_EQ(tripleOf(row),
                factor == ActiveFactor::Sum            ? edit.bySum
                    : factor == ActiveFactor::Quantity ? edit.byQuantity
                                                       : edit.byPrice)
                << "code " << edit.code << ", factor " << factor;
        }
    }
}

TEST(EcoRow, ATaxOfAPlanTakesItsBaseFromItsSource)
{
    Plan books(2);
    TVyrItem &root = LooseRows::rootIn(books, "TCustomEcoItem", {});
    TVyrItem &base = books.add(root, "TOneDataEcoItem", {}), &tax = books.add(root, "TCustomEcoItem", {EcoFlag::Tax});
    tax.CreateParam({.source = RowKey{0, base.GetGroupNo(), base.GetIdentNo()}});
    books.enter(tax, EcoCode::RateFraction, {0.2, 0.2});
    books.enter(base, EcoCode::Sum, {1000, -50});
    EXPECT_EQ(Books::of(tax), (Values{200, 0}));
    EXPECT_EQ(Books::of(tax, EcoCode::Price), (Values{20000, 20000}));

    books.project->command([&] { tax.SetEcoFlags({EcoFlag::PriceFromSum}, true); });
    books.enter(base, EcoCode::Sum, {2000});
    EXPECT_EQ(Books::of(tax, EcoCode::RateFraction).front(), 0.1);
}

TEST(EcoRow, ATotalAddsUpAsItsFlagsSay)
{
    const struct {
        EcoSet total, second;
        Values expected;
    } cases[] = {
        {{EcoFlag::CommonUnit}, {}, {160, 15, 10.6667}},
        {{EcoFlag::CommonUnit}, {EcoFlag::Subtracted}, {40, 5, 8}},
        {{EcoFlag::CommonUnit}, {EcoFlag::Deleted}, {100, 10, 10}},
        {{}, {EcoFlag::Subtracted}, {40, 0, 0}},
        {{EcoFlag::AddsDeductions}, {EcoFlag::Subtracted}, {160, 0, 0}},
    };
    for (const auto &c : cases) {
        Plant books;
        TVyrItem &total = LooseRows::rootIn(books, "TCustomEcoItem", c.total);
        books.enterBoth(books.add(total, "TCustomEcoItem", {}), {100}, {10});
        books.enterBoth(books.add(total, "TCustomEcoItem", c.second), {60}, {5});
        EXPECT_EQ(tripleOf(total), c.expected);
        EXPECT_FALSE(total.CanStoreValue(1, EcoCode::Sum));
    }
}

TEST(EcoRow, ValuesGoDownToTheFirstRowAndBackFromTheLast)
{
    Plant books;
    for (TVyrItem *leaf : {&books.addProduct(books.revenue(), u"Мука"),
             &books.addStaff(books.row(CostRow::OverheadWages), u"Служащие")}) {
        books.enterBoth(*leaf, {100}, {5});
        TVyrItem &first = books.add(*leaf, leaf->className(), leaf->GetEcoFlags()),
                 &second = books.add(*leaf, leaf->className(), leaf->GetEcoFlags());
        EXPECT_EQ(tripleOf(first), (Values{100, 5, 20}));
        books.enterBoth(second, {30}, {1});
        EXPECT_EQ(Books::of(*leaf).front(), 130);
        books.remove(first);
        books.remove(second);
        EXPECT_EQ(tripleOf(*leaf), (Values{30, 1, 30}));
        const TVyrItem &total = *leaf->parent();
        books.remove(*leaf);
        EXPECT_EQ(Books::of(total).front(), 0);
    }
}

TEST(EcoRow, AnotherUnitEndsTheCommonOneUpToTheTotal)
{
    Plant books;
    TVyrItem &flour = books.addProduct(books.revenue(), u"Мука", Kilogram);
    books.enterBoth(books.addProduct(flour, u"Ржаная", Kilogram), {10}, {5});
    ASSERT_TRUE(books.revenue().HasCommonUnit());
    books.project->command([&] { books.revenue().SetEcoFlags({EcoFlag::CommonUnit}, true); });
    EXPECT_EQ(tripleOf(books.revenue()), (Values{10, 5, 2}));

    books.addProduct(flour, u"Пшеничная", Tonne);
    EXPECT_EQ(flour.GetUnitCode(), -1);
    EXPECT_EQ(flour.GetChildrenUnit(), -1);
    EXPECT_FALSE(books.revenue().HasCommonUnit());
    EXPECT_EQ(tripleOf(books.revenue()), (Values{10, 0, 0}));
}

TEST(EcoRow, SeveralPeriodsShownAsOne)
{
    Books books(ProjectCreateStruct::Services, PeriodKind::Quarter, QDate(2012, 7, 1), 4);
    TVyrItem &staff = *books.row(CostRow::OverheadWages).branches().front();
    books.enterBoth(staff, {10, 30, 60, 120}, {1, 3, 2, 4});
    EXPECT_EQ(staff.GetIntervalValue(EcoCode::Sum, 0, 2), fixed(40));
    EXPECT_EQ(staff.GetIntervalValue(EcoCode::Quantity, 0, 2), fixed(2)) << "a head count is an average";
    EXPECT_EQ(staff.GetIntervalValue(EcoCode::Price, 0, 2), fixed(20));
    EXPECT_EQ(Books::of(staff, EcoCode::YearSum), (Values{10, 30, 60, 120}));
    dynamic_cast<TProject &>(*staff.variant()).analysis.perPeriod = AnalysisSettings::SinceYearBegan;
    EXPECT_EQ(Books::of(staff, EcoCode::YearSum), (Values{10, 40, 60, 180}));
    EXPECT_EQ(Books::of(staff, EcoCode::YearPrice), (Values{10, 20, 30, 60}));
    EXPECT_EQ(staff.GetParam(RowQuery::ShownSum, 3, EcoCode::ShownReportedSum), Param(fixed(100)));
}

TEST(EcoRow, UnlikeRowsShareTheGeneralCaption)
{
    const Plant books;
    const TVyrItem *staff = &books.row(CostRow::ManagementWages), *tax = &books.row(CostRow::LandTax);
    const TVyrItem *depreciation = &books.row(CostRow::Depreciation);
    EXPECT_EQ(ValueKindCaption(std::array{staff, staff}, Role::Quantity), QStringLiteral("Численность"));
    EXPECT_EQ(ValueKindCaption(std::array{staff, tax}, Role::Quantity), QStringLiteral("Количество"));
    EXPECT_EQ(ValueKindCaption(std::array{depreciation, tax}, Role::Price), QStringLiteral("Ставка"));
}

TEST(EcoIndices, OfUnlikeProductsGoByTheEarlierPrices)
{
    Plant books;
    books.enterBoth(books.addProduct(books.revenue(), u"А"), {100, 240}, {10, 20});
    books.enterBoth(books.addProduct(books.revenue(), u"Б"), {200, 250}, {10, 10});
    const auto ask = [&](int question) { return std::get<Fixed>(*books.revenue().GetParam(question, 2, 1)); };
    EXPECT_EQ(ask(EcoQuery::ValueIndex), fixed(1.6333));
    EXPECT_EQ(ask(EcoQuery::VolumeIndex), fixed(1.3333));
    EXPECT_EQ(ask(EcoQuery::PriceIndex), fixed(1.225));
    EXPECT_EQ(ask(EcoQuery::VolumeGrowth), fixed(0.3333));

    // A new product counts at its price less the rise of the others: 122.5 / 1.225.
    TVyrItem &novelty = books.addProduct(books.revenue(), u"В");
    books.enterBoth(novelty, {0, 122.5}, {0, 7});
    EXPECT_EQ(ask(EcoQuery::VolumeIndex), fixed(1.6667));
    EXPECT_EQ(novelty.GetParam(EcoQuery::ValueGrowth, 2, 1), Param(fixed(1)));
    EXPECT_EQ(novelty.GetParam(EcoQuery::ValueGrowth, 1, 2), Param(fixed(-1)));
}

TEST(EcoIndices, CostsAreComparedWithTheGrowthOfTheRevenue)
{
    Books books(ProjectCreateStruct::Services, PeriodKind::Year, QDate(2012, 1, 1), 2);
    books.enterBoth(*books.revenue().branches().front(), {100, 200}, {10, 15});
    TVyrItem &staff = *books.row(CostRow::OverheadWages).branches().front();
    books.enterBoth(staff, {10, 15}, {2, 2});
    books.enter(CostRow::Advertising, {1, 5});
    EXPECT_EQ(staff.GetParam(EcoQuery::GrowthEffect, 2, 1), Param(fixed(5)));
    EXPECT_EQ(staff.GetParam(EcoQuery::VolumeEffect, 2, 1), Param(fixed(5)));
    EXPECT_EQ(staff.GetParam(EcoQuery::PriceEffect, 2, 1), Param(fixed(0)));
    familyOf<TEcoFamily>(*books.project, Family::Costs).CalcSumFactors(-1, {2, 2});
    EXPECT_EQ(books.of(CostRow::PositiveFactors).back(), 5);
    EXPECT_EQ(books.of(CostRow::NegativeFactors).back(), -3);
    EXPECT_EQ(GetSumPlus(staff, {2, 1}), fixed(5));
    EXPECT_EQ(GetSumMinus(staff, {2, 1}), fixed(-3));
    EXPECT_EQ(GetSumPlus(books.revenue(), {2, 1}), Fixed());
}

TEST(CostRow, ContributionsEndAtTheCeilingOfEachYear)
{
    Plan books(5, QDate(2011, 10, 1)); // the ceiling is 463 000, then 512 000
    TVyrItem &all = LooseRows::rootIn(books, "TCostItem", {EcoFlag::Staff});
    TVyrItem &staff = books.add(all, "TCostItem", {EcoFlag::Staff});
    books.enter(staff, EcoCode::Quantity, {3, 3, 3, 3, 3});
    books.enter(staff, EcoCode::Price, {100000, 200000, 200000, 200000, 640000, 1000}, 0);
    EXPECT_EQ(Books::of(staff, CostCode::PayInYear), (Values{300000, 500000, 700000, 640000, 641000}));
    EXPECT_EQ(Books::of(all, CostCode::ContributionBase), (Values{600000, 489000, 0, 1536000, 0}));
    EXPECT_EQ(Books::of(staff, CostCode::ContributionShare), (Values{1, 0.815, 0, 0.8, 0}));
}

TEST(CostRow, TheMarkOfAGroupDecidesTheVatBase)
{
    for (const char *className : {"TCostItem", "TOneDataCostItem"}) {
        Plan books;
        TVyrItem &group = LooseRows::rootIn(books, className, {});
        books.enter(books.add(group, className, {EcoFlag::WhollyInVatBase}), EcoCode::Sum, {10});
        books.enter(books.add(group, className, {EcoFlag::OutsideVatBase}), EcoCode::Sum, {5});
        EXPECT_EQ(Books::of(group, CostCode::VatBase), Values{10});
        group.SetEcoFlags({EcoFlag::WhollyInVatBase}, true);
        EXPECT_EQ(Books::of(group, CostCode::VatBase), Values{15});
        group.SetEcoFlags({EcoFlag::OutsideVatBase}, true);
        EXPECT_EQ(Books::of(group, CostCode::VatBase), Values{0});
        EXPECT_FALSE(group.branches().front()->HasEcoFlag(EcoFlag::WhollyInVatBase));
    }
}

TEST(Stock, TheOldestLeavesFirstAndWhatIsMissingCostsTheLastPurchase)
{
    const auto lot = [](double quantity, double value) { return Amount{fixed(quantity), fixed(value)}; };
    const struct {
        const char *what;
        Amount opening, in;
        double out, cost;
        Amount rest;
    } cases[] = {
        {"from the opening stock", lot(10, 200), lot(30, 720), 5, 100, lot(35, 820)},
        {"from the purchase as well", lot(10, 200), lot(30, 720), 25, 560, lot(15, 360)},
        {"more than there is", lot(10, 200), lot(30, 720), 41, 944, lot(-1, -24)},
        {"without a purchase", lot(10, 200), {}, 12, 250, lot(-2, -50)},
        {"without anything", {}, {}, 12, 300, lot(-12, -300)},
        {"paid ahead, for all that comes in", lot(0, 90), lot(30, 720), 10, 270, lot(20, 540)},
        {"paid ahead, and nothing comes in", lot(0, 90), {}, 12, 300, lot(-12, -210)},
        {"while it is short", lot(-10, -200), lot(5, 120), 20, 480, lot(-25, -560)},
        {"made good at a higher price", lot(-10, -200), lot(30, 720), 15, 360, lot(5, 160)},
        {"which leaves with the next ones", lot(5, 160), {}, 5, 160, {}},
        {"made good to the last one", lot(-10, -200), lot(15, 360), 5, 160, {}},
        {"and nothing leaves", lot(-10, -200), lot(10, 240), 0, 40, {}},
    };
    for (const auto &c : cases) {
        const StockStep step = carryStock(c.opening, c.in, fixed(c.out), fixed(25));
        EXPECT_EQ(step.used, lot(c.out, c.cost)) << c.what;
        EXPECT_EQ(step.rest, c.rest) << c.what;
    }
}

TEST(Stock, AnOpeningValueIsComparedInTheVariantsMoneyUnit)
{
    constexpr ProblemText Less = Problem::MaterialStocksBelowBalance, More = Problem::MaterialStocksAboveBalance;
    Plant books;
    books.project->scaleValue = 1000;
    TFamily &family = *books.project->family(Family::FactProfit);
    compareOpening(family, fixed(900000), fixed(1000000), Less, More);
    compareOpening(family, fixed(1200000), fixed(1000000), Less, More);
    ASSERT_EQ(family.errors.GetCount(), 1);
    EXPECT_EQ(family.errors[0].Text,
        problemText(More, fixed(1200), QStringLiteral("тыс. руб."), fixed(1000), QStringLiteral("тыс. руб.")));
    constexpr int GermanMark = 48; // DEM
    books.project->currency = GermanMark;
    compareOpening(family, fixed(1200000), fixed(1000000), Less, More);
    EXPECT_TRUE(family.errors[0].Text.contains(QStringLiteral("тыс. dem")));
    compareOpening(family, fixed(1000000.04), fixed(1000000), Less, More);
    EXPECT_EQ(family.errors.GetCount(), 0);
}

TEST(PeriodText, NamesRunsOfPeriods)
{
    const struct {
        PeriodKind kind;
        std::vector<int> periods;
        const char *text;
    } cases[] = {
        {PeriodKind::Month, {}, ""},
        {PeriodKind::Month, {1}, "январе 2005 г."},
        {PeriodKind::Month, {3, 4, 5, 9}, "марте - мае, сентябре 2005 г."},
        {PeriodKind::Quarter, {1, 2}, "1 кв. , 2 кв. 2005 г."},
        {PeriodKind::Quarter, {1, 3, 4, 5}, "1 кв. , 3 кв. 2005 г. - 1 кв. 2006 г."},
        {PeriodKind::Quarter, {1, 2, 3, 5}, "1 кв.  - 3 кв. 2005 г., 1 кв. 2006 г."},
        {PeriodKind::Quarter, {4, 6}, "4 кв. 2005 г., 2 кв. 2006 г."},
        {PeriodKind::Year, {1, 2, 3}, "2005 г. - 2007 г."},
    };
    for (const auto &c : cases) {
        TDateManager calendar;
        calendar.Setup(c.kind, QDate(2005, 1, 1).addMonths(monthsPerPeriod(c.kind)), QDate(2009, 1, 1));
        TPeriodList list;
        for (int period : c.periods)
            list.Add(period);
        EXPECT_EQ(list.DoErrorDateText(calendar, MonthCase::Prepositional).toStdString(), c.text);
    }
}
