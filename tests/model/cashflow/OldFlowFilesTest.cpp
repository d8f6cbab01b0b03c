#include "FlowVariant.h"
#include "OldFlowRows.h"

#include "model/cashflow/InpBudgetFamily.h"

#include <QScopedValueRollback>

using namespace Qt::StringLiterals;
using Values = FlowVariant::Values;

namespace {

// The years from `year` on, whose cash flows are read from those bytes.
FlowVariant opened(int version, int year, int periods, const QByteArray &bytes, int unit = 1)
{
    FlowVariant v(PeriodKind::Year, {year, 1, 1}, periods);
    v.project->scaleValue = unit;
    v.project->bulk([&] {
        const QScopedValueRollback opened(v.project->formatVersion, version);
        v.project->Remove(v.report());
        TagReader reader(bytes);
        v.project->CreateObjectByClassName(u"TFactInputFlowFamily"_s).LoadFromStream(reader);
        v.report().Parse();
        v.project->family(Family::Budget)->Parse();
    });
    return v;
}

QByteArray bytesOf(const FlowVariant &v)
{
    TagWriter writer;
    v.report().SaveToStream(writer);
    return writer.bytes();
}

Fixed budgetAmount(const FlowVariant &v, int ident, int code)
{
    return requireRow(*v.project, {Family::Budget, 32, ident}).GetData(1, code);
}

} // namespace

TEST(OldCashFlows, OneEditionGoesOnIntoTheFormOf2011AndStillAddsUp)
{
    constexpr int Outflow = 16, OfUser = 1 << 26;
    const std::vector<OldFlowRow> rows = {{{16, 200}, 1000}, {{16, 1400}, 465}, {{16, 1500}, 100}, {{16, 1550}, 20},
        {{16, 1700}, 170}, {{16, 1710}, 70}, {{16, 1730}, 60}, {{16, 1750}, 40}, {{16, 1800}, 170},
        {{16, 1801}, 110, 1800, Outflow}, {{16, 1802}, 60, 1800, Outflow}, {{16, 16001}, 5, 2000, Outflow | OfUser},
        {{16, 2000}, 535}, {{16, 4000}, 35}, {{16, 4100}, -35}, {{16, 4200}, 500}};
    const FlowVariant v = opened(30, 2010, 2, oldFlowFamily(30, 2, rows));
    EXPECT_EQ(v.at(1, {120, 170, 200, 400}), (Values{465, 170, 535, 35}));
    EXPECT_EQ(v.at(2, {4121, 4123, 4120, 4100, 4322, 4329, 4320, 4300, 4400}),
        (Values{120, 70, 365, 635, 100, 35, 135, -135, 500}));
    EXPECT_EQ(v.problems(), (Values{11725, 11725})) << "only the closing balances, which this file lacks";
    EXPECT_EQ(v.report().line(35, 16001)->parent()->GetIdentNo(), FlowLine::OperatingOutflows);
    EXPECT_EQ(budgetAmount(v, 4, BudgetCode::Regional), Fixed::whole(60));
    EXPECT_FALSE(v.report().dataRow(1801) || v.report().line(16, 1801));
    EXPECT_EQ(v.reopened().at(2, {4121, 4322}), (Values{120, 100})) << "converted once";

    EXPECT_FALSE(opened(30, 2011, 2, oldFlowFamily(30, 2, rows)).report().line(16, FlowLine::Root));
}

TEST(OldCashFlows, TheEarliestRowsGetTodaysNumbersAndTotals)
{
    const FlowVariant v = opened(12, 2001, 2,
        oldFlowFamily(12, 2, {{{16, 0}, 0}, {{16, 1}, 500}, {{32, 12}, 200}, {{32, 23}, 50}, {{48, 0}, 250}}));
    EXPECT_FALSE(v.report().GetCumulative());
    EXPECT_EQ(v.at(1, {10, 20, 150, 180, 120, 420, 430}), (Values{0, 500, 200, 50, 250, 250, 250}));
    EXPECT_EQ(v.at(2, {10}), Values{250});
    EXPECT_EQ(budgetAmount(v, 4, BudgetCode::Federal), Fixed::whole(50));
}

TEST(OldCashFlows, TheDraftOfTheFormOf2011IsRepaired)
{
    FlowVariant draft(PeriodKind::Year, {2011, 1, 1}, 1);
    draft.put(1, {{4119, 10}, {4222, 30}, {4223, 5}, {4229, 50}, {4312, 70}});
    draft.report().dataRow(FlowLine::BudgetFunding)->store(1, 0, Fixed::whole(4));
    draft.report().dataRow(FlowLine::SubsidiariesBought)->store(1, 0, Fixed::whole(20));
    const FlowVariant v = opened(31, 2011, 1, bytesOf(draft));
    EXPECT_EQ(v.at(1, {4119, 4222, 4229, 4312, 4313}), (Values{14, 50, 25, 0, 70}));
    EXPECT_FALSE(v.report().line(35, FlowLine::BudgetFunding)->IsDeleted());
}

