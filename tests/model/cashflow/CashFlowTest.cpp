#include "FlowVariant.h"

#include "tests/model/forecast/Seeds.h"

#include "model/cashflow/InpBudgetFamily.h"
#include "model/problems/ProblemTable.h"
#include "model/problems/ProblemsFilter.h"
#include "model/queries/Queries.h"

#include <random>

using namespace Qt::StringLiterals;
using enum PeriodKind;
using Values = FlowVariant::Values;

TEST(CashFlow, EachPeriodHasTheFormOfItsDate)
{
    const FlowVariant months(Month, {2010, 1, 1}, 24);
    const PeriodRange old = months.report().GetEditionPeriods(16), present = months.report().GetEditionPeriods(35);
    EXPECT_EQ((Values{old.from, old.to, present.from, present.to}), (Values{1, 12, 13, 24}));
    EXPECT_FALSE(FlowVariant(Year, {2011, 1, 1}, 2).report().line(16, 0));
    EXPECT_FALSE(FlowVariant(Year, {2009, 1, 1}, 2).report().line(35, 0));

    const struct {
        PeriodKind kind;
        QDate start;
        int first;
    } cases[] = {
        {Quarter, {2011, 4, 1}, 0}, {Quarter, {2000, 1, 1}, 1}, {Month, {1999, 12, 1}, 4}, {Year, {1995, 1, 1}, 5}};
    for (const auto &c : cases)
        EXPECT_EQ(FlowVariant(c.kind, c.start, 4).report().GetFirstEvaluatedPeriod(), c.first) << c.start.year();
}

TEST(CashFlow, FlowsCountFromTheStartOfTheYearAndBackButBalancesStay)
{
    const Values amounts{40, 100, 150, -30, 80, 60};
    FlowVariant v(Quarter, {2011, 4, 1}, 5);
    v.setCumulative(false);
    for (int period = 0; period <= 5; ++period)
        v.put(period, {{4111, amounts[std::size_t(period)]}, {4450, 7}, {4500, 8}, {4490, 9}});
    v.setCumulative(true);
    EXPECT_EQ(v.series(FlowLine::FromCustomers, 0), (Values{40, 140, 290, 260, 80, 140}));
    EXPECT_EQ(v.series(FlowLine::Closing, 0), Values(6, 8));
    EXPECT_EQ(v.line(2, 4111).GetData(2, FlowCode::OfPeriod), Fixed::whole(150));
    v.setCumulative(false);
    EXPECT_EQ(v.series(FlowLine::FromCustomers, 0), amounts);
    EXPECT_EQ(v.series(FlowLine::Opening, 0), (Values{7, 8, 8, 8, 7, 8})) << "what the period before has closed with";
    EXPECT_EQ(v.series(FlowLine::ExchangeDifferences, 0), Values(6, 9));
}

TEST(CashFlow, APeriodThatIsStillToBeReportedHasNoFlows)
{
    FlowVariant v(Quarter, {2012, 1, 1}, 5);
    v.enter(1, {{4111, 100}});
    v.enter(2, {{4111, 250}, {4121, 30}});
    v.enter(4, {{4111, 700}});
    const auto ofPeriods = [&](int code) {
        Values values;
        for (int period = 1; period <= 5; ++period)
            values.push_back(int(v.line(period, code).GetData(period, FlowCode::OfPeriod).toReal()));
        return values;
    };
    EXPECT_EQ(ofPeriods(4111), (Values{100, 150, 0, 450, 0}));
    EXPECT_EQ(ofPeriods(4121), (Values{0, 30, 0, -30, 0}));
    v.setCumulative(false);
    EXPECT_EQ(v.series(FlowLine::FromCustomers), (Values{100, 150, 0, 450, 0}));
    v.setCumulative(true);
    EXPECT_EQ(v.series(FlowLine::FromCustomers), (Values{100, 250, 0, 700, 0}));
}

TEST(CashFlow, ACorrectReportStaysCorrectWhenItsWayOfCountingChanges)
{
    using namespace FlowLine;
    std::mt19937 random(5);
    const auto anyAmount = [&random] { return int(random() % 900 + 1); };
    for (int round = 0; round < 24; ++round) {
        const int year = std::array{2005, 2010, 2012}[std::size_t(round % 3)]; // the second sees the forms change
        SCOPED_TRACE(round);
        const QDate start(year, round % 2 ? 10 : 1, 1), workStart = round % 4 == 3 ? start : QDate();
        FlowVariant v(Quarter, start, 8, nullptr, workStart);
        const int first = v.report().GetFirstEvaluatedPeriod();
        TFactInputFlowFamily &report = v.report();
        for (int column : FlowCode::columns) {
            int received = 0, differences = 0;
            for (int period = first; period <= 8; ++period) {
                const auto code = [&](int ident) { return report.lineAt(period, ident)->Code; };
                if (report.openingPeriod(period) == period) {
                    received = differences = 0;
                    const Fixed opening = period == first ? Fixed::whole(70) : report.expectedOpening(period, column);
                    v.put(period, {{code(Opening), int(opening.toReal())}}, column);
                }
                if (random() % 3 == 0) // nobody has made this report
                    continue;
                v.enter(period, {{code(FromCustomers), received += anyAmount()}}, column);
                v.enter(period, {{code(ExchangeDifferences), differences += anyAmount()}}, column);
            }
        }
        const auto balances = [&] {
            Values openings;
            for (int period = first; period <= 8; ++period)
                openings.push_back(v.at(period, {report.lineAt(period, Opening)->Code})[0]);
            return std::tuple(openings, v.series(Closing), v.series(ExchangeDifferences));
        };
        const auto problemsOf = [](const FlowVariant &variant) {
            Values problems = variant.problems();
            std::erase(
                problems, int(Problem::CashFlowDiffersFromYearBefore.number)); // the year before is anything here
            return problems;
        };
        const auto before = balances();
        EXPECT_EQ(problemsOf(v), Values()) << year;
        v.setCumulative(false);
        EXPECT_EQ(problemsOf(v), Values()) << year;
        const FlowVariant longer(Quarter, start.addMonths(-3), 9, v.project.get(), workStart);
        EXPECT_EQ(problemsOf(longer), Values()) << "an earlier start";
        for (int period = first + 1; period <= 8; ++period) {
            if (report.isReported(period, 0)) {
                EXPECT_EQ(report.amount(Opening, period, 0), report.expectedOpening(period, 0)) << period;
            }
        }
        v.setCumulative(true);
        EXPECT_EQ(balances(), before) << year;
        EXPECT_EQ(problemsOf(v), Values()) << year;
    }
}

