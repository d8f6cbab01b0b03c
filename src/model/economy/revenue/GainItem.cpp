#include "GainItem.h"

#include "ExpenseQuery.h"

#include "model/economy/ShownValues.h"
#include "model/economy/expenses/SharedCosts.h"
#include "model/names/Families.h"
#include "model/objects/LoadScope.h"
#include "model/objects/VariantContext.h"

void TGainItem::CalcCostOneRealize(PeriodRange periods)
{
    for (TVyrItem *branch : branches()) {
        if (auto *row = dynamic_cast<TGainItem *>(branch))
            row->CalcCostOneRealize(periods);
    }
}

Fixed TGainItem::GetData(int period, int code) const
{
    return code == EcoCode::Vat ? GetNDSValue(period) : TPlanEcoItem::GetData(period, code);
}

std::optional<Fixed> TGainItem::expenseIn(ExpenseIn where, const TVyrItem &expense, int period) const
{
    return where == ExpenseIn::OwnOutput ? std::optional(GetResourceCost(*this, expense, period)) : std::nullopt;
}

namespace {

// How an ExpenseQuery wants its amount: in full, or in the displayed money unit, of the period or of the displayed one.
enum class Shown { No, Period, Periods };

constexpr struct {
    int question;
    ExpenseIn where;
    Shown shown = Shown::No;
} expenseQueries[] = {
    {ExpenseQuery::InOneUnit, ExpenseIn::OneUnit},
    {ExpenseQuery::InSales, ExpenseIn::Sales},
    {ExpenseQuery::InOwnOutput, ExpenseIn::OwnOutput},
    {ExpenseQuery::ShownInOwnOutput, ExpenseIn::OwnOutput, Shown::Periods},
    {ExpenseQuery::Consumed, ExpenseIn::Consumption},
    {ExpenseQuery::ShownConsumed, ExpenseIn::Consumption, Shown::Period},
    {ExpenseQuery::InProgress, ExpenseIn::WorkInProgress},
    {ExpenseQuery::ShownInProgress, ExpenseIn::WorkInProgress, Shown::Period},
    {ExpenseQuery::MineralTax, ExpenseIn::MineralTax},
    {ExpenseQuery::InOutput, ExpenseIn::Output},
    {ExpenseQuery::ShownInOutput, ExpenseIn::Output, Shown::Periods},
    {ExpenseQuery::InFinalOutput, ExpenseIn::FinalOutput},
};

} // namespace

std::optional<Param> TGainItem::GetParam(int question, int first, int second) const
{
    const auto query = std::ranges::find(expenseQueries, question, [](const auto &one) { return one.question; });
    if (query == std::end(expenseQueries))
        return TPlanEcoItem::GetParam(question, first, second);
    const ItemId id = ItemId::of(first >> 16, first & 0xFFFF);
    const TVyrItem *expense = variant()->findRow({Family::Costs, id.group, id.ident});
    if (!expense)
        return Fixed();
    if (query->shown == Shown::No)
        return expenseIn(query->where, *expense, second);
    Fixed sum;
    for (int period : query->shown == Shown::Periods ? shownPeriods(*this, second) : PeriodRange{second, second}) {
        const std::optional<Fixed> amount = expenseIn(query->where, *expense, period);
        if (!amount)
            return std::nullopt;
        sum += amount->inUnits(variant()->GetLookUpScaleValue());
    }
    return sum;
}

void TGainItem::SetNewUnitValue(int unit, double factor)
{
    if (unit != GetUnitCode())
        rescaleNorms(factor);
    TPlanEcoItem::SetNewUnitValue(unit, factor);
}

void TGainItem::handOver(TCustomEcoItem &heir)
{
    TPlanEcoItem::handOver(heir);
    if (auto *row = dynamic_cast<TGainItem *>(&heir))
        moveNormsTo(*row);
}

void TGainItem::SaveHeadToStream(TagWriter &writer) const
{
    TPlanEcoItem::SaveHeadToStream(writer);
    if (!HasEcoFlag(EcoFlag::Total))
        writer.WriteInteger(GetUnitCode());
}

void TGainItem::LoadHeadFromStream(TagReader &reader)
{
    constexpr int UnitAdded = 8, CodeMoved = 11; // format versions; between them the code text stood here
    TPlanEcoItem::LoadHeadFromStream(reader);
    if (HasEcoFlag(EcoFlag::Total) || LoadScope::isBelow(UnitAdded))
        return;
    if (LoadScope::isBelow(CodeMoved))
        SetCode(reader.ReadString());
    loadUnit(reader);
}
