#include "TaxFamily.h"

#include "LandTaxItems.h"
#include "LawfulRates.h"
#include "MineralTaxItems.h"
#include "PaymentFamily.h"
#include "PaymentItems.h"
#include "StandardTaxes.h"
#include "TaxItems.h"
#include "Taxes.h"

#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/RevenueRows.h"
#include "model/objects/ClassRegistry.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"

namespace {

bool paysPropertyTax(const VariantContext &variant) { return !variant.GetOptionE(); }

constexpr struct {
    StdRow row;
    int helpTopic = 0;
} unlistedTaxRows[] = {
    {{.className = TTaxGroupItem::ClassName,
         .id = TaxRow::InCosts,
         .flags = {EcoFlag::Section, EcoFlag::Computed},
         .name = u"Налоги и начисления в составе расходов по обычным видам деятельности",
         .listed = false},
        6200},
    {{.className = TTaxGroupItem::ClassName,
         .id = TaxRow::InOtherExpenses,
         .flags = {EcoFlag::Section, EcoFlag::Subtracted, EcoFlag::Computed},
         .name = u"Налоги в составе прочих расходов",
         .listed = false},
        6300},
    {{.className = TTaxGroupItem::ClassName,
         .id = TaxRow::FromProfit,
         .flags = {EcoFlag::Section, EcoFlag::Subtracted, EcoFlag::Computed},
         .name = u"Налоги, выплачиваемые из прибыли",
         .listed = false},
        6400},
    {{.className = "TStorageItem", .id = TaxRow::OtherSalesBase, .listed = false}},
    {{.className = "TStorageItem", .id = TaxRow::PropertyTaxBase, .listed = false, .wanted = paysPropertyTax}},
};

// Each after what it reads; a total evaluates the rows below it.
constexpr RowKey taxEvaluationOrder[] = {TaxRow::ContributionBase, TaxRow::Contributions, TaxRow::InCosts,
    TaxRow::InOtherExpenses, TaxRow::Vat, TaxRow::IncomeTax, TaxRow::Excise, TaxRow::ExportDuties,
    TaxRow::ImportDuties};

// The date of a plot that is owned only after the end of a shorter plan.
QDate ownedAfterPlan(const TFundsItem *plot)
{
    const auto *bought = dynamic_cast<const TNewFundsItem *>(plot);
    const int period = bought && bought->investment() ? bought->investment()->periodAfterPlan() : 0;
    return period > 0 ? plot->variant()->periods().GetDate(period) : QDate();
}

// What waits in period 0 belongs to none of the periods that another start gives the copy.
void keepWaitingValue(const TVyrItem &landTax, TVyrItem &copy)
{
    const QDate start = landTax.variant()->periods().GetDate(0);
    if (const int added = copy.variant()->periods().IndexOf(start).value_or(0); added > 0)
        copy.store(added, EcoColumn::Quantity, {});
    if (copy.value(0, EcoColumn::Quantity) == Fixed())
        copy.store(0, EcoColumn::Quantity, landTax.value(0, EcoColumn::Quantity));
}

// A plot that was bought before a later start has become one of the start. While the plan ends before one is owned, its
// cadastral value waits in period 0.
void followPlot(const TVyrItem &landTax, TVyrItem &copy)
{
    const TDateManager &periods = landTax.variant()->periods();
    const auto *plot =
        dynamic_cast<const TFundsItem *>(landTax.variant()->findRow(landTax.id().in(Family::FixedAssets)));
    if (plot && periods.GetDate(plot->landPeriod()) > copy.variant()->periods().GetMaxDate())
        copy.store(0, EcoColumn::Quantity, plot->GetCadastralValue());

    const bool isBought = landTax.GetGroupNo() != AssetOrigin::Existing;
    if (isBought)
        keepWaitingValue(landTax, copy);
    continueOverAddedPeriods(
        landTax, copy, TaxCode::CadastralValue, nullptr, isBought ? periods.GetMinDate() : QDate());
    const TDateManager &others = copy.variant()->periods();
    if (const QDate owned = ownedAfterPlan(plot); owned.isValid() && owned <= others.GetMaxDate()) {
        copy.store(0, EcoColumn::Quantity, {});
        for (int period : PeriodRange{others.GetPeriodIndex(owned).value_or(1), copy.lastPeriod()})
            copy.SetData(period, TaxCode::CadastralValue, plot->GetCadastralValue());
    }
    if (!copy.variant()->findRow(copy.id().in(Family::FixedAssets)))
        copy.setId(ItemId::of(AssetOrigin::Existing, copy.GetIdentNo()));
}

// The taxes that count as costs are rows of the costs, which have been copied before.
void extendCostTaxes(const VariantContext &source, const VariantContext &target)
{
    const TVyrItem *const taxes = source.findRow(CostRow::Taxes);
    for (const TVyrItem *row : taxes ? taxes->GetFamily()->rows() : std::vector<TVyrItem *>()) {
        TVyrItem *const copy = target.findRow(row->id().in(Family::Costs));
        if (copy && dynamic_cast<const TOilSectionItem *>(row))
            continueOverAddedPeriods(*row, *copy, TOilSectionItem::Depletion);
        else if (copy && row->HasEcoFlag(EcoFlag::Tax) && row->isWithin(*taxes))
            continueRates(*row, *copy);
    }
}

// It keeps its terms of payment, and is split between the budgets like any tax of the user.
void makeUsersTax(TVyrItem &tax)
{
    const ItemId id = ItemId::of(tax.GetGroupNo(), tax.GetFamily()->NextIdentNo(0).ident);
    if (TVyrItem *terms = tax.variant()->findRow(tax.id().in(Family::Payments)))
        terms->setId(id);
    tax.CreateParam({.id = id});
}

} // namespace

