#pragma once

#include <optional>

// How one resource passes through the work in progress of one product. All quantities are in the resource's measure,
// which may be money.
namespace Costing {

struct WipRule {
    std::optional<double> percent = {}; // of the opening balance and the consumption that stays; none: both are entered
    bool outputFollows = false; // with a percentage: the consumption is entered instead of the norm
    bool produces = true; // the product has output in the period

    bool keepsAll() const { return percent >= 100; } // then both are entered too
    bool normFollows() const { return percent && outputFollows && !keepsAll(); }
    bool worksOutNorm() const { return normFollows() && produces; }
};

struct WipFlow {
    double opening = 0, consumed = 0, finished = 0, closing = 0;

    bool consumptionNegative = false; // the percentage asks for less than is in progress already
    bool overdrawn = false; // more was finished than there is
    bool finishedDespiteAll = false; // the norm passes something on although 100 % stays
    bool openingDisagrees = false; // the opening balance does not fit the percentage
};

// One period: `consumed` is as entered and `finished` by the norm; under a percentage one follows from the other.
// Without output it has nothing to go by: then what was entered as consumed stays in progress.
WipFlow flowThroughWip(const WipRule &rule, double opening, double consumed, double finished);

// The first period of a plan that starts with work in progress. Its consumption is always the entered one.
WipFlow firstFlowThroughWip(const WipRule &rule, double opening, double consumed, double finished);

// The opening balance that makes the percentage of that period come true; none where it does not tell.
std::optional<double> openingByPercent(const WipRule &rule, double consumed, double finished);

// First in, first out: the opening balance leaves at its own value before anything of the period does.
struct WipSplit {
    double ofOpening = 0; // the share of the opening balance that is passed on
    double addedPassed = 0, addedLeft = 0; // quantities of the period's consumption

    template<class Value> Value passed(const Value &opening, const Value &price) const
    {
        return opening * ofOpening + price * addedPassed;
    }
    template<class Value> Value left(const Value &opening, const Value &price) const
    {
        return opening * (1 - ofOpening) + price * addedLeft;
    }
};
WipSplit splitWip(double opening, double added, double passedOn);

} // namespace Costing
