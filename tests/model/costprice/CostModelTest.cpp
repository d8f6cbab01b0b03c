#include "model/plan/costprice/CostModel.h"

#include <gtest/gtest.h>

#include <random>

using namespace Costing;

namespace {

constexpr double Kopeck = 0.01, Exact = 1e-7;

// A works with one material, one kind of wages and one overhead. Norms are money for the whole output.
class CostModel : public testing::Test {
protected:
    static constexpr std::size_t Material = FirstResource, Wages = Material + 1, Overhead = 1, Tax = 2;

    CostModel()
    {
        model.resources.push_back({.kind = Resource::Kind::Material});
        model.resources.push_back({.kind = Resource::Kind::Wages, .contributionBase = 1});
        model.shared.resize(3);
        model.overheadCount = 3;
        model.products.reserve(20);
    }

    Product &add(Product product = {})
    {
        for (std::size_t resource : {Material, Wages})
            product.uses.push_back({{.source = resource,
                .passesWip = product.plansWip && (resource == Material || product.valuation != Valuation::Materials)}});
        return model.products.emplace_back(product);
    }
    void link(const Product &semi, Product &user)
    {
        user.semiUses.push_back({{.source = std::size_t(&semi - model.products.data()), .passesWip = user.plansWip}});
    }
    static void use(Use &use, double amount) { use.consumed = use.byNorm = amount; }
    static void spend(Product &product, double materials, double wages = 0)
    {
        use(product.uses[0], materials);
        use(product.uses[1], wages);
    }

    void run(double overheads)
    {
        if (model.isFirst)
            layOut(model);
        model.shared[Overhead] = overheads;
        for (Resource &resource : model.resources)
            resource.amount = 0;
        for (Product &product : model.products) {
            if (model.isFirst)
                product.period.stockBefore = product.openingQuantity;
            for (ResourceUse &use : product.uses) {
                if (use.passesWip && !(model.isFirst && product.openingWip > 0))
                    use.consumed =
                        flowThroughWip(product.wipRule(use), use.flow.closing, use.consumed, use.byNorm).consumed;
                model.resources[use.source].amount += use.consumed;
            }
        }
        model.resources[Contributions].amount = model.resources[Wages].amount * model.contributionRate;
        costPeriod(model);
        model.isFirst = false;
        for (Product &product : model.products)
            product.period.stockBefore += product.period.made - product.period.sold - product.usedAsSemi;
    }

    static double sum(const Parts &parts) { return parts.shared.sum() + parts.direct.sum(); }

    Model model;
};

class SharingMethod : public CostModel, public testing::WithParamInterface<std::pair<int, double>> { };

} // namespace

TEST_P(SharingMethod, SharesOutExactlyWhatThereIs)
{
    model.sharing = GetParam().first;
    model.contributionRate = 0.3;
    Product &a = add({.period = {.made = 100, .sold = 100, .revenue = 6000, .price = 60}});
    Product &b = add({.period = {.made = 50, .sold = 40, .revenue = 4000, .price = 100}});
    spend(a, 2000, 500);
    spend(b, 500, 400);
    run(1000);

    EXPECT_NEAR(a.cost.direct, 2650, Exact);
    EXPECT_NEAR(b.cost.direct, 1020, Exact);
    EXPECT_NEAR(a.cost.share, GetParam().second, 0.00005);
    EXPECT_NEAR(a.cost.indirect + b.cost.indirect, 1000, Exact);
    EXPECT_NEAR(sum(model.sold), a.cost.sales + b.cost.sales, Exact);
    if (model.sharing == CostSharing::Revenue) {
        EXPECT_NEAR(b.cost.unit, 28.4, Exact);
        EXPECT_NEAR(b.cost.stock, 284, Exact);
        EXPECT_NEAR(sum(model.sold), 4386, Exact);
        EXPECT_NEAR(model.sold.shared[Overhead], 920, Exact);
    }
}

constexpr std::pair<int, double> firstShares[] = {{CostSharing::Materials, 0.8}, {CostSharing::Wages, 0.5556},
    {CostSharing::DirectCosts, 0.7221}, {CostSharing::Revenue, 0.6}, {CostSharing::OutputAtPrice, 0.5455},
    {CostSharing::Output, 0.6667}};
