#include "FactProfitFamilies.h"

#include "FactCostFamilies.h"
#include "FactJoin.h"
#include "OldFactFiles.h"

#include "model/economy/ChildSums.h"
#include "model/names/Queries.h"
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

std::optional<Param> TUseProfitFamily::GetParam(int question, int group, int ident) const
{
    const TVyrItem *row = question == Query::HasUserEconomicRows ? FindItem(ItemId::of(group, ident)) : nullptr;
    return row ? std::optional<Param>(int(hasRowsBelow(*row) && hasUserLeaf(*row))) : std::nullopt;
}

void TUseProfitFamily::JoinTo(TFamily &target, const JoinRecord &what) const
{
    joinRows(*this, target, what,
        [](const TVyrItem &row) { return row.IsStandard() ? JoinAs::SameRow : JoinAs::MappedRow; });
}
