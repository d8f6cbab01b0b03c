#include "CostRun.h"

#include "ExpenseResults.h"
#include "NormResults.h"

#include "model/economy/expenses/SharedCosts.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/families/Family.h"
#include "model/plan/materials/OwnMaterialItems.h"
#include "model/plan/products/ProductGroups.h"
#include "model/plan/taxes/MineralTaxItems.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr double ToleratedMoney = 1;
constexpr int MostTurns = 30;

void forgetWipProblems(TFamily &family)
{
    for (TErrorList *list : {&family.errors, &family.warnings}) {
        list->DeleteAll({Problem::WipConsumptionNegative, Problem::WipStockNegative, Problem::WipResourcesAboveOpening,
            Problem::WipPercentAgainstConsumption, Problem::OtherWipCostsUnassigned});
    }
}

// They stand with the resource's family, under the idents of the product and the resource.
void fileFlowProblems(const Norm &norm, const FlowProblems &found)
{
    TFamily &family = *norm.resource().GetFamily();
    const TDateManager &calendar = family.variant()->periods();
    const QString resource = norm.resource().GetName(), product = norm.product().GetName();
    const auto file = [&](TErrorList &list, const TPeriodList &periods, ProblemWith<QString, QString, QString> problem,
                          const QString &first, const QString &second) {
        if (periods.isEmpty())
            return;
        const QString when = periods.DoErrorDateText(calendar, MonthCase::Nominative);
        const bool spoilsAll = problem.number == Problem::WipPercentAgainstConsumption.number; // the whole plan
        list.Add({.MessageID = problem.number,
            .DateIndex = spoilsAll ? 0 : periods.first(),
            .GroupNo = norm.product().GetIdentNo(),
            .IdentNo = norm.resource().GetIdentNo(),
            .Text = problemText(problem, first, second, when),
            .LastDateIndex = periods.last()});
    };
    file(family.errors, found.consumptionNegative, Problem::WipConsumptionNegative, resource, product);
    file(family.errors, found.overdrawn, Problem::WipStockNegative, resource, product);
    file(family.errors, found.finishedDespiteAll, Problem::WipPercentAgainstConsumption, product, resource);
    file(family.warnings, found.openingDisagrees, Problem::WipPercentAgainstConsumption, product, resource);
}

template<class Visit>
void forNormsInProgress(const CostSources::Product &bound, const Costing::Product &product, Visit visit)
{
    for (std::size_t i = 0; i < bound.uses.size() && product.plansWip; ++i) {
        if (product.uses[i].passesWip)
            visit(*bound.uses[i], product.uses[i]);
    }
    for (std::size_t i = 0; i < bound.semiUses.size() && product.plansWip; ++i)
        visit(*bound.semiUses[i], product.semiUses[i]);
}

// Norms that still pass through work in progress get new values for all periods.
void forgetProgress(const TPlanProductItem &product)
{
    for (const auto listed : {product.filledNorms(), product.semiProductNorms()}) {
        for (Norm *norm : listed) {
            if (product.HasWIP() && norm->HasWIP() && !norm->isBlank() && !norm->resource().IsDeleted())
                continue;
            norm->inProgressQuantity.clear();
            norm->inProgressMoney.clear();
        }
    }
}

bool isSame(const Costing::Amounts &a, const Costing::Amounts &b)
{
    constexpr double Rounding = 1e-6;
    return a.size() == b.size() && std::abs(a - b).sum() < Rounding;
}

bool isSame(const Costing::UnitCost &a, const Costing::UnitCost &b)
{
    return isSame(a.parts.shared, b.parts.shared) && isSame(a.parts.direct, b.parts.direct);
}

// A price nears its end in steps, each the same part of the one before. So two of them tell how far the rest will lead.
Fixed restOfSteps(Fixed before, Fixed step)
{
    const double part = before != Fixed() ? realOf(step) / realOf(before) : 0;
    return part > 0 && part < 1 ? roundedMoney(realOf(step) * part / (1 - part)) : Fixed();
}

