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

std::optional<Fixed> TGainItem::expenseIn(int question, const TVyrItem &expense, int period) const
{
    if (question == ExpenseQuery::InOwnOutput)
        return GetResourceCost(*this, expense, period);
    return std::nullopt;
}

std::optional<Fixed> TGainItem::shownExpenseIn(int question, const TVyrItem &expense, PeriodRange periods) const
{
    Fixed sum;
    for (int period : periods) {
        const std::optional<Fixed> amount = expenseIn(question, expense, period);
        if (!amount)
            return std::nullopt;
        sum += amount->inUnits(variant()->GetLookUpScaleValue());
    }
    return sum;
}

std::optional<Fixed> TGainItem::answerForExpense(int question, const TVyrItem &expense, int period) const
{
    using namespace ExpenseQuery;
    switch (question) {
    case ShownInOwnOutput: return shownExpenseIn(InOwnOutput, expense, shownPeriods(*this, period));
    case ShownInOutput: return shownExpenseIn(InOutput, expense, shownPeriods(*this, period));
    case ShownConsumed: return shownExpenseIn(Consumed, expense, {period, period});
    case ShownInProgress: return shownExpenseIn(InProgress, expense, {period, period});
    default: return expenseIn(question, expense, period);
    }
}

std::optional<Param> TGainItem::GetParam(int question, int first, int second) const
{
    if (!isExpenseQuery(question))
        return TPlanEcoItem::GetParam(question, first, second);
    const ItemId id = ItemId::of(first >> 16, first & 0xFFFF);
    const TVyrItem *expense = variant()->findRow({Family::Costs, id.group, id.ident});
    return expense ? answerForExpense(question, *expense, second) : Fixed();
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
