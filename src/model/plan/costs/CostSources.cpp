#include "CostSources.h"

#include "CostPriceFamily.h"
#include "NormResults.h"

#include "model/economy/ChildSums.h"
#include "model/economy/TaxRate.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/MatExpensesItems.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"

#include <unordered_map>

namespace {

NormList *normsOfExpense(TVyrItem &expense)
{
    auto *row = dynamic_cast<TExpensesItem *>(&expense);
    if (!row || !row->goesByNorms())
        return nullptr;
    row->settleNorms();
    return row->MasterList();
}

double fractionOf(const TVyrItem &tax, int period)
{
    return realOf(tax.GetData(period, EcoCode::Price)) / realOf(TaxRate::Whole);
}

Costing::Use useOf(Norm &norm, const TPlanProductItem &product, std::size_t source)
{
    chooseResult(norm, product);
    const bool passesWip = norm.HasWIP();
    const int last = product.lastPeriod();
    PeriodReals &consumption = norm.result() == Norm::Result::Consumption ? norm.workedOut : norm.consumed;
    return {.source = source,
        .perUnit = norm.list().entry() == Entry::Unit,
        .passesWip = passesWip,
        .outputFollows = passesWip && norm.resource().HasEcoFlag(EcoFlag::EntersWorkInProgress),
        .enteredOpening = norm.openingInProgress,
        .openingNorm = norm.normOfOpeningStock(),
        .norms = norm.norm.upTo(last),
        .consumption = passesWip ? consumption.upTo(last) : std::span<const double>()};
}

std::vector<int> periodsOfEvenSales(const TPlanProductItem &row)
{
    std::vector<int> periods;
    const TPartnerLinksObject &customers = *partnerLinksOf(row, RowGroup::Customers);
    for (int period = 1; customers.Count() > 1 && period <= row.lastPeriod(); ++period) {
        if (customers.evensOut(period))
            periods.push_back(period);
    }
    return periods;
}

Costing::Product::Plan planOf(const TPlanProductItem &row)
{
    const auto valuesIf = [&row](bool applies, int code) {
        return applies ? row.values(row.columnOf(code)->column) : std::span<const Fixed>();
    };
    return {.stock = row.values(ProductColumn::Stock),
        .made = row.values(ProductColumn::Produced),
        .sold = row.values(EcoColumn::Quantity),
        .revenue = row.values(EcoColumn::Sum),
        .price = row.values(EcoColumn::Price),
        .toMaterials = valuesIf(row.GetProductKind() == ProductUse::Material, ProductCode::ToMaterials),
        .wipPercent = valuesIf(row.hasWipByPercent(), ProductCode::WipPercent),
        .evenSales = periodsOfEvenSales(row)};
}

Costing::Product describe(const TPlanProductItem &row)
{
    return {.semi = row.IsSemiProduct(),
        .plansWip = row.HasWIP(),
        .valuation = row.GetWIPMethod(),
        .openingQuantity = realOf(row.GetQValue(0)),
        .openingValue = realOf(row.openingStockValue()),
        .openingWip = realOf(row.GetData(0, ProductCode::InProgress)),
        .plan = planOf(row)};
}

} // namespace

CostSources::CostSources(const TFamily &costs, Details details) :
    resources(Costing::FirstResource), shared(1), m_contributions(costs.FindItem(CostRow::DirectContributions))
{
    if (m_contributions && m_contributions->IsDeleted())
        m_contributions = nullptr;
    resources[Costing::Contributions].row = m_contributions;

    const int method = costs.variant()->GetCostSharing();
    model.sharing = method == CostSharing::None ? CostSharing::Revenue : method;
    addExpenses(requireRow(costs, CostRow::Overheads));
    model.overheadCount = shared.size();
    addExpenses(requireRow(costs, CostRow::Direct));
    placeUnexplained(costs);
    model.sharedCount = shared.size();
    model.wantsDetails = details == Details::Wanted;
    addProducts(requireRow(costs, RevenueRow::Total));
    layOut(model, costs.variant()->periods().lastIndex());
    giveFirstUnits(costs);
}

