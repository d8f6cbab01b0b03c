#include "RandomPlan.h"

#include "model/economy/revenue/GoodsItem.h"
#include "model/loans/LoansFamily.h"
#include "model/names/AssetRows.h"
#include "model/names/LoanRows.h"
#include "model/names/StatementRows.h"
#include "model/names/TaxRows.h"
#include "model/partners/CustomerItem.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/SupplierRows.h"
#include "model/plan/assets/AssetCodes.h"
#include "model/plan/taxes/MineralTaxItems.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/trade/PlanGoodsItems.h"
#include "model/problems/ProblemTable.h"

// What takes the errors out of a random plan.

void RandomPlan::settle(Supply supply)
{
    constexpr int MostRounds = 40;
    m_supply = supply;
    bool changed = true;
    for (int round = 0; changed && round < MostRounds; ++round) {
        plan->command([this] {
            for (const TPlanProductItem *product : products())
                planConsumption(*product);
        });
        plan->command(
            [&] { changed = (supply != Short && (makeWhatIsLacking() || buyWhatIsLacking())) || coverOpeningWork(); });
    }
    if (supply != Short) {
        plan->command([this] { payInAdvance(); });
        plan->command([this] { chargeAllOil(); });
    }
    plan->command([this] { enterOpeningBalance(); });
}

// Work in progress takes a little more than the output needs, unless a percentage tells how much. What is never made
// again takes nothing.
void RandomPlan::planConsumption(const TPlanProductItem &product)
{
    const int lastEntered = !product.hasWipByPercent() ? last() : product.GetData(0, ProductCode::InProgress) > Fixed();
    int lastOutput = last();
    while (lastOutput > 0 && product.GetPNValue(lastOutput) <= Fixed())
        --lastOutput;
    for (const auto norms : {product.norms(), product.semiProductNorms()}) {
        for (Norm *norm : norms) {
            const bool normFollows =
                product.hasWipByPercent() && norm->resource().HasEcoFlag(EcoFlag::EntersWorkInProgress);
            for (int period = 1; norm->HasWIP() && period <= (normFollows ? last() : lastEntered); ++period) {
                const double needed = !normFollows ? std::ceil(norm->forOutput(period)) : period <= lastOutput ? 90 : 0;
                norm->SetValue(period, NormValue::UsedQuantity, needed * (1 + period % 3 * 0.02));
            }
        }
    }
}

// Sometimes to the last unit, so that the stock ends.
bool RandomPlan::topUp(TVyrItem &stock, int stockCode, TVyrItem &source, int code)
{
    if (m_supply == Late)
        return makeGood(stock, stockCode, source, code);
    const bool carriesShortage = !stock.HasEcoFlag(EcoFlag::OwnProduced);
    Fixed added;
    for (int period = 1; period <= last(); ++period) {
        Fixed lacking = Fixed() - stock.GetData(period, stockCode) - (carriesShortage ? added : Fixed());
        if (lacking <= Fixed())
            continue;
        if (!oneIn(3))
            lacking += number(amount(80));
        source.SetData(period, code, source.GetData(period, code) + lacking);
        added += lacking;
    }
    return added > Fixed();
}

// Some time later, to the last unit.
bool RandomPlan::makeGood(TVyrItem &stock, int stockCode, TVyrItem &source, int code)
{
    const int period = between(1, last());
    const Fixed lacking = Fixed() - stock.GetData(period, stockCode);
    if (lacking <= Fixed())
        return false;
    source.SetData(period, code, source.GetData(period, code) + lacking);
    return true;
}

bool RandomPlan::makeWhatIsLacking()
{
    bool changed = false;
    for (TPlanProductItem *product : products()) {
        changed |= topUp(*product, ProductCode::Stock, *product, ProductCode::Produced);
        if (TVyrItem *material = product->ownMaterial())
            changed |= topUp(*material, Material::StockQuantity, *product, ProductCode::ToMaterials);
    }
    return changed;
}

bool RandomPlan::buyWhatIsLacking()
{
    bool changed = false;
    for (TVyrItem *bought : boughtRows()) {
        TCustomerItem &supplier = *partnerLinksOf(*bought, RowGroup::Suppliers)->rows().front();
        const auto *material = dynamic_cast<const TExpensesItem *>(bought);
        if (material && material->NormsInMoney()) {
            changed |= topUp(*bought, Material::StockSum, supplier, SupplierCode::Sum);
        } else if (topUp(*bought, material ? int(Material::StockQuantity) : GoodsCode::Stock, supplier,
                       SupplierCode::Quantity)) {
            changed = true;
            if (supplier.GetData(1, SupplierCode::Price) == Fixed()) // nobody has thought of buying that
                type(supplier, SupplierCode::Price, always(100));
        }
    }
    return changed;
}

// What is set off beyond the advances.
void RandomPlan::payInAdvance()
{
    for (const TErrorItem &error : plan->family(Family::Partners)->errors) {
        if (error.MessageID != Problem::ReceivedAdvancesOverused.number
            && error.MessageID != Problem::PaidAdvancesOverused.number)
            continue;
        auto &terms = dynamic_cast<TPartnerItem &>(row({Family::Partners, error.GroupNo, error.IdentNo}));
        const Fixed setOff = terms.paidBy(error.DateIndex, Term::AgainstAdvance)
            + (terms.GetGroupNo() == RowGroup::Customers ? Fixed()
                                                         : terms.paidBy(error.DateIndex, Term::AgainstLongAdvance));
        const int advance = TermsCode::amount(Term::Advance);
        terms.SetData(error.DateIndex, advance, terms.GetData(error.DateIndex, advance) + setOff);
    }
}

