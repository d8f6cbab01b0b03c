#include "RandomPlan.h"

#include "tests/model/Books.h"

#include "model/economy/ChildSums.h"
#include "model/economy/TaxRate.h"
#include "model/leasing/LeasingFamily.h"
#include "model/loans/LoansFamily.h"
#include "model/names/AssetRows.h"
#include "model/names/PartnerRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/partners/CustomerRows.h"
#include "model/partners/DebtItems.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/PartnerTotals.h"
#include "model/partners/PartnersFamily.h"
#include "model/partners/SupplierRows.h"
#include "model/partners/TermsCodes.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"
#include "model/plan/taxes/MineralTaxItems.h"
#include "model/plan/taxes/PaymentFamily.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/trade/PlanGoodsItems.h"
#include "model/problems/ProblemTable.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int PartnersOfEachRole = 3;
constexpr int Dollar = 840, Tonne = 168;

double toKopeck(double money) { return std::round(money * 100) / 100; }
QString agreementOf(const TVyrItem &row)
{
    const auto *leased = dynamic_cast<const TCustomLeasingItem *>(&row);
    return leased ? leased->GetAgreement().GetName() : row.GetName();
}

double valueIn(const TVyrItem &row, int period, int code) { return double(row.GetData(period, code).toReal()); }

} // namespace

RandomPlan::RandomPlan(std::uint32_t seed, Supply supply) :
    TestPlan(Owned<TProject>()), m_startsLate(seed % 5 == 2 || seed % 5 == 4), m_random(seed)
{
    qputenv("TARVIK_DATA", TEMPLATES "/.."); // the units of measure
    create(int(seed % 6));
    const auto repeat = [this](int least, int most, void (RandomPlan::*step)()) {
        plan->command([&] {
            for (int count = between(least, most); count > 0; --count)
                (this->*step)();
        });
    };
    repeat(1, 1, &RandomPlan::addPartners);
    repeat(0, 3, &RandomPlan::changeEntry);
    repeat(1, 5, &RandomPlan::addRevenue);
    repeat(1, 1, &RandomPlan::planMineralTaxes);
    repeat(1, 4, &RandomPlan::addResource);
    repeat(0, 1, &RandomPlan::addIdleRows);
    repeat(1, 4, &RandomPlan::addWorkers);
    repeat(0, 4, &RandomPlan::addCost);
    repeat(0, 7, &RandomPlan::addAsset);
    repeat(0, 3, &RandomPlan::addLoan);
    for (auto step : {&RandomPlan::sellAsset, &RandomPlan::addLease, &RandomPlan::addTax})
        repeat(0, 2, step);
    for (auto step : {&RandomPlan::planOtherRows, &RandomPlan::planOpeningDebts, &RandomPlan::planTerms,
             &RandomPlan::planPayments, &RandomPlan::changePolicy})
        repeat(1, 1, step);
    repeat(0, 2, &RandomPlan::giveUpProduct);
    settle(supply);
    if (supply == Short)
        repeat(0, 2, &RandomPlan::overpay);
    repeat(0, 1, &RandomPlan::correctTerms);
    if (oneIn(5))
        plan->command([this] { repayInMoney(); });
}

VariantHost *RandomPlan::host()
{
    statementHost(); // registers the classes
    static ScriptedHost host;
    return &host;
}

void RandomPlan::create(int kindOfPlan)
{
    using Wishes = ProjectCreateStruct;
    constexpr int activities[] = {Wishes::Production, Wishes::Agriculture, Wishes::Trade, Wishes::Production,
        Wishes::Services, Wishes::OtherActivity};
    const bool isFarm = kindOfPlan == 1 || (kindOfPlan == 3 && oneIn(3));
    const PeriodKind kind = oneOf({PeriodKind::Month, PeriodKind::Quarter, PeriodKind::Quarter, PeriodKind::Year});
    const int months = monthsPerPeriod(kind);
    const int periods = between(1, kind == PeriodKind::Year ? 4 : kind == PeriodKind::Quarter ? 8 : 14);
    QDate start(between(2008, 2025), 1, 1);
    if (oneIn(2))
        start = start.addMonths(months * below(12 / months));
    Wishes wishes = wishesFor(false, isFarm ? int(Wishes::Agriculture) : activities[kindOfPlan], kind,
        start.addMonths(months), start.addMonths(months * periods));
    if (kindOfPlan == 1)
        wishes.FlagLetters = oneIn(2) ? u"E"_s : u"Ee"_s;
    wishes.PlanKind =
        oneOf({Wishes::Plan, Wishes::Plan, Wishes::OperatingEnterpriseProject, Wishes::NewEnterpriseProject});
    wishes.CurrencyID = oneIn(4) ? Dollar : Currency::Rouble;
    wishes.ScaleID = oneOf({0, 0, 0, 3, 6});
    wishes.ScaleValue = std::pow(10, wishes.ScaleID);
    plan = createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes)}, wishes, host());
    plan->SetBalanceViewType(2);
    for (char option : {Option::ReceivablesInPercent, Option::PayablesInPercent, Option::AssetPayablesInPercent})
        plan->setOption(option, !oneIn(5));
}

// Tools

double RandomPlan::amount(double about) { return toKopeck(about * between(500, 1500) / 1000); }

Numbers RandomPlan::amounts(double about, int gapInEach)
{
    Numbers values;
    while (int(values.size()) < last())
        values.push_back(gapInEach > 0 && oneIn(gapInEach) ? 0 : amount(about));
    return values;
}

Numbers RandomPlan::madeOrBought(double about, int gapInEach)
{
    Numbers values = amounts(about, gapInEach);
    if (m_startsLate)
        values.front() = 0;
    return values;
}

