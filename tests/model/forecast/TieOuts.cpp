#include "TieOuts.h"

#include "model/economy/ChildSums.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/AssetRows.h"
#include "model/names/CostRows.h"
#include "model/names/ForecastRows.h"
#include "model/names/LoanRows.h"
#include "model/names/PartnerRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/RevenueRows.h"
#include "model/names/StatementRows.h"
#include "model/names/TaxRows.h"
#include "model/partners/CustomerItem.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/PaymentTerms.h"
#include "model/partners/TermsCodes.h"
#include "model/plan/assets/AssetCodes.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/plan/taxes/MineralTaxItems.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/trade/PlanGoodsItems.h"
#include "model/problems/ProblemTable.h"
#include "model/variant/Project.h"

#include <cmath>
#include <map>
#include <ranges>
#include <set>

namespace {

constexpr double Kopeck = 0.01;
constexpr double LastDecimal = 0.00005; // by which a price or a quantity may be rounded
constexpr double RestOfRounding = 1; // that four-decimal quantities may leave in a stock that has run out

constexpr RowKey OtherResultReported{Family::ReportOutput, StatementGroup::ReportOutput, 1430};
constexpr RowKey OtherPayments{Family::OtherCashFlows, 32, 3};

double valueOf(const TVyrItem *row, int code, int period)
{
    return row ? double(row->GetData(period, code).toReal()) : 0;
}

std::vector<TVyrItem *> leavesOf(TVyrItem *row)
{
    if (!row || !hasRowsBelow(*row))
        return row && !row->IsDeleted() ? std::vector{row} : std::vector<TVyrItem *>();
    std::vector<TVyrItem *> leaves;
    forRowsBelow(*row, [&](TVyrItem &below) { std::ranges::copy(leavesOf(&below), std::back_inserter(leaves)); });
    return leaves;
}

std::vector<TPlanProductItem *> productsOf(const TProject &plan)
{
    return plan.makesProducts() ? productsBelow(*plan.findRow(RevenueRow::Total)) : std::vector<TPlanProductItem *>();
}

// What goes back at another price than it came for leaves the difference to the rest, whose price nobody has paid then.
bool goesBack(const TVyrItem &row, int boughtCode)
{
    for (int period = 1; period <= row.lastPeriod(); ++period) {
        if (row.GetData(period, boughtCode) < Fixed())
            return true;
    }
    return false;
}

// What each line of the balance must have changed by, from the start of the plan to the end of one period.
class TieOuts {
public:
    TieOuts(const TProject &plan, int period) : m_plan(plan), m_period(period) { }

    double now(RowKey key, int code = 0) const { return valueOf(m_plan.findRow(key), code, m_period); }
    double change(RowKey key, int code = 0) const { return change(m_plan.findRow(key), code); }

    double intangibleAssets() const { return change(AssetRow::Intangible, AssetCode::Residual); }

    // Land has no value after the start, and is never sold.
    double fixedAssets() const
    {
        return change(AssetRow::Total, AssetCode::Residual) - intangibleAssets()
            - change(AssetRow::Land, AssetCode::Residual) + soFar(AssetRow::Land, InvestCode::Acquisition)
            + soFar(AssetRow::Land, InvestCode::OtherCosts) + soFar(AssetRow::Land, InvestCode::Customs);
    }

    // The customs on an intangible asset never enter its cost.
    double unfinishedInvestments() const
    {
        double sum = now(InvestmentRow::Total, InvestCode::Unfinished);
        for (const TVyrItem *object : investments()) {
            if (object->GetGroupNo() == AssetOrigin::Unfinished)
                sum -= soFar(object, InvestCode::Commissioned);
            else if (isUnfinished(*object) || isIntangible(*object))
                sum += soFar(object, InvestCode::Customs) + interestOn(*object);
        }
        return sum;
    }

    double stocks() const
    {
        const double materials = change(CostRow::Materials, Material::StockSum);
        if (!m_plan.makesProducts())
            return materials + change(GoodsRow::Total, PlanGoodsCode::StockValue);
        double sum = materials;
        for (int code : {ProductCode::StockValue, ProductCode::InProgress, ProductCode::SemiStockValue})
            sum += change(RevenueRow::Total, code);
        return sum;
    }

    double vatOnPurchases() const
    {
        double waiting = 0;
        for (const TVyrItem *object : investments()) {
            if (isUnfinished(*object) || isIntangible(*object))
                waiting += valueOf(object, InvestCode::Unfinished, m_period) + soFar(object, InvestCode::CustomsDuty);
            if (object->GetGroupNo() == AssetOrigin::Unfinished) // its VAT was paid before the plan
                waiting -= valueOf(object, InvestCode::Unfinished, m_period);
        }
        double sum = waiting * valueOf(m_plan.findRow(TaxRow::VatOnAssets), EcoCode::RateFraction, 1);
        if (!m_plan.GetOptionE())
            return sum + vatLeftToSetOff() - openingVat();
        for (const TVyrItem *material : boughtMaterials()) {
            const double held = change(material, Material::StockSum) + change(material, Material::ExciseInStock)
                - soFar(material, Material::CustomsFee);
            sum += held * double(static_cast<const TExpensesItem *>(material)->GetNDSRate().toReal()) / 100;
        }
        return sum;
    }

