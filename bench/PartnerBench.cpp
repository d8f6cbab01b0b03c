#include "BenchVariants.h"

#include "model/economy/RowEdits.h"
#include "model/names/RevenueRows.h"
#include "model/partners/CustomerRows.h"
#include "model/partners/PartnerLinks.h"
#include "model/partners/PartnersFamily.h"

#include <benchmark/benchmark.h>

// Edits in a plan with 200 customers who all pay late. Twice the periods should cost at most 2.3 times the time.

namespace {

constexpr int Customers = 200, Products = 20;

class Plan {
public:
    explicit Plan(int months) : project(newVariant(monthlyPlan(months)))
    {
        project->command([&] {
            std::vector<TVyrItem *> products;
            for (int i = 0; i < Products; ++i)
                products.push_back(&addProduct(i % 2 ? 10 : 18));
            for (int id = 1; id <= Customers; ++id)
                addCustomer(id, {products[std::size_t(id % Products)], products[std::size_t((id + 1) % Products)]});
        });
    }

    void fill(TVyrItem &row, int code, int value, int lastPeriod)
    {
        for (int period = 1; period <= lastPeriod; ++period)
            row.SetData(period, code, Fixed::whole(value));
    }

private:
    TVyrItem &addProduct(int vatPercent)
    {
        return insertRow(requireRow(*project, RevenueRow::Total), QStringLiteral("TPlanProductItem"),
            {.name = QStringLiteral("Продукт"),
                .flags = EcoSet{EcoFlag::CommonUnit},
                .vatRate = Fixed::whole(vatPercent)});
    }

    void addCustomer(int id, std::initializer_list<TVyrItem *> products)
    {
        TPartnersFamily &partners = TPartnersFamily::of(*project);
        partners.AddPartnerRecord({.ID = id, .Name = QString::number(id), .Status = 1 << TPartnerRecord::Buyer});
        terms = partners.FindPartnerRow(id, TPartnerRecord::Buyer);
        const int last = terms->lastPeriod();
        for (TVyrItem *product : products) {
            sale = &partnerLinksOf(*product, RowGroup::Customers)->add(*terms);
            fill(*sale, CustomerCode::Sum, 1000 + id, last);
        }
        fill(*terms, TermsCode::percent(Term::AtOnce), 40, last);
        fill(*terms, TermsCode::percent(Term::ShortDebt), 60, last);
        fill(*terms, TermsCode::percent(Term::ShortRepayment), 70, last);
    }

public:
    Owned<TProject> project;
    TVyrItem *sale = nullptr; // of the last customer
    TPartnerItem *terms = nullptr;
};

void EditFirstSale(benchmark::State &state)
{
    Plan plan(int(state.range(0)));
    int value = 0;
    for (auto _ : state)
        plan.project->command([&] { plan.fill(*plan.sale, CustomerCode::Sum, ++value, 1); });
}

void PasteRowOfSales(benchmark::State &state)
{
    Plan plan(int(state.range(0)));
    int value = 0;
    for (auto _ : state)
        plan.project->command([&] { plan.fill(*plan.sale, CustomerCode::Sum, ++value, plan.sale->lastPeriod()); });
}

void PasteRowOfRepayments(benchmark::State &state)
{
    Plan plan(int(state.range(0)));
    const int code = TermsCode::amount(Term::ShortRepayment);
    int value = 0;
    for (auto _ : state)
        plan.project->command([&] { plan.fill(*plan.terms, code, ++value % 500, plan.terms->lastPeriod()); });
}

} // namespace

BENCHMARK(EditFirstSale)->Arg(60)->Arg(120)->Unit(benchmark::kMillisecond);
BENCHMARK(PasteRowOfSales)->Arg(60)->Arg(120)->Unit(benchmark::kMillisecond);
BENCHMARK(PasteRowOfRepayments)->Arg(60)->Arg(120)->Unit(benchmark::kMillisecond);
