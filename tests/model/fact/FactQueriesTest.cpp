#include "Enterprises.h"

#include "model/economy/AnlEcoFamily.h"
#include "model/fact/FactCostItems.h"
#include "model/queries/Queries.h"

// What the analysis programs ask of the costs and of the family of totals.

using Wishes = ProjectCreateStruct;

TEST(FactQueries, TellTheCoefficientAndWhatGoesByNorms)
{
    using namespace FactCostQuery;
    const Joinery books;
    const TFamily &costs = *books.project->family(Family::FactCosts);
    EXPECT_EQ(costs.GetParam(CostsByNorms, EcoCode::Sum, 1), Param(Fixed::whole(200 + 180 + 54)));
    const Fixed sold = std::get<Fixed>(*costs.GetParam(CostsByNorms, EcoCode::ReportedSum, 1));
    const std::optional<Param> coefficient = costs.GetParam(Coefficient, 0, 1);
    EXPECT_NEAR(std::get<double>(*coefficient), (890 - double(sold.toReal())) / (950 - 434), 1e-9);
    EXPECT_EQ(books.row(CostRow::Coefficient).GetParam(Coefficient, 1), coefficient);
    EXPECT_EQ(books.project->family(Family::FactRevenue)->GetParam(Coefficient, 0, 1), coefficient);
    EXPECT_DOUBLE_EQ(std::get<double>(*books.rent->GetParam(ShareOfCosts, 1)), 90.0 / 950);
}

TEST(FactQueries, InTradeAShareIsOneOfTheCostsOfTrading)
{
    Books books(Wishes::Trade, PeriodKind::Year, QDate(2014, 1, 1), 1);
    books.enter(*books.revenue().branches().front(), GoodsCode::PurchaseSum, {900});
    books.enter(CostRow::Depreciation, {75});
    books.enter(books.addStaff(books.row(CostRow::OverheadWages), u"Директор"), EcoCode::Sum, {25});
    EXPECT_EQ(books.row(CostRow::OverheadWages).GetParam(FactCostQuery::ShareOfCosts, 1), Param(0.25));
}

TEST(FactQueries, DepreciationAndRowsOfTheUserAreNoStandardInput)
{
    const Joinery books;
    EXPECT_EQ(books.row(CostRow::Advertising).GetParam(EcoQuery::HoldsInput), Param(-1));
    EXPECT_EQ(books.row(CostRow::Depreciation).GetParam(EcoQuery::HoldsInput), Param(0));
    EXPECT_EQ(books.rent->GetParam(EcoQuery::HoldsInput), Param(0));
}

TEST(Totals, AddUpTheKindsOfOverheads)
{
    const Joinery books;
    const auto spent = [&](RowKey total) {
        const auto coefficient = books.row(CostRow::Coefficient).GetParam(FactCostQuery::Coefficient, 1);
        return books.of(total).front() / std::get<double>(*coefficient);
    };
    EXPECT_NEAR(spent(TotalRow::OtherOverheads), 90, 0.001) << "the rent";
    EXPECT_NEAR(spent(TotalRow::OtherCostElements), 96, 0.001) << "the rent and the state duty";
    EXPECT_NEAR(spent(TotalRow::UserOverheadWages), 60, 0.001) << "the drivers";
}

TEST(Totals, ListTheRowsOfRevenueAndCostsBeforeTheirOwn)
{
    const struct {
        int activity;
        bool isFact;
        std::vector<int> families; // of the rows in their order, each run once
    } cases[] = {{Wishes::Production, true, {1, 2, 3, 60}}, {Wishes::Trade, true, {1, 3, 35, 60, 35}},
        {Wishes::Production, false, {20, 21, 60, 21, 23, 24}}, {Wishes::Trade, false, {35, 36, 60, 35, 36, 23, 24}}};
    for (const auto &c : cases) {
        const Books books(c.activity, PeriodKind::Year, QDate(2014, 1, 1), 1, c.isFact);
        std::vector<int> families;
        static_cast<const TAnlEcoFamily *>(books.project->family(Family::Totals))->ForEach([&](const TVyrItem &row) {
            if (families.empty() || families.back() != row.GetFamily()->GetFamilyNo())
                families.push_back(row.GetFamily()->GetFamilyNo());
        });
        EXPECT_EQ(families, c.families);
    }
}
