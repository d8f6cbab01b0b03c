#include "CashFamilies.h"

#include "model/economy/RowSeries.h"
#include "model/names/Groups.h"
#include "model/names/ProfitRows.h"

namespace {

constexpr int ProfitUseAdded = 11; // format version
constexpr RowKey formerProfitUse[] = {{Family::PlannedPayments, StatementGroup::PlannedPayments, 10100},
    {Family::PlannedPayments, StatementGroup::PlannedPayments, 10200},
    {Family::PlannedPayments, StatementGroup::PlannedPayments, 10300}};

// Older files kept the use of profit in lines of the planned payments. The total is always the sum of its parts, so
// what those lines hold beyond the parts counts as other payments.
void convertOldProfitUse(TFamily &use)
{
    SeriesSum beyondParts(use);
    for (RowKey line : formerProfitUse)
        beyondParts.plus(line);
    for (const TVyrItem *part : use.rows()) {
        if (part->parent())
            beyondParts.minus(part);
    }
    TVyrItem &other = requireRow(use, ProfitUseRow::OtherPayments);
    for (int period : PeriodRange{1, other.lastPeriod()})
        other.SetData(period, 0, other.GetData(period, 0) + std::max(beyondParts[period], Fixed()));
}

} // namespace

void TPlanUseProfitFamily::Parse()
{
    TByGlbFamily::Parse();
    if (isFromBefore(ProfitUseAdded))
        convertOldProfitUse(*this);
}

void TPlanUseProfitFamily::Evaluate(int from, int to)
{
    const PeriodRange periods = {std::max(from, 1), to};
    TByGlbFamily::Evaluate(periods.from, periods.to);
    SeriesSum(*this).plus(ProfitRow::Net).storeIn(FindItem(ProfitUseRow::NetProfit), periods);
    SeriesSum(*this)
        .plus(ProfitUseRow::ToFunds)
        .plus(ProfitUseRow::PaidOut)
        .storeIn(FindItem(ProfitUseRow::Total), periods);
}