INSTANTIATE_TEST_SUITE_P(All, SharingMethod, testing::ValuesIn(firstShares));

TEST_F(CostModel, WhatNoProductTakesIsSoldAtOnce)
{
    Product &product = add({.period = {.made = 10}});
    run(1000);
    EXPECT_EQ(model.sold.shared[Overhead], 1000);
    EXPECT_EQ(product.cost.stock, 0);
}

TEST_F(CostModel, OverheadsOfAPeriodWithoutOutputLeaveWithTheStock)
{
    Product &product = add({.openingQuantity = 10, .openingValue = 200, .period = {.sold = 5, .revenue = 500}});
    run(60);
    EXPECT_NEAR(product.cost.sales, 130, Exact);
    EXPECT_NEAR(sum(model.sold), 130, Exact);
    EXPECT_NEAR(product.cost.stock, 130, Exact);
}

TEST_F(CostModel, AnOpeningStockIsMadeLikeTheFirstOutput)
{
    Product &product =
        add({.openingQuantity = 10, .openingValue = 200, .period = {.made = 30, .sold = 25, .revenue = 1}});
    spend(product, 540);
    run(180);
    EXPECT_NEAR(product.cost.unit, 23, Exact);
    EXPECT_NEAR(product.cost.stock, 345, Exact);
    EXPECT_NEAR(model.sold.direct[Material], 575 * 0.75, Exact);
    EXPECT_NEAR(model.sold.shared[Overhead], 575 * 0.25, Exact);
}

TEST_F(CostModel, WithoutOutputItIsMadeLikeTheNorms)
{
    model.contributionRate = 0.25;
    const Product like{.openingQuantity = 10, .openingValue = 200};
    Product &cheap = add(like), &dear = add(like);
    cheap.uses[0].firstNormPerUnit = 12;
    dear.uses[0].firstNormPerUnit = 30;
    dear.uses[1].firstNormPerUnit = 8;
    run(0);
    EXPECT_NEAR(cheap.cost.unitDirect.materials, 12, Exact);
    EXPECT_NEAR(cheap.stock.shared[Unexplained], 80, Exact);
    EXPECT_NEAR(dear.cost.unitDirect.materials, 15, Exact);
    EXPECT_NEAR(dear.cost.unitDirect.contributions, 1, Exact);
}

TEST_F(CostModel, RevenueWithoutAQuantityCostsThePeriodsOutput)
{
    Product &job = add({.period = {.revenue = 900}});
    spend(job, 300);
    run(100);
    EXPECT_NEAR(job.cost.sales, 400, Exact);
    EXPECT_NEAR(sum(model.sold), 400, Exact);
    EXPECT_NEAR(job.cost.stock, 0, Exact);
}

TEST_F(CostModel, WagesAndContributionsWaitOutAPause)
{
    model.contributionRate = 0.3;
    Product &product = add({.plansWip = true, .valuation = Valuation::DirectCosts});
    const struct {
        double made, percent, wages, inProgress;
    } periods[] = {{75, 25, 100, 32.5}, {0, 0, 0, 32.5}, {75, 0, 50, 0}};
    for (const auto &period : periods) {
        product.period.made = period.made;
        product.period.wipPercent = period.percent;
        spend(product, 0, period.made);
        run(0);
        EXPECT_NEAR(product.cost.direct, period.wages * 1.3, Exact);
        EXPECT_NEAR(product.cost.inProgress, period.inProgress, Exact);
    }
}

TEST_F(CostModel, AnOpeningWorkInProgressIsMadeLikeTheFirstCosts)
{
    Product &product = add({.plansWip = true,
        .valuation = Valuation::ProductionCost,
        .openingWip = 75,
        .period = {.made = 1, .revenue = 1}});
    spend(product, 100);
    run(50);
    EXPECT_NEAR(product.uses[0].openingValue, 50, Exact);
    EXPECT_NEAR(product.cost.output, 150, Exact);
    EXPECT_NEAR(product.cost.inProgress, 75, Exact);
    EXPECT_NEAR(product.unassignedWip, 0, Exact);
}

