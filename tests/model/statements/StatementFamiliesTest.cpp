#include "tests/model/StatementVariant.h"

#include "model/plan/assets/AssetCodes.h"
#include "model/statements/SimpleItems.h"

#include "model/objects/ClassRegistry.h"
#include "model/rows/EcoLetters.h"

#include <QTemporaryDir>

using Wishes = ProjectCreateStruct;

namespace {

constexpr Fixed f(int value) { return Fixed::whole(value); }

struct VariantKind {
    bool isFact;
    int activity;
};

void PrintTo(const VariantKind &kind, std::ostream *out) { *out << (kind.isFact ? "Fact" : "Plan") << kind.activity; }

class EveryKind : public testing::TestWithParam<VariantKind> { };

QByteArray streamOf(TProject &variant)
{
    TagWriter writer;
    variant.SaveToStream(writer);
    return writer.bytes();
}

} // namespace

TEST_P(EveryKind, ComesFromItsTemplateAndLastsThroughSaving)
{
    const VariantKind kind = GetParam();
    const auto variant =
        newVariant(kind.isFact, kind.activity, PeriodKind::Month, QDate(2011, 2, 1), QDate(2013, 1, 1));
    EXPECT_FALSE(variant->GetDataChanged());
    int value = 0;
    variant->command([&] { // into every cell that the user may fill, so that assets equal liabilities nowhere by chance
        for (const TFamily *family : variant->families()) {
            for (TVyrItem *row : family->rows()) {
                for (int period = 0; dynamic_cast<TFinLocalInpItem *>(row) && period <= row->lastPeriod(); ++period) {
                    if (row->CanStoreValue(period, 0))
                        row->SetData(period, 0, f(++value % 1000));
                }
            }
        }
    });
    EXPECT_GT(value, 10);
    const QTemporaryDir folder;
    variant->SaveToFile(folder.filePath(QStringLiteral("000001.var")));
    const auto read = openVariant(folder.filePath(QStringLiteral("000001.var")), &statementHost());
    EXPECT_EQ(streamOf(*read), streamOf(*variant));
    for (const TFamily *family : variant->families())
        EXPECT_EQ(read->family(family->GetFamilyNo())->errors.GetCount(), family->errors.GetCount())
            << family->GetFamilyNo();
}

TEST_P(EveryKind, BeginsWithoutProblems)
{
    const VariantKind kind = GetParam();
    const auto variant =
        newVariant(kind.isFact, kind.activity, PeriodKind::Quarter, QDate(2000, 4, 1), QDate(2014, 1, 1));
    for (const TFamily *family : variant->families())
        EXPECT_EQ(family->errors.GetCount() + family->warnings.GetCount(), 0) << family->GetFamilyNo();
}

INSTANTIATE_TEST_SUITE_P(Of, EveryKind,
    testing::Values(VariantKind{true, Wishes::Production}, VariantKind{true, Wishes::Trade},
        VariantKind{true, Wishes::Services}, VariantKind{true, Wishes::Agriculture},
        VariantKind{true, Wishes::OtherActivity}, VariantKind{true, Wishes::SimplifiedTaxation},
        VariantKind{false, Wishes::Production}, VariantKind{false, Wishes::Trade}, VariantKind{false, Wishes::Services},
        VariantKind{false, Wishes::Agriculture}, VariantKind{false, Wishes::OtherActivity}),
    testing::PrintToStringParamName());

TEST(ReportOutput, HasWhatEachPeriodAdded)
{
    // The second quarter is the first.
    const auto variant = factVariant(PeriodKind::Quarter, QDate(2012, 7, 1), QDate(2013, 7, 1));
    variant->command([&] {
        const int revenue[] = {100, 250, 400, 700, 90, 200}; // since each year began; 100 came before the variant
        for (int period = 0; period <= 5; ++period)
            requireRow(*variant, {105, 1, 100}).SetData(period, 0, f(revenue[period]));
    });
    const int added[] = {100, 150, 150, 300, 90, 110};
    for (int period = 0; period <= 5; ++period)
        EXPECT_EQ(requireRow(*variant, {109, 11, 100}).GetData(period, 0), f(added[period])) << period;
}