// In some plans a part of what was sold or bought first comes back in the last period.
Numbers RandomPlan::withReturns(Numbers values)
{
    if (oneIn(4))
        values.back() = -std::floor(values.front() / 9);
    return values;
}

RandomPlan::Rows RandomPlan::leavesOf(RowKey group) const
{
    const TVyrItem *top = plan->findRow(group);
    Rows leaves = top ? top->GetFamily()->displayOrder() : Rows();
    std::erase_if(leaves, [top](const TVyrItem *leaf) {
        return leaf == top || leaf->IsDeleted() || hasRowsBelow(*leaf) || !leaf->isWithin(*top)
            || leaf->HasEcoFlag(EcoFlag::Group);
    });
    return leaves;
}

RandomPlan::Rows RandomPlan::soldRows() const
{
    return leavesOf(plan->GetEntType() == Activity::Trade ? GoodsRow::Total : RevenueRow::Total);
}

RandomPlan::Rows RandomPlan::boughtRows() const
{
    Rows rows = leavesOf(plan->GetEntType() == Activity::Trade ? GoodsRow::Total : CostRow::Materials);
    std::erase_if(rows, [](const TVyrItem *bought) { return !partnerLinksOf(*bought, RowGroup::Suppliers); });
    return rows;
}

std::vector<TPlanProductItem *> RandomPlan::products() const
{
    return plan->makesProducts() ? productsBelow(row(RevenueRow::Total)) : std::vector<TPlanProductItem *>();
}

void RandomPlan::type(TVyrItem &target, int code, const Numbers &values, int first)
{
    int period = first;
    for (double value : values) {
        if (target.CanStoreValue(period, code))
            target.SetData(period, code, number(value));
        ++period;
    }
    m_typed.push_back(
        {{target.GetFamily()->GetFamilyNo(), target.GetGroupNo(), target.GetIdentNo()}, code, first, period - 1});
    notePayments(target, code, {first, period - 1});
}

// What an agreement pays of its interest or VAT.
void RandomPlan::notePayments(const TVyrItem &target, int code, PeriodRange periods)
{
    const TDateManager &calendar = plan->periods();
    const int family = target.GetFamily()->GetFamilyNo();
    if ((family == Family::Loans && code == TLoanItem::InterestToPay)
        || (family == Family::Leasing && target.GetIdentNo() == LeasingKind::VatToPay))
        m_typedPayments.push_back({agreementOf(target), calendar.GetDate(periods.from - 1),
            calendar.GetDate(std::min(periods.to, calendar.lastIndex()))});
}

void RandomPlan::shift(int months)
{
    plan->ShiftByMonths(months);
    for (TypedPayment &typed : m_typedPayments) {
        typed.from = typed.from.addMonths(months);
        typed.to = typed.to.addMonths(months);
    }
}

TVyrItem &RandomPlan::add(TVyrItem &parent, const char *className, ItemParams params)
{
    params.name = u"Статья %1"_s.arg(++m_names);
    return TestPlan::add(parent, className, params);
}

// Partners

// The first of each role is abroad.
void RandomPlan::addPartners()
{
    TPartnersFamily &partners = TPartnersFamily::of(*plan);
    constexpr int roles[] = {TPartnerRecord::Buyer, TPartnerRecord::ResourceSupplier, TPartnerRecord::AssetSupplier};
    for (int id = 1; id <= PartnersOfEachRole; ++id) {
        for (int role : roles)
            partners.AddPartnerRecord({.ID = id, .Name = u"Партнер %1"_s.arg(id), .Status = std::uint16_t(1 << role)});
    }
}

std::vector<TCustomerItem *> RandomPlan::choosePartners(TVyrItem &owner, int group)
{
    TPartnerLinksObject &links = *partnerLinksOf(owner, group);
    const int role = links.rows().front()->partnerRole(owner);
    const bool goesAbroad = plan->GetEntType() != Activity::Services && group != RowGroup::Debts; // as in dialogs
    for (int id = goesAbroad ? 1 : 2; id <= PartnersOfEachRole; ++id) {
        const TPartnerItem *partner = TPartnersFamily::of(*plan).FindPartnerRow(id, role);
        if (!partner || links.FindPartnerLink(id) || !oneIn(3))
            continue;
        TCustomerItem &added = links.add(*partner);
        if (oneIn(5))
            added.setMoneyUnit({plan->GetCurrencyID(), 1000});
        if (id == 1)
            added.setForeign(true);
    }
    if (links.Count() > 1 && oneIn(3))
        links.remove(*links.rows().front());
    return {links.rows().begin(), links.rows().end()};
}

// Revenue

ItemParams RandomPlan::anyProduct()
{
    const bool paysVat = !plan->GetOptionE();
    EcoSet flags = oneOf<EcoSet>({{}, {}, {EcoFlag::SemiProduct}, {EcoFlag::UsedAsMaterial}});
    flags = flags.with(oneOf<EcoSet>(
        {{}, {}, {EcoFlag::WorkInProgress}, {EcoFlag::WorkInProgress, EcoFlag::WorkInProgressByPercent}}));
    std::uint32_t options = paysVat && oneIn(4) ? ProductOption::Excise : 0;
    if (plan->GetEntType() == Activity::Production && oneIn(4)) {
        using namespace ProductOption;
        options |= oneOf({Oil, Mineral, Mineral | MineralTaxByQuantity});
    }
    return {.flags = flags.with({EcoFlag::CommonUnit}),
        .options = options,
        .valuation = flags.hasAny({EcoFlag::SemiProduct, EcoFlag::WorkInProgress}) ? between(1, 3) : 0,
        .vatRate = paysVat ? anyVatRate() : Fixed()};
}