// The last section of an oil field yields what the others don't, and the tax is in the plan's own currency.
void RandomPlan::chargeAllOil()
{
    for (const TPlanProductItem *product : products()) {
        const auto *field = dynamic_cast<const TOilTaxItem *>(product->mineralTax());
        for (int period = 1; field && period <= last(); ++period) {
            TOilSectionItem &section = *field->sections().back();
            section.SetData(period, TOilSectionItem::Production,
                section.GetData(period, TOilSectionItem::Production) + product->GetData(period, ProductCode::Produced)
                    - field->GetData(period, TaxCode::Base));
        }
        for (int period = 1; field && !plan->IsNationalCurrency() && period <= last(); ++period)
            row(RateRow::OilTax).SetData(period, 0, number(amount(12)));
    }
}

bool RandomPlan::coverOpeningWork()
{
    constexpr int OpeningWorkExceeded = 11565;
    if (!plan->makesProducts())
        return false;
    bool changed = false;
    for (const TErrorItem &error : plan->family(Family::Revenue)->errors) {
        if (error.MessageID != OpeningWorkExceeded)
            continue;
        TVyrItem &product = row({Family::Revenue, error.GroupNo, error.IdentNo});
        product.SetData(0, ProductCode::InProgress, product.GetData(0, ProductCode::InProgress) * Fixed::whole(5));
        changed = true;
    }
    return changed;
}

void RandomPlan::enterOpeningBalance()
{
    enum Line {
        Land = 1210,
        ConstructionSince2011 = 1510,
        VatOnPurchases = 2200,
        LongTermReceivables = 2300,
        Receivables = 2400,
        AdvancesPaid = 2450,
        FinancialInvestments = 2500, // enough for all loans that come back
        Cash = 2600,
        Suppliers = 6210,
        Staff = 6240,
        Funds = 6250,
        Taxes = 6260,
        OtherCreditors = 6280,
        Capital = 4100
    };
    const auto opening = [this](RowKey key, int code) {
        const TVyrItem *source = plan->findRow(key);
        return source ? source->GetData(0, code) : Fixed();
    };
    const Fixed land = opening(AssetRow::Land, AssetCode::Residual),
                intangibles = opening(AssetRow::Intangible, AssetCode::Residual);
    const Fixed advances = opening(CostRow::Materials, Material::ExciseInStock) + Fixed::whole(900000);
    const RowKey products = plan->makesProducts() ? RevenueRow::Total : GoodsRow::Total;
    std::map<int, Fixed> assets = {{AssetLine::Intangibles.ident, intangibles}, {Land, land},
        {AssetLine::FixedAssets.ident, opening(AssetRow::Total, AssetCode::Residual) - land - intangibles},
        {balanceRow(*plan, AssetLine::Construction.ident).CanStoreValue(0, 0) ? AssetLine::Construction.ident
                                                                              : ConstructionSince2011,
            opening(InvestmentRow::Total, InvestCode::Unfinished)},
        {StockLine::Materials.ident, opening(CostRow::Materials, Material::StockSum)},
        {StockLine::WorkInProgress.ident, plan->makesProducts() ? opening(products, ProductCode::Unfinished) : Fixed()},
        {StockLine::FinishedGoods.ident, opening(products, ProductCode::StockValue)},
        {LongTermReceivables, Fixed::whole(900000)}, {Receivables, advances + Fixed::whole(900000)},
        {FinancialInvestments, Fixed::whole(900000)}, {Cash, Fixed::whole(5000000)}};

    assets[VatOnPurchases] = number(amount(oneOf({0.0, 9000.0, 900000.0}))); // a lot lasts for many periods

    Fixed &animals = assets[StockLine::Animals.ident]; // that the products are
    for (const RowKey line : {StockLine::WorkInProgress, StockLine::FinishedGoods}) {
        const Fixed part =
            plan->makesProducts() && oneIn(4) ? assets[line.ident] / Fixed::whole(between(1, 2)) : Fixed();
        assets[line.ident] = assets[line.ident] - part;
        animals += part;
    }
    if (plan->makesProducts() && oneIn(4))
        animals += number(amount(90000)); // and others

    using namespace BorrowingLine;
    std::map<int, Fixed> liabilities = {{LongTermCredits.ident, {}}, {LongTermLoans.ident, {}},
        {ShortTermCredits.ident, {}}, {ShortTermLoans.ident, {}}};
    for (Line creditors : {Suppliers, Staff, Funds, Taxes, OtherCreditors}) // enough for all that the plan repays
        liabilities[creditors] = Fixed::whole(2000000);
    for (const TLoanItem *loan : familyOf<TLoansFamily>(*plan, Family::Loans).loans()) {
        const bool isCredit = loan->kind() != LoanKind::Loan;
        const RowKey line = loan->isLongTerm() ? (isCredit ? LongTermCredits : LongTermLoans)
                                               : (isCredit ? ShortTermCredits : ShortTermLoans);
        liabilities[line.ident] += loan->IsNewAgreement() ? Fixed() : loan->owed(0);
    }

    Fixed capital;
    for (const auto &[ident, value] : assets) {
        balanceRow(*plan, ident).SetData(0, 0, value);
        capital += value;
    }
    for (const auto &[ident, value] : liabilities) {
        balanceRow(*plan, ident).SetData(0, 0, value);
        capital = capital - value;
    }
    balanceRow(*plan, AdvancesPaid).SetData(0, 0, advances);
    balanceRow(*plan, Capital).SetData(0, 0, capital);
}