namespace {

// An enterprise whose customers pay another amount each month, reported from a random day on. It says what each report
// should hold, and which figures of the year before are comparable.
class ReportedFlows {
public:
    explicit ReportedFlows(unsigned seed) :
        m_random(seed),
        m_kind(std::array{Year, Quarter, Month}[std::size_t(below(3))]),
        m_start(2012, m_kind == Year ? 1 : 1 + 3 * below(4), 1),
        m_workStart(below(2) ? m_start : QDate()),
        variant(m_kind, m_start, 27 / monthsPerPeriod(m_kind) + 1, nullptr, m_workStart),
        m_first(variant.report().GetFirstEvaluatedPeriod())
    {
        if (m_first > 0)
            variant.put(0, {{4111, 700}, {4110, 700}, {4500, 700}}); // hidden
        variant.setCumulative(below(2));
        for (int period = m_first; period <= last(); ++period) {
            const auto [from, to] = monthsOf(period);
            variant.enter(period, {{4111, flow(from, to)}});
            const bool isWrong = seed % 2 && below(4) == 0;
            variant.enter(period, {{4111, flow(from.addYears(-1), to.addYears(-1)) + isWrong}}, FlowCode::YearBefore);
        }
    }

    std::set<int> wrongPeriods() const
    {
        std::set<int> wrong;
        for (int period = m_first; period <= last(); ++period) {
            for (int earlier = m_first; earlier < period; ++earlier) {
                const auto [from, to] = monthsOf(earlier);
                if (monthsOf(period) == std::pair(from.addYears(1), to.addYears(1))
                    && variant.at(period, {4111}, FlowCode::YearBefore) != variant.at(earlier, {4111}))
                    wrong.insert(period);
            }
        }
        return wrong;
    }
    std::set<int> warnedPeriods() const
    {
        std::set<int> warned;
        for (const TErrorItem &problem : variant.report().warnings) {
            if (problem.MessageID == Problem::CashFlowDiffersFromYearBefore.number)
                warned.insert(problem.DateIndex);
        }
        return warned;
    }

private:
    int below(int limit) { return int(m_random() % unsigned(limit)); }
    int last() const { return variant.project->periods().lastIndex(); }
    // From the first day on, to the first one after it
    std::pair<QDate, QDate> monthsOf(int period) const
    {
        const QDate end = variant.project->periods().GetDate(period);
        const bool isSinceYearStart = period == 0 || variant.report().GetCumulative();
        return {isSinceYearStart ? QDate(end.addDays(-1).year(), 1, 1) : end.addMonths(-monthsPerPeriod(m_kind)), end};
    }
    int flow(QDate from, QDate to) const
    {
        int sum = 0;
        for (QDate month = from; month < to; month = month.addMonths(1))
            sum += m_workStart.isValid() && month < m_workStart ? 0 : 10 + (month.year() * 5 + month.month() * 7) % 23;
        return sum;
    }

    std::mt19937 m_random;
    const PeriodKind m_kind;
    const QDate m_start, m_workStart;

public:
    FlowVariant variant;

private:
    const int m_first;
};

} // namespace

TEST(CashFlow, AFigureOfTheYearBeforeIsWrongIfThatReportOfTheSameMonthsDiffers)
{
    for (std::uint32_t seed : seeds(40)) {
        SCOPED_TRACE(seed);
        ReportedFlows flows(seed);
        for (int way = 0; way < 2; ++way) {
            EXPECT_EQ(flows.warnedPeriods(), flows.wrongPeriods());
            if (seed % 2 == 0) {
                EXPECT_EQ(flows.warnedPeriods(), std::set<int>()) << "all are right";
            }
            flows.variant.setCumulative(!flows.variant.report().GetCumulative());
        }
    }
}