void RandomPlan::addRevenueUnder(TVyrItem &group)
{
    TVyrItem *sold = nullptr;
    if (plan->makesProducts()) {
        ItemParams params = anyProduct();
        params.unit = Tonne;
        sold = &add(group, TPlanProductItem::ClassName, params);
        planProduct(static_cast<TPlanProductItem &>(*sold));
    } else if (plan->GetEntType() == Activity::Trade) {
        sold = &add(group, TGoodsItem::ClassName,
            {.flags = EcoSet{EcoFlag::CommonUnit},
                .unit = Tonne,
                .options = oneIn(3) ? GoodsOption::Excise : 0,
                .vatRate = anyVatRate()});
        planPurchases(*sold);
        type(*sold, GoodsCode::Lost, amounts(5, 2));
        if (oneIn(2)) {
            type(*sold, GoodsCode::Stock, {amount(100)}, 0);
            type(*sold, PlanGoodsCode::StockValue, {amount(9000)}, 0);
        }
    } else if (plan->GetEntType() == Activity::Services) {
        sold = &add(
            group, "TPlanServiceItem", {.flags = EcoSet{EcoFlag::CommonUnit}, .unit = Tonne, .vatRate = anyVatRate()});
    } else {
        sold = &add(group, "TPlanSimpleGainItem", {.flags = EcoSet{EcoFlag::SumOnly}});
    }
    planSales(*sold);
    if (plan->GetEntType() == Activity::Trade && oneIn(3))
        payCustomsAhead(*sold);
}

// Before anything comes in.
void RandomPlan::payCustomsAhead(TVyrItem &goods)
{
    TPartnerLinksObject &suppliers = *partnerLinksOf(goods, RowGroup::Suppliers);
    if (!suppliers.FindPartnerLink(1))
        suppliers.add(*TPartnersFamily::of(*plan).FindPartnerRow(1, TPartnerRecord::ResourceSupplier)).setForeign(true);
    for (int code : {SupplierCode::CustomsDuty, SupplierCode::ImportExcise})
        type(*suppliers.FindPartnerLink(1), code, {amount(90000)});
    for (TCustomerItem *supplier : suppliers.rows())
        type(*supplier, SupplierCode::Quantity, {0});
    for (TCustomerItem *customer : partnerLinksOf(goods, RowGroup::Customers)->rows())
        type(*customer, CustomerCode::Quantity, {0});
    for (const auto &[code, period] :
        {std::pair<int, int>(GoodsCode::Lost, 1), {GoodsCode::Stock, 0}, {PlanGoodsCode::StockValue, 0}})
        type(goods, code, {0}, period);
}

void RandomPlan::planProduct(TPlanProductItem &product)
{
    type(product, ProductCode::Produced, madeOrBought(600, product.hasWipByPercent() ? 0 : 5));
    if (oneIn(2) || m_startsLate) {
        type(product, ProductCode::Stock, {amount(400)}, 0);
        type(product, product.IsSemiProduct() ? ProductCode::SemiCost : ProductCode::StockValue, {amount(200000)}, 0);
    }
    type(product, ProductCode::WipPercent, madeOrBought(12, 6));
    if (oneIn(2))
        type(product, ProductCode::InProgress, {amount(90000)}, 0);
    if (product.consumers())
        planNorms(product, 0.3);
    for (TPlanProductItem *part : products()) {
        if (part->consumers() && part != &product && product.canUse(*part->consumers()) && oneIn(2))
            setNorm(*part, product, amount(0.2));
    }
    if (TVyrItem *material = product.ownMaterial()) {
        type(product, ProductCode::ToMaterials, amounts(100));
        type(*material, Material::StockQuantity, {amount(300)}, 0);
        type(*material, Material::StockSum, {amount(90000)}, 0);
        if (oneIn(2)) {
            type(*material, Material::SoldQuantity, amounts(20, 0));
            type(*material, Material::SaleProceeds, amounts(9000, 2));
        }
    }
}

// It is still sold, from a large last output, and what that has left in progress stays there.
void RandomPlan::giveUpProduct()
{
    const std::vector<TPlanProductItem *> all = products();
    if (all.empty() || last() < 2)
        return;
    TPlanProductItem &product = *oneOf(all);
    const int end = between(1, last() - 1);
    const Numbers none(std::size_t(last() - end));
    type(product, ProductCode::Produced, {amount(600 * last())}, end);
    type(product, ProductCode::Produced, none, end + 1);
    type(product, ProductCode::WipPercent, {amount(12)}, end);
    type(product, ProductCode::WipPercent, none, end + 1);
    for (const auto norms : {product.norms(), product.semiProductNorms()}) {
        for (Norm *norm : norms) {
            for (int period = end + 1; norm->list().entry() == Entry::Volume && period <= last(); ++period)
                norm->SetValue(period, NormValue::Entered, 0);
        }
    }
}

// Those on the value of a mineral take their base once it is sold.
void RandomPlan::planMineralTaxes()
{
    for (const TPlanProductItem *product : products()) {
        if (auto *oil = dynamic_cast<TOilTaxItem *>(product->mineralTax())) {
            if (oneIn(2))
                type(oil->addSection(u"Участок 2"_s), TOilSectionItem::Production, amounts(200));
            type(*oil->sections().back(), TOilSectionItem::Depletion, amounts(0.6, 0));
        } else if (TVyrItem *tax = product->mineralTax()) {
            const bool byQuantity = tax->HasEcoFlag(EcoFlag::CommonUnit);
            type(*tax, TaxCode::Rate, amounts(byQuantity ? 30 : 6000, 0));
            type(*tax, TaxCode::Base, amounts(byQuantity ? 500 : 400000));
        }
    }
}