TEST(OldCashFlows, RowsKeepTheirStatesAndOrderAndGetHeadings)
{
    using namespace FlowLine;
    constexpr int Outflow = 16, Official = 64, Deleted = 128, OpenName = 1 << 24, OfUser = 1 << 26, OwnName = 1 << 27;
    const FlowVariant v = opened(20, 2005, 1,
        oldFlowFamily(20, 1,
            {{{16, 2000}, 0}, {{16, 100}, 7}, {{16, 7}, 9, 0, 0, "TOneDataItem"}, {{16, 3400}, 0},
                {{16, 16002}, 5, 3400, Outflow | OfUser}, {{16, 2900}, 1}, {{16, 2800}, 0, 0, Deleted},
                {{16, 3333}, 2, 3400, Official | OpenName | OwnName}, {{16, 4100}, 0}, {{16, 4200}, 0},
                {{16, 4300}, 0}}));
    const TFactInputFlowFamily &report = v.report();
    EXPECT_FALSE(report.dataRow(7)) << "that was a row of the analysis form";
    EXPECT_TRUE(report.line(16, SubsidiariesBought)->IsDeleted());
    EXPECT_EQ(report.line(16, 16002)->GetEcoFlags(), (EcoSet{FlowFlag::Outflow, FlowFlag::OfUser}));
    EXPECT_EQ(report.line(16, 16002)->parent()->GetIdentNo(), InvestingOutflows);
    EXPECT_EQ(report.line(16, 3333)->parent()->GetIdentNo(), InvestingInflows);
    EXPECT_TRUE(report.line(16, 3333)->CanRename() && !report.line(16, 3333)->CanDelete());
    EXPECT_EQ(v.identsBelow(16, NetFlow),
        (Values{OperatingHeading, OperatingFlow, InvestingHeading, InvestingFlow, FinancingHeading, FinancingFlow}));
    EXPECT_EQ(v.identsBelow(16, Root).front(), Opening);
    EXPECT_EQ(v.series(InvestingOutflows), Values{6});
}

TEST(OldCashFlows, ExchangeDifferencesWereOnceKeptInTheMoneyUnit)
{
    const std::vector<OldFlowRow> rows = {{{16, FlowLine::ExchangeDifferences}, 3}, {{16, FlowLine::Closing}, 3}};
    for (const auto &[version, differences] : {std::pair(26, 3000), {27, 3}}) {
        const FlowVariant v = opened(version, 2005, 1, oldFlowFamily(version, 1, rows), 1000);
        EXPECT_EQ(v.series(FlowLine::ExchangeDifferences), Values{differences}) << version;
        EXPECT_EQ(v.series(FlowLine::Closing), Values{3}) << version;
    }
}

TEST(OldCashFlows, TheDraftHadRowsOfTheUserUnderOtherReceiptsAndLinesThatWent)
{
    using namespace FlowLine;
    constexpr int Dropped = 1234;
    FlowVariant draft(PeriodKind::Year, {2010, 1, 1}, 2);
    TFactInputFlowFamily &report = draft.report();
    TCustomFactFlowItem &grants = *report.line(35, draft.add(1, OperatingInflows, u"Гранты").GetIdentNo());
    draft.project->command([&] {
        grants.SetParent(report.line(35, OtherIncome));
        grants.put(2, FlowCode::Reported, Fixed::whole(30));
        auto &line = static_cast<TVyrItem &>(report.CreateObjectByClassName(u"TInpFactFlowItem"_s));
        line.CreateParam({.id = ItemId{35, Dropped}, .parent = ItemId{35, OperatingInflows}});
    });
    draft.put(2, {{4119, 100}});

    const FlowVariant v = opened(31, 2010, 2, bytesOf(draft));
    EXPECT_EQ(v.report().line(35, grants.GetIdentNo())->parent()->GetIdentNo(), OperatingInflows);
    EXPECT_EQ(v.identsBelow(35, OperatingInflows).back(), OtherIncome);
    EXPECT_EQ(v.at(2, {4119}), Values{70});
    EXPECT_FALSE(v.report().line(35, Dropped));
}

TEST(OldCashFlows, AreConvertedOnRequestToo)
{
    FlowVariant v(PeriodKind::Year, {2010, 1, 1}, 2);
    for (int period : {1, 2})
        v.report().dataRow(FlowLine::AdvancesPaid)->store(period, FlowCode::Reported, Fixed::whole(20));
    SendCommand(v.project.get(), {.id = Vm::SetInputItem, .arg = FlowEdition::Form2003});
    for (int twice = 0; twice < 2; ++twice)
        v.project->bulk([&] { v.report().Parse(); });
    EXPECT_EQ(v.series(FlowLine::ToSuppliers), (Values{0, 20}));
}
