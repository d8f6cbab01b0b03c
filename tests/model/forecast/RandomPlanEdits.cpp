#include "RandomPlan.h"

#include "model/economy/TaxRate.h"
#include "model/economy/expenses/SharedCosts.h"
#include "model/leasing/LeasingFamily.h"
#include "model/loans/LoansFamily.h"
#include "model/names/AssetRows.h"
#include "model/names/TaxRows.h"
#include "model/partners/CustomerRows.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/PartnersFamily.h"
#include "model/partners/SupplierRows.h"
#include "model/partners/TermsCodes.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"
#include "model/plan/taxes/PaymentFamily.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/plan/taxes/TaxCodes.h"

// What a user does to a plan that is filled.

const char *RandomPlan::edit()
{
    static constexpr struct {
        const char *name;
        void (RandomPlan::*run)();
    } steps[] = {
        {"type a norm", &RandomPlan::retypeNorm},
        {"type later prices", &RandomPlan::typeLaterPrices},
        {"choose what follows", &RandomPlan::chooseWhatFollows},
        {"pause the output", &RandomPlan::pauseOutput},
        {"resume the output", &RandomPlan::resumeOutput},
        {"add revenue", &RandomPlan::addRevenue},
        {"add a resource", &RandomPlan::addResource},
        {"add workers", &RandomPlan::addWorkers},
        {"add a cost", &RandomPlan::addCost},
        {"add an asset", &RandomPlan::addAsset},
        {"sell an asset", &RandomPlan::sellAsset},
        {"add a loan", &RandomPlan::addLoan},
        {"add a lease", &RandomPlan::addLease},
        {"add a tax", &RandomPlan::addTax},
        {"add a row below another", &RandomPlan::addRowBelow},
        {"remove a row", &RandomPlan::removeRow},
        {"remove a row", &RandomPlan::removeRow},
        {"remove or restore a cost", &RandomPlan::removeOrRestoreCost},
        {"remove a partner", &RandomPlan::removePartner},
        {"correct the terms", &RandomPlan::correctTerms},
        {"change a partner", &RandomPlan::changePartner},
        {"change a product", &RandomPlan::changeProduct},
        {"plan the mineral taxes", &RandomPlan::planMineralTaxes},
        {"change how costs are entered", &RandomPlan::changeEntry},
        {"gather rows", &RandomPlan::gatherRows},
        {"drag a row", &RandomPlan::dragRow},
        {"drag a partner", &RandomPlan::dragPartner},
        {"change a resource", &RandomPlan::changeResource},
        {"change a unit", &RandomPlan::changeUnit},
        {"change an asset", &RandomPlan::changeAsset},
        {"change an agreement", &RandomPlan::changeAgreement},
        {"change the policy", &RandomPlan::changePolicy},
    };
    if (oneIn(12)) {
        changeCharacteristics();
        return "change the characteristics";
    }
    if (oneIn(30)) {
        shift(monthsPerPeriod(plan->periods().kind()) * oneOf({-2, 1, 3}));
        return "shift it in time";
    }
    if (oneIn(3)) {
        plan->command([this] { retype(); });
        return "type a value";
    }
    const auto step = oneOf(steps);
    plan->command([&] { (this->*step.run)(); });
    return step.name;
}

RandomPlan::Rows RandomPlan::usersRows(int family) const
{
    Rows rows = plan->family(family) ? plan->family(family)->rows() : Rows();
    std::erase_if(rows, [](const TVyrItem *each) {
        return each->IsStandard() || each->IsDeleted() || !each->parent() || each->LiveChildCount() > 0
            || each->HasAnyEcoFlag({EcoFlag::Permanent, EcoFlag::MadeByProgram});
    });
    return rows;
}