// Beside others, with a VAT rate of their own.
void RandomPlan::addIdleRows()
{
    for (const Rows &rows : {soldRows(), boughtRows()}) {
        if (rows.empty())
            continue;
        TVyrItem &other = *oneOf(rows);
        ItemParams params;
        other.AskParam(params);
        params.id.reset();
        params.order.reset();
        params.vatRate = anyVatRate();
        add(*other.parent(), other.className(), params);
    }
}

void RandomPlan::planSales(TVyrItem &sold)
{
    const std::vector<TCustomerItem *> customers = choosePartners(sold, RowGroup::Customers);
    for (TCustomerItem *customer : customers) {
        if (!customer->columnOf(CustomerCode::Quantity)) {
            type(*customer, CustomerCode::Sum, amounts(500000));
            continue;
        }
        type(*customer, CustomerCode::Quantity, withReturns(amounts(200, 4)));
        type(*customer, CustomerCode::Price, amounts(2500, 0));
        type(*customer, CustomerCode::ExportDuty, amounts(9000));
        type(*customer, CustomerCode::Excise, amounts(20000));
    }
    if (customers.size() > 1 && customers.front()->columnOf(CustomerCode::Quantity) && oneIn(2))
        bringBackWhatOthersBuy(customers);
}

// At a price of their own.
void RandomPlan::bringBackWhatOthersBuy(std::span<TCustomerItem *const> customers)
{
    const int period = between(1, last());
    Fixed bought;
    for (const TCustomerItem *customer : customers.subspan(1))
        bought += customer->GetData(period, CustomerCode::Quantity);
    type(*customers.front(), CustomerCode::Quantity, {-double(bought.toReal())}, period);
}

// Costs

void RandomPlan::addResource()
{
    if (plan->GetEntType() == Activity::Trade)
        return;
    if (plan->GetEntType() == Activity::Other) {
        return planPurchases(
            add(row(CostRow::Materials), "TSimplePlanMatExpenseItem", {.flags = EcoSet{EcoFlag::SumOnly}}));
    }
    ItemParams params{.flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material}, .vatRate = anyVatRate()};
    RowKey group = CostRow::Materials;
    if (plan->makesProducts()) {
        using namespace MaterialOption;
        group = oneOf({CostRow::RawMaterials, CostRow::Components, CostRow::Fuel, CostRow::Energy});
        params.unit = Tonne;
        params.options =
            group == CostRow::Energy ? 0 : oneOf({0u, 0u, ExciseInCost, plan->GetOptionE() ? 0 : ExciseOffset});
    }
    params.flags = params.flags->with({plan->makesProducts() ? EcoFlag::CommonUnit : EcoFlag::SumOnly});
    if (oneIn(2)) {
        params.flags = params.flags->with({EcoFlag::OwnEntry});
        params.entry = Entry(below(3));
        if (plan->makesProducts() && oneIn(3))
            *params.options |= MaterialOption::InMoney;
    }
    row(group).SetDeleted(false); // nothing can be added to a group that was removed
    auto &material = static_cast<TExpensesItem &>(
        add(row(group), plan->makesProducts() ? "TMatResourcesItem" : "TServiceMatExpenseItem", params));
    const bool inMoney = material.NormsInMoney();
    if (material.goesByNorms())
        planNorms(material, inMoney ? 90 : 1.5);
    else
        type(material, inMoney ? (plan->makesProducts() ? int(Material::UsedSum) : 0) : Material::UsedQuantity,
            amounts(inMoney ? 60000 : 700));
    planPurchases(material);
    if (oneIn(2)) {
        type(material, Material::StockQuantity, {inMoney ? 0 : amount(300)}, 0);
        type(material, Material::StockSum, {amount(30000)}, 0);
        if (material.GetOptions() & MaterialOption::Excise)
            type(material, Material::ExciseInStock, {amount(2000)}, 0);
    }
    if (plan->makesProducts() && oneIn(3)) {
        const int sold = inMoney ? Material::SoldAtCost : Material::SoldQuantity;
        type(material, sold, withReturns(amounts(inMoney ? 4000 : 40, 0)));
        type(material, Material::SaleProceeds, withReturns(amounts(4000)));
    }
}

void RandomPlan::planPurchases(TVyrItem &bought)
{
    const auto *material = dynamic_cast<const TExpensesItem *>(&bought);
    for (TCustomerItem *supplier : choosePartners(bought, RowGroup::Suppliers)) {
        if (!supplier->columnOf(SupplierCode::Quantity) || (material && material->NormsInMoney())) {
            type(*supplier, SupplierCode::Sum, madeOrBought(50000, 6));
        } else {
            type(*supplier, SupplierCode::Quantity, withReturns(madeOrBought(400, 4)));
            type(*supplier, SupplierCode::Price, madeOrBought(100, 0));
        }
        for (int code :
            {SupplierCode::CustomsDuty, SupplierCode::CustomsFee, SupplierCode::Excise, SupplierCode::ImportExcise})
            type(*supplier, code, amounts(2000));
    }
}

void RandomPlan::planNorms(TVyrItem &resource, double about)
{
    NormList &norms = normsOf(resource);
    for (TVyrItem *product : soldRows()) {
        if ((product == &resource && !oneIn(3)) || !dynamic_cast<NormTarget &>(*product).canUse(norms) || oneIn(3))
            continue;
        Norm &norm = norms.ensure(*product);
        const double size = amount(norms.entry() == Entry::Unit ? about : about * 500);
        for (int period = 1; period <= last(); ++period)
            norm.SetValue(period, NormValue::Entered, toKopeck(size * between(95, 105) / 100));
        if (norm.HasWIP() && product->GetData(0, ProductCode::InProgress) > Fixed() && oneIn(4))
            norm.SetValue(0, NormValue::OpeningInProgress, amount(about * 20));
    }
    if (plan->makesProducts() && oneIn(5)) // where a percentage stays in progress, the norm follows from what is spent
        norms.resource().SetEcoFlags({EcoFlag::EntersWorkInProgress}, true);
}

