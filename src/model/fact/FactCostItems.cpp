#include "FactCostItems.h"

#include "OldFactFiles.h"

#include "model/economy/ChildSums.h"
#include "model/economy/EcoFamily.h"
#include "model/economy/expenses/SharedCosts.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"

double TEcoItem::coefficient(int period) const
{
    const auto *costs = isCostRow(*this) ? dynamic_cast<const TEcoFamily *>(GetFamily()) : nullptr;
    return costs ? std::max(costs->costCoefficient(period), 0.0) : 1;
}

const TVyrItem *TEcoItem::chargedWages(int period) const
{
    if (id() != CostRow::DirectContributions.id() || !importKey())
        return nullptr;
    const TVyrItem *wages = GetFamily()->FindItem(CostRow::DirectWages);
    return wages && !isWithin(*wages) && wages->GetData(period, EcoCode::Sum) != Fixed() ? wages : nullptr;
}

Fixed TEcoItem::GetSRValue(int period) const
{
    if (IsDeleted())
        return {};
    if (const TVyrItem *report = id() == CostRow::Total.id() ? GetFamily()->FindItem(CostRow::ByReport) : nullptr)
        return toNewRoubles(period, report->GetData(period, EcoCode::Sum));
    if (isCostRow(*this) && sumsRows())
        return sumBelow(*this, period, EcoCode::ReportedSum);
    if (const TVyrItem *wages = chargedWages(period))
        return Fixed::muldiv(
            GetSValue(period), wages->GetData(period, EcoCode::ReportedSum), wages->GetData(period, EcoCode::Sum));
    return toNewRoubles(period, GetSValue(period).times(coefficient(period)));
}

bool TEcoItem::scalesPrice() const
{
    return HasEcoFlag(EcoFlag::Staff) || id() == CostRow::Depreciation.id() || id() == CostRow::Storage.id();
}

Fixed TEcoItem::GetNRValue(int period) const
{
    if (HasAnyEcoFlag({EcoFlag::Deleted, EcoFlag::SumOnly}))
        return {};
    if (const TVyrItem *wages = chargedWages(period))
        return wages->GetData(period, EcoCode::ReportedSum);
    const auto *costs = dynamic_cast<const TEcoFamily *>(GetFamily());
    if (costs && isCostRow(*this) && costs->costCoefficient(period) < 0)
        return {};
    const Fixed quantity = NoCommonUnit() ? toNewRoubles(period, GetNValue(period)) : GetNValue(period);
    return scalesPrice() ? quantity : quantity.times(coefficient(period));
}

Fixed TEcoItem::GetCRValue(int period) const
{
    if (HasAnyEcoFlag({EcoFlag::Deleted, EcoFlag::SumOnly}))
        return {};
    const Fixed price = NoCommonUnit() ? GetCValue(period) : toNewRoubles(period, GetCValue(period));
    return scalesPrice() ? price.times(coefficient(period)) : price;
}

// The contributions go by norms as far as their wages do.
Fixed TEcoItem::GetData(int period, int code) const
{
    if (!isCodeByEntry(code) || id() != CostRow::DirectContributions.id())
        return TCustomEcoItem::GetData(period, code);
    if (const TVyrItem *wages = chargedWages(period))
        return Fixed::muldiv(GetSValue(period), wages->GetData(period, code), wages->GetData(period, EcoCode::Sum));
    return code == EcoCode::SpentAsWhole   ? GetSValue(period)
        : code == EcoCode::ReportedAsWhole ? GetSRValue(period)
                                           : Fixed();
}

Entry TEcoItem::GetInTotal() const
{
    if (!variant()->knowsNorms())
        return Entry::Parent;
    return isCostRow(*this) && id() != CostRow::DirectContributions.id() ? Entry::Whole : TCustomEcoItem::GetInTotal();
}