TEST(CashFlow, WhatCameBeforeTheEnterpriseBeganIsHiddenAndCountsNowhere)
{
    const QDate start(2012, 7, 1);
    FlowVariant v(Quarter, start, 3);
    v.enter(0, {{4450, 50}, {4111, 100}});
    v.enter(1, {{4111, 250}});
    v.enter(2, {{4111, 300}});
    FlowVariant young(Quarter, start, 3, v.project.get(), start);
    EXPECT_EQ(young.report().GetFirstEvaluatedPeriod(), 1);
    EXPECT_EQ(young.line(1, 4111).GetData(1, FlowCode::OfPeriod), Fixed::whole(250));
    young.project->SetLookUp({.kind = Year, .from = 2, .to = 3});
    EXPECT_EQ(young.line(2, 4111).GetData(2, FlowCode::Shown), Fixed::whole(300));
    EXPECT_EQ(young.problems(), Values());

    for (int opening : {50, 0}) { // of the first report that is shown
        young.enter(1, {{4450, opening}});
        const FlowVariant again(Quarter, start, 3, young.project.get());
        EXPECT_EQ(again.series(FlowLine::Opening, 0), v.series(FlowLine::Opening, 0));
        EXPECT_EQ(again.series(FlowLine::FromCustomers, 0), v.series(FlowLine::FromCustomers, 0));
    }

    young.setCumulative(false);
    EXPECT_EQ(young.series(FlowLine::FromCustomers), (Values{250, 50, 0}));
    EXPECT_EQ(young.problems(), Values());
    const FlowVariant single(Quarter, start, 3, young.project.get());
    EXPECT_EQ(single.series(FlowLine::FromCustomers, 0), (Values{100, 250, 50, 0}));
}

TEST(CashFlow, ASinglePeriodOpensWithWhatTheOneBeforeHasClosedWith)
{
    FlowVariant v(Quarter, {2012, 1, 1}, 5);
    v.setCumulative(false);
    v.enter(1, {{4450, 40}, {4111, 500}});
    v.enter(2, {{4111, 300}});
    v.enter(3, {{4111, 200}});
    EXPECT_EQ(v.series(FlowLine::Opening), (Values{40, 540, 840, 1040, 0}));
    v.enter(1, {{4121, 100}});
    EXPECT_EQ(v.series(FlowLine::Opening), (Values{40, 440, 740, 940, 0}));
    EXPECT_EQ(v.series(FlowLine::Closing), (Values{440, 740, 940, 0, 0}));
    EXPECT_EQ(v.problems(), Values());
    v.enter(2, {{4450, 450}});
    v.enter(1, {{4121, 90}});
    EXPECT_EQ(v.series(FlowLine::Opening), (Values{40, 450, 750, 950, 0})) << "one was entered otherwise";
    EXPECT_EQ(v.problems(), Values()) << "450 is right now";
}

TEST(CashFlow, AReportThatNobodyHasMadeLosesNoCash)
{
    FlowVariant v(Quarter, {2012, 1, 1}, 4);
    v.put(1, {{4450, 368}});
    v.enter(2, {{4111, 172}});
    v.setCumulative(false);
    EXPECT_EQ(v.series(FlowLine::Opening), (Values{368, 368, 0, 0}));
    EXPECT_EQ(v.series(FlowLine::Closing), (Values{0, 540, 0, 0}));
    v.enter(4, {{4111, 10}});
    EXPECT_EQ(v.series(FlowLine::Opening), (Values{368, 368, 0, 540}));
    v.enter(2, {{4111, 182}});
    EXPECT_EQ(v.series(FlowLine::Opening), (Values{368, 368, 550, 550}));
    v.enter(3, {{4111, 100}});
    EXPECT_EQ(v.series(FlowLine::Closing), (Values{0, 550, 650, 660}));
    EXPECT_EQ(v.problems(), Values());

    v.put(1, {{4450, 0}}); // the second report alone says it
    v.setCumulative(true);
    EXPECT_EQ(v.series(FlowLine::Opening)[0], 368);
    EXPECT_EQ(v.problems(), Values());
}

TEST(CashFlow, AnEmptiedPeriodHasNoReport)
{
    const auto filled = [](bool isCumulative) {
        FlowVariant v(Quarter, {2012, 1, 1}, 4);
        v.setCumulative(isCumulative);
        v.enter(1, {{4450, 5000}, {4319, 600}});
        v.enter(2, {{4319, isCumulative ? 700 : 100}});
        v.enter(3, {{4319, isCumulative ? 1400 : 700}});
        return v;
    };
    FlowVariant cleared = filled(false), typed = filled(false), sinceYearStart = filled(true);
    cleared.project->command([&] { cleared.report().GetEditionRoot(2)->ClearPeriodData(0, 2, 2); });
    EXPECT_EQ(cleared.at(3, {4450, 4500}), (Values{5600, 6300}));
    cleared.enter(1, {{4319, 650}});
    EXPECT_EQ(cleared.at(3, {4450, 4500}), (Values{5650, 6350}));

    typed.enter(2, {{4319, 0}});
    EXPECT_EQ(typed.series(FlowLine::Closing), (Values{5600, 0, 6300, 0}));
    typed.enter(1, {{4319, 650}});
    EXPECT_EQ(typed.at(3, {4450, 4500}), (Values{5650, 6350}));
    typed.enter(2, {{4500, 5650}}); // a report without any flow
    typed.enter(1, {{4319, 600}});
    EXPECT_EQ(typed.series(FlowLine::Closing), (Values{5600, 5600, 6300, 0}));

    sinceYearStart.enter(2, {{4319, 0}});
    EXPECT_EQ(sinceYearStart.series(FlowLine::Closing), (Values{5600, 0, 6400, 0}));
}