TPeriodList periodsWithoutBase(const Costing::Model &model)
{
    TPeriodList periods;
    for (int period : PeriodRange{1, int(model.expenses.size()) - 1}) {
        if (lacksSharingBase(model, period))
            periods.Add(period);
    }
    return periods;
}

PeriodRange plannedOf(PeriodRange periods) { return {std::max(periods.from, 1), periods.to}; }

} // namespace

CostRun::CostRun(TFamily &costs) :
    m_costs(costs),
    m_products(dynamic_cast<TCustomProductItem &>(requireRow(costs, RevenueRow::Total))),
    m_sources(costs)
{
    forgetWipProblems(costs);
    forgetWipProblems(*m_products.GetFamily());
    for (std::size_t product = 0; product < m_sources.products.size(); ++product) {
        TPlanProductItem &row = *m_sources.products[product].row;
        m_sources.model.products[product].values = row.renewCostValues();
        forgetProgress(row);
        auto *material = dynamic_cast<TOwnMaterialItem *>(row.ownMaterial());
        if (!material)
            continue;
        const auto resource = std::ranges::find(m_sources.resources, material, &CostSources::Resource::row);
        if (resource != m_sources.resources.end())
            m_ownMaterials.push_back({material, product, std::size_t(resource - m_sources.resources.begin())});
    }
    m_changedSpending = !m_ownMaterials.empty();
    for (std::size_t i = Costing::FirstResource; i < m_sources.resources.size(); ++i)
        m_sources.resources[i].norms->setKnownUse(m_sources.model.consumed.line(i));
}

CostRun::~CostRun()
{
    for (std::size_t i = Costing::FirstResource; i < m_sources.resources.size(); ++i)
        m_sources.resources[i].norms->setKnownUse({});
}

void CostRun::workOutConsumption(PeriodRange periods)
{
    periods = plannedOf(periods);
    for (std::size_t product = 0; product < m_sources.products.size(); ++product) {
        if (m_sources.products[product].row->hasWipByPercent())
            workBack(product, periods);
    }
    addUpConsumption(m_sources.model, periods);
    for (const CostSources::Product &product : m_sources.products) {
        TPlanProductItem &semi = *product.row;
        if (!semi.IsSemiProduct())
            continue;
        for (int period : periods)
            semi.SetData(period, ProductCode::UsedAsSemi, semi.consumers()->total(period, NormValue::UsedQuantity));
        semi.RecalcRests(periods);
    }
}

// The percentage and the norm tell what must be consumed.
void CostRun::workBack(std::size_t index, PeriodRange periods)
{
    const TPlanProductItem &row = *m_sources.products[index].row;
    const Costing::Product &product = m_sources.model.products[index];
    forNormsInProgress(m_sources.products[index], product, [&](Norm &norm, const Costing::Use &use) {
        if (norm.result() != Norm::Result::Consumption)
            return;
        double held = use.flow.closing;
        for (int period : periods) {
            if (period == 1 && product.openingWip > 0) { // what is in progress then is known once period 1 is costed
                norm.workedOut.set(1, firstConsumption(norm, row), row.lastPeriod());
                continue;
            }
            const auto at = std::size_t(period);
            const Costing::WipRule rule{
                .percent = realOf(product.plan.wipPercent[at]), .produces = product.plan.made[at] > Fixed()};
            const Costing::WipFlow flow = flowThroughWip(rule, held, norm.consumed[period], norm.forOutput(period));
            norm.workedOut.set(period, flow.consumed, row.lastPeriod());
            held = flow.closing;
        }
    });
}

void CostRun::costPeriods(PeriodRange periods)
{
    periods = plannedOf(periods);
    if (m_ownMaterials.empty()) {
        m_sources.readExpenses(periods);
        Costing::costPeriods(m_sources.model, periods, this);
    } else {
        for (int period : periods)
            costWithOwnMaterials(period);
    }
    for (int period : periods) {
        const Costing::Expenses &expenses = m_sources.model.expenses[std::size_t(period)];
        m_products.SetData(period, ProductCode::SharingBase, roundedMoney(expenses.sharingBase));
    }
}