void registerTaxes()
{
    registerPaymentItems();
    registerTaxItems();
    registerLandTaxItems();
    registerMineralTaxItems();
    ClassRegistry::add<TTaxFamily>();
    ClassRegistry::add<TPaymentFamily>();
}

void ensureTaxesInCosts(TFamily &costs)
{
    for (const Tax &tax : allTaxes()) {
        if (!tax.isCost() || !tax.isPaidBy(*costs.variant()) || costs.FindItem(tax.row))
            continue;
        const char *usualClass = costs.variant()->makesProducts() ? TExpensesTaxItem::ClassName : TTaxesItem::ClassName;
        fillLawfulRates(costs.addRow(tax.rowClass ? tax.rowClass : usualClass,
            {.id = tax.row,
                .parent = CostRow::Taxes,
                .order = placeInCosts(tax.row),
                .name = QString::fromUtf16(tax.name),
                .flags = tax.allFlags()}));
    }
}

void relistAddends(TVyrItem &total, const std::vector<Addend> &addends)
{
    if (std::ranges::equal(total.addends(), addends, {}, &Addend::row, &Addend::row))
        return;
    total.giveBackAddends();
    for (const Addend &addend : addends)
        total.borrow(*addend.row, addend.place);
    total.variant()->familyReshaped(total.GetFamily()->GetFamilyNo());
}

// Its rows

// Also after the tax regime has changed, and for files from before a row was introduced.
void TTaxFamily::takeStandardRows()
{
    for (const auto &[row, helpTopic] : unlistedTaxRows) {
        if (TVyrItem *made = ensureRow(row))
            made->CreateParam({.helpContext = helpTopic});
    }
    const TFamily *global = variant()->family(Family::globalOf(Family::Taxes));
    if (!global)
        return;
    const int otherRegime = variant()->GetOptionE() ? EcoFlag::GeneralTax : EcoFlag::AgriculturalTax;
    const TVyrItem *before = nullptr;
    for (const TVyrItem *pattern : global->rows()) {
        const Tax *tax = findTax(pattern->id());
        const bool isWanted = tax ? tax->isPaidBy(*variant()) : !pattern->HasEcoFlag(otherRegime);
        TVyrItem *row = FindItem(pattern->id());
        if (isWanted && !row) {
            row = &CopyFromGlobal(*pattern);
            if (before)
                placeBehind(*before, *row);
        }
        before = row ? row : before;
    }
}