TEST(CashFlow, ALaterReportIsCopiedBelowTheOpeningBalanceOfItsYear)
{
    FlowVariant v(Quarter, {2012, 1, 1}, 4);
    v.setCumulative(true);
    v.enter(1, {{4450, 5000}});
    v.enter(2, {{4500, 5000}}); // a report without any flow
    v.enter(3, {{4111, 700}});
    v.project->command([&] { v.report().GetEditionRoot(1)->CopyValue(0, 0, 1, 3); });
    EXPECT_EQ(v.at(1, {4450, 4111, 4500}), (Values{5000, 700, 5700}));
    EXPECT_EQ(v.series(FlowLine::Closing), (Values{5700, 5000, 5700, 0}));
}

namespace {

// What a user enters into the cash-flow report, and the balances that follow from it. A book apart from the program.
class FlowBook {
public:
    explicit FlowBook(unsigned seed) : m_random(seed), m_variant(anyVariant())
    {
        m_first = report().GetFirstEvaluatedPeriod();
        for (int ident : {Opening, FromCustomers, OperatingInflows, NetFlow, Closing}) {
            if (m_first > 0) // what came before the enterprise began to work
                report().dataRow(ident)->store(0, m_column, Fixed::whole(1 + below(900)));
        }
        enter(m_first, Opening, m_opening = 1'000'000);
    }

    void edit()
    {
        const int period = anyPeriod(), other = anyPeriod();
        TCustomFactFlowItem &root = *report().GetEditionRoot(period);
        Flows &flows = m_flows[std::size_t(period)];
        const bool someCloseAlone = std::ranges::any_of(m_flows, &Flows::closesAlone);
        const bool isOpened =
            period == m_first || (report().GetCumulative() && report().openingPeriod(period) == period);
        const bool holdsCash = isOpened && someCloseAlone; // of reports that would go with it
        switch (below(6)) {
        case 0:
            if (!report().GetCumulative() || !someCloseAlone) // whose cash may belong to earlier periods
                toggle();
            return;
        case 1: // a period is emptied by the command or by pasting an empty column
        case 2:
            if (holdsCash)
                return;
            if (below(2)) {
                m_variant.project->command([&] { root.ClearPeriodData(m_column, period, period); });
            } else {
                if (!someCloseAlone) // for whom a balance of 0, even for a moment, is none
                    enter(period, Opening, 0);
                for (int ident : {FromCustomers, ToSuppliers, ExchangeDifferences, OperatingInflows, OperatingOutflows,
                         OperatingFlow, NetFlow, Closing, Opening})
                    enter(period, ident, 0);
            }
            flows = {};
            break;
        case 3:
            if (report().GetFormEdition(period) != report().GetFormEdition(other)
                || (report().GetCumulative() && m_flows[std::size_t(other)].isEmpty())
                || (holdsCash && !m_flows[std::size_t(other)].isReported))
                return;
            m_variant.project->command([&] { root.CopyValue(m_column, m_column, period, other); });
            flows = m_flows[std::size_t(other)];
            break;
        default:
            const int line = below(Lines), amount = below(3) ? below(900) + 1 : 0;
            const bool wasEmpty = flows.isEmpty();
            enter(period, idents[line], amount);
            flows.amounts[std::size_t(line)] = amount;
            flows.isReported = !flows.isEmpty() || (wasEmpty && flows.isReported);
        }
        if (period == m_first)
            enter(period, Opening, m_opening);
    }

    void check()
    {
        int balance = m_opening, opening = 0;
        for (int period = m_first; period <= Periods; ++period) {
            const Flows &flows = m_flows[std::size_t(period)];
            const bool isLater = report().GetFormEdition(period) >= FlowEdition::Form2011;
            if (report().openingPeriod(period) == period) {
                opening = balance;
                if (report().GetCumulative()) { // the user enters that of each year
                    enter(period, Opening, opening);
                } else if (flows.isReported) {
                    EXPECT_EQ(amount(period, Opening), opening) << period;
                }
            }
            const auto [received, paid, differences] = flows.amounts;
            const int closing = opening + received - paid + (isLater ? differences : 0);
            EXPECT_EQ(amount(period, Closing), flows.isReported ? closing : 0) << period;
            if (flows.isReported)
                balance = closing + (isLater ? 0 : differences);
        }
        EXPECT_EQ(report().errors.GetCount(), 0);
    }

    void checkFile()
    {
        const FlowVariant opened = m_variant.reopened();
        EXPECT_EQ(opened.problems(), m_variant.problems());
        for (const TVyrItem *row : report().rows()) {
            const int ident = row->GetIdentNo();
            EXPECT_EQ(opened.series(ident, m_first), m_variant.series(ident, m_first)) << ident;
        }
    }

private:
    using enum FlowLine::Ident;
    enum { Lines = 3, Periods = 9 };
    static constexpr int idents[Lines] = {FromCustomers, ToSuppliers, ExchangeDifferences};
    struct Flows {
        std::array<int, Lines> amounts{};
        bool isReported = false; // perhaps without any flow
        bool isEmpty() const { return amounts == std::array<int, Lines>(); }
        bool closesAlone() const { return isReported && isEmpty(); }
    };

