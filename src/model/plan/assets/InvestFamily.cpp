#include "InvestFamily.h"

#include "InvestItems.h"
#include "OPFSupplierItem.h"

#include "model/economy/ChildSums.h"
#include "model/economy/RowSeries.h"
#include "model/economy/Stock.h"
#include "model/names/AssetRows.h"
#include "model/names/LoanRows.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr StdRow constructionRows[] = {
    {.className = "TStorageItem", .id = ConstructionRow::Domestic, .listed = false},
    {.className = "TStorageItem", .id = ConstructionRow::Unfinished, .listed = false},
    {.className = "TStorageItem", .id = ConstructionRow::Invested, .listed = false},
};

TSumInvestItem &investmentTotal(const TFamily &asker)
{
    auto *total = dynamic_cast<TSumInvestItem *>(&requireRow(asker, InvestmentRow::Total));
    if (!total)
        throw EReadError();
    return *total;
}

} // namespace

bool TInvestFamily::accepts(const TVyrObject &child) const
{
    return dynamic_cast<const TCustomInvestItem *>(&child) || dynamic_cast<const TOPFSupplierItem *>(&child);
}

TSumInvestItem &TInvestFamily::total() const { return investmentTotal(*this); }

TVyrItem *TInvestFamily::GetRootItem() const { return FindItem(InvestmentRow::Total); }

void TInvestFamily::Parse()
{
    total(); // no plan can do without it
    OldAssetFiles::convertRows(*requireRow(*this, AssetRow::Total).GetFamily(), *this);
    TTreeFamily::Parse();
}

// A later date of commissioning changes the earlier periods too, so all are evaluated.
void TInvestFamily::Evaluate(int from, int to)
{
    warnings.Clear();
    total().evaluate({1, to});
    if (from == 0) { // the balance sheet may hold more: construction that the plan doesn't finish
        compareOpening(*this, total().GetData(0, InvestCode::Unfinished), requireRow(*this, AssetLine::Construction),
            {}, Problem::ConstructionAboveBalance);
    }
}

void TSubInvestFamily::Parse() { ensureRows(constructionRows); }

void TSubInvestFamily::Evaluate(int, int to)
{
    TSumInvestItem &total = investmentTotal(*this);
    const PeriodRange all{1, to};
    total.sumOfThoseWith(AssetFlag::Tangible, InvestCode::Invested)
        .storeIn(requireRow(*this, ConstructionRow::Invested), EcoColumn::Sum);
    SeriesSum(*this).plus(&total, InvestCode::Unfinished).storeIn(&requireRow(*this, ConstructionRow::Unfinished), all);
    SeriesSum(*this).plus(&total, InvestCode::Domestic).storeIn(&requireRow(*this, ConstructionRow::Domestic), all);
    total.CalcInvest(constructionInterestOf(*this));
}

ConstructionInterest constructionInterestOf(const TFamily &ofPlan)
{
    return {.interest = allPeriods(requireRow(ofPlan, LoanServiceRow::NewInvestmentInterest), EcoCode::Sum),
        .unfinished = allPeriods(investmentTotal(ofPlan), InvestCode::Unfinished)};
}
