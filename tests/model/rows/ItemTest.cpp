#include "model/families/TreeFamily.h"
#include "model/objects/ClassRegistry.h"
#include "model/problems/ProblemTable.h"
#include "model/problems/ProblemsFilter.h"
#include "model/queries/Queries.h"
#include "model/rows/CopyPeriods.h"
#include "model/rows/EcoLetters.h"
#include "model/rows/HeaderItem.h"
#include "model/rows/ItemSums.h"
#include "model/rows/ValueAccess.h"
#include "model/variant/Project.h"

#include <gtest/gtest.h>

#include <QScopedValueRollback>

namespace {

constexpr ValueColumn columns[] = {{.code = 0, .column = 0, .money = Money::Variant, .firstPeriod = 0},
    {.code = 5, .column = 1, .kind = Kind::Quantity}};
constexpr ValueColumn partnerColumns[] = {{.code = 5, .column = 0, .kind = Kind::Quantity, .role = Role::Quantity},
    {.code = 0, .column = 1, .role = Role::Sum}, {.code = 2, .column = 2, .role = Role::Price},
    {.code = 34, .column = 0, .kind = Kind::Quantity, .role = Role::Quantity}}; // the first one again

// Works out its price, and has a unit of measure.
class Partner final : public TDescItem {
public:
    using TDescItem::TDescItem;
    void stored(int period, int) override { store(period, 2, value(period, 1) / value(period, 0)); }
    int GetUnitCode() const override { return m_unit; }
    void SetUnitCode(int unit) override { m_unit = unit; }
    bool CanStoreValue(int period, int code) const override
    {
        return period != closed && TDescItem::CanStoreValue(period, code);
    }
    int closed = 0;

private:
    int m_unit = 168;
};

constexpr RowClass rows[] = {{"TTestHeader", makeRow<THeaderItem>, columns}, {"TTestGlobal", makeRow<TGlobalItem>, {}},
    {"TTestPartner", makeRow<Partner>, partnerColumns}};

class Rows final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TTestRows";
    Rows() : TTreeFamily(1, 1) { }
    const char *className() const override { return ClassName; }
    void Evaluate(int, int) override { }
    bool CanJoin() const override { return true; }
};

struct Variant {
    Variant(PeriodKind kind, QDate first, QDate last)
    {
        registerRows(rows);
        ClassRegistry::add<Rows>();
        project->timeType = kind;
        project->fromTime = first;
        project->toTime = last;
        project->InitPeriods();
    }
    THeaderItem &row(std::int16_t ident, ItemId parent = {})
    {
        return static_cast<THeaderItem &>(
            *family.ensureRow({.className = "TTestHeader", .id = {1, ident}, .parent = parent}));
    }

    Owned<TProject> project = makeOwned<TProject>();
    Rows &family = project->add(makeOwned<Rows>());
};

struct Months : Variant {
    Months() : Variant(PeriodKind::Month, QDate(2009, 2, 1), QDate(2010, 1, 1)) { }
};

Fixed raw(std::int64_t value) { return Fixed::fromRaw(value); }

void enter(TVyrItem &row, std::initializer_list<int> values)
{
    int period = 0;
    for (int value : values)
        row.SetData(period++, 0, Fixed::whole(value));
}

} // namespace

TEST(EcoLetters, AreThoseOfTheFiles)
{
    EcoSet all;
    for (int element = 0; element < 64; ++element)
        all = all.with({element});
    EXPECT_EQ(EcoFlagsToLetters(all), QStringLiteral("G12LNISXOWgtwlmnнdD-u!iekrqsjJАPTГгYpfh+vyzRFVПЗ%ЬФЛиШпZK^лH"));
    EXPECT_EQ(EcoFlagsToLetters({0, 8, 14}), QStringLiteral("GDvH"));
    EXPECT_EQ(EcoFlagsFromLetters(QStringLiteral("H?DbG")), EcoSet({0, 8, 14}));
    EXPECT_EQ(FlowFlagsFromLetters(QStringLiteral("b1S")), EcoSet({1, 6}));
    EXPECT_EQ(FinFlagsToLetters(all), QStringLiteral("MNHEFZC+-XUnf124APp"));
    EXPECT_EQ(FinFlagsFromLetters(QStringLiteral("pGM")), EcoSet({0, 18}));
    EXPECT_EQ(EcoSet::fromWord(0x80000081), EcoSet({0, 8}));
    EXPECT_EQ(ConvertOldItemFlags(0x90), 0x30000u);
}

