#include "FlowVariant.h"

#include "model/cashflow/InpBudgetFamily.h"
#include "model/objects/LoadScope.h"

using namespace Qt::StringLiterals;
using Values = FlowVariant::Values;

namespace {

// A row of a file before version 31, with the same amount in each period.
struct OldRow {
    ItemId id;
    int amount, parent = 0, flags = 0;
};

void writeListHead(TagWriter &writer)
{
    writer.WriteInteger(0);
    writer.WriteBoolean(false);
    writer.WriteBoolean(true);
}

QByteArray oldFamily(int version, int periods, const std::vector<OldRow> &rows)
{
    TagWriter writer;
    writeListHead(writer);
    writer.WriteInteger(Family::CashFlow);
    if (version >= 16) {
        writer.WriteInteger(1);
        writer.WriteBoolean(true);
    }
    writer.WriteInteger(int(rows.size()));
    writer.WriteListBegin();
    int order = 100;
    for (const OldRow &row : rows) {
        writer.WriteString("TInpFactFlowItem");
        writeListHead(writer);
        for (int number : {int(row.id.group), int(row.id.ident), int(row.id.group), row.parent, ++order, row.flags})
            writer.WriteInteger(number);
        if (version >= 27)
            writer.WriteInteger(2);
        for (int cell = 0; cell < 2 * (periods + 1); ++cell)
            writer.writeRaw(Fixed::whole(cell > 0 && cell <= periods ? row.amount : 0));
        writer.WriteString(u"Статья");
        for (int helpAndSwitch : {0, 1})
            writer.WriteInteger(helpAndSwitch);
        for (double date : {0.0, 0.0})
            writer.WriteFloat(date);
        for (int period : {0, periods})
            writer.WriteInteger(period);
    }
    writer.WriteListEnd();
    return writer.bytes();
}

// The years from `year` on, whose cash flows are read from those bytes.
FlowVariant opened(int version, int year, int periods, const QByteArray &bytes)
{
    FlowVariant v(PeriodKind::Year, {year, 1, 1}, periods);
    v.project->bulk([&] {
        const LoadScope scope;
        LoadScope::setVersion(version);
        v.project->Remove(v.report());
        TagReader reader(bytes);
        v.project->CreateObjectByClassName(u"TFactInputFlowFamily"_s).LoadFromStream(reader);
        v.report().Parse();
        v.project->family(Family::Budget)->Parse();
    });
    return v;
}

Fixed budgetAmount(const FlowVariant &v, int ident, int code)
{
    return requireRow(*v.project, {Family::Budget, 32, ident}).GetData(1, code);
}

} // namespace

TEST(OldCashFlows, OneEditionGoesOnIntoTheFormOf2011AndStillAddsUp)
{
    constexpr int Outflow = 16, OfUser = 1 << 26;
    const std::vector<OldRow> rows = {{{16, 200}, 1000}, {{16, 1400}, 465}, {{16, 1500}, 100}, {{16, 1550}, 20},
        {{16, 1700}, 170}, {{16, 1710}, 70}, {{16, 1730}, 60}, {{16, 1750}, 40}, {{16, 1800}, 170},
        {{16, 1801}, 110, 1800, Outflow}, {{16, 1802}, 60, 1800, Outflow}, {{16, 16001}, 5, 2000, Outflow | OfUser},
        {{16, 2000}, 535}, {{16, 4000}, 35}, {{16, 4100}, -35}, {{16, 4200}, 500}};
    const FlowVariant v = opened(30, 2010, 2, oldFamily(30, 2, rows));
    EXPECT_EQ(v.at(1, {120, 170, 200, 400}), (Values{465, 170, 535, 35}));
    EXPECT_EQ(v.at(2, {4121, 4123, 4120, 4100, 4322, 4329, 4320, 4300, 4400}),
        (Values{120, 70, 365, 635, 100, 35, 135, -135, 500}));
    EXPECT_EQ(v.problems(), (Values{11725, 11725})) << "only the closing balances, which this file lacks";
    EXPECT_EQ(v.report().line(35, 16001)->parent()->GetIdentNo(), FlowLine::OperatingOutflows);
    EXPECT_EQ(budgetAmount(v, 4, BudgetCode::Regional), Fixed::whole(60));
    EXPECT_FALSE(v.report().dataRow(1801) || v.report().line(16, 1801));
    EXPECT_EQ(v.reopened().at(2, {4121, 4322}), (Values{120, 100})) << "converted once";

    EXPECT_FALSE(opened(30, 2011, 2, oldFamily(30, 2, rows)).report().line(16, FlowLine::Root));
}

TEST(OldCashFlows, TheEarliestRowsGetTodaysNumbersAndTotals)
{
    const FlowVariant v = opened(
        12, 2001, 2, oldFamily(12, 2, {{{16, 0}, 0}, {{16, 1}, 500}, {{32, 12}, 200}, {{32, 23}, 50}, {{48, 0}, 250}}));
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
    TagWriter writer;
    draft.report().SaveToStream(writer);
    const FlowVariant v = opened(31, 2011, 1, writer.bytes());
    EXPECT_EQ(v.at(1, {4119, 4222, 4229, 4312, 4313}), (Values{14, 50, 25, 0, 70}));
    EXPECT_FALSE(v.report().line(35, FlowLine::BudgetFunding)->IsDeleted());
}
