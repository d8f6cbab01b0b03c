#include "SharedCosts.h"

#include "model/economy/ChildSums.h"
#include "model/economy/PeriodText.h"
#include "model/economy/resources/NormList.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/problems/ProblemTable.h"

namespace {

Fixed CostPool::*placeInPool(ItemId directCost)
{
    if (directCost == CostRow::Materials.id())
        return &CostPool::materials;
    if (directCost == CostRow::DirectWages.id())
        return &CostPool::wages;
    return directCost == CostRow::DirectContributions.id() ? &CostPool::contributions : &CostPool::otherVariable;
}

// A service is made as it is sold, and may have a sum without a quantity.
bool isMade(const TVyrItem &product, int period)
{
    if (!hasRowsBelow(product)) {
        const bool isService = product.variant()->GetEntType() == Activity::Services;
        return product.GetData(period, ProductCode::Produced) > Fixed()
            || (isService && product.GetData(period, EcoCode::Sum) != Fixed());
    }
    bool isAny = false;
    forRowsBelow(product, [&](const TVyrItem &part) { isAny |= isMade(part, period); });
    return isAny;
}

} // namespace

CostPool costPool(const VariantContext &variant, int period, CostView view)
{
    const bool isSpent = view == CostView::Spent;
    CostPool pool;
    if (const TVyrItem *direct = variant.findRow(CostRow::Direct)) {
        forRowsBelow(*direct, [&](const TVyrItem &row) {
            pool.*placeInPool(row.id()) +=
                row.GetData(period, isSpent ? EcoCode::SpentByNorms : EcoCode::ReportedByNorms);
            pool.sharedDirect += row.GetData(period, isSpent ? EcoCode::SpentAsWhole : EcoCode::ReportedAsWhole);
        });
    }
    if (const TVyrItem *overheads = variant.findRow(CostRow::Overheads))
        pool.overheads = overheads->GetData(period, isSpent ? EcoCode::Sum : EcoCode::ReportedSum);
    return pool;
}

double fractionOf(double part, Fixed whole) { return whole == Fixed() ? 0 : part / double(whole.toReal()); }

double NormCosts::contributions(const CostPool &pool) const
{
    return fractionOf(wages, pool.wages) * double(pool.contributions.toReal());
}

std::optional<Fixed> CostPool::sharingBase(int method) const
{
    switch (method) {
    case CostSharing::Materials: return materials;
    case CostSharing::Wages: return wages;
    case CostSharing::DirectCosts: return materials + wages + otherVariable;
    default: return std::nullopt;
    }
}

std::optional<double> NormCosts::share(int method, const CostPool &pool) const
{
    const std::optional<Fixed> base = pool.sharingBase(method);
    if (!base)
        return std::nullopt;
    return fractionOf(method == CostSharing::Materials ? materials : method == CostSharing::Wages ? wages : all, *base);
}

bool canShareCostsBy(const VariantContext &variant, int method)
{
    const TVyrItem &revenue = *variant.GainTotalItem();
    if (!CostPool().sharingBase(method))
        return method != CostSharing::Output || revenue.HasCommonUnit();
    bool hasOutput = false;
    for (int period : PeriodRange{1, revenue.lastPeriod()}) {
        if (*costPool(variant, period, CostView::Spent).sharingBase(method) > Fixed())
            return true;
        hasOutput |= isMade(revenue, period);
    }
    return !hasOutput;
}

void checkCostSharing(TFamily &costs)
{
    const VariantContext &variant = *costs.variant();
    const int method = variant.GetCostSharing();
    const bool goesByCosts = CostPool().sharingBase(method).has_value();
    TPeriodList gaps;
    for (int period : PeriodRange{1, goesByCosts ? variant.periods().lastIndex() : 0}) {
        const CostPool pool = costPool(variant, period, CostView::Spent);
        if (pool.sharedDirect + pool.overheads > Fixed() && *pool.sharingBase(method) <= Fixed()
            && isMade(*variant.GainTotalItem(), period))
            gaps.Add(period);
    }
    reportUnsharedCosts(costs, gaps);
}

void reportUnsharedCosts(TFamily &costs, const TPeriodList &periods)
{
    costs.errors.DeleteAll({Problem::NothingToShareCostsBy});
    const VariantContext &variant = *costs.variant();
    const QString made =
        variant.GetEntType() == Activity::Services ? QStringLiteral("услуг") : QStringLiteral("продукции");
    if (!periods.isEmpty())
        costs.AddError(periods.first(), Problem::NothingToShareCostsBy, made,
            periods.DoErrorDateText(variant.periods(), MonthCase::Nominative));
}

std::vector<NormCosts> normCostsOf(const TGainItem &product, PeriodRange periods, int code)
{
    const TVyrItem *materials = product.variant()->findRow(CostRow::Materials);
    std::vector<NormCosts> costs(std::size_t(product.lastPeriod() + 1));
    for (const Norm *norm : product.norms()) {
        const TVyrItem &resource = norm->resource();
        if (norm->isBlank() || resource.IsDeleted())
            continue;
        const bool isMaterial = materials && resource.isWithin(*materials),
                   isWage = resource.HasEcoFlag(EcoFlag::Staff);
        for (int period : periods) {
            const double money = norm->GetValue(period, code);
            NormCosts &sum = costs[std::size_t(period)];
            sum.all += money;
            sum.materials += isMaterial ? money : 0;
            sum.wages += isWage ? money : 0;
        }
    }
    return costs;
}

Fixed GetResourceCost(const TGainItem &product, const TVyrItem &resource, int period)
{
    if (period < 1 || period > product.lastPeriod() || resource.HasEcoFlag(EcoFlag::Delivery))
        return {};
    if (product.sumsRows()) {
        return sumBelow(product, [&](const TVyrItem &row) {
            const auto *part = dynamic_cast<const TGainItem *>(&row);
            return part ? GetResourceCost(*part, resource, period) : Fixed();
        });
    }
    if (hasRowsBelow(resource) && resource.GetGroupNo() != RowGroup::Overheads)
        return sumBelow(resource, [&](const TVyrItem &part) { return GetResourceCost(product, part, period); });
    if (resource.GetGroupNo() == RowGroup::Overheads || !resource.goesByNorms()) {
        const ValueColumn *share = product.columnOf(ProductCode::IndirectShare);
        return share ? resource.GetData(period, EcoCode::Spent).times(product.realValue(period, share->column))
                     : Fixed();
    }
    if (resource.id() == CostRow::DirectContributions.id())
        return product.GetData(period, ProductCode::WageContributions);
    const auto norm = std::ranges::find(product.norms(), &resource, [](const Norm *one) { return &one->resource(); });
    return norm == product.norms().end() ? Fixed() : toFixed((*norm)->finishedMoney(period));
}