    double receivables() const
    {
        double sum = debtOf(PartnerRow::Sales) + change(CostRow::Materials, Material::ExciseInStock)
            - soFar(DebtRow::Receivables) - soFar(DebtRow::AdvancesPaid);
        return sum + advancesLeft(PartnerRow::Purchases) + advancesLeft(PartnerRow::AssetPurchases);
    }

    // What the terms of wages and taxes repay in the first period was owed before the plan: they don't carry it.
    double payables() const
    {
        double sum = debtOf(PartnerRow::Purchases) + debtOf(PartnerRow::AssetPurchases)
            + advancesLeft(PartnerRow::Sales) - soFar(DebtRow::Payables);
        for (const TVyrItem *terms : wagesAndTaxes()) {
            sum += valueOf(terms, Payment::Payables, m_period) - soFar(terms, Payment::Advance)
                + soFar(terms, Payment::FromAdvance) - valueOf(terms, Payment::Repayment, 1);
        }
        return sum;
    }

    double loans() const { return change(LoanRow::Total, LoanTotalValue::Balance); }

    double reportedProfit() const
    {
        return soFar(PeriodReportRow::Revenue) - soFar(PeriodReportRow::FullCost) + soFar(OtherResultReported)
            + soFar(PeriodReportRow::PaymentsFromProfit);
    }

    double profit() const { return soFar(ProfitRow::Net); } // as it can be used

    double retainedProfit() const
    {
        return profit() - soFar(ProfitUseRow::Total) + soFar(OtherCashRow::Donations) - soFar(OtherPayments)
            - soFar(OtherCashRow::SocialCosts);
    }

    // What is due and not set off, less what is left to set off later. The opening balance sheet has some to set off.
    double vatInForecast() const
    {
        return soFar(ForecastRow::VatDue) - soFar(ForecastRow::VatSetOff) - vatLeftToSetOff() + openingVat();
    }
    // Under the farm tax the deductions are a cost.
    double vatOfTaxes() const
    {
        if (m_plan.GetOptionE())
            return 0;
        return soFar(TaxRow::VatOnSales) + soFar(TaxRow::VatOnOtherSales) - soFar(TaxRow::VatOnResources)
            - soFar(TaxRow::VatOnOtherCosts) - soFar(TaxRow::VatOnAssets)
            - soFar(LeasingRow::Root, LeasingRootValue::Vat)
            - soFar(m_plan.GetEntType() == Activity::Trade ? GoodsRow::Total : CostRow::Materials, Material::ImportVat)
            + soFar(CostRow::VatInCosts);
    }

    double cash() const { return cashOfPartners() - taxesAndWagesPaid() - otherCostsPaid() + otherCash(); }

    double belowZero() const
    {
        const bool makes = m_plan.makesProducts(), trades = m_plan.GetEntType() == Activity::Trade,
                   keeps = m_plan.knowsNorms();
        const struct {
            const TVyrItem *total;
            std::initializer_list<int> codes;
            int boughtQuantity = 0; // what goes back for more than it cost may leave a rest of less than nothing
        } stores[] = {{makes ? m_plan.findRow(RevenueRow::Total) : nullptr,
                          {ProductCode::StockValue, ProductCode::InProgress, ProductCode::SemiStockValue}},
            {makes ? m_plan.findRow(CostRow::Materials) : nullptr, {Material::StockQuantity}},
            {keeps ? m_plan.findRow(CostRow::Materials) : nullptr, {Material::StockSum}, Material::BoughtQuantity},
            {trades ? m_plan.findRow(GoodsRow::Total) : nullptr, {PlanGoodsCode::StockValue, GoodsCode::Stock}},
            {m_plan.findRow(AssetRow::Total), {AssetCode::Cost, AssetCode::Residual}}};
        double sum = std::min(vatLeftToSetOff(), 0.0);
        for (const auto &[total, codes, boughtQuantity] : stores) {
            for (const TVyrItem *row : leavesOf(const_cast<TVyrItem *>(total))) {
                if (boughtQuantity != 0 && (goesBack(*row, boughtQuantity) || goesBack(*row, Material::BoughtSum)))
                    continue;
                for (int code : codes)
                    sum += std::min(valueOf(row, code, m_period), 0.0);
            }
        }
        return sum;
    }

    // Of each debt so much may be repaid too much without a word.
    double unnoticedRepayments() const
    {
        return double(wagesAndTaxes().size()) * double(Fixed::fromRaw(10).toReal() * m_plan.GetScaleValue());
    }

