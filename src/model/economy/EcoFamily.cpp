#include "EcoFamily.h"

#include "ChildSums.h"

#include "model/names/CostRows.h"
#include "model/names/Groups.h"

namespace {

constexpr StdRow factorRows[] = {
    {.className = "TAnlStorageItem", .id = CostRow::PositiveFactors, .listed = false},
    {.className = "TAnlStorageItem", .id = CostRow::NegativeFactors, .listed = false},
};

} // namespace

// Some rows answer to a second number. All costs of trading are overheads, and all contributions are on their wages.
TVyrItem *TEcoFamily::FindItem(ItemId id) const
{
    const auto trades = [this] { return variant()->GetEntType() == Activity::Trade; };
    if (id == CostRow::Staff.id())
        id = CostRow::Wages;
    else if (id == CostRow::Overheads.id() && trades())
        id = CostRow::TradeCosts;
    else if ((id == CostRow::Contributions.id() && trades())
        || (id == CostRow::AuxiliaryContributions.id() && !trades()))
        id = CostRow::OverheadContributions;
    return TTreeFamily::FindItem(id);
}

void TEcoFamily::Parse()
{
    for (const StdRow &row : factorRows)
        ensureRow(row);
    TTreeFamily::Parse();
}

TVyrItem *TEcoFamily::CreateByTemplate(StdRow row)
{
    if (TVyrItem *present = FindItem(row.id))
        return present;
    row.className = requireRow(*this, CostRow::OtherOverheads.in(GetFamilyNo())).className();
    return ensureRow(row);
}

// Mixed enterprises and joined plans may hold a total of costs without the rows that it is made of.
std::vector<const TVyrItem *> TEcoFamily::singleCosts() const
{
    const bool totalsToo =
        variant()->GetEntType() == Activity::Mixed || (!variant()->GetIsFact() && variant()->IsUnion());
    std::vector<const TVyrItem *> costs;
    for (const TVyrItem *row : rows()) {
        const int group = row->GetGroupNo();
        const bool counts =
            group == RowGroup::DirectCosts || group == RowGroup::Overheads || (group == RowGroup::Costs && totalsToo);
        if (counts && !row->IsDeleted() && !hasRowsBelow(*row))
            costs.push_back(row);
    }
    return costs;
}

TEcoFamily::Factors TEcoFamily::growthFactors(Compared periods) const
{
    Factors sums;
    for (const TVyrItem *cost : singleCosts()) {
        const Fixed factor = GetGrowthFactor(*cost, periods);
        (factor > Fixed() ? sums.plus : sums.minus) += factor;
    }
    return sums;
}

void TEcoFamily::CalcSumFactors(int base, PeriodRange periods)
{
    const int step = std::max(variant()->GetLookUpRatio(), 1);
    for (int period = periods.from; period <= periods.to; period += step) {
        const Factors sums = growthFactors({period, base < 0 ? period - step : base});
        FindItem(CostRow::PositiveFactors)->SetData(period, EcoCode::Sum, sums.plus);
        FindItem(CostRow::NegativeFactors)->SetData(period, EcoCode::Sum, sums.minus);
    }
}

Fixed GetSumPlus(const TVyrItem &row, Compared periods)
{
    const auto *costs = dynamic_cast<const TEcoFamily *>(row.GetFamily());
    return costs ? costs->GetSumPlus(periods) : Fixed();
}

Fixed GetSumMinus(const TVyrItem &row, Compared periods)
{
    const auto *costs = dynamic_cast<const TEcoFamily *>(row.GetFamily());
    return costs ? costs->GetSumMinus(periods) : Fixed();
}
