#include "FactProfitFamilies.h"

#include "FactJoin.h"
#include "OldFactFiles.h"

#include "model/economy/ChildSums.h"
#include "model/names/StatementRows.h"

namespace {

constexpr StdRow paymentsFromProfit = {.className = "TEcoItem",
    .id = FactProfitRow::PaymentsFromProfit,
    .parent = FactProfitRow::Total,
    .flags = {EcoFlag::Total, EcoFlag::Computed, EcoFlag::Permanent, EcoFlag::SumOnly},
    .order = 100,
    .source = PeriodReportRow::PaymentsFromProfit.in(Family::Shares), // the number under which files know that family
    .name = u"Прочие платежи из прибыли"};

} // namespace

void TFactProfitFamily::Parse()
{
    completeOldProfit(*this);
    requireRow(*this, FactProfitRow::Total);
    ensureRow(paymentsFromProfit);
    setAddends(
        requireRow(*this, FactProfitRow::MainActivity), {variant()->GainTotalItem(), variant()->ExpensesTotalItem()});
    TTreeFamily::Parse();
}

void TUseProfitFamily::Parse()
{
    completeOldProfitUse(*this);
    requireRow(*this, FactProfitUseRow::Total);
    TTreeFamily::Parse();
}

void TUseProfitFamily::JoinTo(TFamily &target, const JoinRecord &what) const
{
    joinRows(*this, target, what,
        [](const TVyrItem &row) { return row.IsStandard() ? JoinAs::SameRow : JoinAs::MappedRow; });
}