    // What is owed by or to a counterparty, and the advances that are left, those of the opening balance among them. In
    // each period a little of each may be paid too much without a word.
    double debtsBelowZero() const
    {
        double sum = std::min(now(ForecastRow::FinancialInvestments), 0.0);
        for (RowKey partners : {PartnerRow::Sales, PartnerRow::Purchases, PartnerRow::AssetPurchases}) {
            for (const TVyrItem *partner : m_plan.findRow(partners)->branches())
                sum += std::min(debtOf(partner), 0.0) + m_period * std::max(double(m_plan.GetScaleValue()) / 1000, 1.0);
        }
        const double received = valueOf(m_plan.findRow(BalanceLine::key(BalanceLine::AdvancesReceived)), 0, 0);
        const double paid = valueOf(m_plan.findRow(DebtRow::AdvancesPaid), 0, 0) - soFar(DebtRow::AdvancesPaid)
            + valueOf(m_plan.findRow(BalanceLine::key(BalanceLine::LongTermAdvancesPaid)), 0, 0);
        return sum + std::min(received + advancesLeft(PartnerRow::Sales), 0.0)
            + std::min(paid + advancesLeft(PartnerRow::Purchases) + advancesLeft(PartnerRow::AssetPurchases), 0.0);
    }

    // Prices and quantities have four decimals.
    double roundingOfStocks() const
    {
        if (!m_plan.makesProducts())
            return 0;
        double units = 0;
        for (TPlanProductItem *product : productsBelow(*m_plan.findRow(RevenueRow::Total))) {
            units += soFar(product, ProductCode::UsedAsSemi);
            for (int code : {Material::ReceivedQuantity, Material::UsedQuantity, Material::SoldQuantity})
                units += soFar(product->ownMaterial(), code);
            if (product->IsSemiProduct())
                units += pricesOfRoundedUse(*product);
        }
        return units * LastDecimal;
    }

private:
    double change(const TVyrItem *row, int code) const { return valueOf(row, code, m_period) - valueOf(row, code, 0); }
    double soFar(RowKey key, int code = 0) const { return soFar(m_plan.findRow(key), code); }
    double soFar(const TVyrItem *row, int code = 0) const
    {
        double sum = 0;
        for (int period = 1; period <= m_period; ++period)
            sum += valueOf(row, code, period);
        return sum;
    }

    double vatLeftToSetOff() const { return now(ForecastRow::VatDeductible) - now(ForecastRow::VatSetOff); }
    double openingVat() const { return valueOf(m_plan.findRow(ForecastRow::VatOnPurchases), 0, 0); }

    std::span<TVyrItem *const> investments() const { return m_plan.findRow(InvestmentRow::Total)->branches(); }

    bool isUnfinished(const TVyrItem &object) const
    {
        const int commissioned = static_cast<const TCustomInvestItem &>(object).GetCommissionPeriod();
        return object.HasEcoFlag(AssetFlag::Tangible) && (commissioned == 0 || commissioned > m_period);
    }

    static bool isIntangible(const TVyrItem &object)
    {
        return !object.HasAnyEcoFlag({AssetFlag::Tangible, AssetFlag::Land});
    }

    // The prices of a semi-product, once for each norm and period whose quantity has more than four decimals.
    double pricesOfRoundedUse(TPlanProductItem &semiProduct) const
    {
        double sum = 0;
        for (const auto &norm : *semiProduct.consumers()) {
            for (int period = 1; period <= m_period; ++period) {
                if (std::abs(std::remainder(norm->used(period), 2 * LastDecimal)) > 1e-9)
                    sum += valueOf(&semiProduct, ProductCode::UnitCost, period);
            }
        }
        return sum;
    }

    double interestOn(const TVyrItem &object) const
    {
        double sum = 0;
        for (int period = 1; period <= m_period; ++period) {
            const double all = valueOf(m_plan.findRow(InvestmentRow::Total), InvestCode::Unfinished, period);
            const double interest = valueOf(m_plan.findRow(LoanServiceRow::NewInvestmentInterest), 0, period);
            sum += all > 0 ? interest * valueOf(&object, InvestCode::Unfinished, period) / all : 0;
        }
        return sum;
    }

    std::vector<TVyrItem *> boughtMaterials() const
    {
        std::vector<TVyrItem *> materials = leavesOf(m_plan.findRow(CostRow::Materials));
        std::erase_if(materials, [](TVyrItem *row) { return !partnerLinksOf(*row, RowGroup::Suppliers); });
        return materials;
    }

    double debtOf(RowKey partners) const { return debtOf(m_plan.findRow(partners)); }
    double debtOf(const TVyrItem *partners) const
    {
        using namespace TermsCode;
        double sum = 0;
        for (int code : {LongDebt, VatInLongDebt, ExciseInLongDebt, ShortDebt, VatInShortDebt, ExciseInShortDebt})
            sum += valueOf(partners, code, m_period);
        return sum;
    }

