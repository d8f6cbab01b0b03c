#include "tests/model/assets/AssetPlan.h"

#include "model/names/ForecastRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/partners/CustomerRows.h"
#include "model/partners/PartnerLinks.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/trade/PlanGoodsItems.h"

#include <numeric>

using namespace Qt::StringLiterals;

namespace {

const QDate thisYear(2026, 1, 1); // VAT of 22 %, a profit tax of 25 %

// Sells abroad for 16 million a quarter what costs 10 million.
TestPlan timberExporter(int activity)
{
    const PlanShape shape{.periods = 2, .start = thisYear, .activity = activity};
    TestPlan plan(shape);
    TVyrItem *timber = nullptr;
    if (activity == ProjectCreateStruct::Trade) {
        timber =
            &plan.add(GoodsRow::Total, TGoodsItem::ClassName, {.name = u"Лес"_s, .flags = EcoSet{EcoFlag::CommonUnit}});
        plan.enter(*timber, OnlyPartnerCode::BoughtQuantity, plan.always(1000));
        plan.enter(*timber, OnlyPartnerCode::BoughtPrice, plan.always(10000));
    } else {
        timber = &plan.addProduct("Лес");
        plan.enter(*timber, ProductCode::Produced, plan.always(1000));
        plan.setOverheads(plan.always(10'000'000));
    }
    TCustomerItem &customer = *partnerLinksOf(*timber, RowGroup::Customers)->rows().front();
    plan->command([&customer] { customer.setForeign(true); });
    plan.enter(customer, CustomerCode::Quantity, plan.always(1000));
    plan.enter(customer, CustomerCode::Price, plan.always(16000));
    return plan;
}

} // namespace

TEST(Profit, IsWhatExportDutiesAndLossesInStorageLeave)
{
    for (const int activity : {ProjectCreateStruct::Trade, ProjectCreateStruct::Production}) {
        const TestPlan plan = timberExporter(activity);
        const bool trades = activity == ProjectCreateStruct::Trade;
        TVyrItem &timber = *plan.row(trades ? GoodsRow::Total : RevenueRow::Total).branches().front();
        plan.enter(*partnerLinksOf(timber, RowGroup::Customers)->rows().front(), CustomerCode::ExportDuty,
            {2'000'000, 2'000'000});
        EXPECT_TRUE(holds(plan.row(ProfitRow::TaxBase), 0, {4'000'000, 4'000'000}));
        EXPECT_TRUE(holds(plan.row(TaxRow::ProfitTax), 0, {1'000'000, 1'000'000}));
        EXPECT_TRUE(holds(plan.row(ProfitUseRow::NetProfit), 0, {3'000'000, 3'000'000}));
        EXPECT_TRUE(holds(plan.row(ForecastRow::PlannedProfit), 0, {3'000'000, 6'000'000}));
        if (!trades)
            continue;
        plan.enter(timber, OnlyPartnerCode::BoughtQuantity, {1100, 1000});
        plan.enter(timber, GoodsCode::Lost, {100});
        EXPECT_TRUE(holds(plan.row(ProfitRow::TaxBase), 0, {3'000'000, 4'000'000}));
        EXPECT_TRUE(holds(plan.row(ForecastRow::PlannedProfit), 0, {2'250'000, 5'250'000}));
    }
}

// It is deducted when it is paid, not with the depreciation of the machine into whose cost it goes, or with its sale.
TEST(Profit, BearsInterestOnceWhateverTheLoanIsFor)
{
    const PlanShape general{.periods = 8, .start = thisYear};
    for (const PlanShape &shape : {general, general.underFarmTax()}) {
        const AssetPlan plan(shape);
        TPlanProductItem &table = plan.addProduct("Стол");
        plan.sell(table, plan.always(1), plan.always(1), plan.always(10'000'000));
        TNewFundsItem &machine = plan.buy(AssetRow::Machinery, 12, {10'000'000}, 3);
        plan.borrow(10'000'000, 20);
        const auto bases = [&](bool forInvestments) {
            TLoanItem &loan = *familyOf<TLoansFamily>(*plan, Family::Loans).loans().front();
            LoanItemCreateStruct terms = loan.terms();
            terms.forInvestments = forInvestments;
            plan->command([&] { loan.setTerms(terms); });
            return plan.amounts(ProfitRow::TaxBase);
        };
        EXPECT_EQ(plan.amounts(machine, InvestCode::Commissioned)[2], plan->GetOptionE() ? 13'200'000 : 11'000'000);
        const Numbers current = bases(false);
        EXPECT_TRUE(areNear(bases(true), current));
        if (!plan->GetOptionE()) { // 80 million less the machine and two years of interest
            EXPECT_NEAR(std::accumulate(current.begin(), current.end(), 0.0), 66'000'000, 0.01);
        }
        plan.enter(machine, AssetCode::SaleProceeds, {3'000'000}, 5);
        EXPECT_TRUE(areNear(bases(true), bases(false)));

        const auto basesWithHalfSold = [&](bool forInvestments) { // before the farm writes it off
            bases(forInvestments);
            plan.enter(machine, AssetCode::SoldCost, {plan.amounts(machine, InvestCode::Commissioned)[2] / 2}, 4);
            return plan.amounts(ProfitRow::TaxBase);
        };
        plan.enter(machine, AssetCode::SaleProceeds, {2'000'000}, 4);
        EXPECT_TRUE(areNear(basesWithHalfSold(true), basesWithHalfSold(false)));
    }
}

// What exceeds the VAT that is due waits for later periods.
TEST(OpeningVat, IsSetOffFromTheFirstPeriodOn)
{
    constexpr int VatOnPurchases = 2200;
    const struct {
        double opening;
        Numbers paid, left;
    } cases[] = {{0, {220, 220, 220}, {}}, {50, {170, 220, 220}, {}}, {500, {0, 0, 160}, {280, 60, 0}}};
    for (const auto &c : cases) {
        const TestPlan plan({.periods = 3, .start = thisYear});
        TPlanProductItem &table = plan.addProduct("Стол");
        plan->command([&table] { table.SetNDSRate(Fixed::whole(22)); });
        plan.sell(table, plan.always(1), plan.always(1), plan.always(1000));
        plan.enter(TaxRow::ProfitTax, TaxCode::Rate, plan.always(0));
        plan->SetBalanceViewType(2);
        plan.enter(balanceRow(*plan, VatOnPurchases), 0, {c.opening}, 0);
        const TestPlan opened = plan.reopened();
        EXPECT_TRUE(holds(opened.row(ForecastRow::VatOnPurchases), 0, c.left)) << c.opening;
        double cash = 0;
        Numbers balances;
        for (double paid : c.paid)
            balances.push_back(cash += 1220 - paid);
        EXPECT_TRUE(holds(opened.row(ForecastRow::Cash), 0, balances)) << c.opening;
    }
}