TEST(ItemSums, AgreeWithSumsWorkedOutByHand)
{
    Months months;
    TVyrItem &row = months.row(1);
    enter(row, {7, 10, -4, 25, 1});
    EXPECT_EQ(row.GetSum(0, -5, 100), Fixed::whole(39));
    EXPECT_EQ(GetMin(row, 0, 1, 4), Fixed::whole(-4));
    EXPECT_EQ(GetStepMax(row, 0, 2, 4), Fixed::whole(25));
    EXPECT_EQ(GetStepAverage(row, 0, 1, 4), Fixed::whole(8));
    EXPECT_EQ(row.GetIntervalValue(0, 2, 3), Fixed::whole(25));
    EXPECT_EQ(row.GetIntervalValue(0, 1, 4), Fixed::whole(22));
    row.SetFlags(TVyrItem::AtEndOfInterval);
    EXPECT_EQ(row.GetIntervalValue(0, 1, 4), Fixed::whole(1));
    row.SetData(1, 5, Fixed::whole(4));
    EXPECT_EQ(GetWeightedAverage(row, 5, 0, 0, 12), Fixed::whole(8));
    EXPECT_EQ(GetWeightedAverage(row, 7, 0, 0, 12), Fixed());
}

TEST(ItemSums, GrowthFromWhatIsNoPositiveNumberIsAChoice)
{
    const struct {
        int base, value, options;
        std::optional<int> percent;
    } cases[] = {{20, 30, 0, 50}, {5, 5, 0, 0}, {0, 5, 0, {}}, {0, 5, Growth::RiseFromZero, 100},
        {0, -5, Growth::FallFromZero, -100}, {-10, 0, Growth::RiseToZero, 100}, {-10, 5, Growth::RiseFromNegative, 150},
        {-10, -15, Growth::FallFromNegative, -50}, {-10, -15, 0, {}}};
    for (const auto &c : cases) {
        const std::optional<Fixed> percent =
            CalcGrowthPercent(Fixed::whole(c.base), Fixed::whole(c.value), std::uint8_t(c.options));
        EXPECT_EQ(percent, c.percent ? std::optional(Fixed::whole(*c.percent)) : std::nullopt)
            << c.base << " -> " << c.value;
    }
}

TEST(ItemSums, RoundsTheDecimalsAlone)
{
    const struct {
        int digits, value, rounded;
    } cases[] = {{2, 12346, 12300}, {2, 12350, 12400}, {2, 12250, 12200}, {2, -12350, -12400}, {0, 25000, 20000},
        {0, 35000, 30000}, {0, 35001, 40000}, {4, 12345, 12345}};
    for (const auto &c : cases)
        EXPECT_EQ(RoundFixedToDigits(c.digits, raw(c.value)), raw(c.rounded)) << c.value;
}

TEST(Item, CopiesAndClearsPeriodsOfTheRowsBelow)
{
    Months months;
    TVyrItem &total = months.row(1), &part = months.row(2, {1, 1}), &gone = months.row(3, {1, 1});
    months.family.Parse();
    enter(part, {0, 1, 5});
    gone.SetDeleted(true);
    total.CopyPeriodData(0, 2, 4);
    EXPECT_EQ(part.GetData(4, 0), Fixed::whole(5));
    EXPECT_EQ(part.GetData(5, 0), Fixed());
    EXPECT_EQ(gone.GetData(3, 0), Fixed());
    total.ClearPeriodData(0, 2, 3);
    EXPECT_EQ(part.GetSum(0, 1, 12), Fixed::whole(6));

    auto &partner = static_cast<Partner &>(*months.family.ensureRow({.className = "TTestPartner", .id = {2, 1}}));
    partner.SetData(1, 5, Fixed::whole(1));
    partner.closed = 4; // can't be entered
    partner.CopyPeriodData(5, 1, 4);
    EXPECT_EQ(partner.GetSum(5, 1, 12), Fixed::whole(3));
}

TEST(Item, ACopyFindsItsValuesByDateWhateverItsMoneyIsShownIn)
{
    Months months;
    Variant quarters(PeriodKind::Quarter, QDate(2009, 7, 1), QDate(2010, 7, 1));
    months.project->scaleValue = 1000;
    quarters.project->scaleValue = 1;
    THeaderItem &row = months.row(300);
    const QString name(120, u'Ж');
    row.SetName(name);
    row.setImportKey({21, 2, 7});
    row.SetData(3, 0, Fixed::whole(3)); // the end of March, where the second quarter opens
    row.SetData(6, 5, Fixed::whole(6));
    months.family.CloneTo(quarters.family);

    const TVyrItem *copy = quarters.family.FindItem({1, 300});
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->GetName(), name);
    EXPECT_EQ(copy->importKey(), (ImportKey{21, 2, 7}));
    EXPECT_EQ(copy->GetData(0, 0), Fixed::whole(3));
    EXPECT_EQ(copy->GetData(1, 5), Fixed::whole(6));
}

