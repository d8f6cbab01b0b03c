#include "tests/model/OpenVariants.h"
#include "tests/model/StatementVariant.h"

#include "base/money/Currency.h"
#include "model/families/TreeFamily.h"
#include "model/objects/ClassRegistry.h"
#include "model/rows/DescItem.h"

namespace {

// Stands for a cost family and says which options it was told of.
template<int Number> struct Costs final : TTreeFamily, OptionUser {
    static constexpr const char *ClassName = Number == 1 ? "TCosts1" : Number == 21 ? "TCosts21" : "TCosts36";
    Costs() : TTreeFamily(Number, 40) { }
    const char *className() const override { return ClassName; }
    void Evaluate(int, int) override { }
    void optionChanges(char letter, bool on) override { told.push_back(on ? letter : char(-letter)); }
    std::optional<Param> GetParam(int question, int index, int) const override { return question + index; }
    std::vector<char> told;
};

Owned<TProject> variant(bool isFact, int entType)
{
    auto project = makeOwned<TProject>();
    project->isFact = isFact;
    project->entType = entType;
    project->timeType = PeriodKind::Quarter;
    project->fromTime = QDate(2008, 4, 1);
    project->toTime = QDate(2010, 1, 1);
    project->InitPeriods();
    project->Init();
    return project;
}

} // namespace

TEST(Project, FindsItsCostsUnderOneNumber)
{
    const struct {
        bool isFact;
        int entType, found;
    } cases[] = {{true, 1, 1}, {false, 2, 36}, {false, 1, 21}, {false, 7, 21}};
    for (const auto &c : cases) {
        const auto project = variant(c.isFact, c.entType);
        project->add(makeOwned<Costs<1>>());
        project->add(makeOwned<Costs<21>>());
        project->add(makeOwned<Costs<36>>());
        EXPECT_EQ(project->family(21)->GetFamilyNo(), c.found);
        EXPECT_EQ(project->GetMainFamilyNo(), c.found);
    }
}

TEST(Project, TellsFamiliesOfTaxOptionsBeforeTheyChange)
{
    const auto project = variant(false, 1);
    auto &costs = project->add(makeOwned<Costs<21>>());
    project->SetDataChanged(false);
    project->SetOption200(true);
    project->SetOption200(true);
    EXPECT_EQ(costs.told, std::vector{'\xC8'});
    EXPECT_TRUE(project->GetOption200());
    EXPECT_TRUE(project->GetDataChanged());
}

TEST(Project, SharesCostsByOneMethodAtATime)
{
    const auto project = variant(false, 1), trade = variant(false, 2);
    for (int method : {1, 6}) {
        project->SetCostSharing(method);
        trade->SetCostSharing(method);
    }
    EXPECT_EQ(textOf(project->options), QStringLiteral("N"));
    EXPECT_EQ(project->GetCostSharing(), 6);
    EXPECT_TRUE(trade->options.none());
}

TEST(Project, ShowsPeriodsAsLongAsAskedFor)
{
    const struct {
        PeriodKind kind;
        int from, to, ratio, count;
    } cases[] = {
        {PeriodKind::Quarter, 1, 8, 1, 8},
        {PeriodKind::Year, 1, 8, 4, 2},
        {PeriodKind::Year, 1, 3, 4, 1},
        {PeriodKind::Month, 2, 8, 1, 7},
    };
    const auto project = variant(false, 1);
    for (const auto &c : cases) {
        project->SetLookUp({.kind = c.kind, .from = c.from, .to = c.to, .scale = 1000});
        EXPECT_EQ(project->GetLookUpRatio(), c.ratio);
        EXPECT_EQ(project->lookUp().count(project->timeType), c.count);
    }
    EXPECT_EQ(project->GetLookUpScaledCurrencyName(), QStringLiteral("тыс. руб."));
    EXPECT_EQ(Currency::moneyUnit(846, 1e6), QStringLiteral("млн. ф.ст."));
    EXPECT_EQ(Currency::rate(840, 810), 1);
}

TEST(Project, RefusesAPeriodThatEndsBeforeItBegins)
{
    const auto project = variant(false, 1);
    ProjectCreateStruct record;
    project->AskParam(record);
    record.PrjName = QStringLiteral("Новое имя");
    std::swap(record.FromTime, record.ToTime);
    try {
        project->CreateParam(record);
        FAIL();
    } catch (const Error &error) {
        EXPECT_EQ(error.text(), QStringLiteral("Некорректный период варианта (01.01.2010 - 01.04.2008)!"));
    }
    EXPECT_TRUE(project->prjName.isEmpty());
}

TEST(Project, NewVariantsStartWithTheirOptions)
{
    const struct {
        bool isFact, isNew;
        const char *letters;
    } cases[] = {{false, true, "DIKZbЗИ"}, {true, true, "ZЗИ"}, {false, false, "Z"}};
    for (const auto &c : cases) {
        TProjectDescription description;
        ProjectCreateStruct record{.IsFact = c.isFact,
            .FlagLetters = QStringLiteral("UZЫ"),
            .FromTime = QDate(2008, 1, 1),
            .ToTime = QDate(2008, 1, 1)};
        description.CreateParam(record, c.isNew);
        EXPECT_EQ(textOf(description.options), QString::fromUtf8(c.letters));
    }
}

TEST(Project, OpensTheRowsThatAWindowStartsWith)
{
    constexpr static ValueColumn sum[] = {{.code = 0, .column = 0}};
    constexpr static RowClass rows[] = {{"TCostRow", makeRow<TDescItem>, sum}};
    registerRows(rows);
    const auto project = variant(true, 1);
    auto &costs = project->add(makeOwned<Costs<1>>());
    TVyrItem &direct = *costs.ensureRow({.className = "TCostRow", .id = {2, 0}}),
             &wages = *costs.ensureRow({.className = "TCostRow", .id = {2, 7}});
    direct.SetMark(99, true);
    project->ParseFamilies();
    EXPECT_TRUE(direct.HasMark(16));
    EXPECT_FALSE(direct.HasMark(99));
    EXPECT_TRUE(wages.HasMark(85) && !wages.HasMark(16));
}