TEST(ForecastBalance, CarriesTheOpeningBalanceForward)
{
    const auto plan = newVariant(false, Wishes::Services, PeriodKind::Quarter, QDate(2012, 4, 1), QDate(2013, 1, 1));
    plan->command([&] {
        for (const auto &[ident, value] :
            {std::pair(1210, 500), {1510, 70}, {2620, 30}, {4700, -100}, {5110, 600}, {6210, 80}, {6300, 20}})
            balanceRow(*plan, ident).SetData(0, 0, f(value));
    });
    const auto value = [&](int ident, int period) { return requireRow(*plan, {108, 10, ident}).GetData(period, 0); };
    for (int period : {0, 1, 4}) {
        for (const auto &[ident, amount] :
            {std::pair(1300, 70), {1900, 570}, {2960, 600}, {4870, -100}, {6200, 100}, {7000, 600}})
            EXPECT_EQ(value(ident, period), f(amount)) << ident << ' ' << period;
    }
    EXPECT_EQ(requireRow(*plan, {108, 10, 2960}).GetIntervalValue(0, 1, 3), f(600)); // a state, no flow
    EXPECT_FALSE(balanceRow(*plan, 1210).CanStoreValue(1, 0));
}

TEST(SimplifiedTax, ShowsTheRowsThatTheUserWants)
{
    const auto variant =
        newVariant(true, Wishes::SimplifiedTaxation, PeriodKind::Quarter, QDate(2012, 4, 1), QDate(2013, 1, 1));
    const auto row = [&](int ident) -> TFinLocalInpMonoItem & {
        return dynamic_cast<TFinLocalInpMonoItem &>(requireRow(*variant, {127, 6, ident}));
    };
    EXPECT_TRUE(row(1100).isInUse());
    EXPECT_FALSE(row(2060).isInUse());
    variant->command([&] {
        row(2060).setInUse(true);
        row(1100).SetData(2, 0, f(900));
        row(2060).SetData(2, 0, f(350));
    });
    EXPECT_EQ(row(3000).GetData(2, 0), f(550));
    EXPECT_EQ(row(2060).GetName(), QStringLiteral("Оплата труда"));

    const QTemporaryDir folder;
    variant->SaveToFile(folder.filePath(QStringLiteral("000001.var")));
    ProjectCreateStruct wishes;
    variant->AskParam(wishes);
    const auto read = openVariant(folder.filePath(QStringLiteral("000001.var")), &statementHost());
    const auto changed =
        createVariant({.templateName = QStringLiteral(TEMPLATES "/UsnoInput.FCT"), .changed = variant.get()}, wishes,
            &statementHost());
    for (const TProject *copy : {read.get(), changed.get()}) {
        const auto inUse = [&](int ident) {
            return dynamic_cast<TFinLocalInpMonoItem &>(requireRow(*copy, {127, 6, ident})).isInUse();
        };
        EXPECT_TRUE(inUse(2060));
        EXPECT_FALSE(inUse(2070));
        EXPECT_EQ(requireRow(*copy, {127, 6, 3000}).GetData(2, 0), f(550));
    }
}

namespace {

constexpr ValueColumn periodsCost[] = {{.code = 100, .column = 0}};
constexpr RowClass otherRows[] = {{"TTestCost", makeRow<TDescItem>, periodsCost}};

template<int Number> class StandIn final : public TTreeFamily { // for a family that a statement reads
public:
    StandIn() : TTreeFamily(Number, Number) { }
    const char *className() const override { return "TTestStandIn"; }
    void Evaluate(int, int) override { }
};

} // namespace

TEST(PlanBalance, KnowsTheFixedAssetsOfPlannedPeriods)
{
    const auto plan = newVariant(false, Wishes::Production, PeriodKind::Year, QDate(2013, 1, 1), QDate(2015, 1, 1));
    TVyrItem &buildings = balanceRow(*plan, 1220);
    for (const auto &[ident, value] : {std::pair(0, 1000), {900, 50}, {100, 200}}) { // all, intangible ones, land
        TVyrItem &assets = requireRow(*plan, {25, 8192, ident});
        assets.store(2, assets.columnOf(AssetCode::Cost)->column, f(value));
    }
    buildings.SetData(0, 0, f(600));
    buildings.evaluate({0, 2});
    EXPECT_EQ(buildings.GetData(0, 0), f(600));
    EXPECT_EQ(buildings.GetData(2, 0), f(750));
}

TEST(ReportAddition, SumsUpDepreciationSinceTheYearBegan)
{
    registerRows(otherRows);
    // From the third quarter on.
    const auto variant = factVariant(PeriodKind::Quarter, QDate(2012, 10, 1), QDate(2013, 7, 1));
    auto &totals = variant->add(makeOwned<StandIn<60>>());
    auto &addition = familyOf<TFinReportAddInputFamily>(*variant, 106);
    TFinLocalInpItem &sum = *addition.inputRow(TFinReportAddInputFamily::Depreciation);
    TVyrItem *depreciation = nullptr;
    variant->command([&] {
        depreciation = totals.ensureRow({.className = "TTestCost", .id = {4, 12}});
        for (const auto &[period, value] : {std::pair(1, 10), {2, 11}, {3, 12}, {4, 13}})
            depreciation->SetData(period, 100, f(value));
        sum.SetData(0, 0, f(20)); // the months before the variant
        addition.setAutoDepreciation(true);
    });
    const int expected[] = {20, 30, 41, 12, 25};
    for (int period = 0; period <= 4; ++period)
        EXPECT_EQ(sum.GetData(period, 0), f(expected[period])) << period;
    EXPECT_EQ(addition.FindItem({104, 120}), depreciation);
}