    double advancesLeft(RowKey partners) const
    {
        const double left = paid(partners, Term::Advance) - paid(partners, Term::AgainstAdvance);
        const bool sells = partners == PartnerRow::Sales;
        return sells ? left : left + paid(partners, Term::LongAdvance) - paid(partners, Term::AgainstLongAdvance);
    }

    double paid(RowKey partners, int term) const
    {
        return soFar(partners, TermsCode::amount(term)) + soFar(partners, TermsCode::vat(term))
            + soFar(partners, TermsCode::excise(term));
    }

    std::vector<TVyrItem *> wagesAndTaxes() const
    {
        std::vector<TVyrItem *> rows = m_plan.family(Family::Payments)->rows();
        std::erase_if(rows, [](const TVyrItem *row) { return row->IsDeleted() || isFundContribution(row->id()); });
        return rows;
    }

    // The totals of the partners hold land, and most opening debts.
    double cashOfPartners() const
    {
        const double otherDebts = soFar(DebtRow::Payables) - soFar(DebtRow::ForMaterials) - soFar(DebtRow::ForAssets);
        return soFar(PartnerRow::Sales, CashLine::Received) - soFar(PartnerRow::Purchases, CashLine::Paid)
            - soFar(PartnerRow::AssetPurchases, CashLine::Paid) + soFar(DebtRow::AdvancesPaid) - otherDebts;
    }

    double taxesAndWagesPaid() const
    {
        double sum = soFar(ForecastRow::VatDue) - soFar(ForecastRow::VatSetOff) + soFar(TaxRow::ImportDuties)
            + soFar(TaxRow::ExportDuties) + soFar(RevenueRow::Total, ProductCode::Excise)
            - soFar(CostRow::Materials, Material::ExciseOffset);
        for (const TVyrItem *terms : wagesAndTaxes())
            sum += soFar(terms, Payment::Paid);
        return sum;
    }

    double otherCostsPaid() const
    {
        double sum = soFar(TaxRow::VatOnOtherCosts) + soFar(LeasingRow::Root, LeasingRootValue::Vat);
        for (RowKey group : {CostRow::OtherVariable, CostRow::Overheads}) {
            for (const TVyrItem *cost : leavesOf(m_plan.findRow(group))) {
                if (!cost->HasAnyEcoFlag({EcoFlag::Staff, EcoFlag::Tax, EcoFlag::Depreciation})
                    && !cost->isWithin(*m_plan.findRow(CostRow::Taxes)))
                    sum += soFar(cost);
            }
        }
        return sum;
    }

    double otherCash() const
    {
        const double sales = soFar(AssetRow::Total, AssetCode::SaleProceeds)
            + soFar(CostRow::Materials, Material::SaleProceeds) + soFar(TaxRow::VatOnOtherSales);
        const double borrowed = soFar(LoanRow::Total, LoanTotalValue::Obtained)
            - soFar(LoanRow::Total, LoanTotalValue::Repaid) - soFar(LoanRow::Total, LoanTotalValue::InterestToPay);
        return sales + borrowed + enteredBelow(OperationRow::Income) - enteredBelow(OperationRow::Expenses)
            + soFar(OtherCashRow::Receipts) - soFar(OtherCashRow::Payments) - soFar(ProfitUseRow::PaidOut);
    }

    double enteredBelow(RowKey operations) const
    {
        double sum = 0;
        for (const TVyrItem *row : leavesOf(m_plan.findRow(operations))) {
            if (row->GetFamily()->GetFamilyNo() == Family::OtherOperations && !row->HasEcoFlag(EcoFlag::Computed))
                sum += soFar(row);
        }
        return sum;
    }

    const TProject &m_plan;
    const int m_period;
};

struct Equation {
    const char *name;
    double posted, kept;
    double rounding = 0;
};

std::vector<Equation> equationsOf(const TieOuts &t)
{
    using namespace ForecastRow;
    return {
        {"intangible assets", t.change(IntangibleAssets), t.intangibleAssets()},
        {"fixed assets", t.change(FixedAssets), t.fixedAssets()},
        {"unfinished investments", t.change(UnfinishedInvestments), t.unfinishedInvestments()},
        {"stocks", t.change(Stocks), t.stocks(), t.roundingOfStocks()},
        {"VAT on purchases", t.change(VatOnPurchases), t.vatOnPurchases()},
        {"VAT due", t.vatInForecast(), t.vatOfTaxes()},
        {"receivables", t.change(Receivables), t.receivables()},
        {"payables", t.change(Payables), t.payables(), t.unnoticedRepayments()},
        {"loans", t.change(LongTermLoans) + t.change(ShortTermLoans), t.loans()},
        {"retained profit", t.change(PlannedProfit), t.retainedProfit()},
        {"profit of the report", t.reportedProfit(), t.profit()},
        {"cash", t.change(Cash), t.cash()},
        {"the two sides", t.now(Assets), t.now(Liabilities)},
    };
}

std::set<int> periodsWithErrors(const TProject &plan)
{
    std::set<int> periods;
    for (const TFamily *family : plan.families()) {
        for (const TErrorItem &error : family->errors) {
            for (int period = error.DateIndex; period <= std::max(error.DateIndex, error.LastDateIndex); ++period)
                periods.insert(period);
        }
    }
    return periods;
}

// The prices that were paid for one of them, by period.
class PricesPaid {
public:
    void add(int period, double sum, double quantity)
    {
        if (quantity > 0 && sum > 0)
            m_prices.emplace(period, sum / quantity);
    }

