#include "OneDataEcoItem.h"

#include "ChildSums.h"

#include "model/economy/expenses/CostCode.h"
#include "model/economy/expenses/VatMarks.h"

void TOneDataEcoItem::sumUp(PeriodRange periods)
{
    const SumColumn sum[] = {{.source = summedCode(), .target = EcoCode::Sum}};
    sumChildren(*this, periods, sum, Sign::ByFlag);
}

Entry TOneDataCostItem::GetInTotal() const { return variant()->knowsNorms() ? Entry::Whole : Entry::Parent; }

Fixed TOneDataCostItem::GetData(int period, int code) const
{
    if (IsDeleted())
        return {};
    if (code != CostCode::VatBase)
        return TOneDataEcoItem::GetData(period, code);
    return HasEcoFlag(EcoFlag::WhollyInVatBase) ? GetSValue(period) : vatBaseBelow(*this, period);
}

void TOneDataCostItem::SetEcoFlags(EcoSet flags, bool include)
{
    if (include)
        spreadVatMark(*this, flags);
    TOneDataEcoItem::SetEcoFlags(flags, include);
}

void TOneDataCostItem::LoadHeadFromStream(TagReader &reader)
{
    TOneDataEcoItem::LoadHeadFromStream(reader);
    markOldOverhead(*this);
}