    int below(int limit) { return int(m_random() % unsigned(limit)); }
    int anyPeriod() { return m_first + below(Periods - m_first + 1); }
    PeriodKind anyKind() { return std::array{Year, Quarter, Month}[std::size_t(below(3))]; }
    int anyYear() { return std::array{2005, 2010, 2012}[std::size_t(below(3))]; } // the second sees the forms change
    FlowVariant anyVariant()
    {
        const QDate start(anyYear(), below(2) ? 1 : 10, 1);
        return FlowVariant(anyKind(), start, Periods, nullptr, below(2) ? start : QDate());
    }

    TFactInputFlowFamily &report() const { return m_variant.report(); }
    int amount(int period, int ident) const { return int(report().amount(ident, period, m_column).toReal()); }
    void enter(int period, int ident, int amount)
    {
        TCustomFactFlowItem &line = *report().lineAt(period, ident);
        if (line.CanStoreValue(period, m_column))
            m_variant.project->command([&] { line.SetData(period, m_column, Fixed::whole(amount)); });
    }

    void toggle()
    {
        const bool isCumulative = !report().GetCumulative();
        m_variant.setCumulative(isCumulative);
        std::array<int, Lines> sinceYearStart{};
        for (int period = m_first; period <= Periods; ++period) {
            if (report().startsYear(period))
                sinceYearStart = {};
            Flows &flows = m_flows[std::size_t(period)];
            if (flows.isEmpty() && !(isCumulative && flows.isReported))
                continue;
            for (std::size_t line = 0; line < Lines; ++line) {
                const int before = std::exchange(sinceYearStart[line],
                    isCumulative ? sinceYearStart[line] + flows.amounts[line] : flows.amounts[line]);
                flows.amounts[line] = isCumulative ? sinceYearStart[line] : flows.amounts[line] - before;
            }
        }
    }

    std::mt19937 m_random;
    FlowVariant m_variant;
    const int m_column = below(2);
    int m_first = 0, m_opening = 0;
    std::array<Flows, Periods + 1> m_flows;
};

} // namespace

TEST(CashFlow, BalancesGoOnFromTheLastReportHoweverPeriodsAreFilledAndEmptied)
{
    for (std::uint32_t seed : seeds(15)) {
        FlowBook book(seed);
        for (int step = 0; step < 25 && !HasFailure(); ++step) {
            SCOPED_TRACE(std::to_string(seed) + ", step " + std::to_string(step));
            book.edit();
            book.check();
        }
        book.checkFile();
    }
}

TEST(CashFlow, ATotalFollowsItsLinesUntilAnotherAmountIsEntered)
{
    FlowVariant v(Quarter, {2012, 1, 1}, 4);
    const std::vector<int> totals{4110, 4120, 4100, 4400, 4500};
    v.enter(1, {{4111, 500}, {4121, 300}, {4490, 5}});
    v.enter(2, {{4111, 900}, {4121, 400}});
    v.enter(1, {{4450, 40}});
    EXPECT_EQ(v.at(1, totals), (Values{500, 300, 200, 200, 245}));
    EXPECT_EQ(v.series(FlowLine::Closing), (Values{245, 540, 0, 0}));
    EXPECT_EQ(v.problems(), Values());

    v.enter(1, {{4120, 350}, {4121, 320}});
    EXPECT_EQ(v.at(1, totals), (Values{500, 350, 150, 150, 195}));
    EXPECT_EQ(v.problems(), Values{11715});
    v.enter(1, {{4123, 60}});
    EXPECT_EQ(v.report().errors[0].MessageID, 11711);
    v.enter(1, {{4120, 0}});
    EXPECT_EQ(v.at(1, totals), (Values{500, 380, 120, 120, 165}));
}

TEST(CashFlow, TheFormOf2003SumsTheTotalsThatItDoesNotPrint)
{
    FlowVariant v(Year, {2005, 1, 1}, 1);
    v.put(1, {{10, 40}, {20, 500}, {120, 300}, {150, 300}, {200, 200}, {420, 200}, {430, 240}});
    EXPECT_EQ(v.problems(), Values());
    EXPECT_EQ(v.project->findRow({Family::CashFlow, 16, FlowLine::Inflows})->GetData(1, 0), Fixed::whole(500));
}

TEST(CashFlow, TheClosingBalanceHoldsTheExchangeDifferencesSince2011)
{
    const struct {
        int year, closing, nextOpening;
        Values problems;
    } cases[] = {{2012, 115, 115, {}}, {2012, 110, 115, {}}, {2012, 117, 117, {11721}}, {2012, 112, 112, {11725}},
        {2012, 115, 110, {11731}}, {2008, 110, 115, {}}, {2008, 115, 120, {11721}}, {2008, 110, 110, {11731}}};
    for (const auto &c : cases) {
        FlowVariant v(Year, {c.year, 1, 1}, 2);
        const auto code = [&](int ident) { return v.report().lineAt(1, ident)->Code; };
        using namespace FlowLine;
        v.enter(1, {{code(Opening), 10}, {code(FromCustomers), 100}, {code(ExchangeDifferences), 5}});
        v.enter(1, {{code(Closing), c.closing}});
        v.enter(2, {{code(Opening), c.nextOpening}, {code(FromCustomers), 1}});
        EXPECT_EQ(v.problems(), c.problems) << c.year << ' ' << c.closing << ' ' << c.nextOpening;
    }
}

