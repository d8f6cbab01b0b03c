#include "ExpandList.h"

#include "model/families/Family.h"
#include "model/names/CashFlowRows.h"
#include "model/names/CostRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/names/Views.h"

namespace {

// Rows that stand open when a window of that kind is first shown.
constexpr struct {
    View::Kind viewKind;
    RowKey row;
} expanded[] = {
    {View::FactCosts, CostRow::Direct.in(Family::FactCosts)},
    {View::FactCosts, CostRow::Overheads.in(Family::FactCosts)},
    {View::Materials, CostRow::RawMaterials},
    {View::OtherActivity, OperationRow::Income},
    {View::OtherActivity, OperationRow::Expenses},
    {View::Staff, CostRow::DirectWages},
    {View::Staff, CostRow::OverheadWages},
    {View::Costs, CostRow::Direct},
    {View::Costs, CostRow::Overheads},
    {View::Taxes, TaxRow::Vat},
    {View::Taxes, TaxRow::InCosts},
    {View::Taxes, TaxRow::InOtherExpenses},
    {View::Taxes, TaxRow::FromProfit},
    {View::OtherCashFlows, OtherCashRow::Receipts},
    {View::OtherCashFlows, OtherCashRow::Payments},
    {View::FarmTaxBase, FarmTaxRow::Income},
    {View::FarmTaxBase, FarmTaxRow::Expenses},
    {View::TradeStaff, CostRow::DirectWages.in(Family::TradeCosts)},
    {View::TradeStaff, CostRow::OverheadWages.in(Family::TradeCosts)},
    {View::Budget, BudgetRow::ToBudget},
    {View::Budget, BudgetRow::FromBudget},
    {View::FactMaterials, CostRow::RawMaterials.in(Family::FactCosts)},
    {View::FactStaff, CostRow::DirectWages.in(Family::FactCosts)},
    {View::FactStaff, CostRow::OverheadWages.in(Family::FactCosts)},
    {View::FactServiceCosts, CostRow::Direct.in(Family::FactCosts)},
    {View::FactServiceCosts, CostRow::Overheads.in(Family::FactCosts)},
    {View::FactOtherStaff, CostRow::DirectWages.in(Family::FactCosts)},
    {View::FactOtherStaff, CostRow::OverheadWages.in(Family::FactCosts)},
    {View::ServiceCosts, CostRow::Direct},
    {View::ServiceCosts, CostRow::Overheads},
    {View::OtherStaff, CostRow::DirectWages},
    {View::OtherStaff, CostRow::OverheadWages},
};

template<class Test> void expandRows(TFamily &family, Test which)
{
    for (const auto &entry : expanded) {
        TVyrItem *const row = entry.row.family == family.GetFamilyNo() ? family.FindItem(entry.row) : nullptr;
        if (row && which(row))
            row->SetMark(entry.viewKind, true);
    }
}

} // namespace

void ApplyExpandedItems(TFamily &family)
{
    for (TVyrItem *row : family.rows())
        row->ClearMarks();
    expandRows(family, [](const TVyrItem *) { return true; });
}

void ExpandUnlistedItems(TFamily &family)
{
    expandRows(family, [&family](const TVyrItem *row) { return std::ranges::count(family.rows(), row) == 0; });
}