TEST(Item, TakesOverWhatAnotherClassHoldsUnderTheSameCodes)
{
    Months months;
    TVyrItem &row = months.row(1), &partner = *months.family.ensureRow({.className = "TTestPartner", .id = {2, 1}});
    row.SetData(0, 0, Fixed::whole(7));
    row.SetData(1, 0, Fixed::whole(5));
    row.SetData(1, 5, Fixed::whole(2));
    copyPeriods(row, partner);
    EXPECT_EQ(partner.GetData(0, 0), Fixed()); // it has no opening values
    EXPECT_EQ(partner.GetData(1, 0), Fixed::whole(5));
    EXPECT_EQ(partner.GetData(1, 5), Fixed::whole(2));
    EXPECT_EQ(partner.GetData(1, 2), Fixed()); // a copy is no edit
    partner.SetData(1, 0, Fixed::whole(6));
    EXPECT_EQ(partner.GetData(1, 2), Fixed::whole(3));
}

TEST(Item, GivesTheValuesOfChosenDatesToAnotherVariant)
{
    Months months;
    Variant year(PeriodKind::Month, QDate(2009, 1, 1), QDate(2010, 1, 1));
    for (std::int16_t ident : {1, 2, 3}) {
        enter(months.row(ident), {0, 1, 2, 3});
        if (ident != 3)
            enter(year.row(ident), {0, 10, 20, 30, 40});
    }
    months.row(2).SetDeleted(true);
    months.family.JoinTo(year.family, {.dates = {QDate(2009, 3, 1), QDate(2020, 1, 1)}});
    EXPECT_EQ(year.row(1).GetData(2, 0), Fixed::whole(20));
    EXPECT_EQ(year.row(1).GetData(3, 0), Fixed::whole(2));
    EXPECT_EQ(year.row(1).GetData(4, 0), Fixed::whole(40));
    EXPECT_EQ(year.row(2).GetData(3, 0), Fixed::whole(30));
    EXPECT_FALSE(year.family.FindItem({1, 3}));
}

TEST(Item, ConvertsQuantitiesAndPricesToAnotherUnit)
{
    Months months;
    months.row(1);
    TVyrItem &tons = *months.family.ensureRow({.className = "TTestPartner", .id = {2, 1}, .parent = {1, 1}});
    months.family.Parse();
    tons.SetData(1, 0, Fixed::whole(6000));
    tons.SetData(1, 5, Fixed::whole(2));
    months.row(1).SetNewUnitValue(166, 1000); // kilograms
    EXPECT_EQ(tons.GetUnitCode(), 166);
    qputenv("TARVIK_DATA", TEMPLATES "/..");
    EXPECT_EQ(tons.GetUnitName(), QStringLiteral("кг"));
    qunsetenv("TARVIK_DATA");
    EXPECT_EQ(tons.GetData(1, 5), Fixed::whole(2000));
    EXPECT_EQ(tons.GetData(1, 2), Fixed::whole(3));
    EXPECT_EQ(tons.GetData(1, 0), Fixed::whole(6000));
}

TEST(Item, AnswersQuestionsByNumber)
{
    Months months;
    months.project->Init();
    months.project->scaleValue = 1000;
    THeaderItem &row = months.row(1);
    row.SetName(QStringLiteral("Мука"));
    enter(row, {0, 4000, 1000, 7000});
    row.SetData(3, 5, Fixed::whole(9));
    const struct {
        int code, period, value;
        Param answer;
    } cases[] = {{2, 0, 0, QStringLiteral("Мука")}, {197, 3, 0, Fixed::whole(7)}, {197, 3, 5, Fixed::whole(9)},
        {199, 0, 5, int(Kind::Quantity)}, {249, 0, 0, 1}, {280, 3, 0, Fixed::whole(7000)},
        {281, 3, 0, Fixed::whole(1000)}, {282, 3, 0, Fixed::whole(4000)}, {283, 2, 0, Fixed::whole(5000)}};
    for (const auto &c : cases)
        EXPECT_EQ(row.GetParam(c.code, c.period, c.value), std::optional(c.answer)) << c.code;
    months.project->prjName = QStringLiteral("Основной");
    EXPECT_EQ(row.GetParam(Query::VariantName), Param(months.project->prjName)) << "the variant answers";
    EXPECT_FALSE(row.GetParam(9999));
}