// A cell that was typed before is typed again, copied to the later periods, or cleared.
void RandomPlan::retype()
{
    for (int attempt = 0; attempt < 30; ++attempt) {
        const Typed typed = oneOf(m_typed);
        const int period = between(typed.first, typed.last);
        TVyrItem *target = plan->findRow(typed.row);
        if (!target || target->IsDeleted() || !target->CanStoreValue(period, typed.code))
            continue;
        notePayments(*target, typed.code, {std::max(period, 1), last()});
        if (period > 0 && oneIn(5))
            return target->CopyPeriodData(typed.code, period, last());
        if (period > 0 && oneIn(8))
            return target->ClearPeriodData(typed.code, period, last());
        return target->SetData(period, typed.code, target->GetData(period, typed.code) * number(amount(0.6)));
    }
}

std::string RandomPlan::loseAndRegain()
{
    const bool repaysInMoney =
        plan->hasOption(Option::WagesRepaidInMoney) || plan->hasOption(Option::TaxesRepaidInMoney);
    const auto isRepayment =
        [=](const Typed &typed) { // other repayments adapt to it, and its percentage is shown rounded
            const int term = typed.code % Term::Count;
            return typed.row.family == Family::Partners
                ? term == Term::ShortRepayment || term == Term::LongRepayment
                : typed.row.family == Family::Payments && typed.code == Payment::RepaidShare && repaysInMoney;
        };
    for (int attempt = 0; attempt < 200; ++attempt) {
        const Typed typed = oneOf(m_typed);
        const TVyrItem *const target = plan->findRow(typed.row);
        if (!target || target->IsDeleted() || isRepayment(typed))
            continue;
        std::map<int, Fixed> lost;
        for (int period = typed.first; period <= typed.last; ++period) {
            if (target->CanStoreValue(period, typed.code) && target->GetData(period, typed.code) != Fixed())
                lost[period] = target->GetData(period, typed.code);
        }
        if (lost.empty())
            continue;
        const bool isVatRate = typed.row == TaxRow::VatOnSales || typed.row == TaxRow::VatOnResources;
        const bool isSavedBetween = oneIn(3), isReversed = oneIn(2) && !isVatRate; // a rate below 0 is none
        for (const bool isLost : {true, false}) {
            plan->command([&] {
                for (const auto &[period, value] : lost)
                    row(typed.row).SetData(period, typed.code,
                        !isLost          ? value
                            : isReversed ? Fixed() - value
                                         : Fixed());
            });
            if (isLost && isSavedBetween)
                plan = savedAndOpened(*plan);
        }
        return std::string(isSavedBetween ? "after saving, " : "") + (isReversed ? "reversed " : "") + "code "
            + std::to_string(typed.code) + " of " + std::to_string(typed.row.family) + '/'
            + std::to_string(typed.row.group) + '/' + std::to_string(typed.row.ident);
    }
    return {};
}

// The plan may be saved meanwhile. Some rows have one of these rates of their own.
void RandomPlan::tryVatRates()
{
    for (RowKey key : {TaxRow::VatOnSales, TaxRow::VatOnResources}) {
        if (!row(key).CanStoreValue(1, TaxCode::Rate))
            continue;
        const Fixed before = row(key).GetData(1, TaxCode::Rate);
        const int first = oneOf({0, 10}), second = oneOf({10, 18, 20});
        for (Fixed rate :
            {TaxRate::OnePercent * Fixed::whole(first), TaxRate::OnePercent * Fixed::whole(second), before}) {
            plan->command([&] { row(key).SetData(1, TaxCode::Rate, rate); });
            if (oneIn(2))
                plan = savedAndOpened(*plan);
        }
    }
}

void RandomPlan::typeKeptRepayments()
{
    plan->command([this] {
        for (TVyrItem *row : plan->family(Family::Partners)->rows()) {
            auto *partner = dynamic_cast<TPartnerItem *>(row);
            if (!partner || partner->keepsRepaidPercent())
                continue;
            for (int code : {TermsCode::amount(Term::ShortRepayment), TermsCode::amount(Term::LongRepayment)}) {
                for (int period = 1; period <= last(); ++period) {
                    if (partner->CanStoreValue(period, TermsCode::percent(code)))
                        partner->SetData(period, code, partner->GetData(period, code));
                }
            }
        }
    });
}

