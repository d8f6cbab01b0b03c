#include "AnlEcoFamily.h"

#include "ChildSums.h"

#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/ProfitRows.h"
#include "model/names/RevenueRows.h"
#include "model/names/TaxRows.h"
#include "model/variant/Reads.h"

namespace {

bool hasProducts(const VariantContext &variant) { return variant.makesProducts(); }

constexpr StdRow analysisRows[] = {
    {.className = "TOneDataEcoItem", .id = TotalRow::OtherOverheads, .listed = false},
    {.className = "TOneDataEcoItem", .id = TotalRow::OtherCostElements, .listed = false},
    {.className = "TOneDataEcoItem", .id = TotalRow::UserOverheadWages, .listed = false, .wanted = hasProducts},
    {.className = "TOneDataEcoItem", .id = TotalRow::UserCommercial, .listed = false, .wanted = hasProducts},
};

void addUserRow(ColumnSum &sum, const TVyrItem &row)
{
    if (!row.IsStandard())
        sum.addData(row, EcoCode::ReportedSum);
}

void addOtherOverhead(ColumnSum &sum, const TVyrItem &row)
{
    if (!row.IsStandard() || row.id() == CostRow::ThirdPartyServices.id() || row.id() == CostRow::OtherCosts.id())
        sum.addData(row, EcoCode::ReportedSum);
}

// All overheads but wages, contributions, depreciation and advertising, which trade keeps beside the others.
void addOtherElement(ColumnSum &sum, const TVyrItem &row)
{
    constexpr ItemId apart[] = {
        CostRow::OverheadContributions, CostRow::Depreciation, CostRow::Advertising, CostRow::OverheadWages};
    if (row.GetGroupNo() != RowGroup::Overheads || std::ranges::count(apart, row.id()) > 0)
        return;
    sum.addData(row, EcoCode::ReportedSum);
    forRowsBelow(row, [&sum](const TVyrItem &part) {
        if (part.id() != CostRow::Advertising.id())
            return;
        for (int period : sum.periods())
            sum.addIn(period, Fixed() - part.GetData(period, EcoCode::ReportedSum));
    });
}

} // namespace

// Statements that are parsed earlier ask for these rows.
void TAnlEcoFamily::joined() { ensureRows(analysisRows); }

std::optional<int> TAnlEcoFamily::familyHolding(int group) const
{
    const bool isFact = variant()->GetIsFact();
    if (group == RowGroup::Revenue)
        return variant()->GetEntType() == Activity::Trade ? Family::Goods
            : isFact                                      ? Family::FactRevenue
                                                          : Family::Revenue;
    if (isFact)
        return group < RowGroup::ProfitTaxes ? Family::FactCosts : Family::FactProfit;
    switch (group) {
    case RowGroup::Auxiliary:
    case RowGroup::DirectCosts:
    case RowGroup::Overheads:
    case RowGroup::Costs: return Family::Costs;
    case RowGroup::Income:
    case RowGroup::Expenses:
    case RowGroup::OtherResult: return Family::OtherOperations;
    case RowGroup::Profit: return Family::Profit;
    default: return std::nullopt;
    }
}

TVyrItem *TAnlEcoFamily::FindItem(ItemId id) const
{
    // Its own rows are made here; asking others for them would find the cost row of the same number.
    if (std::ranges::count(analysisRows, id, &StdRow::id) > 0)
        return TFamily::FindItem(id);
    const std::optional<int> holder = familyHolding(id.group);
    TVyrItem *row = holder ? variant()->findRow(id.in(*holder)) : nullptr;
    return row ? row : variant()->findRow(id.in(Family::Taxes));
}

// Totals that the analysis lists with its own rows.
std::vector<TVyrItem *> TAnlEcoFamily::borrowedRows() const
{
    const bool trades = variant()->GetEntType() == Activity::Trade, isPlan = !variant()->GetIsFact();
    std::vector<TVyrItem *> rows;
    if (trades || isPlan)
        rows.push_back(trades ? variant()->findRow(GoodsRow::PurchaseCost) : FindItem(CostRow::Staff));
    if (isPlan) {
        for (RowKey key : {CostRow::ProfitChange, TaxRow::FromProfit, ProfitRow::BeforeTax, ProfitRow::Net})
            rows.push_back(FindItem(key));
    }
    std::erase(rows, nullptr);
    return rows;
}

void TAnlEcoFamily::ForEach(const std::function<void(TVyrItem &)> &visit) const
{
    for (int number : GetDependsOn(Family::Totals, variant()->GetIsFact())) {
        const TFamily *family = variant()->family(number);
        if (family && family->GetFamilyNo() == number) // the costs are found under two numbers
            std::ranges::for_each(family->rows(), [&visit](TVyrItem *row) { visit(*row); });
    }
    for (const auto &own : unlisted())
        visit(*own);
    for (TVyrItem *row : borrowedRows())
        visit(*row);
}

void TAnlEcoFamily::addUp(
    ItemId target, ItemId group, PeriodRange periods, void (*addPart)(ColumnSum &, const TVyrItem &))
{
    TVyrItem *total = FindItem(target);
    const TVyrItem *costs = FindItem(group);
    if (!total || !costs)
        return;
    ColumnSum sum(periods);
    forRowsBelow(*costs, [&](const TVyrItem &row) { addPart(sum, row); });
    sum.storeIn(*total, EcoColumn::Sum);
}

void TAnlEcoFamily::Evaluate(int from, int to)
{
    const PeriodRange periods{std::max(from, 1), to};
    addUp(TotalRow::OtherOverheads, CostRow::Overheads, periods, addOtherOverhead);
    addUp(TotalRow::OtherCostElements, CostRow::Overheads, periods, addOtherElement);
    addUp(TotalRow::UserOverheadWages, CostRow::OverheadWages, periods, addUserRow);
    addUp(TotalRow::UserCommercial, CostRow::Commercial, periods, addUserRow);
}