TEST(CashFlow, OnlyFilledColumnsAreChecked)
{
    FlowVariant v(Quarter, {2011, 1, 1}, 8);
    v.enter(1, {{4450, 900}, {4111, 100}, {4121, 300}});
    v.enter(2, {{4111, 200}, {4121, 500}});
    v.enter(6, {{4111, 50}});
    EXPECT_EQ(v.problems(), Values()) << "a negative net flow, empty later periods and an empty year before";

    v.enter(3, {{4111, 190}, {4121, 1200}});
    EXPECT_EQ(v.problems(), (Values{11741, 11701, 11701})) << "4111 and 4110 have shrunk; the cash is overdrawn";
    v.project->command([&] { v.report().GetEditionRoot(3)->ClearPeriodData(0, 3, 3); });
    v.enter(6, {{4111, 200}, {4122, 500}, {4500, 1}, {4450, 301}}, FlowCode::YearBefore);
    v.put(5, {{4450, 301}}, FlowCode::YearBefore);
    EXPECT_EQ(v.problems(), (Values{21021, 21021})) << "4121 and 4122";
    problemsFilter().set(ProblemsFilter::YearBeginAndPeriodEnd4, false);
    EXPECT_EQ(v.report().GetWarningCount(), 0);
    problemsFilter() = {};
    EXPECT_EQ(v.report().GetWarningCount(), 2);
}

TEST(CashFlow, APaymentWithAMinusIsAProblemInEveryPeriod)
{
    for (PeriodKind kind : {Year, Quarter}) {
        FlowVariant v(kind, {2024, 1, 1}, 2);
        v.enter(1, {{4450, 1000}, {4121, 450}, {4122, 494}});
        EXPECT_EQ(v.problems(), Values());
        v.enter(1, {{4123, -10}});
        EXPECT_EQ(v.problems().size(), 1u);
    }
}

TEST(CashFlow, AutomaticTotalsCarryTheCashOnAndAreOffAfterOpening)
{
    FlowVariant v(Month, {2012, 1, 1}, 4);
    v.report().SetParam(FlowQuery::Switches, 0, 1, u"1"_s);
    v.put(1, {{4450, 1000}, {4111, 100}});
    v.put(2, {{4111, 250}, {4490, 5}});
    v.put(3, {{4111, 250}, {4121, 70}});
    v.put(4, {{4111, 250}, {4121, 70}});
    EXPECT_EQ(v.series(FlowLine::Closing), (Values{1100, 1250, 1185, 1185}));
    EXPECT_EQ(v.series(FlowLine::Opening), (Values{1000, 1100, 1255, 1185}));
    v.project->command([&] { v.report().GetEditionRoot(4)->ClearPeriodData(0, 4, 4); });
    EXPECT_EQ(v.series(FlowLine::Closing), (Values{1100, 1250, 1185, 1185})) << "the last report holds on";
    EXPECT_FALSE(v.line(2, 4110).CanStoreValue(2, 0));
    EXPECT_FALSE(v.reopened().report().AutoCalc());
}

TEST(CashFlow, ShownAmountsFollowTheDisplaySettings)
{
    FlowVariant v(Quarter, {2012, 1, 1}, 8);
    v.enter(1, {{4450, 1000}});
    v.enter(4, {{4111, 8000}});
    v.enter(5, {{4450, 9000}, {4111, 3000}});
    v.enter(8, {{4111, 12000}});
    v.project->SetLookUp({.kind = Year, .from = 4, .to = 8, .scale = 1000});
    const auto shown = [&](int code, int asked) { return double(v.line(8, code).GetData(8, asked).toReal()); };
    EXPECT_EQ(shown(4111, FlowCode::Shown), 12);
    EXPECT_EQ(shown(4450, FlowCode::Shown), 9);
    EXPECT_EQ(shown(4500, FlowCode::Shown), 21);
    for (const auto &[analysis, flow, cash] : {std::tuple(3, 1.5, 2.3333), {4, 50, 133.3333}, {6, 4, 12}}) {
        v.project->analysis.SetFinAnalysisType(analysis);
        EXPECT_DOUBLE_EQ(shown(4111, FlowCode::Compared), flow);
        EXPECT_DOUBLE_EQ(shown(4500, FlowCode::Compared), cash);
    }
}

TEST(CashFlow, ARowOfTheUserGoesOnIntoTheLaterFormAndEndsWithItsLastLine)
{
    FlowVariant v(Year, {2010, 1, 1}, 2);
    TCustomFactFlowItem &fines = v.add(1, FlowLine::OperatingOutflows, u"Штрафы");
    EXPECT_EQ(
        v.identsBelow(35, FlowLine::OperatingOutflows), (Values{1500, 1600, 1710, 1790, 1800, 1850, 16001, 1900}));
    v.project->command([&] {
        fines.SetData(1, 0, Fixed::whole(7));
        v.report().line(35, 16001)->SetData(2, 0, Fixed::whole(9));
    });
    EXPECT_EQ(v.series(FlowLine::NetFlow), (Values{-7, -9}));

    v.project->command([&] { v.report().deleteRow(fines, DeletedData::Go); });
    EXPECT_EQ(v.series(FlowLine::NetFlow), (Values{0, -9}));
    v.project->command([&] { v.report().deleteRow(*v.report().line(35, 16001), DeletedData::Go); });
    EXPECT_FALSE(v.report().dataRow(16001));
    EXPECT_FALSE(v.report().HasItemThat(2));
}

