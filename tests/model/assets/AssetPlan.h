#pragma once

#include "tests/model/TestPlan.h"

#include "model/loans/LoansFamily.h"
#include "model/names/AssetRows.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"

// A plan into which assets are entered as the windows do it.
struct AssetPlan : TestPlan {
    explicit AssetPlan(const PlanShape &shape) : TestPlan(shape) { }
    explicit AssetPlan(TestPlan made) : TestPlan(std::move(made)) { }

    TVyrItem *twin(const TVyrItem &other, int family) const
    {
        return plan->findRow({family, other.GetGroupNo(), other.GetIdentNo()});
    }
    TFundsFamily &assets() const { return familyOf<TFundsFamily>(*plan, Family::FixedAssets); }

    TFundsItem &add(RowKey group, AssetOrigin::Group origin, int life) const
    {
        TFundsItem *asset = nullptr;
        plan->command([&] {
            asset = &assets().addAsset(row(group), origin, QStringLiteral("Объект"));
            asset->SetUsefulLife(life);
            if (asset->HasEcoFlag(AssetFlag::Tangible))
                asset->SetUsageFlags(AssetUse::MainProduction | AssetUse::Sale);
        });
        return *asset;
    }
    TFundsItem &own(RowKey group, int life, double cost, double wear = 0) const
    {
        TFundsItem &asset = add(group, AssetOrigin::Existing, life);
        enter(asset, AssetCode::Cost, {cost}, 0);
        enter(asset, AssetCode::Wear, {wear}, 0);
        return asset;
    }
    TNewFundsItem &buy(RowKey group, int life, const Numbers &costs, int commissioned = 0) const
    {
        auto &asset = static_cast<TNewFundsItem &>(add(group, AssetOrigin::Planned, life));
        enter(asset, InvestCode::AcquisitionEntry, costs);
        EXPECT_TRUE(commission(asset, commissioned));
        return asset;
    }
    bool commission(TNewFundsItem &asset, int period) const
    {
        bool done = false;
        plan->command([&] { done = asset.investment()->SetCommissionPeriod(period); });
        return done;
    }
    static TPartnerLinksObject &suppliersOf(const TNewFundsItem &asset)
    {
        return *partnerLinksOf(*asset.investment(), RowGroup::AssetSuppliers);
    }

    // For investments, with simple interest: obtained in the first period and repaid in the last.
    void borrow(double amount, double rate) const
    {
        const TDateManager &periods = plan->periods();
        TLoanItem *loan = nullptr;
        plan->command([&] {
            loan = &familyOf<TLoansFamily>(*plan, Family::Loans)
                        .addLoan({.term = {periods.GetMinDate(), periods.GetMaxDate()},
                            .interestStart = periods.GetMinDate(),
                            .annualRate = number(rate)});
        });
        enter(*loan, TLoanItem::Obtained, {amount});
        enter(*loan, TLoanItem::Repaid, {amount}, periods.lastIndex());
    }

    // Errors, then warnings: message and period. Those about the opening balance sheet only on request.
    using Problems = std::vector<std::pair<int, int>>;
    Problems problems(int firstPeriod = 1) const
    {
        Problems found;
        for (int number : {Family::FixedAssets, Family::Investments}) {
            for (const TErrorList *list : {&plan->family(number)->errors, &plan->family(number)->warnings}) {
                for (const TErrorItem &problem : *list) {
                    if (problem.DateIndex >= firstPeriod)
                        found.emplace_back(problem.MessageID, problem.DateIndex);
                }
            }
        }
        return found;
    }
};
