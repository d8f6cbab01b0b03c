#include "PeriodCostsFamily.h"

#include "model/names/CostRows.h"
#include "model/names/RevenueRows.h"

TVyrItem *PeriodCostsFamily::GetRootItem() const { return FindItem(CostRow::Total); }

void PeriodCostsFamily::Parse()
{
    const bool trades = GetFamilyNo() == Family::TradeCosts;
    ensureProfitChange(requireRow(*this, trades ? GoodsRow::Total : RevenueRow::Total));
    TPlanBaseExpensesFamily::Parse();
}

void PeriodCostsFamily::Evaluate(int from, int to)
{
    const PeriodRange periods{std::max(from, 1), to};
    takeTaxes(periods);
    evaluateWages(periods);
    ownRow(CostRow::Total).evaluate({from, to});
    ownRow(CostRow::Contributions).evaluate(periods);
    CalcNDSBase(periods);
    ownRow(CostRow::ProfitChange).evaluate(periods);
}