    // One of those up to that period, or before all of them, the first.
    bool explain(int period, double price, double rounding = 0) const
    {
        auto known = std::ranges::subrange(m_prices.begin(), m_prices.upper_bound(period)) | std::views::values;
        if (known.empty())
            return m_prices.empty() || isNear(price, m_prices.begin()->second, m_prices.begin()->second, rounding);
        const auto [least, most] = std::ranges::minmax(known);
        return isNear(price, least, most, rounding);
    }

private:
    static bool isNear(double price, double least, double most, double rounding)
    {
        return price >= least * 0.999 - rounding && price <= most * 1.001 + rounding;
    }

    std::multimap<int, double> m_prices;
};

testing::AssertionResult costsWhatWasPaid(const TVyrItem &goods)
{
    using namespace PlanGoodsCode;
    PricesPaid paid;
    paid.add(0, valueOf(&goods, StockValue, 0), valueOf(&goods, GoodsCode::Stock, 0));
    for (int period = 1; period <= goods.lastPeriod(); ++period) {
        const double sum = valueOf(&goods, AcquisitionCost, period),
                     quantity = valueOf(&goods, GoodsCode::BoughtQuantity, period);
        paid.add(period, sum, quantity);
        if (valueOf(&goods, GoodsCode::Stock, period - 1) == 0) // it may hold customs that were paid ahead
            paid.add(period, sum + valueOf(&goods, StockValue, period - 1), quantity);
    }
    for (int period = 1; period <= goods.lastPeriod() && !goesBack(goods, GoodsCode::BoughtQuantity); ++period) {
        const auto now = [&](int code) { return valueOf(&goods, code, period); };
        const double before = valueOf(&goods, GoodsCode::Stock, period - 1);
        const double out = now(EcoCode::Quantity) + now(GoodsCode::Lost) - std::max(before, 0.0);
        const double cost =
            now(GoodsCode::CostOfSales) + now(LostValue) - (before > 0 ? valueOf(&goods, StockValue, period - 1) : 0);
        if (now(GoodsCode::Stock) < 0 && out > 0 && !paid.explain(period, cost / out))
            return testing::AssertionFailure()
                << "goods " << goods.GetIdentNo() << " cost " << cost / out << " in period " << period;
    }
    return testing::AssertionSuccess();
}

testing::AssertionResult isUsedAtWhatWasPaid(const TVyrItem &material)
{
    PricesPaid paid;
    paid.add(0, valueOf(&material, Material::StockSum, 0), valueOf(&material, Material::StockQuantity, 0));
    for (int period = 1; period <= material.lastPeriod(); ++period)
        paid.add(period, valueOf(&material, Material::BoughtPrice, period), 1);
    for (int period = 1; period <= material.lastPeriod() && !goesBack(material, Material::BoughtQuantity); ++period) {
        const auto now = [&](int code) { return valueOf(&material, code, period); };
        if (now(Material::StockQuantity) < -RestOfRounding && !paid.explain(period, now(Material::UsedPrice)))
            return testing::AssertionFailure() << "material " << material.GetIdentNo() << " is used at "
                                               << now(Material::UsedPrice) << " in period " << period;
    }
    return testing::AssertionSuccess();
}

// Once it is known what one costs: from its opening stock, or from the output of any period. What is made without any
// costs is used for nothing.
testing::AssertionResult isNeverUsedForNothing(const TPlanProductItem &product, const TVyrItem &material)
{
    bool isCostKnown = false, isMadeForNothing = false;
    for (int period = 1; period <= product.lastPeriod(); ++period)
        isCostKnown |= valueOf(&product, ProductCode::UnitCost, period) > Kopeck;
    for (int period = 1; isCostKnown && period <= product.lastPeriod(); ++period) {
        const double opening = std::max(valueOf(&material, Material::StockQuantity, period - 1), 0.0);
        if (valueOf(&product, ProductCode::Produced, period) > 0)
            isMadeForNothing = valueOf(&product, ProductCode::OutputCost, period) <= Kopeck;
        if (!isMadeForNothing && valueOf(&material, Material::UsedQuantity, period) > opening + RestOfRounding
            && valueOf(&material, Material::UsedPrice, period) <= 0)
            return testing::AssertionFailure()
                << "own material " << material.GetIdentNo() << " costs nothing in period " << period;
    }
    return testing::AssertionSuccess();
}

} // namespace

