#include "PlanValues.h"
#include "RandomPlan.h"
#include "Seeds.h"
#include "TieOuts.h"
#include "tests/model/Damage.h"

#include "model/names/CostRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/StatementRows.h"
#include "model/names/TaxRows.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/problems/ProblemTable.h"

#include <QFile>
#include <QRegularExpression>

// Plans of every kind, filled and edited at random. TARVIK_SEEDS=600 tries that many, TARVIK_FIRST_SEED=17 from there.

namespace {

// The details of the cost price are worked out on request, by a run of their own.
testing::AssertionResult detailsAgreeWithTotals(const TProject &plan)
{
    const TVyrItem *total = plan.makesProducts() ? plan.findRow(RevenueRow::Total) : nullptr;
    for (const TPlanProductItem *product : total ? productsBelow(*total) : std::vector<TPlanProductItem *>()) {
        for (int period : PeriodRange{1, product->lastPeriod()}) {
            const ProductValue detailed = product->cost(period).value();
            const ProductValue &evaluated = product->costValues()[std::size_t(period)];
            for (auto amount : {&ProductValue::output, &ProductValue::inProgress, &ProductValue::stock}) {
                if (std::abs(detailed.*amount - evaluated.*amount) > 0.001)
                    return testing::AssertionFailure() << "product " << product->GetIdentNo() << ", period " << period
                                                       << ": " << detailed.*amount << " for " << evaluated.*amount;
            }
        }
    }
    return testing::AssertionSuccess();
}

// In March, at the end of March; else "March" as it is.
testing::AssertionResult problemsDeclineMonths(const TProject &plan)
{
    static const QRegularExpression wrong(
        QStringLiteral(
            "(?<![Вв] )\\b(январе|феврале|марте|апреле|мае|июне|июле|августе|сентябре|октябре|ноябре|декабре)\\b"
            "|(?<!конец )(?<!концу )(?<!начало )\\b(января|февраля|марта|апреля|мая|июня|июля|августа|"
            "сентября|октября|ноября|декабря)\\b"
            "|(?<=[Вв] )(январь|февраль|март|апрель|май|июнь|июль|август|сентябрь|октябрь|ноябрь|декабрь)\\b"),
        QRegularExpression::UseUnicodePropertiesOption);
    for (const std::string &problem : TestPlan::problems(plan)) {
        if (wrong.match(QString::fromStdString(problem)).hasMatch())
            return testing::AssertionFailure() << problem;
    }
    return testing::AssertionSuccess();
}

// Many assets are depreciated to the end, most of them with a smaller last charge.
bool reportsDepreciation(const TProject &plan)
{
    using namespace Problem;
    return std::ranges::any_of(plan.family(Family::FixedAssets)->errors, [](const TErrorItem &error) {
        return error.MessageID == OldAssetOverdepreciated.number || error.MessageID == NewAssetOverdepreciated.number
            || error.MessageID == OldIntangibleOverdepreciated.number
            || error.MessageID == NewIntangibleOverdepreciated.number;
    });
}

Numbers forecastOf(const TProject &plan) // all lines of the balance, one after the other
{
    Numbers values;
    for (const TVyrItem *line : plan.family(Family::BalanceOutput)->rows())
        std::ranges::copy(TestPlan::amounts(*line), std::back_inserter(values));
    return values;
}

// They buy nothing without a price.
testing::AssertionResult purchasesHavePrices(const TProject &plan)
{
    const std::string number = std::to_string(Problem::BoughtWithoutPrice.number);
    for (const std::string &problem : TestPlan::problems(plan)) {
        if (problem.starts_with(number))
            return testing::AssertionFailure() << problem;
    }
    return testing::AssertionSuccess();
}

// The calculator only logs it when families never come to agree.
class RandomPlans : public testing::Test {
protected:
    void SetUp() override
    {
        m_handler = qInstallMessageHandler([](QtMsgType type, const QMessageLogContext &, const QString &text) {
            EXPECT_NE(type, QtCriticalMsg) << text.toStdString();
        });
    }
    void TearDown() override { qInstallMessageHandler(m_handler); }

    // Answers whether the plan is free of errors, and so had to tie out in all periods.
    static bool expectTieOuts(const TProject &plan)
    {
        EXPECT_TRUE(tiesOut(plan));
        EXPECT_TRUE(shortagesCostWhatWasPaid(plan));
        EXPECT_TRUE(openingStocksHoldMaterials(plan));
        EXPECT_TRUE(outputBearsSharedCosts(plan));
        EXPECT_TRUE(stocksAreWorthWhatWasPaid(plan));
        EXPECT_TRUE(emptyStocksAreWorthNothing(plan));
        EXPECT_TRUE(idleProductsGainNothing(plan));
        EXPECT_TRUE(oilTaxMissesNothing(plan));
        EXPECT_TRUE(openingStocksAreHeld(plan));
        EXPECT_TRUE(problemsDeclineMonths(plan));
        return errorsOf(plan).empty();
    }