void RandomPlan::repayAllVatWithDebts()
{
    plan->command([this] {
        for (TVyrItem *partner : plan->family(Family::Partners)->rows()) {
            for (int term : {Term::ShortRepayment, Term::LongRepayment}) {
                for (int period = 1; period <= last(); ++period) {
                    if (partner->GetData(period, TermsCode::percent(term)) == Fixed::whole(100)
                        && partner->CanStoreValue(period, TermsCode::vat(term)))
                        partner->SetData(
                            period, TermsCode::vat(term), partner->GetData(period, TermsCode::computedVat(term)));
                }
            }
        }
    });
}

std::string RandomPlan::shareWithAnotherPartner()
{
    const bool sells = oneIn(2);
    const Rows owners = sells ? soldRows() : boughtRows();
    if (owners.empty())
        return "nothing";
    TVyrItem &owner = *oneOf(owners);
    TPartnerLinksObject &links = *partnerLinksOf(owner, sells ? RowGroup::Customers : RowGroup::Suppliers);
    TCustomerItem &first = *links.rows().front();
    constexpr int Domestic = 2;
    const int quantity = sells ? int(CustomerCode::Quantity) : SupplierCode::Quantity;
    const auto *material = dynamic_cast<const TExpensesItem *>(&owner);
    const bool isInMoney = !first.columnOf(quantity) || (material && material->NormsInMoney());
    if (links.FindPartnerLink(Domestic) || first.isForeign() || first.paysExcise() || isInMoney)
        return "nothing";
    plan->command([&] {
        TCustomerItem &second =
            links.add(*TPartnersFamily::of(*plan).FindPartnerRow(Domestic, first.partnerRole(owner)));
        for (int period = 1; period <= last(); ++period) {
            const Fixed all = first.GetData(period, quantity), half = all / Fixed::whole(2);
            first.SetData(period, quantity, half);
            second.SetData(period, quantity, all - half);
        }
    });
    return std::to_string(owner.GetFamily()->GetFamilyNo()) + '/' + std::to_string(owner.GetIdentNo());
}

void RandomPlan::retypeNorm()
{
    const Rows sold = soldRows();
    const auto *product = sold.empty() ? nullptr : dynamic_cast<const NormTarget *>(oneOf(sold));
    if (!product)
        return;
    const auto norms = oneIn(3) ? product->semiProductNorms() : product->norms();
    if (norms.empty())
        return;
    Norm &norm = *oneOf(norms);
    const int period = between(1, last());
    norm.SetValue(period, NormValue::Entered, amount(norm.GetValue(period, NormValue::Entered)));
}

// What was used or opened with before may have cost that too.
void RandomPlan::typeLaterPrices()
{
    const int period = std::min(2, last());
    for (const TVyrItem *bought : boughtRows()) {
        TCustomerItem &supplier = *partnerLinksOf(*bought, RowGroup::Suppliers)->rows().front();
        if (supplier.CanStoreValue(period, SupplierCode::Price))
            supplier.SetData(period, SupplierCode::Price, number(amount(300)));
    }
}

void RandomPlan::chooseWhatFollows()
{
    const std::vector<TExpensesItem *> resources =
        plan->makesProducts() ? resourcesByNorms() : std::vector<TExpensesItem *>();
    for (TExpensesItem *resource : resources) {
        const bool wasNorm = resource->HasEcoFlag(EcoFlag::EntersWorkInProgress);
        resource->SetEcoFlags({EcoFlag::EntersWorkInProgress}, !wasNorm);
    }
}

void RandomPlan::pauseOutput()
{
    for (TPlanProductItem *product : products()) {
        for (int code : {ProductCode::Produced, ProductCode::WipPercent})
            product->SetData(std::min(2, last()), code, Fixed());
    }
}