testing::AssertionResult openingStocksHoldMaterials(const TProject &plan)
{
    const auto isMissing = [](const Norm *norm) {
        double bought = 0;
        for (int period = 1; period <= norm->resource().lastPeriod(); ++period)
            bought += valueOf(&norm->resource(), Material::BoughtPrice, period);
        return norm->norm[1] > 0 && norm->list().entry() == Entry::Unit && !norm->list().inMoney() && bought > 0
            && norm->GetValue(1, NormValue::StockUnitMoney) <= 0;
    };
    for (const TPlanProductItem *product : productsOf(plan)) {
        if (valueOf(product, ProductCode::Stock, 0) > 0 && valueOf(product, ProductCode::StockValue, 0) > 0
            && valueOf(product, ProductCode::Produced, 1) == 0 && !product->HasWIP()
            && std::ranges::any_of(product->norms(), isMissing))
            return testing::AssertionFailure() << "the stock of " << product->GetIdentNo() << " lacks a material";
    }
    return testing::AssertionSuccess();
}

testing::AssertionResult outputBearsSharedCosts(const TProject &plan)
{
    constexpr int NothingToShareBy = 11055;
    if (!plan.makesProducts()
        || std::ranges::count(plan.family(Family::Costs)->errors, NothingToShareBy, &TErrorItem::MessageID) > 0)
        return testing::AssertionSuccess();
    for (int period = 1; period <= plan.periods().lastIndex(); ++period) {
        double shares = 0;
        bool isAnyMade = false;
        for (const TPlanProductItem *product : productsOf(plan)) {
            const bool isAtDirectCosts =
                product->IsSemiProduct() && product->GetWIPMethod() != Valuation::ProductionCost;
            isAnyMade |= !isAtDirectCosts && valueOf(product, ProductCode::Produced, period) > 0;
            shares += valueOf(product, ProductCode::IndirectShare, period);
        }
        if (isAnyMade && valueOf(plan.findRow(CostRow::ThirdPartyServices), EcoCode::Sum, period) > 0
            && std::abs(shares - 1) > 0.001)
            return testing::AssertionFailure()
                << "in period " << period << " the output bears " << shares << " of the shared costs";
    }
    return testing::AssertionSuccess();
}

testing::AssertionResult shortagesCostWhatWasPaid(const TProject &plan)
{
    for (TPlanProductItem *product :
        plan.makesProducts() ? productsBelow(*plan.findRow(RevenueRow::Total)) : std::vector<TPlanProductItem *>()) {
        const TVyrItem *material = product->ownMaterial();
        if (testing::AssertionResult holds =
                material ? isNeverUsedForNothing(*product, *material) : testing::AssertionSuccess();
            !holds)
            return holds;
    }
    if (plan.GetEntType() == Activity::Trade) {
        for (const TVyrItem *goods : leavesOf(plan.findRow(GoodsRow::Total))) {
            if (testing::AssertionResult holds = costsWhatWasPaid(*goods); !holds)
                return holds;
        }
    }
    for (const TVyrItem *material : leavesOf(plan.makesProducts() ? plan.findRow(CostRow::Materials) : nullptr)) {
        const bool isKept = partnerLinksOf(*material, RowGroup::Suppliers)
            && !static_cast<const TExpensesItem *>(material)->NormsInMoney();
        if (testing::AssertionResult holds = isUsedAtWhatWasPaid(*material); isKept && !holds)
            return holds;
    }
    return testing::AssertionSuccess();
}

namespace {

struct Store {
    const TVyrItem *row;
    int quantity, value; // codes
    int addedQuantity, addedValue;
};

std::vector<Store> storesOf(const TProject &plan)
{
    std::vector<Store> stores;
    if (plan.GetEntType() == Activity::Trade) {
        for (const TVyrItem *goods : leavesOf(plan.findRow(GoodsRow::Total)))
            stores.push_back({goods, GoodsCode::Stock, PlanGoodsCode::StockValue, GoodsCode::BoughtQuantity,
                PlanGoodsCode::AcquisitionCost});
    }
    if (!plan.makesProducts())
        return stores;
    for (const TVyrItem *product : productsBelow(*plan.findRow(RevenueRow::Total)))
        stores.push_back(
            {product, ProductCode::Stock, ProductCode::StockValue, ProductCode::Produced, ProductCode::OutputCost});
    for (const TVyrItem *material : leavesOf(plan.findRow(CostRow::Materials))) {
        const bool isOwn = material->HasEcoFlag(EcoFlag::OwnProduced);
        if (!static_cast<const TExpensesItem *>(material)->NormsInMoney())
            stores.push_back({material, Material::StockQuantity, Material::StockSum,
                isOwn ? Material::ReceivedQuantity : Material::BoughtQuantity,
                isOwn ? Material::ReceivedSum : Material::BoughtSum});
    }
    return stores;
}

double worthOf(const Store &store, int period)
{
    const auto *product = dynamic_cast<const TPlanProductItem *>(store.row);
    return period == 0 && product ? double(product->openingStockValue().toReal())
                                  : valueOf(store.row, store.value, period);
}

// What is paid before there is anything waits for it: the costs of a product, or the customs on goods.
bool isStillEmpty(const Store &store, int period)
{
    return store.row->GetData(period, store.addedQuantity) == Fixed()
        && store.row->GetData(period, store.quantity) == Fixed()
        && store.row->GetData(period - 1, store.quantity) == Fixed();
}

} // namespace