TEST(Project, MovedInTimeTakesTheFormsOfItsNewPeriods)
{
    const auto project = factVariant(PeriodKind::Quarter, QDate(2005, 4, 1), QDate(2006, 1, 1));
    const auto report = [&](int ident, int period) { return requireRow(*project, {105, 1, ident}).GetData(period, 0); };
    project->command([&] {
        requireRow(*project, {105, 1, 900}).SetData(4, 0, Fixed::whole(5));
        requireRow(*project, {105, 1, 1200}).SetData(4, 0, Fixed::whole(2)); // a row of its own until 2007
    });
    project->ShiftByMonths(24);
    EXPECT_EQ(project->periods().GetDate(4), QDate(2008, 1, 1));
    EXPECT_EQ(report(900, 4), Fixed::whole(7));
    EXPECT_EQ(report(1200, 4), Fixed());
    EXPECT_TRUE(project->IsNewVariant() && project->GetDataChanged());
}

TEST(Project, AsksTheFamilyThatKnows)
{
    const auto project = makeOwned<TProject>();
    project->add(makeOwned<Costs<1>>());
    EXPECT_EQ(project->GetParam(663, 2), Param(665));
    EXPECT_FALSE(project->GetParam(663, 8192)); // the use of profit is another family
}

TEST(Project, AnswersWhatOthersAskByNumber)
{
    const auto project = factVariant(PeriodKind::Quarter, QDate(2012, 4, 1), QDate(2012, 10, 1));
    project->okopf = 65;
    project->extraCode = QStringLiteral("61110");
    EXPECT_EQ(std::get<int>(*project->GetParam(690, 1, 0)), 1);
    project->command([&] { line(*project, 0, 1250, 1).SetData(1, 0, Fixed::whole(1)); }); // money
    EXPECT_EQ(std::get<int>(*project->GetParam(690, 1, 0)), 0);
    EXPECT_EQ(std::get<int>(*project->GetParam(614)), 4); // the year goes on after the last period
    EXPECT_EQ(std::get<QString>(*project->GetParam(632)), QStringLiteral("Отчетность"));
    EXPECT_EQ(std::get<QString>(*project->GetParam(641)), QStringLiteral("65"));
    EXPECT_EQ(std::get<QDate>(*project->GetParam(637)), QDate(2012, 10, 1));
    EXPECT_FALSE(project->GetParam(613));
}

TEST(Project, GivesItsDataToAVariantThatUnitesSeveral)
{
    struct Joined final : TFamily {
        Joined() : TFamily(1, 1) { }
        const char *className() const override { return "TJoined"; }
        void Parse() override { }
        void Evaluate(int, int) override { ++evaluations; }
        void JoinTo(TFamily &target, const JoinRecord &what) const override
        {
            static_cast<Joined &>(target).dates += int(what.dates.size());
        }
        int dates = 0, evaluations = 0;
    };
    const auto one = variant(true, 1), all = variant(true, 1);
    one->add(makeOwned<Joined>());
    const auto &target = all->add(makeOwned<Joined>());
    one->JoinTo(*all, {.dates = {QDate(2008, 4, 1), QDate(2008, 7, 1)}});
    EXPECT_EQ(target.dates, 2);
    EXPECT_EQ(target.evaluations, 1);
    EXPECT_TRUE(all->GetDataChanged());
}

TEST(Project, OtherCharacteristicsKeepItsData)
{
    const auto before = factVariant(PeriodKind::Quarter, QDate(2012, 4, 1), QDate(2013, 1, 1));
    before->command([&] { line(*before, 0, 1250, 2).SetData(2, 0, Fixed::whole(5000)); });
    ProjectCreateStruct changed;
    before->AskParam(changed);
    changed.FromTime = QDate(2012, 7, 1);
    changed.ToTime = QDate(2014, 1, 1);
    changed.ScaleID = 3, changed.ScaleValue = 1000;
    const auto after =
        createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(changed), .changed = before.get()},
            changed, &statementHost());
    EXPECT_EQ(line(*after, 0, 1250, 1).GetData(1, 0), Fixed::whole(5000)); // now shown as 5 thousand
    EXPECT_EQ(after->periods().lastIndex(), 7);
    EXPECT_TRUE(after->GetDataChanged() && after->secondary);
}

TEST(Project, OtherCharacteristicsAndItsFileKeepTheSwitchesOfTheStatements)
{
    const auto before = factVariant(PeriodKind::Quarter, QDate(2012, 4, 1), QDate(2013, 1, 1));
    familyOf<TFinReportAddInputFamily>(*before, Family::ReportAddition).setAutoDepreciation(true);
    familyOf<TFinReportInputFamily>(*before, Family::Report).autoCalc = true;
    ProjectCreateStruct same;
    before->AskParam(same);
    const auto after =
        createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(same), .changed = before.get()},
            same, &statementHost());
    TagWriter writer;
    after->SaveToStream(writer);
    TagReader reader(writer.bytes());
    const auto read = makeOwned<TProject>(&statementHost());
    read->LoadFromStream(reader);
    EXPECT_TRUE(familyOf<TFinReportInputFamily>(*read, Family::Report).autoCalc);
    EXPECT_TRUE(familyOf<TFinReportAddInputFamily>(*read, Family::ReportAddition).autoDepreciation());
}