// The line keeps what was reported for it, as far as the row did not hold just that.
TEST(CashFlow, ARowThatIsDeletedTakesOnlyItsOwnAmountsAlong)
{
    const Values lineHolds{3500, 70, 9000, 80};
    const struct {
        Values row, left; // in both columns of two periods
    } cases[] = {
        {{0, 0, 0, 0}, lineHolds},
        {{0, 0, 1500, 0}, lineHolds},
        {{0, 0, 9000, 0}, {3500, 70, 0, 80}},
        {lineHolds, {0, 0, 0, 0}},
    };
    for (const int year : {2008, 2012}) {
        FlowVariant v(Quarter, {year, 1, 1}, 2);
        const auto store = [&](TCustomFactFlowItem &row, const Values &amounts) {
            for (std::size_t i = 0; i < amounts.size(); ++i)
                row.SetData(1 + int(i / 2), int(i % 2), Fixed::whole(amounts[i]));
        };
        const auto amountsOf = [](const TCustomFactFlowItem &row) {
            Values amounts;
            for (const int period : {1, 2}) {
                for (const int column : FlowCode::columns)
                    amounts.push_back(int(row.GetData(period, column).toReal()));
            }
            return amounts;
        };
        int taking = 0;
        for (TCustomFactFlowItem *line : v.report().lines()) {
            if (!line->CanInsertChild() || !line->carriesValues() || !line->parts().empty())
                continue;
            ++taking;
            for (const auto &c : cases) {
                v.project->command([&] {
                    store(*line, lineHolds);
                    TCustomFactFlowItem &row = v.report().addUserRow(*line, u"Хлеб"_s);
                    store(row, c.row);
                    v.report().deleteRow(row, DeletedData::Go);
                });
                EXPECT_EQ(amountsOf(*line), c.left) << year << qPrintable(line->GetName());
                EXPECT_EQ(amountsOf(*line->parentLine()), c.left) << year << qPrintable(line->GetName());
            }
        }
        EXPECT_GT(taking, 20);
    }
}

TEST(CashFlow, RowsKeepTheirPlacesStatesAndAmountsInAFile)
{
    FlowVariant v(Year, {2010, 1, 1}, 2);
    TCustomFactFlowItem &row = v.add(2, FlowLine::OperatingInflows, u"Гранты", 4114);
    v.project->command([&] {
        row.parent()->moveBranch(3, 1);
        v.report().line(16, 300)->SetDeleted(false);
        v.report().line(16, 300)->SetData(1, 0, Fixed::whole(3));
    });
    v.enter(2, {{4114, 25}});
    const FlowVariant opened = v.reopened();
    EXPECT_EQ(opened.identsBelow(35, FlowLine::OperatingInflows), (Values{200, 16001, 950, 970, 1000}));
    EXPECT_EQ(opened.line(2, 4114).GetName(), u"Гранты"_s);
    EXPECT_EQ(opened.at(2, {4114, 4500}), (Values{25, 25}));
    EXPECT_EQ(opened.report().line(16, 300)->GetData(1, 0), Fixed::whole(3));
    EXPECT_EQ(opened.line(2, 4110).proposedCode(), 4115);
}

TEST(CashFlow, OtherCharacteristicsKeepRowsAndAmounts)
{
    FlowVariant months(Month, {2010, 1, 1}, 12);
    months.setCumulative(false);
    months.add(1, FlowLine::OperatingInflows, u"Гранты");
    for (int period = 1; period <= 12; ++period)
        months.enter(period, {{10, 100 + 10 * (period - 1)}, {20, 10}});

    const FlowVariant quarters(Quarter, {2010, 7, 1}, 3, months.project.get());
    EXPECT_FALSE(quarters.report().GetCumulative());
    EXPECT_EQ(quarters.series(FlowLine::FromCustomers, 0), (Values{60, 30, 30, 0}));
    EXPECT_EQ(quarters.series(FlowLine::Opening, 0), (Values{100, 160, 190, 0}));
    EXPECT_EQ(quarters.problems(), Values());
    EXPECT_EQ(quarters.identsBelow(16, FlowLine::OperatingInflows), (Values{200, 3700, 16001, 1000}));
    EXPECT_EQ(quarters.identsBelow(35, FlowLine::OperatingInflows), (Values{200, 950, 970, 16001, 1000}));

    months.setCumulative(true);
    const FlowVariant later(Quarter, {2010, 7, 1}, 2, months.project.get());
    EXPECT_EQ(later.series(FlowLine::FromCustomers, 0), (Values{60, 90, 120}));
    EXPECT_EQ(later.problems(), Values());
}