void TTaxFamily::placeBehind(const TVyrItem &before, TVyrItem &row)
{
    const int place = before.Order() + 1;
    for (TVyrItem *other : keptRows()) {
        if (other->Order() >= place)
            other->setOrder(other->Order() + 1);
    }
    row.setOrder(place);
}

TVyrItem &TTaxFamily::CopyFromGlobal(const TVyrItem &pattern)
{
    ItemParams params;
    pattern.AskParam(params);
    if (variant()->GetEntType() == Activity::Trade) {
        if (pattern.id() == TaxRow::VatOnSales.id())
            params.name = QStringLiteral("НДС по товарам");
        if (params.source && params.source->family == Family::Costs)
            params.source->family = Family::TradeCosts;
    }
    const char *rowClass = pattern.id() == TaxRow::LandTax.id() ? TLandTaxItem::ClassName : TTaxesItem::ClassName;
    TVyrItem &tax = addRow(rowClass, params);
    fillLawfulRates(tax);
    return tax;
}

void TTaxFamily::LoadTailFromStream(TagReader &reader)
{
    TTreeFamily::LoadTailFromStream(reader);
    followTaxRegime();
    if (variant()->GetIsCreateNewProject()) // a template has no entries to keep
        forgetSetAside();
    takeStandardRows();
}

void TTaxFamily::CloneTo(TFamily &target) const
{
    TTreeFamily::CloneTo(target);
    for (const TVyrItem *row : keptRows()) {
        TVyrItem &copy = *target.FindItem(row->id());
        continueRates(*row, copy);
        if (dynamic_cast<const TOneLandTaxItem *>(row))
            followPlot(*row, copy);
    }
    extendCostTaxes(*variant(), *target.variant());
    target.followTaxRegime();
    static_cast<TTaxFamily &>(target).takeStandardRows();
}

// Their places

void TTaxFamily::Parse()
{
    const UpdateLock lock(*this);
    takeStandardRows();
    mendOldRows();
    groupRows();
    TTreeFamily::Parse();
    InitSalaryTaxesRates();
    borrowCostTaxes();
    if (TVyrItem *vatInCosts = variant()->findRow(CostRow::VatInCosts)) {
        const bool wasComputed = vatInCosts->HasEcoFlag(EcoFlag::Computed), isComputed = variant()->GetOptionE();
        vatInCosts->SetEcoFlags({EcoFlag::Computed}, isComputed);
        for (int period = 1; wasComputed && !isComputed && period <= vatInCosts->lastPeriod(); ++period)
            vatInCosts->SetData(period, TaxCode::Sum, Fixed());
    }
}

void TTaxFamily::mendOldRows()
{
    if (TVyrItem *contributions = FindItem(TaxRow::Contributions);
        contributions && !contributions->GetName().contains(u"взносы"))
        contributions->SetName(contributions->GetName() + QStringLiteral(" (страховые взносы)"));
    if (TVyrItem *vat = FindItem(TaxRow::Vat))
        vat->SetEcoFlags({EcoFlag::Section, EcoFlag::Derived}, true);
    if (TVyrItem *tax = FindItem(OldTaxRow::Renumbered))
        makeUsersTax(*tax);

    std::vector<TVyrItem *> taxes = rows();
    if (const TVyrItem *inCosts = variant()->findRow(CostRow::Taxes))
        taxes.insert(taxes.end(), inCosts->branches().begin(), inCosts->branches().end());
    for (TVyrItem *tax : taxes) {
        if (tax->importKey() == OldTaxRow::RevenueBase && variant()->makesProducts())
            tax->CreateParam({.source = RevenueRow::WithVat});
    }
}

void TTaxFamily::groupRows()
{
    for (TVyrItem *row : rows()) {
        if (row->HasEcoFlag(EcoFlag::Vat))
            row->setParentId(TaxRow::Vat);
        else if (row->GetGroupNo() == RowGroup::OtherResult)
            row->setParentId(TaxRow::InOtherExpenses);
        else if (row->GetGroupNo() == RowGroup::ProfitTaxes)
            row->setParentId(TaxRow::FromProfit);
    }
    placeAssetTax(TaxRow::PropertyTax, variant()->GetOption200());
    placeAssetTax(TaxRow::LandTax, variant()->GetOption199());
}

