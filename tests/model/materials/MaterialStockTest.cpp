#include "model/plan/materials/MaterialStock.h"

#include "tests/model/TestPlan.h"

namespace {

Amount amount(double quantity, double value) { return {number(quantity), number(value)}; }

} // namespace

TEST(MaterialStock, PriceIsTheAverageOfStockAndPurchase)
{
    const auto price = [](Amount lot) { return lot.value / lot.quantity; };
    EXPECT_EQ(price(averageLot(amount(10, 1000), amount(30, 3600), number(120))), number(115));
    EXPECT_EQ(price(averageLot(amount(-5, -500), amount(10, 1200), number(90))), number(120)); // a shortage isn't there
    EXPECT_EQ(price(averageLot(amount(0, 0), amount(0, 0), number(120))), number(120));
}

TEST(MaterialStock, ExciseLeavesWithTheMaterialAndNeverMoreThanThereIs)
{
    const struct {
        double excise, available, sold, used;
        double ofSold, ofUsed, rest;
    } cases[] = {
        {1200, 40, 30, 10, 900, 300, 0},
        {1200, 40, 0, 10, 0, 300, 900},
        {1200, 40, 30, 20, 900, 300, 0},
        {1200, 40, 50, 20, 1200, 0, 0},
        {1200, 0, 0, 10, 0, 0, 1200},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(shareExcise(number(c.excise), number(c.available), number(c.sold), number(c.used)),
            (ExciseShares{number(c.ofSold), number(c.ofUsed), number(c.rest)}));
    }
}

TEST(MaterialStock, DeferredExciseIsPaidByTheTermsOfItsOwnPeriod)
{
    const ExciseTerms later{.paidShare = 1, .repaidShare = 0.5};
    const ExciseTerms periods[] = {{number(1000), 0.6, 0.4, 0.5}, later, later, later};
    const double paid[] = {600, 200, 100, 50};
    for (std::size_t count = 1; count <= 4; ++count)
        EXPECT_EQ(excisePaid(std::span(periods).first(count)), number(paid[count - 1]));
}

TEST(MaterialStock, OwnMaterialIsTakenFromTheOpeningStockFirst)
{
    EXPECT_EQ(ownMaterialPrice(amount(10, 500), number(15), number(60)), number(53.3333));
    EXPECT_EQ(ownMaterialPrice(amount(10, 500), number(4), number(60)), number(50));
    EXPECT_EQ(ownMaterialPrice(amount(-10, 500), number(4), number(60)), number(60));
    EXPECT_EQ(ownMaterialPrice(amount(0, 0), number(0), number(60)), number(0));
}