void RandomPlan::resumeOutput()
{
    for (TPlanProductItem *product : products()) {
        for (int period = 2; period <= last(); ++period) {
            if (product->GetPNValue(period) == Fixed())
                product->SetData(period, ProductCode::Produced, number(amount(300)));
        }
    }
}

// The first row below a leaf takes over from it.
void RandomPlan::addRowBelow()
{
    Rows leaves = oneIn(2) ? soldRows() : usersRows(plan->GetMainFamilyNo());
    std::erase_if(
        leaves, [](const TVyrItem *leaf) { return !leaf->CanInsertChild() || leaf->HasEcoFlag(EcoFlag::Tax); });
    if (leaves.empty())
        return;
    TVyrItem &leaf = *oneOf(leaves);
    ItemParams params;
    leaf.AskParam(params);
    params.id.reset();
    params.order.reset();
    add(leaf, leaf.className(), params);
    if (leaf.GetGroupNo() == RowGroup::Revenue && oneIn(2))
        addRevenueUnder(leaf);
}

// A new group takes the settings of a row, and then that row.
void RandomPlan::gatherRows()
{
    const Rows rows = oneIn(2) || !plan->makesProducts() ? soldRows() : boughtRows();
    if (rows.empty())
        return;
    TVyrItem &first = *oneOf(rows);
    if (first.parent()->LiveChildCount() < 2)
        return;
    ItemParams params;
    first.AskParam(params);
    params.id.reset();
    params.order.reset();
    params.flags =
        params.flags->without({EcoFlag::WorkInProgressByPercent, EcoFlag::UsedAsMaterial, EcoFlag::SemiProduct});
    first.SetParent(&add(*first.parent(), first.className(), params));
    first.SetEcoFlags({EcoFlag::OwnEntry}, false);
}

void RandomPlan::dragRow()
{
    const Rows rows = usersRows(oneOf({row(TotalRow::Revenue).GetFamily()->GetFamilyNo(), plan->GetMainFamilyNo()}));
    if (rows.empty())
        return;
    TVyrItem &parent = *oneOf(rows)->parent();
    const int last = int(parent.branches().size()) - 1;
    const int from = between(0, last), to = between(0, last);
    parent.moveBranch(from, to);
}

void RandomPlan::dragPartner()
{
    const Rows rows = oneIn(2) ? soldRows() : boughtRows();
    const int group = oneIn(2) ? RowGroup::Customers : RowGroup::Suppliers;
    TPartnerLinksObject *links = rows.empty() ? nullptr : partnerLinksOf(*oneOf(rows), group);
    if (!links || links->Count() < 2)
        return;
    const int from = below(links->Count()), to = below(links->Count());
    links->move(from, to);
}

void RandomPlan::removeRow()
{
    const int revenue = row(TotalRow::Revenue).GetFamily()->GetFamilyNo();
    Rows rows = usersRows(oneOf<int>({revenue, plan->GetMainFamilyNo(), Family::FixedAssets, Family::Taxes}));
    std::erase_if(rows, [](const TVyrItem *each) {
        return !each->CanDelete() || each->HasEcoFlag(EcoFlag::Section) || each->parentId() == CostRow::MineralTax.id();
    });
    if (!rows.empty())
        deleteRow(*oneOf(rows), oneIn(2) ? DeletedData::Stay : DeletedData::Go);
}

// Standard rows stay in the plan, from where a dialog brings them back.
void RandomPlan::removeOrRestoreCost()
{
    Rows rows;
    for (int family : {plan->GetMainFamilyNo(), int(Family::OtherOperations)}) {
        for (TVyrItem *each : plan->family(family)->rows()) {
            const bool isFilled = each->HasAnyEcoFlag({EcoFlag::Computed, EcoFlag::Staff, EcoFlag::Tax})
                || each->importKey() || each->GetGroupNo() >= RowGroup::Customers;
            if (each->IsStandard() && each->CanDelete() && !isFilled && each->branches().empty())
                rows.push_back(each);
        }
    }
    if (rows.empty())
        return;
    TVyrItem &cost = *oneOf(rows);
    if (!cost.IsDeleted())
        return deleteRow(cost);
    cost.SetDeleted(false);
    type(cost, EcoCode::Sum, amounts(8000));
}

