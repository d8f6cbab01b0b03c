#include "InvestFamily.h"

#include "InvestItems.h"
#include "OPFSupplierItem.h"

#include "model/economy/EcoCode.h"
#include "model/economy/RowSeries.h"
#include "model/economy/Stock.h"
#include "model/names/AssetRows.h"
#include "model/names/LoanRows.h"

namespace {

constexpr int MoreUnfinishedThanInBalance = 11041;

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
        compareOpening(*this, total().GetData(0, InvestCode::Unfinished), requireRow(*this, AssetLine::Construction), 0,
            MoreUnfinishedThanInBalance);
    }
}

void TSubInvestFamily::Parse() { ensureRows(constructionRows); }

void TSubInvestFamily::Evaluate(int, int to)
{
    TSumInvestItem &total = investmentTotal(*this);
    TVyrItem &domestic = requireRow(*this, ConstructionRow::Domestic),
             &unfinished = requireRow(*this, ConstructionRow::Unfinished),
             &invested = requireRow(*this, ConstructionRow::Invested);
    for (int period = 1; period <= to; ++period) {
        Fixed inObjects;
        for (const TVyrItem *row : total.branches())
            inObjects += row->HasEcoFlag(AssetFlag::Tangible) ? row->GetData(period, InvestCode::Invested) : Fixed();
        invested.SetData(period, EcoCode::Sum, inObjects);
        unfinished.SetData(period, EcoCode::Sum, total.GetData(period, InvestCode::Unfinished));
        domestic.SetData(period, EcoCode::Sum, total.GetData(period, InvestCode::Domestic));
    }
    total.CalcInvest(constructionInterestOf(*this));
}

ConstructionInterest constructionInterestOf(const TFamily &ofPlan)
{
    return {.interest = allPeriods(requireRow(ofPlan, LoanServiceRow::NewInvestmentInterest), EcoCode::Sum),
        .unfinished = allPeriods(investmentTotal(ofPlan), InvestCode::Unfinished)};
}