void TTaxFamily::placeAssetTax(RowKey tax, bool inCosts)
{
    TVyrItem *const row = FindItem(tax), *const group = FindItem(inCosts ? TaxRow::InCosts : TaxRow::InOtherExpenses);
    if (!row)
        return;
    row->setParentId(group->id());
    if (row->parent() == group)
        return;
    row->SetParent(group);
    if (tax == TaxRow::PropertyTax)
        group->moveBranch(int(group->branches().size()) - 1, 0);
}

void TTaxFamily::optionChanges(char letter, bool on)
{
    if (letter != Option::PropertyTaxInCosts && letter != Option::LandTaxInCosts)
        return;
    placeAssetTax(letter == Option::PropertyTaxInCosts ? TaxRow::PropertyTax : TaxRow::LandTax, on);
    variant()->familyReshaped(GetFamilyNo());
}

// The costs hold copies of the property and land tax, which must not count twice.
void TTaxFamily::borrowCostTaxes()
{
    std::vector<Addend> taxes;
    if (const TVyrItem *inCosts = variant()->findRow(CostRow::Taxes)) {
        for (TVyrItem *tax : inCosts->branches()) {
            if (tax->id() != CostRow::PropertyTax.id() && tax->id() != CostRow::LandTax.id())
                taxes.push_back({tax});
        }
    }
    if (TVyrItem *contributions = FindItem(TaxRow::Contributions)) {
        const std::size_t before = std::min(m_taxesBeforeContributions, taxes.size());
        taxes.insert(taxes.begin() + std::ptrdiff_t(before), {.row = contributions, .place = before == 0 ? 0 : -1});
    }
    relistAddends(*FindItem(TaxRow::InCosts), taxes);
}

bool TTaxFamily::isCostTax(const TVyrItem &tax) const
{
    return std::ranges::count(FindItem(TaxRow::InCosts)->addends(), &tax, &Addend::row) > 0;
}

void TTaxFamily::moveCostTax(TVyrItem &tax, const TVyrItem &target)
{
    std::vector<TVyrItem *> taxes;
    std::ranges::transform(FindItem(TaxRow::InCosts)->addends(), std::back_inserter(taxes), &Addend::row);
    const auto placeOf = [](const auto &rows, const TVyrItem *row) {
        return std::ranges::find(rows, row) - rows.begin();
    };
    const std::ptrdiff_t place = placeOf(taxes, &target);
    std::erase(taxes, &tax);
    taxes.insert(taxes.begin() + place, &tax);

    m_taxesBeforeContributions = std::size_t(placeOf(taxes, FindItem(TaxRow::Contributions)));
    if (TVyrItem *group = tax.parent()) { // among the costs too, it goes before the tax that now follows it
        const auto next = std::find_if(taxes.begin() + place + 1, taxes.end(), std::mem_fn(&TVyrItem::parent));
        const int from = int(placeOf(group->branches(), &tax));
        const int to = int(placeOf(group->branches(), next == taxes.end() ? nullptr : *next));
        group->moveBranch(from, from < to ? to - 1 : to);
    }
    borrowCostTaxes();
}

// Their values

void TTaxFamily::InitSalaryTaxesRates()
{
    if (TVyrItem *contributions = FindItem(TaxRow::Contributions))
        sumFundRates(*contributions, {1, contributions->lastPeriod()});
}

void TTaxFamily::Evaluate(int from, int to)
{
    if (from == 0)
        borrowCostTaxes();
    const PeriodRange periods = {std::max(from, 1), to};
    evaluateStandardTax(*FindItem(TaxRow::OtherSalesBase), periods);
    for (RowKey key : taxEvaluationOrder) {
        if (TVyrItem *row = FindItem(key))
            row->evaluate(periods);
    }
}