void RandomPlan::removePartner()
{
    const bool sells = oneIn(2);
    const Rows owners = sells ? soldRows() : boughtRows();
    if (owners.empty())
        return;
    TPartnerLinksObject &links = *partnerLinksOf(*oneOf(owners), sells ? RowGroup::Customers : RowGroup::Suppliers);
    if (links.Count() > 1)
        links.remove(*oneOf(links.rows()));
}

void RandomPlan::changePartner()
{
    const int role = between(TPartnerRecord::Buyer, TPartnerRecord::AssetSupplier);
    TPartnerItem &partner = *TPartnersFamily::of(*plan).FindPartnerRow(below(4), role);
    const std::vector<TCustomerItem *> traded = partner.tradedRows();
    if (traded.empty())
        return;
    if (partner.partnerId() == 1 && oneIn(2))
        traded.front()->setForeign(!partner.isForeign());
    else if (oneIn(4))
        partner.AutoPrognose();
    else
        planTermsOf(partner);
}

void RandomPlan::changeProduct()
{
    const Rows sold = soldRows();
    if (sold.empty() || plan->GetEntType() == Activity::Other)
        return;
    TVyrItem &target = *oneOf(sold);
    target.CreateParam(plan->makesProducts() ? anyProduct() : ItemParams{.vatRate = anyVatRate()});
    auto *product = dynamic_cast<TPlanProductItem *>(&target);
    if (product && oneIn(2))
        planProduct(*product);
    if (product && oneIn(2))
        product->SetNormMethod(Entry(below(2)));
}

void RandomPlan::changeEntry()
{
    if (!plan->knowsNorms())
        return;
    TVyrItem &group = row(oneOf({CostRow::DirectWages, CostRow::OtherVariable, CostRow::RawMaterials}));
    group.SetInTotal(Entry(below(3)));
}

std::vector<TExpensesItem *> RandomPlan::resourcesByNorms() const
{
    std::vector<TExpensesItem *> resources;
    for (TVyrItem *row : usersRows(plan->GetMainFamilyNo())) {
        auto *resource = dynamic_cast<TExpensesItem *>(row);
        if (resource && resource->MasterList() && resource->goesByNorms())
            resources.push_back(resource);
    }
    return resources;
}

void RandomPlan::enterNormsBy(Entry entry)
{
    plan->command([&] {
        for (TExpensesItem *resource : resourcesByNorms()) {
            resource->SetEcoFlags({EcoFlag::OwnEntry}, true);
            resource->SetInTotal(entry);
        }
    });
}

// Those that follow from the consumption can't be typed. They go on in the periods without output.
void RandomPlan::keepNorms()
{
    for (bool follow : {false, true}) {
        plan->command([&] {
            for (TExpensesItem *resource : resourcesByNorms()) {
                for (const auto &norm : *resource->MasterList()) {
                    if ((norm->result() == Norm::Result::Norm) != follow)
                        continue;
                    double latest = norm->norm[1];
                    for (int period = 1; period <= last(); ++period) {
                        if (follow && norm->volume(period) != 0)
                            latest = norm->norms()[period];
                        else
                            norm->SetValue(period, NormValue::Entered, latest);
                    }
                }
            }
        });
    }
}

void RandomPlan::takeBack(RowKey costs)
{
    plan->command([&] {
        for (TVyrItem *cost : leavesOf(costs)) {
            for (int period = 1; period <= last(); ++period) {
                for (int code : {EcoCode::Price, EcoCode::Sum}) {
                    if (cost->CanStoreValue(period, code)) {
                        cost->SetData(period, code, Fixed() - cost->GetData(period, code));
                        break;
                    }
                }
            }
        }
    });
}