namespace {

// A family of plans whose rows the test puts into the global one.
class Mirror final : public TByGlbFamily {
public:
    static constexpr const char *ClassName = "TTestMirror";
    Mirror() : TByGlbFamily(90, 90) { }
    const char *className() const override { return ClassName; }
};

class MirrorTemplate final : public TGlbFamily {
public:
    static constexpr const char *ClassName = "TTestMirrorTemplate";
    MirrorTemplate() : TGlbFamily(10090) { }
    const char *className() const override { return ClassName; }
};

struct MirroredFamily : testing::Test {
    MirroredFamily()
    {
        statementHost(); // registers the classes
        ClassRegistry::add<Mirror>();
        for (const auto &[ident, flags] :
            {std::pair(1, u"G"), {2, u"P"}, {3, u"T"}, {4, u"\u0433"}, {5, u"Y"}, {6, u"-"}, {7, u""}}) {
            auto &row = templates.CreateObjectByClassName(QStringLiteral("TGlobalItem"));
            static_cast<TVyrItem &>(row).CreateParam({.id = ItemId{16, std::int16_t(ident)},
                .parent = ItemId{16, std::int16_t(ident > 5)},
                .order = ident,
                .name = QString::number(ident),
                .flags = EcoFlagsFromLetters(flags)});
        }
    }
    Owned<TProject> plan(int activity, bool optionE = false)
    {
        auto variant = makeOwned<TProject>(&host);
        variant->CreateParam({.EntType = activity,
            .IsFact = false,
            .PlanKind = 1,
            .TimeType = PeriodKind::Year,
            .FromTime = QDate(2012, 1, 1),
            .ToTime = QDate(2014, 1, 1)});
        variant->setOption('E', optionE);
        variant->InitPeriods();
        variant->add(makeOwned<Mirror>());
        variant->command([&] { variant->ParseFamilies(); });
        return variant;
    }
    GlobalInfo info;
    MirrorTemplate &templates = info.families->add(makeOwned<MirrorTemplate>());
    PlainHost host{info};
};

} // namespace

TEST_F(MirroredFamily, HasTheRowsOfItsKindOfVariant)
{
    const auto idents = [&](int activity, bool optionE) {
        std::string text;
        const auto variant = plan(activity, optionE);
        for (const TVyrItem *row : variant->family(90)->rows())
            text += std::to_string(row->GetIdentNo());
        return text;
    };
    EXPECT_EQ(idents(Wishes::Production, false), "12567");
    EXPECT_EQ(idents(Wishes::Trade, false), "13567");
    EXPECT_EQ(idents(Wishes::Services, false), "123567");
    EXPECT_EQ(idents(Wishes::Agriculture, true), "12467");
}

TEST_F(MirroredFamily, AddsUpWhatATotalBorrows)
{
    const auto variant = plan(Wishes::Services);
    const auto row = [&](int ident) -> TVyrItem & { return requireRow(*variant, {90, 16, ident}); };
    variant->command([&] {
        row(1).borrow(row(2));
        row(5).borrow(row(2));
        row(2).SetData(1, 0, f(5));
        row(7).SetData(1, 0, f(100));
    });
    EXPECT_EQ(row(1).GetData(1, 0), f(105));
    EXPECT_EQ(row(5).GetData(1, 0), f(5));
}

TEST_F(MirroredFamily, AddsUpAndKeepsItsValuesAlone)
{
    const auto variant = plan(Wishes::Services);
    variant->command([&] {
        requireRow(*variant, {90, 16, 6}).SetData(1, 0, f(30));
        requireRow(*variant, {90, 16, 7}).SetData(1, 0, f(100));
    });
    EXPECT_EQ(requireRow(*variant, {90, 16, 1}).GetData(1, 0), f(70)); // row 6 is a deduction
    const QByteArray bytes = streamOf(*variant);

    templates.Remove(*templates.FindItem({16, 6}));
    templates.FindItem({16, 7})->SetName(QStringLiteral("Дивиденды"));
    const auto read = makeOwned<TProject>(&host);
    TagReader reader(bytes);
    read->LoadFromStream(reader);
    read->ParseFamilies();
    EXPECT_EQ(read->family(90)->FindItem({16, 6}), nullptr);
    EXPECT_EQ(requireRow(*read, {90, 16, 7}).GetName(), QStringLiteral("Дивиденды"));
    EXPECT_EQ(requireRow(*read, {90, 16, 7}).GetData(1, 0), f(100));
}