void RandomPlan::addWorkers()
{
    const bool areDirect = oneIn(2);
    const char *className = areDirect && plan->knowsNorms() ? "TVarExpenseItem"
        : plan->makesProducts()                             ? "TExpensesItem"
                                                            : "TCostItem";
    TVyrItem &staff = add(row(areDirect ? CostRow::DirectWages : CostRow::OverheadWages), className,
        {.flags = EcoSet{
             EcoFlag::Leaf, EcoFlag::Staff, EcoFlag::OutsideVatBase, EcoFlag::AtEndOfInterval, EcoFlag::CommonUnit}});
    type(staff, EcoCode::SpentQuantity, Numbers(std::size_t(last()), between(1, 3)));
    if (areDirect && plan->knowsNorms() && staff.goesByNorms())
        planNorms(staff, 150);
    else
        type(staff, EcoCode::Price, amounts(110000));
    if (plan->periods().GetDate(0).month() > 1)
        type(staff, EcoCode::Price, {amount(250000)}, 0);
}

void RandomPlan::addCost()
{
    TVyrItem *group = plan->findRow(oneOf({CostRow::OtherVariable, CostRow::Overheads, CostRow::Commercial}));
    if (!group)
        group = &row(CostRow::TradeCosts);
    const bool isVariable = group->id() == CostRow::OtherVariable.id() && plan->knowsNorms();
    const bool isCommercial = group->id() == CostRow::Commercial.id();
    EcoSet flags{EcoFlag::SumOnly, oneIn(3) ? EcoFlag::OutsideVatBase : EcoFlag::WhollyInVatBase};
    if (plan->makesProducts() && !isVariable && oneIn(3))
        flags = flags.with({EcoFlag::Delivery});
    const char *className = isVariable ? "TVarExpenseItem"
        : !plan->makesProducts()       ? "TOneDataCostItem"
        : isCommercial                 ? "TCommercialItem"
                                       : "TExpensesItem";
    TVyrItem &cost = add(*group, className, {.flags = flags});
    if (isVariable && cost.goesByNorms())
        planNorms(cost, 30);
    else
        type(cost, EcoCode::Sum, amounts(30000));
}

// Assets

void RandomPlan::addAsset()
{
    const RowKey group = oneOf({AssetRow::Land, AssetRow::Buildings, AssetRow::Machinery, AssetRow::Machinery,
        AssetRow::Vehicles, AssetRow::Intangible});
    const bool isTangible = row(group).HasEcoFlag(AssetFlag::Tangible);
    const AssetOrigin::Group origin = isTangible && oneIn(6) ? AssetOrigin::Unfinished
        : oneIn(2)                                           ? AssetOrigin::Existing
                                                             : AssetOrigin::Planned;
    row(group).SetDeleted(false);
    TFundsItem &asset =
        familyOf<TFundsFamily>(*plan, Family::FixedAssets).addAsset(row(group), origin, u"Объект %1"_s.arg(++m_names));
    if (origin == AssetOrigin::Existing)
        planOldAsset(asset);
    else
        planInvestment(static_cast<TNewFundsItem &>(asset));
    if (!asset.isLand())
        return;
    asset.SetCadastralValue(number(amount(3000000)));
    type(*plan->findRow(asset.id().in(Family::Taxes)), TaxCode::Base, amounts(3000000, 0)); // of later years
    type(row(TaxRow::LandTax), TaxCode::Rate, amounts(1200, 0));
}

void RandomPlan::planOldAsset(TFundsItem &asset)
{
    const int life = oneOf({12, 25, 36, 85, 240});
    const double cost = amount(900000);
    type(asset, AssetCode::Cost, {cost}, 0);
    if (asset.isLand())
        return;
    enter(asset, AssetCode::Wear, {cost * below(life) / life}, 0);
    asset.SetUsefulLife(life);
    if (oneIn(3))
        type(asset, AssetCode::Depreciation, amounts(9000));
}

void RandomPlan::planInvestment(TNewFundsItem &asset)
{
    const int ready = between(1, last());
    if (asset.GetGroupNo() == AssetOrigin::Unfinished) {
        type(asset, InvestCode::Unfinished, {amount(400000)}, 0);
    } else {
        for (TCustomerItem *supplier : choosePartners(*asset.investment(), RowGroup::AssetSuppliers)) {
            for (int code :
                {InvestCode::Acquisition, InvestCode::OtherCosts, InvestCode::CustomsDuty, InvestCode::CustomsFees}) {
                Numbers costs = amounts(code == InvestCode::Acquisition ? 300000 : 9000, 3);
                costs.resize(std::size_t(ready));
                type(*supplier, code, costs);
            }
        }
    }
    if (asset.isLand())
        return asset.SetLandPeriod(ready);
    if (!asset.HasEcoFlag(AssetFlag::Tangible))
        return type(asset, AssetCode::Rate, amounts(3, 0));
    asset.SetUsefulLife(oneOf({12, 19, 36, 120}));
    if (!oneIn(4))
        asset.investment()->SetCommissionPeriod(ready);
}

void RandomPlan::planWriteOffs()
{
    plan->command([this] {
        for (TVyrItem *row : usersRows(Family::FixedAssets)) {
            auto *asset = dynamic_cast<TFundsItem *>(row);
            if (!asset || !plan->GetOptionE() || oneIn(3))
                continue;
            asset->setAutoWriteOff(false);
            type(*asset, AssetCode::WriteOff, amounts(20000));
        }
    });
}