TEST_F(CostModel, WhatNothingCarriesStaysInProgress)
{
    const Product like{.plansWip = true, .valuation = Valuation::Materials, .openingWip = 75, .period = {.made = 1}};
    Product &less = add(like), &more = add(like);
    less.uses[0].enteredOpening = 60;
    more.uses[0].enteredOpening = 90;
    less.uses[0].byNorm = 60;
    more.uses[0].byNorm = 90;
    run(0);
    EXPECT_NEAR(less.cost.inProgress, 15, Exact);
    EXPECT_NEAR(more.cost.inProgress, -15, Exact);
    EXPECT_NEAR(more.openingExcess, 15, Exact);
}

TEST_F(CostModel, OverheadsPassThroughASemiProductThatBearsNone)
{
    model.sharing = CostSharing::Output;
    Product &casting = add({.semi = true, .valuation = Valuation::ProductionCost, .period = {.made = 10}});
    Product &body = add({.semi = true, .valuation = Valuation::DirectCosts, .period = {.made = 10}});
    Product &pump = add({.period = {.made = 10, .sold = 5}});
    link(casting, body);
    link(body, pump);
    spend(casting, 100);
    use(body.semiUses[0], 10);
    use(pump.semiUses[0], 10);
    run(60);
    EXPECT_NEAR(body.cost.output, 130, Exact);
    EXPECT_NEAR(pump.cost.output, 160, Exact);
    EXPECT_NEAR(model.sold.direct[Material], 50, Exact);
    EXPECT_NEAR(model.sold.shared[Overhead], 30, Exact);
}

TEST_F(CostModel, AMineralWithoutRevenueIsTaxedOnItsCost)
{
    Product &ore = add({.mineralTax = Tax, .period = {.made = 1, .taxOnCost = 0.06}});
    spend(ore, 940);
    run(0);
    EXPECT_NEAR(ore.period.tax, 60, Exact);
    EXPECT_NEAR(ore.cost.output, 1000, Exact);
}

// Whatever is spent is sold or stands in a store, and the expenses in each store add up to its value.
TEST_F(CostModel, NoMoneyIsLostInAnyPlan)
{
    const Model empty = model;
    for (unsigned seed = 0; seed < 300; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        const auto upTo = [&](unsigned most) { return unsigned(random() % (most + 1)); };
        const auto amount = [&] { return upTo(3) == 0 ? 0.0 : upTo(100000) / 7.0; };
        model = empty;
        model.products.reserve(20);
        model.sharing = int(1 + upTo(5));
        model.contributionRate = 0.3;
        double stores = 0;
        for (int i = 0; i < 6; ++i) {
            const bool wip = upTo(1);
            Product &product = add({.semi = i < 3,
                .plansWip = wip,
                .valuation = Valuation(1 + upTo(2)),
                .openingQuantity = double(upTo(1) * 50),
                .openingValue = amount(),
                .openingWip = wip ? amount() : 0});
            for (std::size_t semi = 0; semi < std::size_t(std::min(i, 3)); ++semi) {
                if (upTo(1))
                    link(model.products[semi], product);
            }
            stores += product.openingValue + product.openingWip;
        }
        for (int period = 1; period <= 5; ++period) {
            for (Product &product : model.products) {
                product.period.made = product.semi && period == 1 ? 1000 : upTo(2) * 20;
                product.period.sold = product.semi ? upTo(5) : product.period.made * upTo(4) / 4;
                product.period.revenue = amount();
                product.period.price = amount();
                spend(product, amount(), amount());
                for (SemiProductUse &semi : product.semiUses)
                    use(semi, upTo(20));
                const auto leaveSome = [&](Use &use) { use.byNorm *= upTo(4) / 4.0; };
                std::ranges::for_each(product.uses, leaveSome);
                std::ranges::for_each(product.semiUses, leaveSome);
            }
            run(amount());

            stores += model.shared.sum() - sum(model.sold);
            for (const Resource &resource : model.resources)
                stores += resource.amount;
            double held = 0;
            for (const Product &product : model.products) {
                held += product.cost.stock + product.cost.inProgress;
                ASSERT_NEAR(sum(product.stock), product.cost.stock, Kopeck);
                ASSERT_NEAR(sum(partsInProgress(product)) + product.unassignedWip, product.cost.inProgress, Kopeck);
            }
            ASSERT_NEAR(held, stores, Kopeck) << period;
        }
    }
}