    static testing::AssertionResult isUpToDate(TProject &plan)
    {
        if (testing::AssertionResult agree = detailsAgreeWithTotals(plan); !agree)
            return agree;
        const PlanValues values(plan);
        if (testing::AssertionResult same = values.areThoseOf(*savedAndOpened(plan)); !same)
            return same << " (opened from its file)";
        plan.EvaluateAll();
        return values.areThoseOf(plan) << " (calculated again)";
    }

private:
    QtMessageHandler m_handler = nullptr;
};

} // namespace

TEST_F(RandomPlans, TieOut)
{
    const auto all = seeds(48);
    std::size_t checked = 0;
    for (std::uint32_t seed : all) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        const RandomPlan random(seed);
        checked += expectTieOuts(*random);
        EXPECT_TRUE(random.paysWhatAccrues());
        EXPECT_FALSE(reportsDepreciation(*random));
        EXPECT_TRUE(purchasesHavePrices(*random));
    }
    EXPECT_GE(checked, all.size() * 9 / 10) << "too many have errors";
}

TEST_F(RandomPlans, ThatRunShortTieOut)
{
    const auto all = seeds(24);
    std::size_t withoutErrors = 0;
    for (std::uint32_t seed : all) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        const RandomPlan random(seed, seed / 6 % 2 ? RandomPlan::Short : RandomPlan::Late);
        withoutErrors += expectTieOuts(*random);
        EXPECT_TRUE(isUpToDate(*random));
    }
    EXPECT_LE(withoutErrors, all.size() * 2 / 3) << "too few run short"; // services and others keep few stocks
}

TEST_F(RandomPlans, AreAsBeforeOnceWhatWasClearedIsTypedAgain)
{
    for (std::uint32_t seed : seeds(18)) {
        RandomPlan random(seed);
        random.typeKeptRepayments();
        random.repayAllVatWithDebts();
        const PlanValues before(*random);
        for (int step = 0; step < 8; ++step) {
            SCOPED_TRACE("seed " + std::to_string(seed) + ", " + random.loseAndRegain());
            ASSERT_TRUE(before.areThoseOf(*random));
        }
    }
}

TEST_F(RandomPlans, AreAsBeforeOnceTheGeneralRatesOfVatAreTypedBack)
{
    for (std::uint32_t seed : seeds(18)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomPlan random(seed);
        random.typeKeptRepayments();
        random.repayAllVatWithDebts();
        const PlanValues before(*random);
        random.tryVatRates();
        EXPECT_TRUE(before.areThoseOf(*random));
    }
}

// For one unit, for the whole output, and back. A period without output has no norm for the whole of it.
TEST_F(RandomPlans, CostTheSameHoweverTheirNormsAreEntered)
{
    for (std::uint32_t seed : seeds(60)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomPlan random(seed, RandomPlan::Short);
        random.enterNormsBy(Entry::Unit);
        random.keepNorms();
        const PlanValues before(*random);
        const Numbers costs = random.TestPlan::amounts(CostRow::Total, EcoCode::ReportedSum);
        random.enterNormsBy(Entry::Volume);
        EXPECT_TRUE(areNear(random.TestPlan::amounts(CostRow::Total, EcoCode::ReportedSum), costs));
        random.enterNormsBy(Entry::Unit);
        EXPECT_TRUE(before.areThoseOf(*random, PlanValues::LastDigit));
    }
}

// Products may cost something else meanwhile: norms in money leave out customs and excise, and it is a percentage of
// money that stays in progress. But what is taken from the store costs the same.
TEST_F(RandomPlans, CostTheSameOnceMaterialsWereKeptInMoney)
{
    for (std::uint32_t seed : seeds(36)) {
        RandomPlan random(seed);
        for (RowKey key : {CostRow::RawMaterials, CostRow::Components, CostRow::Fuel, CostRow::Energy}) {
            SCOPED_TRACE("seed " + std::to_string(seed) + ", group " + std::to_string(key.ident));
            auto *group = random->makesProducts() ? dynamic_cast<TExpensesItem *>(random->findRow(key)) : nullptr;
            if (!group || group->NormsInMoney())
                continue;
            const auto spent = [&] { return random.TestPlan::amounts(key, Material::UsedSum); };
            const auto sold = [&] { return random.TestPlan::amounts(CostRow::Total, EcoCode::ReportedSum); };
            const Numbers spentBefore = spent(), soldBefore = sold();
            for (bool inMoney : {true, false}) {
                random->command([&] { group->SetNormsInMoney(inMoney); });
                EXPECT_TRUE(areNear(spent(), spentBefore, 0.001));
            }
            EXPECT_TRUE(areNear(sold(), soldBefore, 10));
        }
    }
}