testing::AssertionResult emptyStocksAreWorthNothing(const TProject &plan)
{
    for (const Store &store : storesOf(plan)) {
        const auto &[row, quantity, value, addedQuantity, addedValue] = store;
        if (row->GetData(0, quantity) == Fixed() && row->GetData(0, value) != Fixed())
            continue; // entered so, which is a problem of its own
        for (int period = 1; period <= row->lastPeriod(); ++period) {
            const double left = valueOf(row, value, period);
            if (row->GetData(period, quantity) == Fixed() && std::abs(left) > RestOfRounding
                && !isStillEmpty(store, period))
                return testing::AssertionFailure() << row->className() << ' ' << row->GetIdentNo()
                                                   << " has run out in period " << period << ", and is worth " << left;
        }
    }
    return testing::AssertionSuccess();
}

static bool isIdle(const TPlanProductItem &product, int period)
{
    const auto consumes = [period](const Norm *norm) { return norm->used(period) > 0; };
    return product.GetPNValue(period) <= Fixed() && std::ranges::none_of(product.norms(), consumes)
        && std::ranges::none_of(product.semiProductNorms(), consumes);
}

testing::AssertionResult idleProductsGainNothing(const TProject &plan)
{
    for (const TPlanProductItem *product : productsOf(plan)) {
        double inProgress = valueOf(product, ProductCode::InProgress, 0), inStock = 0;
        for (int period = 1; period <= product->lastPeriod(); ++period) {
            const ProductValue &now = product->costValues()[std::size_t(period)];
            const double gained = now.inProgress - std::exchange(inProgress, now.inProgress),
                         stored = now.stock - std::exchange(inStock, now.stock)
                - valueOf(product->mineralTax(), 0, period); // it waits for the next output
            const bool isEmpty = product->GetQValue(period) == Fixed() && product->GetQValue(period - 1) == Fixed();
            if (isIdle(*product, period) && (gained > Kopeck || (isEmpty && period > 1 && stored > RestOfRounding)))
                return testing::AssertionFailure()
                    << "product " << product->GetIdentNo() << " is idle in period " << period << ", but " << gained
                    << " more is in progress and " << stored << " in stock";
        }
    }
    return testing::AssertionSuccess();
}

// Until it runs short, or something is added without a price. What was paid ahead belongs to all that comes in next.
static testing::AssertionResult isWorthWhatWasPaid(const Store &store)
{
    constexpr double Enough = 10; // for its average not to suffer from rounding
    PricesPaid paid;
    double paidAhead = 0, moved = 0;
    for (int period = 0; period <= store.row->lastPeriod(); ++period) {
        const double quantity = valueOf(store.row, store.quantity, period), value = worthOf(store, period);
        const double added = period == 0 ? quantity : valueOf(store.row, store.addedQuantity, period),
                     cost = period == 0 ? value : valueOf(store.row, store.addedValue, period);
        if (period > 0 && isStillEmpty(store, period)) {
            paidAhead += cost;
            continue;
        }
        if (quantity < 0 || added < 0 || (added == 0) != (cost == 0))
            break;
        paid.add(period, std::exchange(paidAhead, 0) + cost, added);
        moved += added; // at prices with four decimals, whose rounding stays with the rest
        if (quantity > Enough && !paid.explain(period, value / quantity, moved * LastDecimal / quantity))
            return testing::AssertionFailure() << store.row->className() << ' ' << store.row->GetIdentNo()
                                               << " is worth " << value / quantity << " in period " << period;
    }
    return testing::AssertionSuccess();
}

testing::AssertionResult stocksAreWorthWhatWasPaid(const TProject &plan)
{
    for (const Store &store : storesOf(plan)) {
        if (testing::AssertionResult holds = isWorthWhatWasPaid(store); !holds)
            return holds;
    }
    return testing::AssertionSuccess();
}

