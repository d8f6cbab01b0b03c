#include "FinBalanceInputFamily.h"

#include "base/periods/PeriodCaption.h"
#include "model/names/StatementRows.h"
#include "model/problems/ProblemTable.h"

namespace {

struct EnteredTotal {
    BalanceLine::Ident total, rest;
};
constexpr EnteredTotal enteredTotals[] = {{BalanceLine::LongTermReceivables, BalanceLine::OtherLongTermReceivables},
    {BalanceLine::ShortTermReceivables, BalanceLine::OtherShortTermReceivables}};

} // namespace

// Until 2003 it was the other way round: all parts were entered, and the total was their sum.
TFinLocalInpItem *TFinBalanceInputFamily::workedOutRest(const TFinLocalInpItem &total, int period) const
{
    const auto line = std::ranges::find(enteredTotals, total.GetIdentNo(), &EnteredTotal::total);
    if (line == std::end(enteredTotals) || total.isComputed(period))
        return nullptr;
    TFinLocalInpItem *const rest = inputRow(line->rest);
    return rest->isComputed(period) ? rest : nullptr;
}

std::span<const TFinLocalInFamily::CountedRow> TFinBalanceInputFamily::countedRows() const
{
    using namespace BalanceLine;
    static constexpr CountedRow rows[] = {{PastProfit, RetainedEarnings}, {PastLoss, RetainedEarnings},
        {LossOfYear, RetainedEarnings}, {BillsPayable, OtherCreditors}, {OwedToSubsidiaries, OtherCreditors},
        {AdvancesReceived, OtherCreditors}};
    return rows;
}

// A total that is the sum of its parts follows them, and grows where they exceed it. A larger one stays.
void TFinBalanceInputFamily::enter(TFinLocalInpItem &row, int period, int column, Fixed value)
{
    const auto restOf = [&](const EnteredTotal &line) {
        const TFinLocalInpItem *const rest = workedOutRest(*inputRow(line.total), period);
        return rest ? rest->currentValue(period, column) : Fixed();
    };
    std::array<Fixed, std::size(enteredTotals)> before;
    std::ranges::transform(enteredTotals, before.begin(), restOf);
    row.store(period, column, value);
    for (std::size_t i = 0; i < before.size(); ++i) {
        TFinLocalInpItem &total = *inputRow(enteredTotals[i].total);
        const Fixed left = restOf(enteredTotals[i]);
        const bool follows = &total != &row && left != before[i] && before[i] == Fixed();
        if (follows || (left < Fixed() && left != before[i]))
            total.store(period, column, total.value(period, column) - left);
    }
}

TFinLocalInpItem *TFinBalanceInputFamily::total(FinFlag::Element side, int period) const
{
    for (TVyrItem *item : rows()) {
        auto *row = static_cast<TFinLocalInpItem *>(item);
        if (!row->GetFinItemName(period).isEmpty() && row->hasFlag(period, side))
            return row;
    }
    return nullptr;
}

void TFinBalanceInputFamily::check(PeriodRange periods)
{
    const auto isChecked = [&](const TErrorItem &problem) { return periods.contains(problem.DateIndex); };
    errors.DeleteIf(isChecked);
    warnings.DeleteIf(isChecked);
    const TDateManager &dates = variant()->periods();
    const auto lastDay = [&](int period) { return DateToText(dates.GetDate(period)); };
    for (int period : periods) {
        TFinLocalInpItem *assets = total(FinFlag::Assets, period);
        const TFinLocalInpItem *liabilities = total(FinFlag::Liabilities, period);
        if (!assets || !liabilities)
            continue;
        compareSides(*assets, *liabilities, period);
        const QDate yearBegan(dates.GetDate(period).addDays(-1).year(), 1, 1);
        const int before = dates.IndexOf(yearBegan).value_or(-1); // the period that ended the year before
        if (before < 1) // period 0 has no balance sheet
            continue;
        compare(period, before, [&](TFinLocalInpItem &row) {
            row.AddWarning(period, Problem::BalanceDiffersFromYearEnd, row.GetFinItemName(period), lastDay(period),
                lastDay(before));
        });
    }
}
