#include "tests/model/TestPlan.h"

#include "model/plan/taxes/LawfulRates.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/taxes/Taxes.h"

#include <numeric>

using namespace Qt::StringLiterals;
using Wishes = ProjectCreateStruct;

// Whatever is forgotten of a new tax fails here.

namespace {

TVyrItem *termsOf(const TestPlan &plan, const Tax &tax) { return plan->findRow(tax.row.in(Family::Payments)); }

// The total that the profit counts; none for taxes that are no expense of the enterprise.
const TVyrItem *totalOf(const TestPlan &plan, const Tax &tax)
{
    if (tax.isCost())
        return plan->findRow(TaxRow::InCosts);
    if (tax.row.group == RowGroup::Auxiliary)
        return nullptr;
    return plan->findRow(tax.row.group == RowGroup::OtherResult ? TaxRow::InOtherExpenses : TaxRow::FromProfit);
}

void expectWhole(const TestPlan &plan, const Tax &tax)
{
    const TVyrItem *const row = plan->findRow(tax.row);
    ASSERT_NE(row, nullptr);
    EXPECT_EQ(row->GetName(), QStringView(tax.name));
    ASSERT_EQ(termsOf(plan, tax) != nullptr, tax.terms.has_value());
    for (int period = 1; period <= row->lastPeriod(); ++period) {
        const bool isSplit = tax.shares && !row->IsDeleted(); // a mineral tax is hidden until there is a mineral
        EXPECT_EQ(budgetSharesOf(*row, period).total(), Fixed::whole(isSplit ? 100 : 0)) << period;
        const bool sumsFunds = tax.row == TaxRow::Contributions;
        const Fixed rate = row->GetData(period, TaxCode::Rate), lawful = lawfulRate(*row, period).value_or(Fixed());
        EXPECT_EQ(rate, sumsFunds ? Fixed::whole(30'000) : lawful) << period;
    }
}

// What was typed is charged in its period, paid at the usual time, and leaves nothing open at the end.
void expectPaid(const TestPlan &plan, const Tax &tax)
{
    TVyrItem &row = plan.row(tax.row);
    if (row.IsDeleted() || tax.base || !row.CanStoreValue(1, TaxCode::Sum)) // it follows from other rows
        return;
    plan.enter(row, TaxCode::Sum, {0, 0, 300});
    const PaymentShares shares = presetShares(tax.terms.value_or(PaymentPreset::SamePeriod), plan->periods(), 3);
    const Numbers paid = plan.amounts(row, TaxCode::Paid);
    EXPECT_NEAR(paid[2], 3 * shares.atOnce, 0.01);
    EXPECT_NEAR(std::accumulate(paid.begin(), paid.end(), 0.0), 300, 0.01);
    const TVyrItem *const total = totalOf(plan, tax);
    EXPECT_EQ(plan.amounts(total ? *total : row), Numbers({0, 0, 300, 0, 0, 0}));
    plan.enter(row, TaxCode::Sum, {0, 0, 0});
}

} // namespace

TEST(AllTaxes, AreCompleteInPlansOfEveryKindAndAge)
{
    const struct {
        int activity;
        QString options = {};
    } kinds[] = {{Wishes::Production}, {Wishes::Trade}, {Wishes::Services}, {Wishes::OtherActivity},
        {Wishes::Agriculture}, {Wishes::Agriculture, u"E"_s}};
    for (const auto &kind : kinds) {
        const TestPlan plan(
            {.periods = 6, .start = QDate(2026, 1, 1), .activity = kind.activity, .options = kind.options});
        for (const Tax &tax : allTaxes()) {
            SCOPED_TRACE(QString::fromUtf16(tax.name).toStdString() + ", activity " + std::to_string(kind.activity));
            EXPECT_EQ(plan->findRow(tax.row) != nullptr, tax.isPaidBy(*plan));
            if (!tax.isPaidBy(*plan))
                continue;
            expectWhole(plan, tax);
            expectPaid(plan, tax);
        }
        EXPECT_EQ(plan.problems(), std::vector<std::string>());

        // As if none of them had existed when the plan was saved.
        plan->bulk([&] {
            for (const Tax &tax : allTaxes()) {
                if (TVyrItem *row = plan->findRow(tax.row);
                    row && tax.row != TaxRow::Contributions && !tax.parent.ident)
                    row->GetFamily()->Remove(*row);
            }
        });
        const TestPlan opened = plan.reopened();
        for (const Tax &tax : allTaxes()) {
            if (tax.isPaidBy(*opened))
                expectWhole(opened, tax);
        }
        EXPECT_EQ(opened.problems(), std::vector<std::string>());
    }
}
