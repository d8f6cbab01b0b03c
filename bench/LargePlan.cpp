#include "LargePlan.h"

#include "model/economy/RowEdits.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/loans/LoansFamily.h"
#include "model/names/AssetRows.h"
#include "model/names/CostRows.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/PartnersFamily.h"
#include "model/partners/TermsCodes.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"
#include "model/plan/products/PlanProductItem.h"

namespace {

constexpr std::size_t Materials = 200, NormsPerProduct = 10, SemiLevels = 3, SemiNormsPerProduct = 3;
constexpr int Overheads = 50;
constexpr int PartnersOfEachRole = 25, Assets = 200, Loans = 10; // of an enterprise

// No two periods in a row are alike.
void fill(TVyrItem &row, int code, int value)
{
    for (int period = 1; period <= row.lastPeriod(); ++period)
        row.SetData(period, code, Fixed::whole(value + period % 7));
}

void fillNorm(NormList &norms, TVyrItem &product, double amount)
{
    Norm &norm = norms.ensure(product);
    for (int period = 1; period <= product.lastPeriod(); ++period)
        norm.SetValue(period, NormValue::Entered, amount);
}

int firstPartnerId(int role) { return role == TPartnerRecord::Buyer ? 1 : 1 + PartnersOfEachRole; }

} // namespace

LargePlan::LargePlan(TProject &plan, Scope scope, std::size_t productCount) : m_plan(plan), m_scope(scope)
{
    plan.command([&] {
        if (isEnterprise()) {
            addPartners();
            for (int i = 0; i < Assets; ++i)
                addAsset(i);
            for (int i = 0; i < Loans; ++i)
                addLoan(i);
        }
        while (scope == ProductsFirst && m_products.size() < productCount)
            addProduct(false);
        while (m_materials.size() < Materials)
            addMaterial();
        for (int i = 0; i < Overheads; ++i)
            fill(
                add(CostRow::Overheads, "TExpensesItem", {.flags = EcoSet{EcoFlag::SumOnly}}), EcoCode::Sum, 10000 + i);
        const std::size_t perLevel = scope == Workshops ? productCount / 10 : 0;
        while (m_products.size() < productCount)
            addProduct(m_products.size() < perLevel * SemiLevels);
        for (std::size_t product = 0; product < productCount; ++product)
            fillNorms(product);
        if (scope == Workshops)
            useSemiProducts(perLevel);
    });
}

TVyrItem &LargePlan::add(RowKey group, const char *className, ItemParams params) const
{
    params.name = QStringLiteral("Статья");
    params.vatRate = Fixed::whole(18);
    return insertRow(requireRow(m_plan, group), QString::fromLatin1(className), params);
}

void LargePlan::addMaterial()
{
    TVyrItem &material =
        add(CostRow::RawMaterials, "TMatResourcesItem", {.flags = EcoSet{EcoFlag::Material, EcoFlag::CommonUnit}});
    chooseOnlyPartner(material, RowGroup::Suppliers, TPartnerRecord::ResourceSupplier, m_materials.size());
    fill(material, Material::OnlySupplierQuantity, 10000);
    fill(material, Material::OnlySupplierPrice, 10 + int(m_materials.size()));
    m_materials.push_back(&material);
}

void LargePlan::addProduct(bool isSemi)
{
    const std::size_t number = m_products.size();
    ItemParams params{.flags = isSemi ? EcoSet{EcoFlag::SemiProduct} : EcoSet()};
    if (m_scope == Workshops)
        params.flags = params.flags->with({EcoFlag::WorkInProgress, EcoFlag::WorkInProgressByPercent});
    else if (m_scope == Unfinished)
        params.flags = params.flags->with({EcoFlag::WorkInProgress});
    if (params.flags->has(EcoFlag::WorkInProgress))
        params.valuation = int(Valuation::ProductionCost);
    TVyrItem &product = *m_products.emplace_back(&add(RevenueRow::Total, TPlanProductItem::ClassName, params));
    chooseOnlyPartner(product, RowGroup::Customers, TPartnerRecord::Buyer, number);
    fill(product, ProductCode::Produced, 100);
    fill(product, ProductCode::OnlyCustomerQuantity, isSemi ? 10 : 90);
    fill(product, ProductCode::OnlyCustomerPrice, 2000 + int(number));
    if (m_scope == Workshops)
        fill(product, ProductCode::WipPercent, 10);
}

