#pragma once

#include "model/economy/resources/Norm.h"
#include "model/economy/revenue/GainItem.h"

class TPeriodList;

// How products of fact variants, and services, come by their costs: each bears what its norms come to, the
// contributions on those wages, and a share of all that is entered as a whole.

// The costs of one period.
struct CostPool {
    Fixed materials = {}, wages = {}, otherVariable = {}, contributions = {}; // by norms
    Fixed sharedDirect = {}, overheads = {}; // as a whole

    Fixed byNorms() const { return materials + wages + otherVariable + contributions; }
    std::optional<Fixed> sharingBase(int method) const; // of the methods that go by costs
};
enum class CostView {
    Spent, // in the period
    Reported, // the part that lies in the period's sales
};
CostPool costPool(const VariantContext &variant, int period, CostView view);

// What the norms of one product come to in one period.
struct NormCosts {
    double all = 0, materials = 0, wages = 0;

    double contributions(const CostPool &pool) const;
    std::optional<double> share(int method, const CostPool &pool) const; // by the methods that go by costs
};

// Without a base to share them by, no product would bear the costs that are entered as a whole. While nothing is made
// yet, every method may still find one.
bool canShareCostsBy(const VariantContext &variant, int method);
void checkCostSharing(TFamily &costs); // of facts and services
void reportUnsharedCosts(TFamily &costs, const TPeriodList &periods); // takes back what it has reported before

// Indexed by period. `code` is a NormValue.
std::vector<NormCosts> normCostsOf(const TGainItem &product, PeriodRange periods, int code);

double fractionOf(double part, Fixed whole); // 0 of nothing
inline Fixed toFixed(double money) { return Fixed::whole(1).times(money); }

// How much of one cost, or of a group of costs, lies in the output of a product or a group of products.
Fixed GetResourceCost(const TGainItem &product, const TVyrItem &resource, int period);