// All of it, for which the proceeds are enough, or a half with its wear.
void RandomPlan::sellAsset()
{
    Rows assets = leavesOf(AssetRow::Total);
    const int period = between(1, last());
    std::erase_if(assets, [period](const TVyrItem *asset) {
        return asset->HasEcoFlag(EcoFlag::Section) || !asset->HasEcoFlag(AssetFlag::Tangible)
            || asset->GetData(period - 1, AssetCode::Residual) <= Fixed()
            || static_cast<const TFundsItem *>(asset)->isForSale();
    });
    if (assets.empty() || plan->GetEntType() == Activity::Other) // such a plan can't sell any
        return;
    auto &asset = static_cast<TFundsItem &>(*oneOf(assets));
    const bool isWhole = oneIn(2);
    asset.SetUsageFlags(asset.UsageFlags() | AssetUse::Sale);
    if (!isWhole)
        enter(asset, AssetCode::SoldCost, {valueIn(asset, period - 1, AssetCode::Cost) / 2}, period);
    if (!isWhole && asset.CanStoreValue(period, AssetCode::SoldWear))
        enter(asset, AssetCode::SoldWear, {valueIn(asset, period - 1, AssetCode::Wear) / 2}, period);
    type(asset, AssetCode::SaleProceeds, {amount(300000)}, period);
}

// Agreements

void RandomPlan::addLoan()
{
    TLoansFamily &loans = familyOf<TLoansFamily>(*plan, Family::Loans);
    const auto end = [this](int period) { return plan->periods().GetDate(period); };
    const bool isForWholePlan = oneIn(2);
    const int from = isForWholePlan ? 1 : between(1, last()), to = isForWholePlan ? last() : between(from, last());
    LoanItemCreateStruct terms{.isNewAgreement = !oneIn(3),
        .kind = oneOf({LoanKind::Credit, LoanKind::Loan, LoanKind::BudgetLoan}),
        .name = u"Договор %1"_s.arg(++m_names),
        .longTerm = oneIn(2),
        .forInvestments = oneIn(2)};
    terms.number = loans.NextAgreementIdent(terms.isNewAgreement);
    terms.unit.currency = plan->GetCurrencyID();
    if (terms.isNewAgreement) {
        terms.term = {end(from), end(to)};
        terms.interestStart = end(between(from, to));
        terms.annualRate = number(amount(12));
        terms.compound = oneIn(3);
    }
    TLoanItem &loan = loans.addLoan(terms);
    const double half = amount(400000);
    if (terms.isNewAgreement) {
        enter(loan, TLoanItem::Obtained, {2 * half}, from);
    } else {
        enter(loan, TLoanItem::Balance, {2 * half}, 0);
        type(loan, TLoanItem::InterestToPay, amounts(9000));
    }
    enter(loan, TLoanItem::Repaid, {half}, between(from, to));
    if (!oneIn(4))
        enter(loan, TLoanItem::Repaid, {valueIn(loan, to, TLoanItem::Repaid) + half}, to);
    if (terms.isNewAgreement && oneIn(2))
        typeSchedule(loan);
}

// Single rates, payments of interest, and what is borrowed and repaid beside.
void RandomPlan::typeSchedule(TLoanItem &loan)
{
    const PeriodRange term = loan.term();
    for (int entries = between(1, 3); entries > 0 && term.from <= term.to; --entries) {
        const int period = between(term.from, term.to);
        if (oneIn(2)) {
            type(loan, TLoanItem::PeriodRate, {oneIn(4) ? 0 : amount(3)}, period);
        } else if (oneIn(2)) {
            type(loan, TLoanItem::InterestToPay, {oneIn(3) ? 0 : amount(9000)}, period);
        } else {
            const double more = amount(50000);
            type(loan, TLoanItem::Obtained, {valueIn(loan, period, TLoanItem::Obtained) + more}, period);
            type(loan, TLoanItem::Repaid, {valueIn(loan, term.to, TLoanItem::Repaid) + more}, term.to);
        }
    }
}

testing::AssertionResult RandomPlan::paysWhatAccrues() const
{
    const TDateManager &periods = plan->periods();
    testing::AssertionResult all = testing::AssertionSuccess();
    const auto check = [&](const TVyrItem &agreement, int period, Fixed paid, Fixed accrued) {
        const bool isTyped = std::ranges::any_of(m_typedPayments, [&](const TypedPayment &typed) {
            return typed.agreement == agreement.GetName() && typed.from < periods.GetDate(period)
                && typed.to > periods.GetDate(period - 1);
        });
        if (!isTyped && paid != accrued)
            all = testing::AssertionFailure() << agreement.GetName().toStdString() << " pays " << paid.toReal()
                                              << " of " << accrued.toReal() << " in period " << period;
    };
    for (const TLoanItem *loan : familyOf<TLoansFamily>(*plan, Family::Loans).loans()) {
        for (int period : loan->IsNewAgreement() ? loan->term() : PeriodRange{1, 0})
            check(*loan, period, loan->GetData(period, TLoanItem::InterestToPay),
                toKopecks(loan->GetData(period, TLoanItem::InterestAccrued)));
    }
    for (const TErrorItem &problem : plan->family(Family::Loans)->warnings) {
        const TVyrItem &loan = row({Family::Loans, problem.GroupNo, problem.IdentNo});
        const bool everTyped = std::ranges::count(m_typedPayments, loan.GetName(), &TypedPayment::agreement) > 0;
        if (problem.MessageID == Problem::InterestNotPaid.number && !everTyped)
            all = testing::AssertionFailure() << problem.Text.toStdString();
    }
    for (const TLeasingItem *lease : familyOf<TLeasingFamily>(*plan, Family::Leasing).agreements()) {
        for (int period : lease->term())
            check(*lease, period, lease->GetAgreementRow(LeasingKind::VatToPay).GetData(period, 0),
                lease->GetAgreementRow(LeasingKind::Vat).GetData(period, 0));
    }
    return all;
}

