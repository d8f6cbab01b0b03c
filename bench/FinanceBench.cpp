#include "model/ModelClasses.h"
#include "model/economy/RowEdits.h"
#include "model/leasing/LeasingFamily.h"
#include "model/loans/LoansFamily.h"
#include "model/names/AssetRows.h"
#include "model/names/RevenueRows.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"
#include "model/plan/trade/PlanGoodsItems.h"
#include "model/variant/PlainHost.h"
#include "model/variant/VariantLife.h"

#include <benchmark/benchmark.h>

// Edits in a plan of trade with 500 goods, 200 new assets, 30 loans and 30 leases. Twice the periods should cost at
// most 2.3 times the time.

namespace {

constexpr int Goods = 500, Assets = 200, Agreements = 30;

class Plan {
public:
    explicit Plan(int months)
    {
        registerModelClasses();
        m_info.LoadFromFile(QStringLiteral(TEMPLATES "/InputGlobalInfo.MNG"));
        const QDate start(2013, 1, 1);
        const ProjectCreateStruct wishes = {.EntType = ProjectCreateStruct::Trade,
            .IsFact = false,
            .PlanKind = ProjectCreateStruct::Plan,
            .TimeType = PeriodKind::Month,
            .FromTime = start.addMonths(1),
            .ToTime = start.addMonths(months)};
        project = createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes)}, wishes, &m_host);
        project->command([&] {
            for (int i = 0; i < Goods; ++i)
                addGoods();
            for (int i = 0; i < Assets; ++i)
                addAsset(2 + i % (months - 1));
            for (int number = 1; number <= Agreements; ++number)
                addAgreements(number, {wishes.FromTime, wishes.ToTime});
        });
    }

private:
    template<class T> T &family(Family::Number number) { return static_cast<T &>(*project->family(number)); }

    void addGoods()
    {
        goods = &insertRow(requireRow(*project, GoodsRow::Total), QLatin1StringView(TGoodsItem::ClassName),
            {.name = QStringLiteral("Товар"), .flags = EcoSet{EcoFlag::CommonUnit}});
        for (int code : {OnlyPartnerCode::BoughtQuantity, OnlyPartnerCode::BoughtPrice, OnlyPartnerCode::SoldQuantity,
                 OnlyPartnerCode::SoldPrice}) {
            for (int period = 1; period <= goods->lastPeriod(); ++period)
                goods->SetData(period, code, Fixed::whole(100));
        }
    }

    void addAsset(int commissioned)
    {
        auto &added = static_cast<TNewFundsItem &>(family<TFundsFamily>(Family::FixedAssets)
                .addAsset(requireRow(*project, AssetRow::Machinery), AssetOrigin::Planned, QStringLiteral("Станок")));
        added.SetUsefulLife(120);
        added.SetData(1, InvestCode::AcquisitionEntry, Fixed::whole(500000));
        added.investment()->SetCommissionPeriod(commissioned);
        asset = &added;
    }

    void addAgreements(int number, AgreementTerm term)
    {
        loan = &family<TLoansFamily>(Family::Loans)
                    .addLoan(
                        {.number = number, .term = term, .interestStart = term.start, .annualRate = Fixed::whole(12)});
        loan->SetData(1, TLoanItem::Obtained, Fixed::whole(1000000));
        lease = &family<TLeasingFamily>(Family::Leasing)
                     .addAgreement({.term = term, .charges = {.cost = Fixed::whole(1000000)}})
                     .GetAgreementRow(LeasingKind::ToPay);
    }

    GlobalInfo m_info;
    PlainHost m_host{m_info};

public:
    Owned<TProject> project;
    TVyrItem *goods = nullptr, *asset = nullptr, *loan = nullptr, *lease = nullptr; // the last of each
};

void edit(benchmark::State &state, TVyrItem *Plan::*row, int code)
{
    Plan plan(int(state.range(0)));
    int value = 0;
    for (auto _ : state)
        plan.project->command([&] { (plan.*row)->SetData(1, code, Fixed::whole(1 + ++value % 90)); });
}

void periods(benchmark::internal::Benchmark *bench) { bench->Arg(30)->Arg(60)->Unit(benchmark::kMillisecond); }

BENCHMARK_CAPTURE(edit, goods, &Plan::goods, OnlyPartnerCode::SoldQuantity)->Apply(periods);
BENCHMARK_CAPTURE(edit, asset, &Plan::asset, InvestCode::AcquisitionEntry)->Apply(periods);
BENCHMARK_CAPTURE(edit, loan, &Plan::loan, TLoanItem::Obtained)->Apply(periods);
BENCHMARK_CAPTURE(edit, lease, &Plan::lease, 0)->Apply(periods);

} // namespace
