#include "ExpenseResults.h"

#include "CostSources.h"

#include "model/economy/ChildSums.h"
#include "model/economy/expenses/CostCode.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/plan/materials/OwnMaterialItems.h"

#include <unordered_map>

namespace {

// For the profit tax these count when the product is sold; all other costs when they are spent.
bool isDeductedOnSale(const TVyrItem &expense)
{
    constexpr ItemId deferred[] = {CostRow::RawMaterials, CostRow::Components, CostRow::OwnMaterials,
        CostRow::DirectWages, CostRow::DirectContributions, CostRow::Depreciation};
    return std::ranges::count(deferred, expense.id()) > 0 || (expense.parent() && isDeductedOnSale(*expense.parent()));
}

// One column of all expenses at a time. Totals add up what is not rounded yet, so that the cost of sales is exactly
// that of the products.
class ExpenseColumns {
public:
    using Series = Costing::Amounts; // by period

    ExpenseColumns(const CostSources &sources, int lastPeriod) : m_sources(sources), m_lastPeriod(lastPeriod)
    {
        for (std::size_t i = 0; i < sources.shared.size(); ++i)
            m_places[sources.shared[i]].shared.push_back(i);
        for (std::size_t i = 0; i < sources.resources.size(); ++i)
            m_places[sources.resources[i].row].resources.push_back(i);
    }

    Series zeros() const { return Series(std::size_t(m_lastPeriod) + 1); }

    Series spentBy(const TVyrItem &row) const
    {
        Series series = zeros();
        for (int period : PeriodRange{1, m_lastPeriod})
            series[std::size_t(period)] = realOf(row.GetData(period, EcoCode::Sum));
        return series;
    }

    Series partOf(const TVyrItem &row, const Costing::PeriodTable &direct) const
    {
        Series series = zeros();
        for (std::size_t resource : placesOf(row).resources) {
            for (int period : PeriodRange{0, m_lastPeriod})
                series[std::size_t(period)] += direct(resource, period);
        }
        return series;
    }

    Series partOf(const TVyrItem &row, const Costing::Totals &totals) const
    {
        Series series = partOf(row, totals.direct);
        for (std::size_t expense : placesOf(row).shared) {
            for (std::size_t period = 0; period < series.size(); ++period)
                series[period] += totals.shared[period][expense];
        }
        return series;
    }

    bool isInQuantities(const TVyrItem &row) const
    {
        return std::ranges::any_of(placesOf(row).resources, [this](std::size_t resource) {
            const NormList *norms = m_sources.resources[resource].norms;
            return norms && !norms->inMoney();
        });
    }

    // `ofLeaf` gives the series of a row without rows below; `store` gets that of every row, and may change it.
    template<class OfLeaf, class Store> Series addUp(TVyrItem &row, OfLeaf ofLeaf, Store store) const
    {
        Series series = hasRowsBelow(row) ? zeros() : ofLeaf(row);
        forRowsBelow(row, [&](TVyrItem &below) { series += addUp(below, ofLeaf, store); });
        store(row, series);
        return series;
    }

private:
    struct Places { // in the model; the row that takes what is unexplained has several
        std::vector<std::size_t> shared, resources;
    };
    const Places &placesOf(const TVyrItem &row) const
    {
        static const Places none;
        const auto found = m_places.find(&row);
        return found == m_places.end() ? none : found->second;
    }