void CostSources::addExpenses(const TVyrItem &group)
{
    forRowsBelow(group, [this](TVyrItem &row) {
        if (hasRowsBelow(row))
            addExpenses(row);
        else if (row.HasEcoFlag(EcoFlag::Delivery))
            selling.push_back(&row);
        else if (NormList *norms = normsOfExpense(row))
            addResource(row, *norms);
        else
            shared.push_back(&row);
    });
}

void CostSources::addResource(TVyrItem &row, NormList &norms)
{
    using enum Costing::Resource::Kind;
    resources.push_back({&row, &norms});
    model.resources.push_back({.kind = row.HasEcoFlag(EcoFlag::Material) ? Material
            : row.HasEcoFlag(EcoFlag::Staff)                             ? Wages
                                                                         : Other});
}

// What no expense explains counts among the other overheads.
void CostSources::placeUnexplained(const TFamily &costs)
{
    const TVyrItem &other = requireRow(costs, CostRow::OtherOverheads);
    const auto candidates = std::span(shared).subspan(1);
    const auto found = std::ranges::find_if(candidates, [&other](const TVyrItem *row) { return row->isWithin(other); });
    TVyrItem *const row = found != candidates.end() ? *found : candidates.empty() ? nullptr : candidates.front();
    shared[Costing::Unexplained] = resources[Costing::Unexplained].row = row;
}

void CostSources::addProducts(const TVyrItem &total)
{
    std::unordered_map<const TVyrItem *, std::size_t> places; // of resources and semi-products
    for (std::size_t i = Costing::FirstResource; i < resources.size(); ++i)
        places[resources[i].row] = i;

    const std::vector<TPlanProductItem *> rows = productsInOrderOfMaking(total);
    model.products.reserve(rows.size());
    for (TPlanProductItem *row : rows) {
        Product &bound = products.emplace_back(Product{row, row->mineralTax()});
        Costing::Product &product = model.products.emplace_back(describe(*row));
        if (product.semi)
            places[row] = products.size() - 1;
        const auto tax = bound.mineralTax ? std::ranges::find(shared, bound.mineralTax) : shared.end();
        if (tax != shared.end())
            product.mineralTax = std::size_t(tax - shared.begin());

        const auto placeOf = [&places](const Norm &norm) {
            return norm.isBlank() ? places.end() : places.find(&norm.resource());
        };
        const std::span<Norm *const> norms = row->filledNorms();
        bound.uses.reserve(norms.size());
        product.uses.reserve(norms.size());
        for (Norm *norm : norms) {
            if (const auto place = placeOf(*norm); place != places.end()) {
                bound.uses.push_back(norm);
                product.uses.push_back({useOf(*norm, *row, place->second)});
            }
        }
        for (Norm *norm : row->semiProductNorms()) {
            if (const auto place = placeOf(*norm); place != places.end()) {
                bound.semiUses.push_back(norm);
                product.semiUses.push_back({useOf(*norm, *row, place->second)});
            }
        }
    }
}

// Rows may have come or gone since they were found; the next evaluation corrects them.
void CostSources::giveFirstUnits(const TFamily &costs)
{
    const auto *family = dynamic_cast<const TCostPriceFamily *>(&costs);
    for (std::size_t i = 0; family && !family->firstUnits().empty() && i < products.size(); ++i) {
        const auto known = family->firstUnits().find(products[i].row->GetIdentNo());
        Costing::Product &product = model.products[i];
        if (known != family->firstUnits().end() && known->second.parts.shared.size() == product.stock.shared.size()
            && known->second.parts.direct.size() == product.stock.direct.size())
            product.lastUnit = known->second;
    }
}

void CostSources::read(PeriodRange periods)
{
    addUpConsumption(model, periods);
    readExpenses(periods);
}