void RandomPlan::changeResource()
{
    const Rows bought = boughtRows();
    if (bought.empty() || !plan->knowsNorms())
        return;
    auto &material = static_cast<TExpensesItem &>(*oneOf(bought));
    if (oneIn(3))
        return material.SetNDSRate(anyVatRate());
    if (plan->makesProducts() && !material.isWithin(row(CostRow::Energy)) && oneIn(3)) {
        const std::uint32_t excise = oneIn(2) ? MaterialOption::ExciseInCost : 0;
        return material.SetOptions((material.GetOptions() & ~MaterialOption::Excise) | excise);
    }
    material.SetEcoFlags({EcoFlag::OwnEntry}, true);
    material.SetInTotal(Entry(below(3)));
    if (plan->makesProducts() && oneIn(2))
        material.SetNormsInMoney(true);
}

void RandomPlan::changeUnit()
{
    constexpr int Tonne = 168, Centner = 206;
    const Rows rows = oneIn(2) ? soldRows() : boughtRows();
    if (rows.empty())
        return;
    TVyrItem &target = *oneOf(rows);
    if (target.GetUnitCode() == Tonne)
        target.SetNewUnitValue(Centner, 10);
    else if (target.GetUnitCode() == Centner)
        target.SetNewUnitValue(Tonne, 0.1);
}

void RandomPlan::changeAsset()
{
    Rows assets = usersRows(Family::FixedAssets);
    std::erase_if(assets, [](const TVyrItem *each) { return !dynamic_cast<const TFundsItem *>(each); });
    if (assets.empty())
        return;
    auto &asset = static_cast<TFundsItem &>(*oneOf(assets));
    auto *planned = dynamic_cast<TNewFundsItem *>(&asset);
    if (asset.isLand() && planned)
        planned->SetLandPeriod(between(0, last()));
    else if (asset.isLand())
        asset.SetCadastralValue(number(amount(1000000)));
    else if (planned && asset.HasEcoFlag(AssetFlag::Tangible) && oneIn(2))
        planned->investment()->SetCommissionPeriod(between(0, last()));
    else if (oneIn(2))
        asset.SetUsefulLife(12 * between(20, 40));
    else
        type(asset, AssetCode::Depreciation, amounts(9000));
}

void RandomPlan::changeAgreement()
{
    const auto loans = familyOf<TLoansFamily>(*plan, Family::Loans).loans();
    const auto leases = familyOf<TLeasingFamily>(*plan, Family::Leasing).agreements();
    if (!leases.empty() && oneIn(2)) {
        TLeasingItem &lease = *oneOf(leases);
        if (oneIn(2))
            return lease.GetFamily()->Remove(lease);
        lease.distributePayments();
        return oneIn(2) ? lease.copyVat() : void();
    }
    if (loans.empty())
        return;
    TLoanItem &loan = *oneOf(loans);
    if (oneIn(3))
        return deleteRow(loan);
    if (loan.IsNewAgreement() && oneIn(2))
        return oneIn(3) ? loan.RevertRate() : typeSchedule(loan);
    LoanItemCreateStruct terms = loan.terms();
    terms.forInvestments = !terms.forInvestments;
    terms.annualRate = terms.isNewAgreement ? number(amount(15)) : Fixed();
    loan.setTerms(terms);
}

void RandomPlan::changePolicy()
{
    if (const int method = between(CostSharing::Materials, CostSharing::Output); canShareCostsBy(*plan, method))
        plan->SetCostSharing(method);
    if (!plan->GetOptionE())
        plan->SetOption200(oneIn(2));
    plan->SetOption199(oneIn(2));
}

