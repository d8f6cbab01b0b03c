#include "AssetPlan.h"

#include "model/names/TaxRows.h"
#include "model/plan/taxes/TaxCodes.h"

// A plan of four quarters is changed to begin with the third: its assets must go on as they would have.

namespace {

class LaterStart : public testing::Test {
protected:
    AssetPlan secondHalf() const
    {
        const PlanShape shape{PeriodKind::Quarter, 2, QDate(2013, 7, 1)};
        return AssetPlan(plan.changedTo(plan->GetOptionE() ? shape.underFarmTax() : shape).reopened());
    }

    void expectSameValues(const AssetPlan &later) const
    {
        using namespace AssetCode;
        for (int code : {Cost, Wear, Depreciation, SaleProceeds, SoldCost, SoldWear}) {
            const Numbers all = plan.amounts(AssetRow::Total, code);
            EXPECT_TRUE(holds(later.row(AssetRow::Total), code, {all[2], all[3]})) << "code " << code;
        }
        EXPECT_EQ(later.problems(), AssetPlan::Problems());
    }

    static Fixed unfinishedAtStart(const AssetPlan &later)
    {
        return later.row(InvestmentRow::Total).GetData(0, InvestCode::Unfinished);
    }

    AssetPlan plan{{PeriodKind::Quarter, 4}};
};

} // namespace

TEST_F(LaterStart, WhatIsInOperationBecomesAnAssetOfTheStartAndIsStillSold)
{
    TNewFundsItem &press = plan.buy(AssetRow::Machinery, 60, {1000}, 1);
    plan.enter(press, AssetCode::SaleProceeds, {700}, 4);
    auto &shed = static_cast<TNewFundsItem &>(plan.add(AssetRow::Buildings, AssetOrigin::Unfinished, 120));
    plan.enter(shed, InvestCode::Unfinished, {400}, 0);
    plan.commission(shed, 2);

    const AssetPlan later = secondHalf();
    expectSameValues(later);
    EXPECT_EQ(unfinishedAtStart(later), Fixed());
    EXPECT_EQ(later->family(Family::Investments)->rows().size(), 1u) << "their total alone";
    const TVyrItem &existing = later.row({Family::FixedAssets, AssetOrigin::Existing, press.GetIdentNo()});
    EXPECT_EQ(existing.GetData(0, AssetCode::Residual), number(900));
}

TEST_F(LaterStart, WhatIsSpentWithItsInterestBecomesUnfinished)
{
    plan.borrow(1000, 12);
    TNewFundsItem &halfPaid = plan.buy(AssetRow::Machinery, 60, {100, 200, 300}, 3);
    plan.buy(AssetRow::Vehicles, 60, {100}, 3);
    plan.enter(halfPaid, AssetCode::SaleProceeds, {700}, 4);
    const Fixed inAll = plan.row(InvestmentRow::Total).GetData(3, InvestCode::Commissioned);
    ASSERT_GT(inAll, number(700));

    const AssetPlan later = secondHalf();
    expectSameValues(later);
    EXPECT_EQ(unfinishedAtStart(later), inAll - number(300));
    EXPECT_EQ(later.twin(halfPaid, Family::Investments)->value(0, TInvestItem::Unfinished), Fixed())
        << "its file would count it twice";
    EXPECT_EQ(later.row(AssetRow::Machinery).branches().size(), 2u);
    EXPECT_EQ(later.row(AssetRow::Vehicles).branches().size(), 1u);
}

TEST_F(LaterStart, AnIntangibleAssetIsSplitIntoWhatIsPaidAndWhatIsNot)
{
    plan.enter(plan.buy(AssetRow::Intangible, 0, {100, 0, 300}), AssetCode::Rate, Numbers(4, 10));
    const AssetPlan later = secondHalf();
    expectSameValues(later);
    EXPECT_EQ(later.row(AssetRow::Intangible).GetData(0, AssetCode::Residual), number(80));
}

TEST_F(LaterStart, APlotKeepsItsValueAndItsTax)
{
    TNewFundsItem &plot = plan.buy(AssetRow::Land, 0, {5000});
    plan.enter(TaxRow::LandTax, TaxCode::Rate, Numbers(4, 1500));
    plan->command([&] {
        plot.SetLandPeriod(1);
        plot.SetCadastralValue(number(1200));
    });
    const AssetPlan later = secondHalf();
    EXPECT_EQ(later.row(AssetRow::Land).GetData(0, AssetCode::Cost), number(5000));
    EXPECT_EQ(later.row(TaxRow::LandTax).branches().size(), 1u);
    EXPECT_TRUE(holds(later.row(TaxRow::LandTax), TaxCode::Sum, {4.5, 4.5}));
}

TEST_F(LaterStart, AFarmWritesNothingOffTwice)
{
    plan = AssetPlan(PlanShape{.kind = PeriodKind::Quarter, .periods = 4}.underFarmTax());
    plan.buy(AssetRow::Machinery, 120, {1000}, 1);
    const AssetPlan later = secondHalf();
    expectSameValues(later);
    EXPECT_TRUE(holds(later.row(AssetRow::Total), AssetCode::WriteOff, {0, 500}));
}