void LargePlan::fillNorms(std::size_t product) const
{
    for (std::size_t i = 0; i < NormsPerProduct; ++i) {
        auto &material = static_cast<TExpensesItem &>(*m_materials[(product * 7 + i * 19) % Materials]);
        fillNorm(*material.MasterList(), *m_products[product], 0.1 * double(i + 1));
    }
}

// Each level is made of the one before it, and the finished products of the last.
void LargePlan::useSemiProducts(std::size_t perLevel) const
{
    for (std::size_t user = perLevel; user < m_products.size(); ++user) {
        const std::size_t levelBelow = std::min(user / perLevel, SemiLevels) - 1;
        for (std::size_t i = 0; i < SemiNormsPerProduct; ++i) {
            TVyrItem &semi = *m_products[levelBelow * perLevel + (user + i * 11) % perLevel];
            fillNorm(*static_cast<TPlanProductItem &>(semi).consumers(), *m_products[user], 0.02);
        }
    }
}

void LargePlan::addPartners() const
{
    TPartnersFamily &partners = TPartnersFamily::of(m_plan);
    for (int role : {TPartnerRecord::Buyer, TPartnerRecord::ResourceSupplier}) {
        const bool isBuyer = role == TPartnerRecord::Buyer; // the debts to suppliers count as long-term ones
        const int debt = isBuyer ? Term::ShortDebt : Term::LongDebt,
                  repayment = isBuyer ? Term::ShortRepayment : Term::LongRepayment;
        for (int id = firstPartnerId(role); id < firstPartnerId(role) + PartnersOfEachRole; ++id) {
            partners.AddPartnerRecord({.ID = id, .Name = QString::number(id), .Status = std::uint16_t(1 << role)});
            TPartnerItem &terms = *partners.FindPartnerRow(id, role);
            for (int period = 1; period <= terms.lastPeriod(); ++period) {
                terms.SetData(period, TermsCode::percent(Term::AtOnce), Fixed::whole(40));
                terms.SetData(period, TermsCode::percent(debt), Fixed::whole(60));
                terms.SetData(period, TermsCode::percent(repayment), Fixed::whole(70));
            }
        }
    }
}

void LargePlan::chooseOnlyPartner(TVyrItem &row, int group, int role, std::size_t number) const
{
    if (!isEnterprise())
        return;
    const int id = firstPartnerId(role) + int(number) % PartnersOfEachRole;
    TPartnerLinksObject &links = *partnerLinksOf(row, group);
    links.add(*TPartnersFamily::of(m_plan).FindPartnerRow(id, role));
    links.remove(*links.rows().front());
}

// Half of them stand at the start; the others are bought in the course of the plan.
void LargePlan::addAsset(int number)
{
    const bool isOld = number % 2 == 0;
    const Fixed cost = Fixed::whole(500000 + 1000 * number);
    TVyrItem &group = requireRow(m_plan, AssetRow::Machinery);
    group.SetDeleted(false);
    TFundsItem &asset =
        dynamic_cast<TFundsFamily &>(*m_plan.family(Family::FixedAssets))
            .addAsset(group, isOld ? AssetOrigin::Existing : AssetOrigin::Planned, QStringLiteral("Станок"));
    if (isOld)
        asset.SetData(0, AssetCode::Cost, cost);
    asset.SetUsefulLife(120);
    if (!m_firstAsset)
        m_firstAsset = &asset;
    if (isOld)
        return;
    const int period = 1 + number * asset.lastPeriod() / Assets;
    auto &investment = *static_cast<TNewFundsItem &>(asset).investment();
    partnerLinksOf(investment, RowGroup::AssetSuppliers)
        ->rows()
        .front()
        ->SetData(period, InvestCode::Acquisition, cost);
    investment.SetCommissionPeriod(period);
}

void LargePlan::addLoan(int number) const
{
    TLoansFamily &loans = dynamic_cast<TLoansFamily &>(*m_plan.family(Family::Loans));
    const TDateManager &periods = m_plan.periods();
    const int first = 1 + number, last = periods.lastIndex(), instalment = 100000;
    TLoanItem &loan = loans.addLoan({.number = loans.NextAgreementIdent(true),
        .name = QStringLiteral("Кредит"),
        .term = {periods.GetDate(first), periods.GetDate(last)},
        .interestStart = periods.GetDate(first),
        .annualRate = Fixed::whole(12)});
    loan.SetData(first, TLoanItem::Obtained, Fixed::whole(instalment * (last - first)));
    for (int period = first + 1; period <= last; ++period)
        loan.SetData(period, TLoanItem::Repaid, Fixed::whole(instalment));
}
