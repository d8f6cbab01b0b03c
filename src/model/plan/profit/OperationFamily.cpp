#include "OperationFamily.h"

#include "OldOperationFiles.h"

#include "base/ListEdits.h"
#include "model/economy/RowSeries.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/AssetRows.h"
#include "model/names/CostRows.h"
#include "model/names/LoanRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/plan/assets/AssetCodes.h"
#include "model/plan/taxes/TaxFamily.h"

namespace {
constexpr RowKey loanExchangeRows[] = {OperationRow::ExchangeGainsOnLoans, OperationRow::ExchangeLossesOnLoans};
}

TVyrItem *TOperationFamily::GetRootItem() const { return FindItem(OperationRow::Result); }

void TOperationFamily::Parse()
{
    const UpdateLock lock(*this);
    convertOldOperations(*this);
    TTreeFamily::Parse();
    for (RowKey key :
        {OperationRow::Result, OperationRow::Expenses, OperationRow::RoubleInterest, OperationRow::CurrencyInterest})
        requireRow(*this, key);
    for (RowKey key : {OperationRow::AssetSaleGains, OperationRow::AssetSaleLosses}) {
        if (TVyrItem &row = requireRow(*this, key); variant()->GetEntType() == Activity::Other)
            row.SetDeleted(true);
    }
    // The loans know their exchange differences against the rouble only; in other currencies the user enters them.
    for (RowKey key : loanExchangeRows) {
        TVyrItem &row = requireRow(*this, key);
        if (row.HasEcoFlag(EcoFlag::Computed) != variant()->IsNationalCurrency())
            row.ClearAllData();
        row.SetEcoFlags({EcoFlag::Computed}, variant()->IsNationalCurrency());
    }
    borrowTaxes();
}

void TOperationFamily::borrowTaxes()
{
    std::vector<Addend> taxes;
    if (const TVyrItem *group = variant()->findRow(TaxRow::InOtherExpenses)) {
        for (TVyrItem *tax : group->branches())
            taxes.push_back({.row = tax, .place = 1});
    }
    relistAddends(requireRow(*this, OperationRow::Expenses), taxes);
}

bool TOperationFamily::isExpense(const TVyrItem &row) const
{
    return std::ranges::count(FindItem(OperationRow::Expenses)->rowsBelow(), &row) > 0;
}

void TOperationFamily::moveExpense(TVyrItem &row, const TVyrItem &target)
{
    const auto placeOf = [](const auto &rows, const TVyrItem *one) {
        return int(std::ranges::find(rows, one) - rows.begin());
    };
    TVyrItem &expenses = *FindItem(OperationRow::Expenses);
    std::vector<TVyrItem *> order = expenses.rowsBelow();
    ListEdits::move(order, placeOf(order, &row), placeOf(order, &target));

    expenses.giveBackAddends();
    int ownRows = 0, taxes = 0;
    for (TVyrItem *next : order) {
        TVyrItem &parent = *next->parent();
        parent.moveBranch(placeOf(parent.branches(), next), &parent == &expenses ? ownRows++ : taxes++);
        if (&parent != &expenses)
            expenses.borrow(*next, ownRows);
    }
    variant()->familyReshaped(GetFamilyNo());
}

void TOperationFamily::Evaluate(int from, int to)
{
    if (from == 0)
        borrowTaxes();
    const PeriodRange periods = {std::max(from, 1), to};
    if (variant()->GetEntType() != Activity::Other)
        EvaluateSaleResult(periods);
    evaluateInterest(OperationRow::RoubleInterest, LoanServiceRow::NationalOtherInterest,
        LoanServiceRow::NationalNewInvestmentInterest, periods);
    evaluateInterest(OperationRow::CurrencyInterest, LoanServiceRow::ForeignOtherInterest,
        LoanServiceRow::ForeignNewInvestmentInterest, periods);
    if (variant()->IsNationalCurrency())
        EvaluateExchangeDifferences();
    GetRootItem()->evaluate(periods);
}

// The user may delete a computed row while it is empty. It comes back with its first amount.
void TOperationFamily::enter(RowKey key, int period, Fixed amount)
{
    TVyrItem &row = *FindItem(key);
    if (amount != Fixed())
        show(row, true);
    row.SetData(period, 0, amount);
}

// A group is shown as long as one of its rows is.
void TOperationFamily::show(TVyrItem &row, bool shown)
{
    if (row.IsDeleted() != shown)
        return;
    row.SetDeleted(!shown);
    if (TVyrItem *group = row.parent(); group && group->HasEcoFlag(EcoFlag::Group))
        group->SetDeleted(group->AllChildrenDeleted());
    variant()->familyReshaped(GetFamilyNo());
}

// Sales of assets and of materials are netted: a period has a gain or a loss.
void TOperationFamily::EvaluateSaleResult(PeriodRange periods)
{
    SeriesSum result(*this);
    result.plus(AssetRow::Total, AssetCode::SaleResult);
    if (variant()->makesProducts())
        result.plus(CostRow::Materials, Material::SaleResult);
    for (int period : periods) {
        enter(OperationRow::AssetSaleGains, period, std::max(result[period], Fixed()));
        enter(OperationRow::AssetSaleLosses, period, std::max(Fixed() - result[period], Fixed()));
    }
}

// While something is under construction, the interest on investment loans goes into its cost and is no expense.
void TOperationFamily::evaluateInterest(
    RowKey expense, RowKey onOtherLoans, RowKey onInvestmentLoans, PeriodRange periods)
{
    const RowSeries others(*this, onOtherLoans), investments(*this, onInvestmentLoans);
    const RowSeries unfinished(*this, InvestmentRow::Total, InvestCode::Unfinished);
    for (int period : periods)
        enter(expense, period, others[period] + (unfinished[period] == Fixed() ? investments[period] : Fixed()));
}

void TOperationFamily::EvaluateExchangeDifferences()
{
    const RowSeries differences(*this, LoanServiceRow::ExchangeDifferences);
    bool any = false;
    for (int period = 1; period <= variant()->periods().lastIndex(); ++period) {
        enter(OperationRow::ExchangeGainsOnLoans, period, std::max(differences[period], Fixed()));
        enter(OperationRow::ExchangeLossesOnLoans, period, std::max(Fixed() - differences[period], Fixed()));
        any |= differences[period] != Fixed();
    }
    if (any)
        return;
    for (RowKey key : loanExchangeRows)
        show(*FindItem(key), false);
}