void RandomPlan::addLease()
{
    const int from = between(1, last()), to = between(from, last());
    TLeasingItem &lease = familyOf<TLeasingFamily>(*plan, Family::Leasing)
                              .addAgreement({.name = u"Лизинг %1"_s.arg(++m_names),
                                  .term = {plan->periods().GetDate(from), plan->periods().GetDate(to)},
                                  .unit = {plan->GetCurrencyID(), 1},
                                  .charges = {.cost = number(amount(500000)),
                                      .commission = CommissionMethod(below(3)),
                                      .propertyTax = oneIn(2)}});
    const std::size_t length = std::size_t(to - from + 1);
    for (const auto &[kind, about] : {std::pair(LeasingKind::CommissionRate, 2), {LeasingKind::Insurance, 900},
             {LeasingKind::ToPay, 60000}, {LeasingKind::VatRate, 18}})
        type(lease.GetAgreementRow(kind), 0, Numbers(length, amount(about)), from);
    if (oneIn(2))
        type(lease.GetAgreementRow(LeasingKind::VatToPay), 0, {oneIn(3) ? 0 : amount(9000)}, between(from, to));
}

// Taxes and the rest

void RandomPlan::addTax()
{
    TVyrItem &group = row(oneOf({CostRow::Taxes, TaxRow::InOtherExpenses, TaxRow::FromProfit}));
    const bool trades = plan->GetEntType() == Activity::Trade;
    std::vector<ImportKey> bases = {{}, trades ? GoodsRow::Total : RevenueRow::Total,
        trades ? GoodsRow::Markup : RevenueRow::WithVat, CostRow::Wages.in(plan->GetMainFamilyNo())};
    if (group.id() == TaxRow::FromProfit.id())
        bases.insert(bases.end(), {ProfitRow::BeforeTax, ProfitRow::TaxBase});
    const ImportKey base = oneOf(bases);
    const bool isSharedOut = plan->makesProducts() && group.GetGroupNo() == RowGroup::Overheads;
    TVyrItem &tax = add(group, isSharedOut ? "TExpensesTaxItem" : "TTaxesItem",
        {.id = ItemId::of(group.GetGroupNo(), group.GetFamily()->NextIdentNo(0).ident),
            .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Tax},
            .source = base});
    type(tax, TaxCode::Base, amounts(200000));
    type(tax, TaxCode::Rate, amounts(1000));
}

void RandomPlan::planOtherRows()
{
    type(row(CostRow::ThirdPartyServices), EcoCode::Sum, amounts(50000, 0));
    for (RowKey group : {CostRow::Overheads, OperationRow::Result, OtherCashRow::Receipts, OtherCashRow::Payments,
             ProfitUseRow::ToFunds, ProfitUseRow::PaidOut}) {
        for (TVyrItem *leaf : leavesOf(group)) {
            const bool isTax = leaf->id() != CostRow::VatInCosts.id() && leaf->HasEcoFlag(EcoFlag::Tax);
            if (!leaf->HasAnyEcoFlag({EcoFlag::Computed, EcoFlag::Staff}) && !isTax && oneIn(2))
                type(*leaf, EcoCode::Sum, amounts(8000, 3));
        }
    }
    if (hasFundContributions(plan->periods().GetDate(0))) {
        type(row(TaxRow::PayOutsideWages), EcoCode::Sum, amounts(8000, 2));
        type(row(TaxRow::ExemptPay), EcoCode::Sum, amounts(20000, 2));
    }
    for (RowKey key : {OperationRow::ExchangeGainsOnLoans, OperationRow::ExchangeLossesOnLoans}) {
        if (TVyrItem &differences = row(key); !differences.HasEcoFlag(EcoFlag::Computed)) {
            differences.parent()->SetDeleted(false);
            differences.SetDeleted(false);
            type(differences, EcoCode::Sum, amounts(3000, 2));
        }
    }
    if (oneIn(2)) {
        TVyrItem &group = row(oneOf({OperationRow::Income, OperationRow::Expenses}));
        type(add(group, "TOneDataEcoItem", {.flags = EcoSet{EcoFlag::Leaf}}), EcoCode::Sum, amounts(8000));
    }
    for (RowKey key : {TaxRow::IncomeTax, TaxRow::Contributions, TaxRow::PensionFund, TaxRow::PropertyTax,
             TaxRow::ProfitTax, TaxRow::FarmTax}) {
        if (TVyrItem *tax = plan->findRow(key); tax && oneIn(3))
            type(*tax, TaxCode::Rate, amounts(key == TaxRow::PropertyTax ? 2000 : 15000, 0));
    }
    for (RowKey key :
        {ProfitRow::BaseIncrease, ProfitRow::BaseDecrease, FarmTaxRow::LossesDeducted, RateRow::CurrencyLoans}) {
        if (TVyrItem *entered = plan->findRow(key))
            type(*entered, 0, amounts(key == RateRow::CurrencyLoans ? 2 : 30000, 2));
    }
    type(row(RateRow::Refinancing), 0, amounts(2, 0));
    if (oneIn(2))
        type(row(CostRow::TransportTax), TaxCode::Sum, amounts(3000));
    for (RowKey key : {TaxRow::VatOnSales, TaxRow::VatOnResources, TaxRow::VatOnAssets, TaxRow::VatOnOtherCosts,
             TaxRow::VatOnOtherSales}) {
        if (TVyrItem *vat = plan->findRow(key); vat && oneIn(2))
            type(*vat, TaxCode::Rate, {oneOf({10000.0, 20000.0})});
    }
}

