#include "CostSources.h"

#include "model/economy/ChildSums.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/objects/Family.h"

#include <unordered_map>

namespace {

const NormList *normsOfExpense(TVyrItem &expense)
{
    auto *row = dynamic_cast<TExpensesItem *>(&expense);
    return row && row->goesByNorms() ? row->MasterList() : nullptr;
}

double fractionOf(const TVyrItem &tax, int period)
{
    return realOf(tax.GetData(period, EcoCode::Price)) / realOf(TCustomEcoItem::RateUnit);
}

// Without an opening stock the first price at which it is used stands in.
double openingPriceOf(const TVyrItem &material, Fixed firstPrice)
{
    const Fixed opening = material.GetData(0, Material::StockPrice);
    return realOf(opening != Fixed() ? opening : firstPrice);
}

Costing::Use useOf(const Norm &norm, std::size_t source)
{
    const bool passesWip = norm.HasWIP();
    return {.source = source,
        .passesWip = passesWip,
        .outputFollows = passesWip && norm.resource().HasEcoFlag(EcoFlag::EntersWorkInProgress),
        .enteredOpening = norm.openingInProgress};
}

Costing::Product describe(const TPlanProductItem &row)
{
    return {.semi = row.IsSemiProduct(),
        .plansWip = row.HasWIP(),
        .valuation = row.GetWIPMethod(),
        .openingQuantity = realOf(row.GetQValue(0)),
        .openingValue = realOf(row.openingStockValue()),
        .openingWip = realOf(row.GetData(0, ProductCode::InProgress))};
}

} // namespace

CostSources::CostSources(const TFamily &costs) :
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
    model.shared.resize(shared.size());
    addProducts(requireRow(costs, RevenueRow::Total));
    layOut(model);
}

void CostSources::addExpenses(const TVyrItem &group)
{
    forRowsBelow(group, [this](TVyrItem &row) {
        if (hasRowsBelow(row))
            addExpenses(row);
        else if (row.HasEcoFlag(EcoFlag::Delivery))
            selling.push_back(&row);
        else if (const NormList *norms = normsOfExpense(row))
            addResource(row, *norms);
        else
            shared.push_back(&row);
    });
}

void CostSources::addResource(TVyrItem &row, const NormList &norms)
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
        places[row] = products.size() - 1;
        if (const auto tax = std::ranges::find(shared, bound.mineralTax); bound.mineralTax && tax != shared.end())
            product.mineralTax = std::size_t(tax - shared.begin());

        const auto placeOf = [&places](const Norm &norm) {
            return norm.isBlank() ? places.end() : places.find(&norm.resource());
        };
        for (Norm *norm : row->norms()) {
            if (const auto place = placeOf(*norm); place != places.end()) {
                bound.uses.push_back(norm);
                product.uses.push_back(
                    {useOf(*norm, place->second), norm->list().entry() == Entry::Unit ? norm->norm[1] : 0});
            }
        }
        for (Norm *norm : row->semiProductNorms()) {
            if (const auto place = placeOf(*norm); place != places.end()) {
                bound.semiUses.push_back(norm);
                product.semiUses.push_back({useOf(*norm, place->second)});
            }
        }
    }
}

// A period reads one value of each norm; side by side they are read faster.
void CostSources::copyNorms()
{
    std::vector<const Norm *> norms;
    for (Product &product : products) {
        product.firstNorm = norms.size();
        norms.insert(norms.end(), product.uses.begin(), product.uses.end());
        norms.insert(norms.end(), product.semiUses.begin(), product.semiUses.end());
    }
    const int last = products.empty() ? 0 : products.front().row->lastPeriod();
    m_forOutput.assign(std::size_t(last) + 1, std::vector<double>(norms.size()));
    for (std::size_t i = 0; i < norms.size(); ++i) {
        for (int period : PeriodRange{1, last})
            m_forOutput[std::size_t(period)][i] = norms[i]->forOutput(period);
    }
}

void CostSources::read(int period)
{
    model.isFirst = period == 1;
    if (model.isFirst)
        copyNorms();
    for (Resource &resource : resources)
        resource.consumed = 0;
    readExpenses(period);
    for (std::size_t i = 0; i < products.size(); ++i)
        readProduct(i, period);
    for (std::size_t i = Costing::FirstResource; i < resources.size(); ++i) {
        const TVyrItem &row = *resources[i].row;
        setAmount(i, row.GetData(period, EcoCode::Sum));
        if (period == 1 && !resources[i].norms->inMoney())
            model.resources[i].openingPrice = openingPriceOf(row, row.GetData(1, Material::UsedPrice));
    }
}