TEST_F(RandomPlans, StayTheSameWithRowsThatAreNeverSoldOrBought)
{
    for (std::uint32_t seed : seeds(18)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomPlan random(seed);
        const Numbers before = forecastOf(*random);
        random->command([&random] { random.addIdleRows(); });
        EXPECT_TRUE(areNear(forecastOf(*random), before));
    }
}

TEST_F(RandomPlans, StayTheSameWithTheSameCharacteristics)
{
    for (std::uint32_t seed : seeds(12)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        const RandomPlan random(seed);
        ProjectCreateStruct wishes;
        random->AskParam(wishes);
        const auto copy =
            createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = &*random},
                wishes, &statementHost());
        EXPECT_TRUE(PlanValues(*random).areThoseOf(*copy));
    }
}

// Farms under the agricultural tax aside: that one depends on who pays when.
TEST_F(RandomPlans, CostTheSameWhenHalfOfSomethingGoesToAnotherCounterparty)
{
    for (std::uint32_t seed : seeds(18)) {
        RandomPlan random(seed);
        const auto costs = [&random] {
            std::vector<double> sums;
            for (int period = 1; period <= random->periods().lastIndex(); ++period)
                sums.push_back(double(random.row(PeriodReportRow::FullCost).GetData(period, 0).toReal()));
            return sums;
        };
        const std::vector<double> before = costs();
        for (int step = 0; step < 4 && !random->GetOptionE(); ++step) {
            const std::string shared = random.shareWithAnotherPartner();
            EXPECT_TRUE(std::ranges::equal(before, costs(), [](double a, double b) { return std::abs(a - b) < 10; }))
                << "seed " << seed << ", " << shared;
        }
    }
}

// Interest is deducted when it is paid, not with the asset into which it goes. The property tax knows the difference,
// and what is made in the plan deducts the depreciation only when it is sold.
TEST_F(RandomPlans, AreTaxedAlikeWhateverTheirLoansAreFor)
{
    constexpr double RestsThatAreDepreciatedAtOnce = 10;
    int differing = 0;
    for (std::uint32_t seed : seeds(60)) {
        RandomPlan random(seed);
        if (random->makesProducts() && !random->GetOptionE())
            continue;
        SCOPED_TRACE("seed " + std::to_string(seed));
        if (random->findRow(TaxRow::PropertyTax))
            random.enter(TaxRow::PropertyTax, TaxCode::Rate, random.always(0));
        const auto borrowFor = [&random](bool investments) {
            random.useLoans(investments);
            random.sellHalvesOfAssets(); // their cost differs
        };
        borrowFor(true);
        const Numbers base = random.TestPlan::amounts(ProfitRow::TaxBase),
                      profit = random.TestPlan::amounts(ProfitRow::BeforeTax);
        borrowFor(false);
        EXPECT_TRUE(areNear(random.TestPlan::amounts(ProfitRow::TaxBase), base, RestsThatAreDepreciatedAtOnce));
        differing += !areNear(random.TestPlan::amounts(ProfitRow::BeforeTax), profit);
    }
    EXPECT_GT(differing, 0);
}

TEST_F(RandomPlans, BearTheContributionsThatArePaidWhereWagesAreTakenBack)
{
    int negative = 0;
    for (std::uint32_t seed : seeds(24)) {
        for (RowKey wages : {CostRow::DirectWages, CostRow::OverheadWages}) {
            SCOPED_TRACE("seed " + std::to_string(seed) + ", row " + std::to_string(wages.ident));
            RandomPlan random(seed);
            random.takeBack(wages);
            const auto sum = [&random](RowKey row, int period) {
                return random->findRow(row) ? double(random->findRow(row)->GetData(period, 0).toReal()) : 0;
            };
            for (int period = 1; period <= random->periods().lastIndex(); ++period) {
                negative += sum(wages, period) < 0;
                EXPECT_NEAR(sum(CostRow::DirectContributions, period) + sum(CostRow::OverheadContributions, period),
                    sum(TaxRow::Contributions, period), 0.01);
            }
            EXPECT_TRUE(isUpToDate(*random));
        }
    }
    EXPECT_GT(negative, 0);
}