void RandomPlan::planOpeningDebts()
{
    for (RowKey key : {DebtRow::ForMaterials, DebtRow::ForAssets, DebtRow::ForServices, DebtRow::Staff, DebtRow::Funds,
             DebtRow::Taxes, DebtRow::OtherCreditors, DebtRow::AdvancesByPartner, DebtRow::LongByPartner,
             DebtRow::ShortByPartner}) {
        TVyrItem *debt = plan->findRow(key);
        if (!debt || oneIn(3))
            continue;
        if (!partnerLinksOf(*debt, RowGroup::Debts)) {
            type(*debt, DebtCode::Own, amounts(5000, 2));
            continue;
        }
        for (TCustomerItem *debtor : choosePartners(*debt, RowGroup::Debts))
            type(*debtor, DebtCode::OfPartners, amounts(5000, 2));
    }
}

// Terms

void RandomPlan::planTerms()
{
    for (int group : {RowGroup::Customers, RowGroup::Suppliers, RowGroup::AssetSuppliers}) {
        for (TVyrItem *partner : TPartnersFamily::of(*plan).total(group).branches()) {
            if (partner->LiveChildCount() > 0 && !oneIn(4))
                planTermsOf(static_cast<TPartnerItem &>(*partner));
        }
    }
}

void RandomPlan::planTermsOf(TPartnerItem &partner)
{
    for (int period = 1; period <= last(); ++period) {
        double rest = 100;
        for (Term::Index term : {Term::AgainstAdvance, Term::ShortDebt, Term::LongDebt}) {
            const double share = oneIn(3) ? 0 : amount(20);
            partner.SetData(period, TermsCode::percent(term), number(share));
            rest -= share;
        }
        partner.SetData(period, TermsCode::percent(Term::AtOnce), number(rest));
    }
    type(partner, TermsCode::amount(Term::Advance), amounts(20000, 3));
    if (partner.GetGroupNo() != RowGroup::Customers)
        type(partner, TermsCode::amount(Term::LongAdvance), amounts(20000, 3));
    for (Term::Index repayment : {Term::ShortRepayment, Term::LongRepayment})
        type(partner, TermsCode::percent(repayment), oneIn(2) ? Numbers(std::size_t(last()), 100) : amounts(60));
}

// Or set off what was never paid in advance, and take loans back that were never granted.
void RandomPlan::overpay()
{
    const int role = between(TPartnerRecord::Buyer, TPartnerRecord::AssetSupplier);
    TPartnerItem &partner = *TPartnersFamily::of(*plan).FindPartnerRow(below(4), role);
    type(partner, TermsCode::amount(oneOf({Term::ShortRepayment, Term::LongRepayment})), amounts(3000000));
    type(partner, TermsCode::amount(Term::Advance), Numbers(std::size_t(last())));
    if (oneIn(4))
        type(row(OtherCashRow::LoansReturned), EcoCode::Sum, amounts(3000000));
}

void RandomPlan::planPayments()
{
    for (TVyrItem *terms : plan->family(Family::Payments)->rows()) {
        if (terms->IsDeleted() || isFundContribution(terms->id())
            || (terms->id() != CostRow::TransportTax.id() && oneIn(2)))
            continue;
        const bool paysAhead = oneIn(3);
        for (int period = 1; period <= last(); ++period) {
            const double later = amount(40), fromAdvance = paysAhead ? 1 : 0;
            terms->SetData(period, Payment::LaterShare, number(later));
            terms->SetData(period, Payment::FromAdvanceShare, number(fromAdvance));
            terms->SetData(period, Payment::AtOnceShare, number(100 - later - fromAdvance));
        }
        type(*terms, Payment::RepaidShare, amounts(60));
        if (paysAhead)
            type(*terms, Payment::Advance, amounts(400000, 0));
    }
}

void RandomPlan::repayInMoney()
{
    const PaymentKind kind = oneOf({PaymentKind::Wages, PaymentKind::Taxes});
    familyOf<TPaymentFamily>(*plan, Family::Payments).SetPercentMode(kind, false);
    const RowKey terms = kind == PaymentKind::Wages ? PaymentRow::Wages : TaxRow::IncomeTax.in(Family::Payments);
    type(row(terms), Payment::Repayment, {amount(3000)});
}

// Some VAT or excise of what is paid at once goes to what is paid later, and advances and repayments bear other ones.
void RandomPlan::correctTerms()
{
    for (TVyrItem *each : plan->family(Family::Partners)->rows()) {
        auto *partner = dynamic_cast<TPartnerItem *>(each);
        if (!partner)
            continue;
        if (oneIn(2))
            partner->SetExciseByPercent(false);
        const int period = between(1, last());
        if (const double repaid = amount(300); valueIn(*partner, period - 1, TermsCode::LongDebt) > repaid)
            type(*partner, TermsCode::amount(Term::LongRepayment), {repaid}, period);
        const auto codeOf = oneIn(2) ? TermsCode::vat : TermsCode::excise;
        const int payment = codeOf(oneOf(Term::Payments));
        if (oneIn(2) && partner->CanStoreValue(period, payment))
            partner->SetData(period, payment, partner->GetData(period, payment) * number(amount(0.5)));
        const int atOnce = codeOf(Term::AtOnce), later = codeOf(Term::LongDebt);
        if (!partner->CanStoreValue(period, atOnce) || !partner->CanStoreValue(period, later))
            continue;
        const Fixed moved = partner->GetData(period, atOnce) / Fixed::whole(3);
        partner->SetData(period, atOnce, partner->GetData(period, atOnce) - moved);
        partner->SetData(period, later, partner->GetData(period, later) + moved);
    }
}
