#include "ProductGroups.h"

#include "PlanProductItem.h"

#include "model/economy/ChildSums.h"

namespace {

// For values that every product keeps as they are. Those that don't count are 0.
struct KeptValue {
    int code;
    bool counts = true;
};

void sumKeptValues(TVyrItem &group, PeriodRange periods, std::initializer_list<KeptValue> values)
{
    std::vector<ColumnSum> sums(values.size(), ColumnSum(periods));
    forRowsBelow(group, [&](const TVyrItem &row) {
        for (auto sum = sums.begin(); const KeptValue &value : values) {
            if (const ValueColumn *source = value.counts ? row.columnOf(value.code) : nullptr)
                sum->add(row, source->column);
            ++sum;
        }
    });
    for (auto sum = sums.begin(); const KeptValue &value : values) {
        sum->storeIn(group, group.columnOf(value.code)->column);
        ++sum;
    }
}

void sumStocks(TCustomProductItem &group, PeriodRange periods)
{
    const bool inOneUnit = unitOf(group) == Unit::Common;
    sumKeptValues(group, periods, {{ProductCode::UsedAsSemi, inOneUnit}, {ProductCode::Stock, inOneUnit}});
}

struct CostSums {
    double output = 0, stock = 0, inProgress = 0;
};

std::vector<CostSums> sumCostsBelow(TCustomProductItem &group)
{
    const PeriodRange planned{1, group.lastPeriod()};
    std::vector<CostSums> sums(std::size_t(group.lastPeriod()) + 1);
    const auto add = [&sums](int period, CostSums more) {
        CostSums &sum = sums[std::size_t(period)];
        sum = {sum.output + more.output, sum.stock + more.stock, sum.inProgress + more.inProgress};
    };
    forRowsBelow(group, [&](TVyrItem &row) {
        auto *product = dynamic_cast<TPlanProductItem *>(&row);
        if (product && product->isGroup()) {
            const std::vector<CostSums> below = sumCostsBelow(*product);
            for (int period : planned)
                add(period, below[std::size_t(period)]);
        } else if (product) {
            const double finished = product->IsSemiProduct() ? 0 : 1;
            for (int period : planned) {
                const ProductValue &cost = product->costValues()[std::size_t(period)];
                add(period, {cost.output * finished, cost.stock * finished, cost.inProgress});
            }
        }
    });
    for (int period : planned) {
        const CostSums &sum = sums[std::size_t(period)];
        group.TVyrItem::SetData(period, ProductCode::OutputCost, roundedMoney(sum.output));
        group.TVyrItem::SetData(period, ProductCode::StockValue, roundedMoney(sum.stock));
        group.TVyrItem::SetData(period, ProductCode::InProgress, roundedMoney(sum.inProgress));
    }
    if (group.variant()->GetOptionH()) // what is used of them is known only now
        sumStocks(group, planned);
    return sums;
}

} // namespace

void sumProducts(TCustomProductItem &group, PeriodRange periods)
{
    const bool inOneUnit = unitOf(group) == Unit::Common;
    sumKeptValues(group, periods,
        {{EcoCode::Sum}, {EcoCode::Vat}, {ProductCode::Excise}, {ProductCode::ExportDuty},
            {EcoCode::Quantity, inOneUnit}, {ProductCode::Produced, inOneUnit}});
    sumStocks(group, periods);

    const bool usesProducts = inOneUnit && group.variant()->GetOptionF();
    for (int period : PeriodRange{std::max(periods.from, 1), periods.to}) {
        group.SetCValue(period, group.GetSValue(period) / std::max(group.GetNValue(period), Fixed()));
        group.TVyrItem::SetData(period, ProductCode::ToMaterials,
            usesProducts ? sumBelow(group, period, ProductCode::ToMaterials) : Fixed());
    }
    if (periods.from > 0)
        return;
    for (int code : {ProductCode::StockValue, ProductCode::SemiCost, ProductCode::InProgress})
        group.TVyrItem::SetData(0, code, sumBelow(group, 0, code));
}

void sumCostPrice(TCustomProductItem &group) { sumCostsBelow(group); }