// The balance goes on from what the periods with errors leave in it.
// Whoever returns more than he owes is owed the rest, and a supplier owes what he takes back.
static bool hasReturns(const TProject &plan)
{
    const auto isReturnedTo = [](const TVyrItem *row) {
        const auto *partner = dynamic_cast<const TPartnerItem *>(row);
        for (int period = 1; partner && period <= partner->lastPeriod(); ++period) {
            if (std::ranges::any_of(partner->tradedRows(),
                    [=](const TCustomerItem *traded) { return traded->GetData(period, LinkCode::Amount) < Fixed(); }))
                return true;
        }
        return false;
    };
    return std::ranges::any_of(plan.family(Family::Partners)->rows(), isReturnedTo);
}

testing::AssertionResult tiesOut(const TProject &plan)
{
    const std::set<int> skipped = periodsWithErrors(plan);
    const bool mayOweCustomers = hasReturns(plan);
    std::map<std::string, double> left;
    for (int period = 1; period <= plan.periods().lastIndex(); ++period) {
        if (skipped.contains(period)) {
            for (const Equation &equation : equationsOf({plan, period}))
                left[equation.name] = equation.posted - equation.kept;
            continue;
        }
        std::string faults;
        if (const double below = TieOuts(plan, period).belowZero(); skipped.empty() && below < -RestOfRounding)
            faults = "; stocks, assets or VAT to deduct are below zero: " + std::to_string(below);
        if (const double below = TieOuts(plan, period).debtsBelowZero();
            skipped.empty() && !mayOweCustomers && below < 0)
            faults += "; debts or advances are below zero: " + std::to_string(below);
        for (const auto &[name, posted, kept, rounding] : equationsOf({plan, period})) {
            if (std::abs(posted - kept - left[name]) > Kopeck + rounding)
                faults += std::string("; ") + name + ": " + std::to_string(posted) + " is off by "
                    + std::to_string(posted - kept - left[name]);
        }
        if (!faults.empty())
            return testing::AssertionFailure() << "period " << period << faults;
    }
    return testing::AssertionSuccess();
}

static bool hasProblem(const TErrorList &problems, int number, int period)
{
    return std::ranges::any_of(
        problems, [=](const TErrorItem &item) { return item.MessageID == number && item.DateIndex == period; });
}

testing::AssertionResult oilTaxMissesNothing(const TProject &plan)
{
    constexpr double MostInOtherMoney = 100; // in no year the law takes less than 400 roubles
    std::set<int> missed;
    bool isInRoubles = false;
    for (const TPlanProductItem *product : productsOf(plan)) {
        const auto *oil = dynamic_cast<const TOilTaxItem *>(product->mineralTax());
        for (int period = 1; oil && period <= oil->lastPeriod(); ++period) {
            if (std::abs(valueOf(product, ProductCode::Produced, period) - valueOf(oil, TaxCode::Base, period)) > 0.001)
                missed.insert(period);
            isInRoubles |= valueOf(plan.findRow(RateRow::OilTax), 0, period) > MostInOtherMoney;
        }
    }
    for (int period = 1; period <= plan.periods().lastIndex(); ++period) {
        const TErrorList &problems = plan.family(Family::Costs) ? plan.family(Family::Costs)->errors : TErrorList();
        if (missed.contains(period) != hasProblem(problems, Problem::OilSectionsDifferFromOutput.number, period))
            return testing::AssertionFailure() << "the oil of period " << period << " isn't what is taxed";
    }
    const bool isTold = hasProblem(plan.family(Family::Rates)->errors, Problem::AmountsInOtherCurrency.number, 0);
    if ((isInRoubles && !plan.IsNationalCurrency()) != isTold)
        return testing::AssertionFailure() << "the tax on oil is in another currency";
    return testing::AssertionSuccess();
}

testing::AssertionResult openingStocksAreHeld(const TProject &plan)
{
    if (!plan.makesProducts() || plan.GetPlanKind() == ProjectCreateStruct::NewEnterpriseProject)
        return testing::AssertionSuccess();
    const TFamily &products = *plan.family(Family::Revenue);
    const auto isOfBalance = [](const TErrorItem &error) { return error.DateIndex == 0 && error.GroupNo == 0; };
    if (std::ranges::any_of(products.errors, isOfBalance))
        return testing::AssertionSuccess();
    double rest = 0;
    for (RowKey line : {StockLine::Animals, StockLine::FinishedGoods, StockLine::WorkInProgress})
        rest += valueOf(plan.findRow(line), 0, 0);
    for (int code : {ProductCode::StockValue, ProductCode::Unfinished})
        rest -= valueOf(plan.findRow(RevenueRow::Total), code, 0);
    const bool isTold = hasProblem(products.warnings, Problem::AnimalsNotInProducts.number, 0)
        || hasProblem(products.warnings, Problem::WorkInProgressNotPlanned.number, 0);
    if ((rest > double(plan.GetScaleValue()) * LastDecimal) == isTold)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "no product holds " << rest << " of the opening balance";
}