void CostSources::setOwnPrice(std::size_t resource, Fixed price)
{
    setAmount(resource, roundedMoney(resources[resource].consumed) * price);
    if (model.isFirst)
        model.resources[resource].openingPrice = openingPriceOf(*resources[resource].row, price);
}

// The price is the one at which the products take exactly what the resource has cost, with its customs and excise.
void CostSources::setAmount(std::size_t resource, Fixed money)
{
    const Resource &source = resources[resource];
    Costing::Resource &target = model.resources[resource];
    target.amount = realOf(money);
    if (!source.norms->inMoney())
        target.price = source.consumed != 0 ? target.amount / source.consumed : 0;
}

// Contributions on wages by norms follow those; the rest of them is shared like the wages on which it is due.
void CostSources::readExpenses(int period)
{
    model.contributionRate = m_contributions ? fractionOf(*m_contributions, period) : 0;
    double contributions = 0;
    for (std::size_t i = Costing::FirstResource; i < resources.size(); ++i) {
        if (model.resources[i].kind != Costing::Resource::Kind::Wages)
            continue;
        const double base = realOf(resources[i].row->GetData(period, CostCode::ContributionBase));
        const double wages = realOf(resources[i].row->GetData(period, EcoCode::Sum));
        model.resources[i].contributionBase = wages != 0 ? base / wages : 0;
        contributions += base * model.contributionRate;
    }
    model.resources[Costing::Contributions].amount = contributions;

    for (std::size_t i = 1; i < shared.size(); ++i) {
        const TVyrItem &row = *shared[i];
        model.shared[i] = realOf(row.GetData(period, EcoCode::Sum)) - (&row == m_contributions ? contributions : 0);
    }
    model.sellingCosts = 0;
    for (const TVyrItem *row : selling)
        model.sellingCosts += realOf(row->GetData(period, EcoCode::Sum));
}

void CostSources::readProduct(std::size_t index, int period)
{
    const Product &bound = products[index];
    const TPlanProductItem &row = *bound.row;
    Costing::Product &product = model.products[index];
    const auto column = [&row](int at, int number) { return realOf(row.value(at, number)); };
    Costing::Product::Period &now = product.period = {.stockBefore = column(period - 1, ProductColumn::Stock),
        .made = column(period, ProductColumn::Produced),
        .sold = column(period, EcoColumn::Quantity),
        .revenue = column(period, EcoColumn::Sum),
        .price = column(period, EcoColumn::Price)};
    if (row.GetProductKind() == ProductUse::Material)
        now.toMaterials = realOf(row.GetData(period, ProductCode::ToMaterials));
    if (product.plansWip && row.hasWipByPercent())
        now.wipPercent = realOf(row.GetData(period, ProductCode::WipPercent));
    if (product.mineralTax) { // it bears its tax alone
        now.tax = std::exchange(model.shared[*product.mineralTax], 0);
        constexpr std::uint32_t kinds =
            ProductOption::Oil | ProductOption::Mineral | ProductOption::MineralTaxByQuantity;
        if ((row.GetOptions() & kinds) == ProductOption::Mineral && now.revenue == 0)
            now.taxOnCost = fractionOf(*bound.mineralTax, period);
    }
    readNorms(bound, product, period);
}

void CostSources::readNorms(const Product &bound, Costing::Product &product, int period)
{
    const double *forOutput = m_forOutput[std::size_t(period)].data() + bound.firstNorm;
    const auto readNorm = [&](Costing::Use &use, const Norm *norm) {
        use.byNorm = *forOutput++;
        use.consumed = use.passesWip ? norm->consumed[period] : use.byNorm;
    };
    for (std::size_t i = 0; i < bound.uses.size(); ++i) {
        readNorm(product.uses[i], bound.uses[i]);
        resources[product.uses[i].source].consumed += product.uses[i].consumed;
    }
    for (std::size_t i = 0; i < bound.semiUses.size(); ++i)
        readNorm(product.semiUses[i], bound.semiUses[i]);
}
