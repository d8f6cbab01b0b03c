#include "ExpenseResults.h"

#include "model/economy/ChildSums.h"
#include "model/economy/expenses/CostCode.h"
#include "model/names/CostRows.h"
#include "model/objects/Family.h"
#include "model/plan/materials/OwnMaterialItems.h"

namespace {

// For the profit tax these count when the product is sold; all other costs when they are spent.
bool isDeductedOnSale(const TVyrItem &expense)
{
    constexpr ItemId deferred[] = {CostRow::RawMaterials, CostRow::Components, CostRow::OwnMaterials,
        CostRow::DirectWages, CostRow::DirectContributions, CostRow::Depreciation};
    return std::ranges::count(deferred, expense.id()) > 0 || (expense.parent() && isDeductedOnSale(*expense.parent()));
}

} // namespace

ExpenseResults::Found &ExpenseResults::Found::operator+=(const Found &other)
{
    return *this = {sold + other.sold, finished + other.finished, inProgress + other.inProgress,
               toMaterials + other.toMaterials, ofOwnNorms + other.ofOwnNorms,
               finishedQuantity + other.finishedQuantity};
}

ExpenseResults::ExpenseResults(const CostSources &sources, int lastPeriod) :
    m_sources(sources), m_lastPeriod(lastPeriod)
{
    for (const TVyrItem *row : sources.shared)
        m_shared.push_back(&seriesOf(row));
    for (const CostSources::Resource &resource : sources.resources)
        m_resources.push_back(&seriesOf(resource.row));
}

ExpenseResults::Series &ExpenseResults::seriesOf(const TVyrItem *row)
{
    return m_rows.try_emplace(row, std::size_t(m_lastPeriod) + 1).first->second;
}

void ExpenseResults::take(int period)
{
    const Costing::Model &model = m_sources.model;
    const auto collect = [&](std::span<Series *const> rows, Costing::Amounts Costing::Parts::*part) {
        for (std::size_t i = 0; i < rows.size(); ++i) {
            Series &series = *rows[i];
            series[std::size_t(period)] += {.sold = (model.sold.*part)[i],
                .finished = (model.finished.*part)[i],
                .inProgress = (model.inProgress.*part)[i],
                .toMaterials = (model.toMaterials.*part)[i]};
            if (period == 1)
                series[0].inProgress += (model.openingInProgress.*part)[i];
        }
    };
    collect(m_shared, &Costing::Parts::shared);
    collect(m_resources, &Costing::Parts::direct);
    for (const TVyrItem *row : m_sources.selling)
        seriesOf(row)[std::size_t(period)].sold = realOf(row->GetData(period, EcoCode::Sum));
    if (model.outputDiffers)
        takeNorms(period);
}

void ExpenseResults::takeNorms(int period)
{
    const Costing::Model &model = m_sources.model;
    for (const Costing::Product &product : model.products) {
        for (const Costing::ResourceUse &use : product.uses) {
            Found &found = (*m_resources[use.source])[std::size_t(period)];
            found.ofOwnNorms += use.passesWip ? use.passed : use.consumed * model.resources[use.source].price;
            if (!m_sources.resources[use.source].norms->inMoney())
                found.finishedQuantity += use.passesWip ? use.flow.finished : use.consumed;
        }
    }
}

void ExpenseResults::storeIn(TFamily &costs)
{
    storeAlreadyDeducted(costs);
    storeTree(requireRow(costs, CostRow::Total));
    for (ItemId id : {CostRow::Wages.id(), CostRow::Contributions.id()}) { // they add up rows of the tree once more
        TVyrItem &total = *costs.FindItem(id);
        for (int period : PeriodRange{0, m_lastPeriod}) {
            for (int code : {int(EcoCode::ReportedSum), int(EcoCode::InOutput), int(CostCode::InProgress)})
                total.TVyrItem::SetData(period, code, sumBelow(total, period, code));
        }
    }
}

// Totals add up what is not rounded yet, so that the cost of sales is exactly that of the products.
ExpenseResults::Series ExpenseResults::storeTree(TVyrItem &row)
{
    Series series = std::move(seriesOf(&row));
    if (!m_sources.model.outputDiffers && !hasRowsBelow(row)) {
        const bool entersProducts = !row.HasEcoFlag(EcoFlag::Delivery);
        for (int period : PeriodRange{1, entersProducts ? m_lastPeriod : 0})
            series[std::size_t(period)].finished = realOf(row.GetData(period, EcoCode::Sum));
    }
    forRowsBelow(row, [&](TVyrItem &branch) {
        const Series below = storeTree(branch);
        for (std::size_t period = 0; period < series.size(); ++period)
            series[period] += below[period];
    });
    for (Found &found : series)
        found.finishedQuantity = row.HasEcoFlag(EcoFlag::CommonUnit) ? found.finishedQuantity : 0;
    storeSeries(row, series);
    return series;
}

void ExpenseResults::storeSeries(TVyrItem &row, const Series &series) const
{
    const auto put = [&](int code, double Found::*amount) {
        const ValueColumn *const column = row.columnOf(code);
        for (int period : column ? PeriodRange{column->firstPeriod, m_lastPeriod} : PeriodRange{1, 0})
            row.store(period, column->column, roundedMoney(series[std::size_t(period)].*amount));
    };
    put(EcoCode::ReportedSum, &Found::sold);
    put(EcoCode::InOutput, &Found::finished);
    if (!m_sources.model.outputDiffers) // then nobody reads the others
        return;
    put(CostCode::InProgress, &Found::inProgress);
    put(CostCode::WithSemiProducts, row.goesByNorms() ? &Found::ofOwnNorms : &Found::finished);
    put(CostCode::OutputQuantity, &Found::finishedQuantity);
}

// Costs that lowered the taxable profit when they were spent must not do so again inside an own material.
void ExpenseResults::storeAlreadyDeducted(TFamily &costs)
{
    TVyrItem *const ownMaterials = costs.FindItem(CostRow::OwnMaterials);
    if (!ownMaterials)
        return;
    Series deducted(std::size_t(m_lastPeriod) + 1);
    for (TVyrItem *row : costs.rows()) {
        const auto found = m_rows.find(row);
        for (std::size_t period = 0; found != m_rows.end() && !isDeductedOnSale(*row) && period < deducted.size();
            ++period)
            deducted[period] += found->second[period];
    }
    for (int period : PeriodRange{1, m_lastPeriod}) {
        ownMaterials->SetData(
            period, TSumOwnMaterialItem::AlreadyDeducted, roundedMoney(deducted[std::size_t(period)].toMaterials));
    }
}
