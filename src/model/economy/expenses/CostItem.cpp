#include "CostItem.h"

#include "VatMarks.h"

#include "model/economy/ChildSums.h"
#include "model/economy/RowSeries.h"
#include "model/economy/TaxRate.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/names/TaxRows.h"
#include "model/rows/CopyPeriods.h"

Fixed wagesWithinCeiling(const Wages &wages, Fixed ceiling)
{
    if (wages.paidBefore + wages.pay <= ceiling)
        return wages.sum;
    return wages.persons * std::max(ceiling - wages.paidBefore, Fixed());
}

bool TCostItem::hasCeiling(int period) const { return hasFundContributions(variant()->periods().GetDate(period)); }

// The price of period 0 is what was paid in the year before the plan begins.
Fixed TCostItem::payInYear(int period) const
{
    if (period < 1 || sumsRows())
        return {};
    const TDateManager &calendar = variant()->periods();
    const QDate newYear(calendar.GetDate(period - 1).year(), 1, 1);
    Fixed pay;
    for (; period >= 0 && calendar.GetDate(period) > newYear; --period)
        pay += GetCValue(period);
    return pay;
}

Fixed TCostItem::withinCeiling(int period) const
{
    if (!HasEcoFlag(EcoFlag::Staff))
        return {};
    const Fixed sum = GetSValue(period), pay = GetCValue(period);
    if (sum == Fixed() || !hasCeiling(period))
        return sum;
    if (sumsRows())
        return sumBelow(*this, period, CostCode::WagesWithinCeiling);
    const TVyrItem *ceiling = variant()->findRow(RateRow::ContributionCeiling);
    const Wages wages{.sum = sum, .persons = GetNValue(period), .pay = pay, .paidBefore = payInYear(period) - pay};
    return ceiling ? wagesWithinCeiling(wages, ceiling->GetData(period, EcoCode::Sum)) : sum;
}

// A group whose wages are taken back bears no contributions, so the other one can't bear them on all of its own.
static bool takesWagesBack(const TFamily &costs, int period)
{
    return std::ranges::any_of(std::array{CostRow::DirectWages, CostRow::OverheadWages}, [&](RowKey group) {
        const TVyrItem *wages = costs.FindItem(group);
        return wages && wages->GetData(period, EcoCode::Sum) < Fixed();
    });
}

// The correction of the base is shared among the staff in proportion to their wages. The costs must bear exactly the
// contributions that are paid, so management takes what the workers don't: also where nobody has wages, and where a
// share would make a base negative.
Fixed TCostItem::GetContributionBase(int period) const
{
    const Fixed base = withinCeiling(period);
    if (!HasEcoFlag(EcoFlag::Staff))
        return base;
    const TVyrItem *correction = hasCeiling(period) ? variant()->findRow(TaxRow::BaseCorrection) : nullptr;
    const Fixed shared = correction ? correction->GetData(period, EcoCode::Sum) : Fixed();
    const bool isDirect = id() == CostRow::DirectWages.id(), isOverhead = id() == CostRow::OverheadWages.id();
    if (shared == Fixed() && !((isDirect || isOverhead) && takesWagesBack(*GetFamily(), period)))
        return base;
    // The row of all wages is summed up later than the contributions, so its parts are asked.
    const TVyrItem *staff = GetFamily()->FindItem(CostRow::Staff);
    if (!staff)
        return base;
    const Fixed whole = std::max(sumBelow(*staff, period, CostCode::WagesWithinCeiling) + shared, Fixed());
    if (this == staff)
        return whole;
    if (isOverhead)
        return whole - RowSeries(*this, CostRow::DirectWages, CostCode::ContributionBase)[period];
    const Fixed own = base + Fixed::muldiv(GetSValue(period), shared, sumBelow(*staff, period, EcoCode::Sum));
    return isDirect ? std::clamp(own, Fixed(), whole) : own;
}

Fixed TCostItem::GetData(int period, int code) const
{
    if (IsDeleted())
        return {};
    switch (code) {
    case CostCode::PayInYear: return payInYear(period);
    case CostCode::WagesWithinCeiling: return withinCeiling(period);
    case CostCode::ContributionBase: return GetContributionBase(period);
    case CostCode::ContributionShare:
        if (period == 0 || !hasCeiling(period) || GetSValue(period) == Fixed())
            return Fixed::whole(1);
        return GetContributionBase(period) / GetSValue(period);
    case CostCode::VatBase:
        if (sumsRows())
            return vatBaseBelow(*this, period);
        return HasEcoFlag(EcoFlag::WhollyInVatBase) ? GetSValue(period) : Fixed();
    default: return TPlanEcoItem::GetData(period, code);
    }
}

Kind TCostItem::GetValueKind(int code) const
{
    return code == CostCode::ContributionShare ? Kind::Coefficient : TPlanEcoItem::GetValueKind(code);
}

// Delivery is charged to sales by its nature: it keeps that mark when a group around it has had it and loses it.
void TCostItem::SetEcoFlags(EcoSet flags, bool include)
{
    if (!include && id() == CostRow::Delivery.id())
        flags = flags.without({EcoFlag::Delivery});
    if (include)
        spreadVatMark(*this, flags);
    if (flags.has(EcoFlag::Delivery) && HasEcoFlag(EcoFlag::Delivery) != include) {
        for (TVyrItem *branch : branches())
            branch->SetEcoFlags({EcoFlag::Delivery}, include);
    }
    TPlanEcoItem::SetEcoFlags(flags, include);
}

// A plan that starts later must know all that was paid since January, not only the pay of the period before it.
void TCostItem::CloneTo(TVyrItem &target) const
{
    TPlanEcoItem::CloneTo(target);
    if (variant()->GetIsFact() || !HasEcoFlag(EcoFlag::Staff) || sumsRows())
        return;
    if (const int start = laterStart(*variant(), *target.variant()); start > 0)
        target.store(0, EcoColumn::Price, payInYear(start));
}

void TCostItem::LoadHeadFromStream(TagReader &reader)
{
    TPlanEcoItem::LoadHeadFromStream(reader);
    markOldOverhead(*this);
}