TEST(CashFlow, TheOpeningBalanceOfAYearStaysWithItsYear)
{
    const struct {
        PeriodKind kind;
        QDate start, other;
        Values balances; // of the other variant, from period 0 on
    } cases[] = {
        {Year, {2012, 1, 1}, {2011, 1, 1}, {0, 0, 100, 100}},
        {Quarter, {2012, 7, 1}, {2012, 4, 1}, {100, 0, 0, 0, 100}},
        {Quarter, {2012, 4, 1}, {2012, 7, 1}, {100, 0, 0, 100}},
        {Quarter, {2012, 1, 1}, {2011, 10, 1}, {0, 0, 100, 0, 0, 0, 100}},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.other.toString(Qt::ISODate).toStdString());
        const int periods = (c.kind == Year ? 24 : monthsBetween(c.start, {2013, 4, 1})) / monthsPerPeriod(c.kind);
        FlowVariant v(c.kind, c.start, periods);
        for (int period = v.report().GetFirstEvaluatedPeriod(); period <= periods; ++period) {
            v.enter(period, {{4111, 5 * period}});
            if (v.report().openingPeriod(period) == period)
                v.enter(period, {{4450, 100}});
        }
        const std::vector<int> problems = v.problems();
        const int added = monthsBetween(c.other, c.start) / monthsPerPeriod(c.kind);
        const FlowVariant other(c.kind, c.other, periods + added, v.project.get());
        EXPECT_EQ(other.series(FlowLine::Opening, 0), c.balances);
        EXPECT_EQ(other.problems(), problems);
        const FlowVariant back(c.kind, c.start, periods, other.project.get());
        EXPECT_EQ(back.series(FlowLine::Opening, 0), v.series(FlowLine::Opening, 0));
    }
}

TEST(CashFlow, AVariantMovedInTimeGetsTheFormsOfItsNewDates)
{
    const auto bytesOf = [](const FlowVariant &variant) {
        TagWriter writer;
        variant.report().SaveToStream(writer);
        return writer.bytes();
    };
    FlowVariant v(Quarter, {2008, 4, 1}, 6);
    v.add(1, FlowLine::OperatingInflows, u"Гранты");
    v.enter(1, {{20, 70}});
    for (int years : {5, -16, 9}) {
        v.project->ShiftByMonths(12 * years);
        EXPECT_TRUE(bytesOf(v) == bytesOf(v.reopened())) << years;
        EXPECT_TRUE(v.report().line(35, 16001));
    }
    EXPECT_EQ(v.at(1, {20, 420}), (Values{70, 70}));
}

TEST(CashFlow, JoiningTakesTheDatesAskedForInTheTargetsWayOfCounting)
{
    FlowVariant part(Quarter, {2012, 1, 1}, 3), whole(Quarter, {2012, 1, 1}, 4);
    part.setCumulative(false);
    part.add(1, FlowLine::OperatingInflows, u"Гранты", 4114);
    whole.add(1, FlowLine::OperatingInflows, u"Пени", 4115);
    for (int period : {1, 2, 3})
        part.enter(period, {{4114, 10}});
    TVyrItem &taxes = requireRow(*part.project, {Family::Budget, 32, 4});
    part.project->command([&] { taxes.SetData(2, BudgetCode::Federal, Fixed::whole(4)); });

    part.project->JoinTo(*whole.project, {.dates = {{2012, 4, 1}, {2012, 7, 1}}});
    EXPECT_EQ(whole.line(1, 4114).GetIdentNo(), 16002);
    EXPECT_EQ(whole.series(16002), (Values{10, 20, 0, 0}));
    EXPECT_EQ(whole.series(FlowLine::NetFlow), (Values{10, 20, 0, 0}));
    EXPECT_EQ(requireRow(*whole.project, BudgetRow::ToBudget).GetData(2, BudgetCode::Total), Fixed::whole(4));
}

TEST(Budget, AddsUpTheBudgetsAndTheRows)
{
    FlowVariant v(Quarter, {2012, 1, 1}, 4);
    v.project->command([&] {
        TVyrItem &taxes = requireRow(*v.project, {Family::Budget, 32, 4});
        for (const auto &[code, amount] : {std::pair(62, 10), {63, 20}, {64, 5}})
            taxes.SetData(2, code, Fixed::whole(amount));
        requireRow(*v.project, {Family::Budget, 32, 5}).SetData(2, BudgetCode::Federal, Fixed::whole(7));
    });
    const FlowVariant opened = v.reopened();
    const TVyrItem &paid = requireRow(*opened.project, BudgetRow::ToBudget);
    EXPECT_EQ(paid.GetData(2, BudgetCode::Federal), Fixed::whole(17));
    EXPECT_EQ(paid.GetData(2, BudgetCode::Total), Fixed::whole(42));
    EXPECT_EQ(paid.branches().size(), 6u);
}

TEST(CashFlowQueries, NameTheRootOfTheEditionOfAPeriod)
{
    const FlowVariant variant(PeriodKind::Year, QDate(2010, 1, 1), 2);
    const auto editionOfRoot = [&](int period) {
        const Param root = variant.report().GetParam(FlowQuery::EditionRoot, 0, period).value();
        return std::get<TVyrItem *>(root)->GetGroupNo();
    };
    EXPECT_EQ(editionOfRoot(1), FlowEdition::Form2003);
    EXPECT_EQ(editionOfRoot(2), FlowEdition::Form2011);
}
