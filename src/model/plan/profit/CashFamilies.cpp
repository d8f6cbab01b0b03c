#include "CashFamilies.h"

#include "model/economy/Claim.h"
#include "model/economy/PeriodText.h"
#include "model/economy/RowSeries.h"
#include "model/names/ProfitRows.h"
#include "model/names/StatementRows.h"
#include "model/problems/ProblemTable.h"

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

void TOtherOperationFamily::Evaluate(int from, int to)
{
    TByGlbFamily::Evaluate(from, to);
    checkLoansReturned();
}

// Only what was lent can come back, in the plan or before it.
void TOtherOperationFamily::checkLoansReturned()
{
    errors.DeleteAll({Problem::LoansReturnedNotGranted});
    const VariantContext &context = *variant();
    TVyrItem &returned = requireRow(*this, OtherCashRow::LoansReturned);
    const TVyrItem &granted = requireRow(*this, OtherCashRow::LoansGranted);
    Claim lent(requireRow(*this, BalanceLine::key(BalanceLine::FinancialInvestments)).GetData(0, 0));
    for (int period = 1; period <= returned.lastPeriod(); ++period) {
        lent.add(granted.GetData(period, 0));
        if (const Fixed excess = lent.excessOf(returned.GetData(period, 0)); isNoticeable(excess, context))
            returned.AddError(period, Problem::LoansReturnedNotGranted,
                PeriodText(returned, period, MonthCase::Nominative), excess.inUnits(context.GetScaleValue()),
                context.GetMoneyUnitCaption().toLower());
    }
}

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