    const CostSources &m_sources;
    const int m_lastPeriod;
    std::unordered_map<const TVyrItem *, Places> m_places;
};

void storeSeries(TVyrItem &row, int code, const ExpenseColumns::Series &series)
{
    if (const ValueColumn *column = row.columnOf(code)) {
        row.storeEach({column->firstPeriod, row.lastPeriod()}, column->column,
            [&series](int period) { return roundedMoney(series[std::size_t(period)]); });
    }
}

auto storeAs(int code)
{
    return [code](TVyrItem &row, const ExpenseColumns::Series &series) { storeSeries(row, code, series); };
}

// Delivery never enters a product: it is sold as it is spent.
void storeSales(const ExpenseColumns &columns, const Costing::Model &model, TVyrItem &total)
{
    const auto sold = [&](const TVyrItem &row) {
        return row.HasEcoFlag(EcoFlag::Delivery) ? columns.spentBy(row) : columns.partOf(row, model.sold);
    };
    columns.addUp(total, sold, storeAs(EcoCode::ReportedSum));
}

void storeOutput(const ExpenseColumns &columns, const Costing::Model &model, TVyrItem &total)
{
    const auto finished = [&](const TVyrItem &row) {
        if (model.outputDiffers)
            return columns.partOf(row, model.finished);
        return row.HasEcoFlag(EcoFlag::Delivery) ? columns.zeros() : columns.spentBy(row);
    };
    columns.addUp(total, finished, [&](TVyrItem &row, const ExpenseColumns::Series &series) {
        storeSeries(row, EcoCode::InOutput, series);
        if (model.outputDiffers && !row.goesByNorms())
            storeSeries(row, CostCode::WithSemiProducts, series);
    });
}

// What is read only where there are semi-products or work in progress.
void storeProgress(const ExpenseColumns &columns, const Costing::Model &model, TVyrItem &total)
{
    using Series = ExpenseColumns::Series;
    columns.addUp(
        total, [&](const TVyrItem &row) { return columns.partOf(row, model.inProgress); },
        storeAs(CostCode::InProgress));

    const auto byOwnNorms = [&](const TVyrItem &row) { return columns.partOf(row, model.finishedByOwnNorms); };
    columns.addUp(total, byOwnNorms, [](TVyrItem &row, const Series &series) {
        if (row.goesByNorms())
            storeSeries(row, CostCode::WithSemiProducts, series);
    });

    const auto quantity = [&](const TVyrItem &row) {
        return columns.isInQuantities(row) ? columns.partOf(row, model.finishedQuantity) : columns.zeros();
    };
    columns.addUp(total, quantity, [](TVyrItem &row, Series &series) {
        if (!row.HasEcoFlag(EcoFlag::CommonUnit))
            series = 0;
        storeSeries(row, CostCode::OutputQuantity, series);
    });
}

// Costs that lowered the taxable profit when they were spent must not do so again inside an own material.
void storeAlreadyDeducted(const ExpenseColumns &columns, const Costing::Model &model, TFamily &costs)
{
    TVyrItem *const ownMaterials = costs.FindItem(CostRow::OwnMaterials);
    if (!ownMaterials)
        return;
    ExpenseColumns::Series deducted = columns.zeros();
    for (const TVyrItem *row : costs.rows()) {
        if (!isDeductedOnSale(*row))
            deducted += columns.partOf(*row, model.toMaterials);
    }
    storeSeries(*ownMaterials, TSumOwnMaterialItem::AlreadyDeducted, deducted);
}

} // namespace

void storeExpenseResults(const CostSources &sources, TFamily &costs)
{
    TVyrItem &total = requireRow(costs, CostRow::Total);
    const ExpenseColumns columns(sources, total.lastPeriod());
    storeAlreadyDeducted(columns, sources.model, costs);
    storeSales(columns, sources.model, total);
    storeOutput(columns, sources.model, total);
    if (sources.model.outputDiffers)
        storeProgress(columns, sources.model, total);

    for (ItemId id : {CostRow::Wages.id(), CostRow::Contributions.id()}) { // they add up rows of the tree once more
        TVyrItem &sum = *costs.FindItem(id);
        for (int period : PeriodRange{0, total.lastPeriod()}) {
            for (int code : {int(EcoCode::ReportedSum), int(EcoCode::InOutput), int(CostCode::InProgress)})
                sum.TVyrItem::SetData(period, code, sumBelow(sum, period, code));
        }
    }
}