void CostSources::readExpenses(PeriodRange periods)
{
    readResources(periods);
    readContributions(periods);
    readSharedExpenses(periods);
    for (std::size_t i = 0; i < products.size(); ++i) {
        if (model.products[i].mineralTax)
            readMineralTax(i, periods);
    }
}

// Products pay the price of an own material, not the rest of value that its last use takes out of an empty stock.
void CostSources::readResources(PeriodRange periods)
{
    for (std::size_t i = Costing::FirstResource; i < resources.size(); ++i) {
        const auto &row = static_cast<const TExpensesItem &>(*resources[i].row);
        const bool isOwn = row.HasEcoFlag(EcoFlag::OwnProduced);
        for (int period : periods)
            setAmount(i, period, isOwn ? row.GetNValue(period) * row.GetCValue(period) : row.GetSValue(period));
        if (periods.contains(1) && !resources[i].norms->inMoney())
            model.resources[i].openingPrice = realOf(static_cast<const TMaterialExpensesItem &>(row).openingPrice());
    }
}

void CostSources::setOwnPrices(std::size_t resource, int period, OwnPrices prices)
{
    setAmount(resource, period, roundedUse(model.consumed(resource, period)) * prices.used);
    if (period == 1)
        model.resources[resource].openingPrice = realOf(prices.opening);
}

// The price is the one at which the products take exactly what the resource has cost, with its customs and excise.
void CostSources::setAmount(std::size_t resource, int period, Fixed money)
{
    const double spent = model.spent(resource, period) = realOf(money), consumed = model.consumed(resource, period);
    model.price(resource, period) = resources[resource].norms->inMoney() ? 1 : consumed != 0 ? spent / consumed : 0;
}

// Those on wages by norms
void CostSources::readContributions(PeriodRange periods)
{
    for (int period : periods)
        model.expenses[std::size_t(period)].contributionRate =
            m_contributions ? fractionOf(*m_contributions, period) : 0;
    for (std::size_t i = Costing::FirstResource; i < resources.size(); ++i) {
        if (model.resources[i].kind != Costing::Resource::Kind::Wages)
            continue;
        for (int period : periods) {
            const double base = realOf(resources[i].row->GetData(period, CostCode::ContributionBase));
            const double wages = model.spent(i, period);
            model.contributionBase(i, period) = wages != 0 ? base / wages : 0;
            model.spent(Costing::Contributions, period) += base * model.expenses[std::size_t(period)].contributionRate;
        }
    }
}

// Contributions on wages by norms follow those; the rest of them is shared like the wages on which it is due.
void CostSources::readSharedExpenses(PeriodRange periods)
{
    for (std::size_t i = 1; i < shared.size(); ++i) {
        for (int period : periods) {
            const double byNorms = shared[i] == m_contributions ? model.spent(Costing::Contributions, period) : 0;
            model.expenses[std::size_t(period)].shared[i] = realOf(shared[i]->GetData(period, EcoCode::Sum)) - byNorms;
        }
    }
    for (const TVyrItem *row : selling) {
        for (int period : periods)
            model.expenses[std::size_t(period)].selling += realOf(row->GetData(period, EcoCode::Sum));
    }
}

// A product bears its tax alone.
void CostSources::readMineralTax(std::size_t index, PeriodRange periods)
{
    constexpr std::uint32_t kinds = ProductOption::Oil | ProductOption::Mineral | ProductOption::MineralTaxByQuantity;
    const Product &bound = products[index];
    const bool isTaxedByValue = (bound.row->GetOptions() & kinds) == ProductOption::Mineral;
    Costing::Product &product = model.products[index];
    product.plan.taxes.resize(model.expenses.size());
    for (int period : periods) {
        Costing::MineralTax &tax = product.plan.taxes[std::size_t(period)];
        tax.amount = std::exchange(model.expenses[std::size_t(period)].shared[*product.mineralTax], 0);
        if (isTaxedByValue && bound.row->GetSValue(period) == Fixed())
            tax.rateOnCost = fractionOf(*bound.mineralTax, period);
    }
}
