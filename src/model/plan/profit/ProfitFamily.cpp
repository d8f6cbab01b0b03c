#include "ProfitFamily.h"

#include "CashFamilies.h"
#include "FarmTaxBase.h"
#include "OnPayFamily.h"
#include "OperationFamily.h"

#include "model/economy/EcoCode.h"
#include "model/economy/RowSeries.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/AssetRows.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/LoanRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/RevenueRows.h"
#include "model/names/TaxRows.h"
#include "model/objects/ClassRegistry.h"
#include "model/plan/assets/AssetCodes.h"
#include "model/plan/trade/PlanGoodsItems.h"

namespace {

constexpr struct {
    StdRow row;
    int helpTopic = 0;
} ownProfitRows[] = {
    {{.className = "TOneDataEcoItem",
        .id = ProfitRow::Net,
        .flags = {EcoFlag::Total, EcoFlag::Computed},
        .name = u"Чистая прибыль (убыток)"}},
    {{.className = "TOneDataEcoItem",
         .id = ProfitRow::BeforeTax,
         .flags = {EcoFlag::Total, EcoFlag::Computed},
         .name = u"Прибыль (убыток) до налогообложения"},
        5100},
    {{.className = "TOneDataItem",
         .id = ProfitRow::TaxBase,
         .flags = {EcoFlag::Computed},
         .name = u"Налоговая база для налога на прибыль"},
        5200},
};

// The tax has rules of its own for interest and for sales of assets, so these rows are left out of their totals.
bool hasOwnTaxRule(const TVyrItem &row)
{
    constexpr RowKey rows[] = {OperationRow::RoubleInterest, OperationRow::CurrencyInterest,
        OperationRow::AssetSaleGains, OperationRow::AssetSaleLosses};
    return std::ranges::any_of(rows, [&](RowKey key) { return key.id() == row.id(); });
}

std::vector<TVyrItem *> taxableRowsOf(const VariantContext &variant, RowKey total)
{
    std::vector<TVyrItem *> rows = livingRowsBelow(variant, total);
    std::erase_if(rows, [](const TVyrItem *row) { return hasOwnTaxRule(*row); });
    return rows;
}

} // namespace

void registerProfit()
{
    ClassRegistry::add<TOperationFamily>();
    ClassRegistry::add<TProfitFamily>();
    ClassRegistry::add<TOtherOperationFamily>();
    ClassRegistry::add<TPlanUseProfitFamily>();
    ClassRegistry::add<TOnPayFamily>();
}

void TProfitFamily::CreateItems()
{
    TByGlbFamily::CreateItems();
    for (const auto &[row, helpTopic] : ownProfitRows)
        ensureRow(row)->CreateParam({.helpContext = helpTopic});
}

// The rows of the template get their order from there, so the stored order of the others would not fit theirs.
void TProfitFamily::Parse()
{
    for (const auto &own : ownProfitRows)
        requireRow(*this, own.row.id.in(Family::Profit)).setOrder(0);
    TByGlbFamily::Parse();
}

// Older files hold some computed rows in other classes. Their values are worked out anew.
void TProfitFamily::loadRow(ItemId id, TagReader &reader)
{
    constexpr int FormerTotalDropped = 11, BasesReclassed = 25; // format versions
    constexpr ItemId FormerTotal = {RowGroup::Profit, 4};
    const bool isBase =
        id == ProfitRow::Taxable.id() || id == FarmTaxRow::IncomeLessExpenses.id() || id == FarmTaxRow::Base.id();
    const char *oldClass = isBase && isFromBefore(BasesReclassed) ? "TOneDataItem"
        : id == FormerTotal && isFromBefore(FormerTotalDropped)   ? "TOneDataEcoItem"
                                                                  : nullptr;
    if (!oldClass)
        return TByGlbFamily::loadRow(id, reader);
    TVyrObject &scratch = CreateObjectByClassName(QString::fromLatin1(oldClass));
    scratch.LoadFromStream(reader);
    Remove(scratch);
}

void TProfitFamily::Evaluate(int from, int to)
{
    const PeriodRange periods = {std::max(from, 1), to};
    const bool trades = variant()->GetEntType() == Activity::Trade;
    SeriesSum(*this)
        .plus(trades ? GoodsRow::Total : RevenueRow::Total, EcoCode::ReportedSum)
        .minus(CostRow::Total, EcoCode::ReportedSum)
        .minus(TaxRow::ExportDuties)
        .minus(GoodsRow::Total, PlanGoodsCode::LostValue)
        .plus(OperationRow::Result)
        .storeIn(FindItem(ProfitRow::BeforeTax), periods);

    SeriesSum taxBase(*this);
    taxBase.plus(ProfitRow::Taxable);
    if (variant()->GetOptionE()) {
        evaluateFarmTaxBase(*this, periods);
    } else {
        evaluateTaxableProfit(periods);
        taxBase.plus(ProfitRow::BaseIncrease).minus(ProfitRow::BaseDecrease);
    }
    taxBase.storeIn(FindItem(ProfitRow::TaxBase), periods);

    evaluateTaxes(periods);
    SeriesSum(*this).plus(ProfitRow::BeforeTax).minus(TaxRow::FromProfit).storeIn(FindItem(ProfitRow::Net), periods);
}

// Each cost says what of it the tax deducts: direct costs when the products are sold, others when they are spent.
// Interest counts when it is paid, up to its norm, so what of it went into the cost of an asset is no deduction again.
void TProfitFamily::evaluateTaxableProfit(PeriodRange periods)
{
    const VariantContext &plan = *variant();
    SeriesSum taxable(*this);
    std::vector<RowKey> expenses = {OperationRow::Expenses};
    if (plan.GetEntType() == Activity::Trade) {
        taxable.plus(GoodsRow::Markup, EcoCode::AnalysedSum).minus(CostRow::TradeCosts, EcoCode::AnalysedSum);
    } else {
        taxable.plus(RevenueRow::Total, EcoCode::AnalysedSum);
        expenses.insert(expenses.end(), {CostRow::Direct, CostRow::Overheads});
    }
    for (RowKey total : expenses) {
        for (const TVyrItem *expense : taxableRowsOf(plan, total))
            taxable.minus(expense, EcoCode::AnalysedSum);
    }
    for (const TVyrItem *income : taxableRowsOf(plan, OperationRow::Income))
        taxable.plus(income, EcoCode::AnalysedSum);
    if (plan.makesProducts())
        taxable.plus(CostRow::Materials, Material::SaleResult);
    taxable.minus(TaxRow::ExportDuties)
        .minus(GoodsRow::Total, PlanGoodsCode::LostValue)
        .plus(AssetRow::Total, AssetCode::TaxableResult)
        .plus(AssetRow::Total, AssetCode::DeductedInterest)
        .minus(LoanServiceRow::NationalInterestWithinNorm)
        .minus(LoanServiceRow::ForeignInterestWithinNorm)
        .storeIn(FindItem(ProfitRow::Taxable), periods);
}

void TProfitFamily::evaluateTaxes(PeriodRange periods)
{
    if (TVyrItem *taxes = variant()->findRow(TaxRow::FromProfit))
        taxes->evaluate(periods);
    SeriesSum(*this).plus(TaxRow::FromProfit).storeIn(FindItem(ProfitRow::Taxes), periods);
}
