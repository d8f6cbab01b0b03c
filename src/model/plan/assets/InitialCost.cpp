#include "InitialCost.h"

Fixed ConstructionInterest::shareOf(Fixed unfinishedOfOne, int period) const
{
    const auto at = std::size_t(period);
    if (at >= interest.size() || unfinishedOfOne <= Fixed())
        return {};
    return Fixed::muldiv(interest[at], unfinishedOfOne, unfinished[at]);
}

std::vector<Fixed> unfinishedInvestments(std::span<const InvestmentCosts> costs, int commissioned)
{
    std::vector<Fixed> unfinished(costs.size());
    for (std::size_t period = 1; period < costs.size() && int(period) != commissioned; ++period)
        unfinished[period] = unfinished[period - 1] + costs[period].invested;
    return unfinished;
}

Fixed vatBaseOf(std::span<const InvestmentCosts> costs, int commissioned)
{
    Fixed base;
    for (const InvestmentCosts &spent : costs.subspan(1, std::size_t(commissioned)))
        base += spent.invested + spent.duty;
    return base;
}

Fixed initialCost(
    std::span<const InvestmentCosts> costs, int commissioned, const ConstructionInterest &interest, Fixed vatInCost)
{
    const std::vector<Fixed> unfinished = unfinishedInvestments(costs, commissioned);
    const Fixed vatBase = vatBaseOf(costs, commissioned);
    Fixed cost = vatBase + vatBase * vatInCost;
    for (int period = 1; period <= commissioned; ++period)
        cost += costs[std::size_t(period)].fees + interest.shareOf(unfinished[std::size_t(period)], period);
    return cost;
}

Fixed interestWithin(Fixed part, Fixed initialCost, Fixed costWithoutInterest)
{
    return Fixed::muldiv(part, initialCost - costWithoutInterest, initialCost);
}