// With no output yet, or none left, the nearest price that is known, as for bought materials.
Fixed CostRun::receivedPrice(const OwnMaterial &own, int period) const
{
    const Costing::Product &product = m_sources.model.products[own.product];
    const auto at = std::size_t(period);
    const bool isThere = product.plan.stock[at - 1] > Fixed() || product.plan.made[at] > Fixed();
    if (isThere || product.plan.toMaterials[at] > Fixed())
        return roundedMoney(std::max(product.cost.unit, 0.0));
    const Fixed opening = product.hasBeenThere ? Fixed() : own.row->GetRestPriceValue(0);
    return opening != Fixed() || !product.lastUnit ? opening : roundedMoney(product.lastUnit->full);
}

std::vector<OwnPrices> CostRun::ownPrices(int period) const
{
    std::vector<OwnPrices> prices;
    for (const OwnMaterial &own : m_ownMaterials) {
        const Fixed quantity = roundedUse(m_sources.model.consumed(own.resource, period));
        const Fixed received = receivedPrice(own, period), used = own.row->priceOfUse(period, quantity, received);
        prices.push_back({used, period == 1 ? own.row->openingPrice(used, received) : Fixed()});
    }
    return prices;
}

// What is used of the period's own output is priced by the cost that it helps to make: the period is repeated until
// the prices stand, else the stock would keep the difference. The first turn takes those of the period before.
void CostRun::costWithOwnMaterials(int period)
{
    Costing::Model &model = m_sources.model;
    m_sources.readExpenses({period, period});
    for (const OwnMaterial &own : m_ownMaterials) // the first output tells what was used, or opened with, before
        model.products[own.product].isMissedBefore |= period > 1 && !model.products[own.product].hasBeenThere;
    m_productsBefore = model.products;

    std::vector<OwnPrices> paid;
    std::vector<Fixed> steps(m_ownMaterials.size());
    for (int turn = 0; turn < MostTurns; ++turn) {
        std::vector<OwnPrices> prices = ownPrices(period);
        if (prices == paid)
            break;
        for (std::size_t i = 0; turn > 0 && i < prices.size(); ++i) {
            const Fixed step = prices[i].used - paid[i].used;
            if (turn % 3 == 0) // every third turn leaps ahead, since it takes two plain ones to know the steps
                prices[i].used += restOfSteps(steps[i], step);
            steps[i] = step;
        }
        paid = prices;
        if (turn > 0)
            model.products = m_productsBefore;
        for (std::size_t i = 0; i < paid.size(); ++i)
            m_sources.setOwnPrices(m_ownMaterials[i].resource, period, paid[i]);
        Costing::costPeriods(model, {period, period});
    }
    for (std::size_t i = 0; i < paid.size(); ++i) {
        TOwnMaterialItem &row = *m_ownMaterials[i].row;
        row.SetData(period, Material::UsedPrice, paid[i].used);
        row.SetData(period, Material::ReceivedPrice, receivedPrice(m_ownMaterials[i], period));
        row.evaluate({period, period});
        const std::size_t resource = m_ownMaterials[i].resource;
        // Who empties its stock has taken the rest of the value.
        model.sold.direct(resource, period) += realOf(row.GetSValue(period)) - model.spent(resource, period);
    }
    for (std::size_t product = 0; product < model.products.size(); ++product)
        costed(product);
}

void CostRun::storeOpening(std::size_t index)
{
    const Costing::Product &product = m_sources.model.products[index];
    TPlanProductItem &row = *m_sources.products[index].row;
    const double unit = product.openingUnitCost();
    if (product.semi)
        row.consumers()->valueAt(0, roundedMoney(unit > 0 ? unit : product.cost.unit));
    if (product.openingExcess > ToleratedMoney)
        row.AddError(0, Problem::WipResourcesAboveOpening, row.GetName());
    if (product.unassignedWip > ToleratedMoney)
        row.AddWarning(0, Problem::OtherWipCostsUnassigned, row.GetName());
    forNormsInProgress(m_sources.products[index], product, [&row](Norm &norm, const Costing::Use &use) {
        norm.inProgressQuantity.set(0, norm.list().inMoney() ? 0 : use.flow.opening, row.lastPeriod());
        norm.inProgressMoney.set(0, use.openingValue, row.lastPeriod());
    });
}