TEST(Item, ConvertsItsValuesByTheirType)
{
    static constexpr ValueColumn mixed[] = {{.code = 0, .column = 0}, {.code = 1, .column = 1, .real = true}};
    static constexpr RowClass mixedClass = {"TTestMixed", makeRow<TDescItem>, mixed};
    Months months;
    TVyrItem &row = months.family.add(makeOwned<TDescItem>(mixedClass));
    SetValueAsCurrency(row, 1, 0, Fixed::fromRaw(2'5000));
    SetValueAsDouble(row, 1, 1, 0.123456);
    SetValueAsDouble(row, 1, 0, 7); // both of the other type
    SetValueAsCurrency(row, 1, 1, Fixed::whole(7));
    EXPECT_EQ(GetValueAsDouble(row, 1, 0), 2.5);
    EXPECT_EQ(GetValueAsInteger(row, 1, 0), 2);
    EXPECT_EQ(GetValueAsDouble(row, 1, 1), 0.123456);
    EXPECT_EQ(GetValueAsCurrency(row, 1, 1), Fixed::fromRaw(1235));

    CopyValue(row, {.period = 1, .code = 0}, {.period = 2, .code = 1});
    TVyrItem &copy = months.family.add(makeOwned<TDescItem>(mixedClass));
    CopyValuesTo(row, copy);
    EXPECT_EQ(GetValueAsDouble(copy, 2, 1), 2.5);
}

TEST(Item, KeepsAllFlagsThroughAFile)
{
    Months months;
    THeaderItem &row = months.row(7);
    row.AssignEcoFlags({15, 43, 60}); // none has a bit in the word
    EXPECT_TRUE(row.HasEcoFlag(43));
    EXPECT_EQ(row.Flags(), 0u);
    row.SetFlags(TVyrItem::AtEndOfInterval); // element 35
    TagWriter writer;
    row.SaveToStream(writer);
    TagReader reader(writer.bytes());
    THeaderItem &copy = months.row(8);
    copy.LoadFromStream(reader);
    EXPECT_EQ(copy.GetEcoFlags(), EcoSet({15, 35, 43, 60}));
    EXPECT_EQ(reader.left(), 0);
}

TEST(Item, ReadsTheFlagsOfOlderFiles)
{
    Months months;
    const struct {
        int version;
        std::uint32_t stored, flags;
    } cases[] = {
        {12, 0x90, 0x30000}, {24, 0x80000280, 0x80000280}, {30, 0x01000080, 0x80}, {31, 0x01000080, 0x01000080}};
    for (const auto &c : cases) {
        TagWriter writer;
        const int head[] = {0, 1, 9, 0, 0, 0};
        writer.WriteInteger(head[0]), writer.WriteBoolean(false), writer.WriteBoolean(false);
        for (int i = 1; i < 6; ++i)
            writer.WriteInteger(head[i]);
        writer.WriteInteger(std::int32_t(c.stored));
        writer.WriteString(QStringLiteral("Имя"));
        writer.WriteInteger(0);
        if (c.version >= 26)
            writer.WriteString("");
        for (int i = 0; i < 3; ++i)
            writer.WriteInteger(0);
        const QScopedValueRollback opened(months.project->formatVersion, c.version);
        auto *row = static_cast<TVyrItem *>(&months.family.CreateObjectByClassName(QStringLiteral("TTestGlobal")));
        TagReader reader(writer.bytes());
        row->LoadFromStream(reader);
        EXPECT_EQ(row->Flags(), c.flags) << c.version;
        if (c.version >= 26)
            continue; // its letters rule
        const Owned<TVyrItem> copy = ownedCast<TVyrItem>(ClassRegistry::create(QStringLiteral("TTestGlobal")));
        row->CloneTo(*copy);
        EXPECT_EQ(copy->Flags(), c.flags) << c.version;
        row->SetEcoFlags({EcoFlag::Total}, true);
        EXPECT_EQ(row->Flags(), c.flags | 1) << c.version;
    }
}

TEST(Item, RefusesBlocksOfAnotherSize)
{
    Months months;
    for (int count : {-1, 0, 3}) { // none: a small file could claim the memory of many rows
        TagWriter writer;
        writer.WriteInteger(0), writer.WriteBoolean(false), writer.WriteBoolean(false);
        for (int number : {1, 9, 0, 0, 0, 0, count})
            writer.WriteInteger(number);
        writer.writeRaw(std::array<char, 3 * 13 * 8>{});
        TagReader reader(writer.bytes());
        EXPECT_THROW(months.row(9).LoadHeadFromStream(reader), EReadError) << count;
        EXPECT_GE(reader.left(), 3 * 13 * 8);
    }
}

TEST(Item, TellsTheWindowsThatShowItWhenItEnds)
{
    struct Window : RowObserver {
        void rowEnds() override { ++told; }
        int told = 0;
    } first, second;
    Months months;
    TVyrItem &row = months.row(5);
    row.attach(first);
    row.attach(second);
    row.detach(second);
    months.family.Remove(row);
    EXPECT_EQ(first.told, 1);
    EXPECT_EQ(second.told, 0);
}

TEST(Item, MayBelongOnlyToVariantsWithAgriculturalTaxOrWithoutIt)
{
    Months months;
    THeaderItem &with = months.row(1), &without = months.row(2);
    with.AssignEcoFlags({29});
    without.AssignEcoFlags({32});
    const auto applicable = [&](bool isFact, int entType, bool option) {
        months.project->isFact = isFact;
        months.project->entType = entType;
        months.project->setOption('E', option);
        return std::pair(months.family.IsItemApplicable(with), months.family.IsItemApplicable(without));
    };
    EXPECT_EQ(applicable(false, 4, true), std::pair(true, false));
    EXPECT_EQ(applicable(false, 4, false), std::pair(false, true));
    EXPECT_EQ(applicable(false, 1, false), std::pair(true, true));
    EXPECT_EQ(applicable(true, 4, true), std::pair(true, true));
}

TEST(Item, ItsProblemsCountUnlessTheUserHidesThem)
{
    Months months;
    months.row(1).AddError(3, Problem::PlannedProductStockNegative, QStringLiteral("марте"), QStringLiteral("Мука"));
    problemsFilter().set(ProblemsFilter::Other, false);
    months.project->isFact = true;
    EXPECT_EQ(months.family.GetErrorCount(), 0);
    months.project->isFact = false; // the choice is one for statements
    EXPECT_EQ(months.family.GetErrorCount(), 1);
    problemsFilter() = {};
    months.project->isFact = true;
    EXPECT_EQ(months.family.GetErrorCount(), 1);
}

TEST(Item, TakesItsProblemsAlong)
{
    Months months;
    TVyrItem &first = months.row(1), &second = months.row(2);
    for (int repeat = 0; repeat < 2; ++repeat)
        first.AddError(3, Problem::PlannedProductStockNegative, QStringLiteral("марте"), QStringLiteral("Мука"));
    first.AddWarning(4, Problem::PlannedProductStockNegative, QStringLiteral("апреле"), QStringLiteral("Мука"));
    second.AddError(3, Problem::PlannedProductStockNegative, QStringLiteral("марте"), QStringLiteral("Хлеб"));
    EXPECT_EQ(months.family.errors.GetCount(), 2);
    EXPECT_EQ(months.family.errors[0].Text, QStringLiteral("В марте остаток продукции Мука становится отрицательным."));
    months.family.AddError(3, Problem::OutputWithoutCosts, QStringLiteral("март"));
    months.family.Remove(first);
    EXPECT_EQ(months.family.errors.GetCount(), 2);
    EXPECT_EQ(months.family.warnings.GetCount(), 0);
    months.family.DeleteProblems({}, {0, 12}); // those of no row
    EXPECT_EQ(months.family.errors.GetCount(), 1);
}

TEST(Item, ExchangesAndClearsWholeColumns)
{
    Variant quarters(PeriodKind::Quarter, QDate(2009, 4, 1), QDate(2009, 10, 1));
    TVyrItem &total = quarters.row(1), &part = quarters.row(2, {1, 1}), &copy = quarters.row(3);
    quarters.family.Parse();
    enter(total, {0, 7, 8, 9});
    enter(part, {0, 1, 2, 3});

    std::vector<Fixed> block(2 * 4);
    EXPECT_FALSE(part.ExchangeData(std::span(block).first(4), TVyrItem::Exchange::FromItem));
    EXPECT_TRUE(part.ExchangeData(block, TVyrItem::Exchange::FromItem));
    EXPECT_TRUE(copy.ExchangeData(block, TVyrItem::Exchange::ToItem));
    EXPECT_EQ(copy.GetData(3, 0), Fixed::whole(3));
    EXPECT_TRUE(NoPeriodIsZero(copy)) << "period 0 doesn't count";

    total.ClearColumnAll(0, 2, 3);
    EXPECT_EQ(total.GetSum(0, 0, 3), Fixed::whole(7));
    EXPECT_EQ(part.GetSum(0, 0, 3), Fixed::whole(1));
    EXPECT_FALSE(NoPeriodIsZero(part));
}