TEST_F(RandomPlans, AreAfterEveryEditWhatAFreshCalculationGives)
{
    constexpr int Edits = 8;
    for (std::uint32_t seed : seeds(6)) {
        RandomPlan random(seed);
        testing::AssertionResult same = isUpToDate(*random);
        std::string done = "seed " + std::to_string(seed);
        for (int step = 0; same && step < Edits; ++step) {
            SCOPED_TRACE(done);
            done = done + ", " + random.edit();
            same = isUpToDate(*random);
        }
        EXPECT_TRUE(same) << done;
    }
}

TEST_F(RandomPlans, AreUpToDateAfterEditsOfLaterPeriods)
{
    for (std::uint32_t seed : seeds(48)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomPlan random(seed);
        const auto run = [&random](void (RandomPlan::*edit)()) { random->command([&] { (random.*edit)(); }); };
        run(&RandomPlan::pauseOutput);
        run(&RandomPlan::chooseWhatFollows);
        for (auto edit : {&RandomPlan::resumeOutput, &RandomPlan::typeLaterPrices}) {
            run(edit);
            EXPECT_TRUE(isUpToDate(*random));
        }
    }
}

TEST_F(RandomPlans, KeepEachZeroThatWasTyped)
{
    for (std::uint32_t seed : seeds(18)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomPlan random(seed);
        const std::vector<RandomPlan::Cell> zeros = random.typeZeros();
        EXPECT_TRUE(isUpToDate(*random));
        const TestPlan longer = random.withLaterEnd();
        for (const auto &[row, code, period] : zeros) {
            EXPECT_EQ(longer.row(row).GetData(period, code), Fixed())
                << "row " << row.family << '/' << row.group << '/' << row.ident << ", code " << code << ", period "
                << period;
        }
    }
}

TEST_F(RandomPlans, AreUpToDateAfterRowsWereDragged)
{
    for (std::uint32_t seed : seeds(36)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomPlan random(seed);
        for (auto drag : {&RandomPlan::dragRow, &RandomPlan::dragPartner}) {
            for (int step = 0; step < 4; ++step)
                random->command([&] { (random.*drag)(); });
            EXPECT_TRUE(isUpToDate(*random));
        }
    }
}

TEST_F(RandomPlans, TieOutAfterEdits)
{
    constexpr int Edits = 10;
    const auto all = seeds(24);
    std::size_t checked = 0;
    for (std::uint32_t seed : all) {
        RandomPlan random(seed);
        std::string done = "seed " + std::to_string(seed);
        for (int step = 0; step < Edits; ++step)
            done = done + ", " + random.edit();
        SCOPED_TRACE(done);
        random.settle();
        EXPECT_TRUE(isUpToDate(*random));
        EXPECT_TRUE(random.paysWhatAccrues());
        checked += expectTieOuts(*random);
    }
    EXPECT_GE(checked, all.size() / 3) << "too many have errors";
}

TEST_F(RandomPlans, TieOutWithOtherCharacteristics)
{
    const auto all = seeds(12);
    std::size_t checked = 0;
    for (std::uint32_t seed : all) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomPlan random(seed);
        random.edit();
        random.changeCharacteristics();
        random.settle();
        EXPECT_TRUE(isUpToDate(*random));
        EXPECT_TRUE(random.paysWhatAccrues());
        checked += expectTieOuts(*random);
    }
    EXPECT_GE(checked, all.size() / 2) << "too many have errors";
}

// Half of the files have only single bytes changed: they are read much further than those that have lost some.
TEST(DamagedPlans, EndInAPlanOrAnError)
{
    constexpr int Ways = 12;
    const QTemporaryDir folder;
    QFile file(folder.filePath(QStringLiteral("000001.var")));
    int opened = 0, refused = 0;
    for (std::uint32_t seed : seeds(6)) {
        RandomPlan(seed)->SaveToFile(file.fileName());
        ASSERT_TRUE(file.open(QIODevice::ReadWrite));
        const QByteArray whole = file.readAll();
        std::mt19937 random(seed);
        for (int way = 0; way < Ways; ++way) {
            file.resize(0);
            file.write(way % 2 ? damaged(whole, random) : withWrongBytes(whole, random));
            file.flush();
            try {
                const auto plan = openVariant(file.fileName(), &statementHost());
                PlanValues{*plan};
                ++opened;
            } catch (const Error &error) {
                const bool seemsNewer = error.text().contains(u"версия программы устарела"); // by its number
                EXPECT_TRUE(seemsNewer || error.text().contains(u"файл", Qt::CaseInsensitive))
                    << error.text().toStdString();
                ++refused;
            }
        }
        file.close();
    }
    EXPECT_GT(opened, refused / 10);
    EXPECT_GT(refused, opened / 10);
}