void CostRun::costed(std::size_t index)
{
    const CostSources::Product &bound = m_sources.products[index];
    const Costing::Product &product = m_sources.model.products[index];
    const int period = product.period.number;
    if (period == 1)
        storeOpening(index);
    forNormsInProgress(bound, product, [&](Norm &norm, const Costing::Use &use) {
        if (norm.result() == Norm::Result::Norm)
            storeNorm(norm, use, product);
        storeFlow(norm, use, period);
    });
    const bool isTaxedOnCost = product.period.tax.rateOnCost.has_value();
    if (auto *tax = dynamic_cast<TMineralTaxItem *>(bound.mineralTax)) {
        tax->followCost(period, isTaxedOnCost ? roundedMoney(product.taxBase) : Fixed(),
            isTaxedOnCost ? roundedMoney(product.period.tax.amount) : Fixed());
    }
    m_changedSpending |= isTaxedOnCost;
}

void CostRun::storeNorm(Norm &norm, const Costing::Use &use, const Costing::Product &product) const
{
    const int period = product.period.number;
    const Costing::WipRule rule = product.wipRule(use);
    const bool follows = use.perUnit ? rule.worksOutNorm() : rule.normFollows();
    const double value = !follows ? norm.norm[period]
        : use.perUnit             ? use.flow.finished / product.period.made
                                  : use.flow.finished;
    norm.workedOut.set(period, value, m_products.lastPeriod());
}

void CostRun::storeFlow(Norm &norm, const Costing::Use &use, int period)
{
    const int last = m_products.lastPeriod();
    norm.passed.set(period, use.passed, last);
    norm.inProgressQuantity.set(period, norm.list().inMoney() ? 0 : use.flow.closing, last);
    norm.inProgressMoney.set(period, use.held, last);
    noteFlowProblems(norm, use.flow, period);
}

void CostRun::noteFlowProblems(const Norm &norm, const Costing::WipFlow &flow, int period)
{
    const auto note = [&](bool applies, TPeriodList FlowProblems::*kind) {
        if (applies)
            (m_flowProblems[&norm].*kind).Add(period);
    };
    note(flow.consumptionNegative, &FlowProblems::consumptionNegative);
    note(flow.overdrawn, &FlowProblems::overdrawn);
    note(flow.finishedDespiteAll, &FlowProblems::finishedDespiteAll);
    note(flow.openingDisagrees, &FlowProblems::openingDisagrees);
}

bool CostRun::findsFirstUnits(TCostPriceFamily::UnitCosts &given) const
{
    bool areOthers = false;
    for (std::size_t i = 0; i < m_sources.products.size(); ++i) {
        const Costing::Product &product = m_sources.model.products[i];
        if (!product.firstUnit)
            continue;
        Costing::UnitCost &unit = given[m_sources.products[i].row->GetIdentNo()];
        areOthers |= !isSame(unit, *product.firstUnit);
        unit = *product.firstUnit;
    }
    return areOthers;
}

void CostRun::storeSemiProduct(TPlanProductItem &semi, int period)
{
    NormList &consumers = *semi.consumers();
    if (period > 0)
        consumers.valueAt(period, semi.GetData(period, ProductCode::SemiCost));
    semi.SetData(period, ProductCode::SemiInOutput, consumers.total(period, NormValue::FinishedQuantity));
    semi.SetData(period, ProductCode::SemiInProgress, consumers.total(period, NormValue::InProgressQuantity));
}

void CostRun::finish()
{
    for (const auto &[norm, problems] : m_flowProblems)
        fileFlowProblems(*norm, problems);
    for (const CostSources::Product &product : m_sources.products) {
        product.row->storeCostValues();
        for (int period : PeriodRange{0, product.row->IsSemiProduct() ? m_products.lastPeriod() : -1})
            storeSemiProduct(*product.row, period);
    }
    reportUnsharedCosts(m_costs, periodsWithoutBase(m_sources.model));
    sumCostPrice(m_products);
    storeExpenseResults(m_sources, m_costs);
}