void RandomPlan::useLoans(bool forInvestments)
{
    plan->command([=, this] {
        for (TLoanItem *loan : familyOf<TLoansFamily>(*plan, Family::Loans).loans()) {
            LoanItemCreateStruct terms = loan->terms();
            terms.forInvestments = forInvestments;
            loan->setTerms(terms);
        }
    });
}

void RandomPlan::sellHalvesOfAssets()
{
    const Rows assets = plan->GetEntType() == Activity::Other ? Rows() : usersRows(Family::FixedAssets);
    for (TVyrItem *asset : assets) {
        const auto *bought = dynamic_cast<TNewFundsItem *>(asset);
        const int commissioned = bought ? bought->investment()->GetCommissionPeriod() : 0;
        if (asset->HasEcoFlag(AssetFlag::Tangible) && commissioned > 0 && commissioned < last()) {
            plan->command([=] {
                static_cast<TFundsItem *>(asset)->SetUsageFlags(AssetUse::MainProduction | AssetUse::Sale);
                asset->SetData(commissioned + 1, AssetCode::SaleProceeds, Fixed::whole(1000));
            });
        }
        for (int period = 1; period <= last(); ++period) {
            if (asset->GetData(period, AssetCode::SaleProceeds) == Fixed())
                continue;
            const Fixed cost =
                asset->GetData(period - 1, AssetCode::Cost) + asset->GetData(period, InvestCode::Commissioned);
            plan->command([=] { asset->SetData(period, AssetCode::SoldCost, cost / Fixed::whole(2)); });
        }
    }
}

// Windows show only three of the rates from outside the enterprise.
std::vector<RandomPlan::Cell> RandomPlan::typeZeros()
{
    constexpr ItemId shownRates[] = {RateRow::Refinancing, RateRow::CurrencyLoans, RateRow::OilTax};
    std::vector<Cell> typed;
    plan->command([&] {
        for (const TFamily *family : plan->families()) {
            for (TVyrItem *row : family->rows()) {
                if (row->IsDeleted()
                    || (family->GetFamilyNo() == Family::Rates && !std::ranges::count(shownRates, row->id())))
                    continue;
                for (const ValueColumn &column : row->rowClass().columns) {
                    const bool isRate = column.kind == Kind::Percent || column.kind == Kind::Coefficient;
                    for (int period = 1; isRate && period <= last(); ++period) {
                        if (row->CanStoreValue(period, column.code) && oneIn(2)) {
                            row->SetData(period, column.code, Fixed());
                            typed.push_back({row->id().in(family->GetFamilyNo()), column.code, period});
                        }
                    }
                }
            }
        }
    });
    std::erase_if(typed, [this](const Cell &cell) { return row(cell.row).GetData(cell.period, cell.code) != Fixed(); });
    return typed;
}

TestPlan RandomPlan::withLaterEnd() const
{
    ProjectCreateStruct wishes;
    plan->AskParam(wishes);
    wishes.ToTime = wishes.ToTime.addMonths(2 * monthsPerPeriod(wishes.TimeType));
    return TestPlan(created(wishes, plan.get()));
}

// It starts and ends earlier or later, may get another scale, and a farm may change its tax regime.
void RandomPlan::changeCharacteristics()
{
    ProjectCreateStruct wishes;
    plan->AskParam(wishes);
    const int months = monthsPerPeriod(wishes.TimeType);
    wishes.FromTime = wishes.FromTime.addMonths(months * oneOf({0, 0, 0, -1, 1, 2}));
    wishes.ToTime = std::max(wishes.ToTime.addMonths(months * between(-1, 2)), wishes.FromTime);
    if (oneIn(4)) {
        wishes.ScaleID = oneOf({0, 3, 6});
        wishes.ScaleValue = std::pow(10, wishes.ScaleID);
    }
    if (plan->GetEntType() == Activity::Agriculture && oneIn(3)) {
        OptionLetters letters = plan->options;
        wishes.FlagLetters = textOf(letters.flip(Option::AgriculturalTax));
    }
    plan = createVariant(
        {.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = plan.get()}, wishes, host());
}