bool TEcoItem::CanRename() const
{
    const ItemId above = parent() ? parent()->id() : ItemId();
    return !IsStandard() || (above >= CostRow::RawMaterials.id() && above <= CostRow::DirectWages.id());
}

// A row of another family is copied; one of its own is the base of a rate.
void TEcoItem::takeFromSource(const TVyrItem &source, PeriodRange periods)
{
    if (importKey().family != 0)
        CopyImportEvaluate(*this, source, periods);
    else
        TCustomEcoItem::takeFromSource(source, periods);
}

void TEcoItem::LoadHeadFromStream(TagReader &reader)
{
    TCustomEcoItem::LoadHeadFromStream(reader);
    constexpr int CodeAdded = 8, CodeMoved = 11; // format versions
    if (isFromBefore(CodeMoved) && !isFromBefore(CodeAdded))
        SetCode(reader.ReadString());
}

void TFactDifferenceItem::takeFromSource(const TVyrItem &total, PeriodRange periods)
{
    const ItemId report = total.GetGroupNo() == RowGroup::Revenue ? FactRevenueRow::ByReport : CostRow::ByReport;
    const TVyrItem &compared = requireRow(*this, report.in(GetFamily()->GetFamilyNo()));
    for (int period : periods)
        SetSValue(period, total.GetData(period, EcoCode::Sum) - compared.GetData(period, EcoCode::Sum));
}

double costToCost(const CostsAndReport &costs)
{
    const Fixed spent = costs.spent - costs.spentByNorms, reported = costs.reported - costs.soldByNorms;
    if (spent <= Fixed())
        return 0;
    return reported > Fixed() ? double(reported.toReal() / spent.toReal()) : -1;
}

Fixed TFactCostToCostItem::GetData(int period, int) const { return toFixed(std::max(GetPeriodValue(period), 0.0)); }

void TFactCostToCostItem::evaluate(PeriodRange periods)
{
    const TVyrItem &total = requireRow(*this, CostRow::Total), &report = requireRow(*this, CostRow::ByReport);
    for (int period : periods) {
        const Fixed oldRoubles = Fixed::whole(variant()->GetDenominationFactor(period)); // in a reported one
        storeReal(period, 0,
            costToCost({.spent = total.GetData(period, EcoCode::Sum),
                .spentByNorms = costPool(*variant(), period, CostView::Spent).byNorms(),
                .reported = report.GetData(period, EcoCode::Sum),
                .soldByNorms = costPool(*variant(), period, CostView::Reported).byNorms() * oldRoubles}));
    }
}

void TFactSumVarExpenseItem::SetInTotal(Entry entry)
{
    if (entry == m_entry)
        return;
    if (entry != Entry::Parent && m_entry != Entry::Parent) {
        for (TVyrItem *branch : branches())
            branch->SetInTotal(entry);
    }
    m_entry = entry;
    reshaped();
    if (HasEcoFlag(EcoFlag::Staff))
        variant()->SetInTotal(int(entry));
    if (entry == Entry::Whole)
        CheckCostSharingMethod(GetIdentNo());
}

// Costs that were entered as a whole can't become norms.
bool TFactSumVarExpenseItem::CanJoinInto(const TCustomEcoItem &target, JoinCheck) const
{
    return target.IsDeleted() || goesByNorms() || target.GetInTotal() == Entry::Whole;
}

void TFactSumVarExpenseItem::LoadHeadFromStream(TagReader &reader)
{
    TEcoItem::LoadHeadFromStream(reader);
    m_entry = readEntry(reader);
}

// What the norms put into the products sold is in today's roubles already.
Fixed TFactVarExpenseItem::GetSRValue(int period) const
{
    if (sumsRows())
        return sumBelow(*this, period, EcoCode::ReportedSum);
    const Fixed sum = TVarExpenseItem::GetSRValue(period);
    return variant()->makesProducts() && goesByNorms() ? sum : toNewRoubles(period, sum);
}
