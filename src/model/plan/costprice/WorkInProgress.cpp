#include "WorkInProgress.h"

#include <algorithm>
#include <cmath>

namespace Costing {
namespace {

constexpr double AllStays = 100; // per cent
constexpr double SmallestAmount = 0.0001; // anything less is an error of rounding
constexpr double RoundingOfNorms = 1e-10; // the share of an amount that their last digits may make

double leavingShare(const WipRule &rule) { return 1 - std::clamp(*rule.percent, 0.0, AllStays) / AllStays; }

// The norm and the percentage fix all that must be in progress.
bool followsFromNorm(const WipRule &rule) { return rule.percent && !rule.outputFollows && !rule.keepsAll(); }

WipFlow closeWip(const WipRule &rule, WipFlow flow)
{
    const double available = flow.opening + flow.consumed;
    if (rule.worksOutNorm()) {
        flow.finished = available * leavingShare(rule);
    } else if (rule.keepsAll() && flow.finished != 0) {
        flow.finishedDespiteAll = true;
        flow.finished = 0;
    } else if (rule.normFollows()) { // an older entry counts for a pause, but nobody can lower it
        flow.finished = std::min(flow.finished, std::max(available, 0.0));
    }
    flow.overdrawn = available - flow.finished < -SmallestAmount;
    flow.closing = std::max(available - flow.finished, 0.0);
    return flow;
}

} // namespace

WipFlow flowThroughWip(const WipRule &rule, double opening, double consumed, double finished)
{
    WipFlow flow{.opening = opening, .consumed = consumed, .finished = finished};
    const bool isIdle = !rule.produces && finished == 0;
    if (followsFromNorm(rule) && !(isIdle && consumed > 0)) {
        const double needed = finished / leavingShare(rule) - opening;
        const bool rests = *rule.percent == 0 && isIdle; // it keeps what it has
        flow.consumptionNegative = needed < -SmallestAmount && !rests;
        flow.consumed = needed > opening * RoundingOfNorms ? needed : 0;
    }
    return closeWip(rule, flow);
}

WipFlow firstFlowThroughWip(const WipRule &rule, double opening, double consumed, double finished)
{
    WipFlow flow{.opening = opening, .consumed = consumed, .finished = finished};
    flow.openingDisagrees =
        followsFromNorm(rule) && std::abs((opening + consumed) * leavingShare(rule) - finished) > SmallestAmount;
    return closeWip(rule, flow);
}

std::optional<double> openingByPercent(const WipRule &rule, double consumed, double finished)
{
    if (!followsFromNorm(rule))
        return std::nullopt;
    return std::max(finished / leavingShare(rule) - consumed, 0.0);
}

WipSplit splitWip(double opening, double added, double passedOn)
{
    added = std::max(added, 0.0);
    if (passedOn <= 0)
        return {.addedLeft = added};
    if (opening > passedOn)
        return {.ofOpening = passedOn / opening, .addedLeft = added};
    return {1, passedOn - opening, std::max(opening + added - passedOn, 0.0)};
}

} // namespace Costing
