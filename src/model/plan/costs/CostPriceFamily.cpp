#include "CostPriceFamily.h"

#include "CostRun.h"
#include "OldCostFiles.h"

#include "model/economy/ChildSums.h"
#include "model/economy/OtherCurrency.h"
#include "model/economy/PeriodText.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/families/RemakeRow.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/RevenueRows.h"
#include "model/names/TaxRows.h"
#include "model/objects/ClassRegistry.h"
#include "model/plan/materials/PlanMatResItem.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/plan/taxes/LawfulRates.h"
#include "model/plan/taxes/MineralTaxItems.h"
#include "model/problems/ProblemTable.h"
#include "model/rows/DataItem.h"
#include "model/variant/TemplateRow.h"

namespace {

constexpr RowClass adapterClass[] = {{"TAdapterItem", makeRow<TAdapterItem>, {}}};

// Then early costs depend on later purchases.
bool isPricedLater(const TFamily &costs, int period)
{
    return std::ranges::any_of(costs.rows(), [period](const TVyrItem *row) {
        const auto *material = dynamic_cast<const TMatResourcesItem *>(row);
        return material && material->isPricedLater(period);
    });
}

constexpr StdRow unlistedCostRows[] = {
    {.className = "TExpensesItem",
        .id = CostRow::Wages,
        .flags = {EcoFlag::Section, EcoFlag::Staff, EcoFlag::AtEndOfInterval, EcoFlag::CommonUnit},
        .name = u"Затраты на оплату труда",
        .listed = false},
    {.className = "TAdapterItem", .id = CostRow::Purchases, .listed = false},
};

constexpr ItemId obsoleteCostRows[] = {{RowGroup::Revenue, 42}, {RowGroup::Costs, 90}};

} // namespace

TVyrItem *TCostPriceFamily::GetRootItem() const { return FindItem(CostRow::Total); }

TVyrItem *TCostPriceFamily::FindItem(ItemId id) const
{
    const bool isSecondNumber = id == ItemId::of(RowGroup::Costs, CostRow::OwnMaterials.ident);
    return TPlanBaseExpensesFamily::FindItem(isSecondNumber ? CostRow::OwnMaterials.id() : id);
}

void TCostPriceFamily::LoadTailFromStream(TagReader &reader)
{
    TPlanBaseExpensesFamily::LoadTailFromStream(reader);
    if (std::ranges::count(rows(), CostRow::VatInCosts.id(), &TVyrItem::id) > 1)
        followTaxRegime();
    convertOldPlanOfCosts(*this);
}

// Under the agricultural tax the VAT among the costs is worked out, else it is entered: a row for each.
bool TCostPriceFamily::IsItemApplicable(const TVyrItem &row) const
{
    return row.id() != CostRow::VatInCosts.id() || row.HasEcoFlag(EcoFlag::Computed) == variant()->GetOptionE();
}

void TCostPriceFamily::ensureStandardRows()
{
    removeRows(*this, obsoleteCostRows);
    const EcoSet deletable = {EcoFlag::Group, EcoFlag::SumOnly}; // as the other variable costs of old files are
    ensureTemplateRow(*this, CostRow::OtherMaterials, {.order = 10});
    ensureTemplateRow(*this, CostRow::Materials, {.order = 0});
    ensureTemplateRow(*this, CostRow::OtherVariable, {.flags = deletable});
    ensureTemplateRow(*this, CostRow::Leasing);
    if (variant()->GetEntType() == Activity::Production)
        ensureTemplateRow(*this, CostRow::Delivery);
    for (const StdRow &row : unlistedCostRows)
        ensureRow(row);
    auto &purchases = static_cast<TAdapterItem &>(ownRow(CostRow::Purchases));
    purchases.SetSourceItem(&ownRow(CostRow::Materials));
    purchases.setValueCode(Material::BoughtSum);
}

// Old files have the kinds of materials and the user's direct costs right under the direct costs.
void TCostPriceFamily::gatherMaterials()
{
    for (TVyrItem *row : rows()) {
        if (row->parentId() != CostRow::Direct.id() || row->GetGroupNo() != RowGroup::DirectCosts)
            continue;
        if (!row->IsStandard())
            row->setParentId(CostRow::OtherVariable);
        else if (row->GetIdentNo() <= CostRow::OwnMaterials.ident)
            row->setParentId(CostRow::Materials);
    }
}

void TCostPriceFamily::Parse()
{
    TVyrItem &products = requireRow(*this, RevenueRow::Total);
    ensureStandardRows();
    gatherMaterials();
    TVyrItem &directWages = ownRow(CostRow::DirectWages);
    TVyrItem *const overheadWages = FindItem(CostRow::OverheadWages);
    variant()->SetInTotal(int(directWages.GetInTotal()));
    setAddends(ownRow(CostRow::Wages), {&directWages, overheadWages});
    ensureProfitChange(products);
    if (overheadWages)
        overheadWages->SetEcoFlags({EcoFlag::Group}, true);
    if (TVyrItem *other = FindItem(CostRow::OtherCosts))
        other->SetEcoFlags({EcoFlag::Derived}, true);

    TPlanBaseExpensesFamily::Parse();
    for (TPlanProductItem *product : productsBelow(products))
        product->settleCostRows();
}

void TCostPriceFamily::evaluateSpending(PeriodRange periods)
{
    evaluateWages(periods);
    ownRow(CostRow::Total).evaluate(periods);
}

// The cost price always starts with period 1: it is quick, and keeps nothing between two evaluations that could go
// stale. What work in progress consumes later on depends on how period 1 has split the opening balance, so that comes
// first. A product that is missed before it is made costs what the first ones do, and only a whole run tells that.
void TCostPriceFamily::evaluateCostPrice(PeriodRange periods)
{
    constexpr int MostRuns = 5; // semi-products may wait for each other
    const int firstEnd = variant()->GetOptionZ() ? std::min(periods.to, 1) : periods.to;
    const bool wasPricedLater = !std::exchange(m_firstUnits, {}).empty();
    for (int runs = 1;; ++runs) {
        CostRun run(*this);
        for (const PeriodRange span : {PeriodRange{0, firstEnd}, PeriodRange{firstEnd + 1, periods.to}}) {
            run.workOutConsumption(span);
            if (std::max(periods.from, span.from) <= span.to)
                evaluateSpending({std::max(periods.from, span.from), span.to});
            run.costPeriods(span);
        }
        if (runs < MostRuns && run.findsFirstUnits(m_firstUnits))
            continue;
        if (wasPricedLater || !m_firstUnits.empty()) // then own materials change before the first edited period
            periods.from = std::min(periods.from, 1);
        if (run.hasChangedSpending())
            ownRow(CostRow::Total).evaluate(periods);
        return run.finish();
    }
}

void TCostPriceFamily::Evaluate(int from, int to)
{
    // With work in progress, period 1 is costed before later periods are evaluated, and what a plan opens with may have
    // their prices.
    if (from > 1 && (variant()->GetOptionZ() || isPricedLater(*this, from)))
        from = 1;
    takeTaxes({from, to});
    if (variant()->isInputOnly())
        evaluateSpending({from, to});
    else
        evaluateCostPrice({from, to});

    CalcNDSBase({from, to});
    for (ItemId id : {CostRow::Contributions.id(), CostRow::ProfitChange.id()})
        ownRow(id).evaluate({1, to});
    if (from == 0)
        checkOpeningMaterials();
    checkCostsOfOutput();
    checkOilRate();
}

// Own materials are no part of the total, since what they have cost is in it already.
void TCostPriceFamily::checkCostsOfOutput()
{
    errors.DeleteAll({Problem::OutputWithoutCosts});
    const TVyrItem &total = ownRow(CostRow::Total), *const ownMaterials = FindItem(CostRow::OwnMaterials);
    const std::vector<TPlanProductItem *> products = productsBelow(requireRow(*this, RevenueRow::Total));
    TPeriodList gaps;
    for (int period : PeriodRange{1, total.lastPeriod()}) {
        const auto isMade = [period](const TPlanProductItem *product) { return product->GetPNValue(period) > Fixed(); };
        const bool isMadeOfOwn = ownMaterials && ownMaterials->GetData(period, EcoCode::Sum) != Fixed();
        if (total.GetData(period, EcoCode::Sum) == Fixed() && !isMadeOfOwn && std::ranges::any_of(products, isMade))
            gaps.Add(period);
    }
    if (!gaps.isEmpty())
        AddError(gaps.first(), Problem::OutputWithoutCosts,
            gaps.DoErrorDateText(variant()->periods(), MonthCase::Nominative));
}

// The law sets it in roubles.
void TCostPriceFamily::checkOilRate()
{
    TVyrItem *const rate = variant()->findRow(RateRow::OilTax);
    const TVyrItem *const taxes = FindItem(CostRow::MineralTax);
    if (!rate || !taxes || variant()->IsNationalCurrency())
        return;
    const auto isOil = [](const TVyrItem *tax) { return dynamic_cast<const TOilTaxItem *>(tax) != nullptr; };
    const bool isCharged = std::ranges::any_of(taxes->branches(), isOil);
    checkCurrency(*rate, isCharged && hasLawfulAmount(*rate) ? Currency::Rouble : variant()->GetCurrencyID());
}

void TCostPriceFamily::CloneTo(TFamily &target) const
{
    TPlanBaseExpensesFamily::CloneTo(target);
    const auto isOfThisRegime = [&target](const TVyrItem *row) {
        return row->id() == CostRow::VatInCosts.id() && target.IsItemApplicable(*row);
    };
    const TVyrItem *const vat = target.FindItem(CostRow::VatInCosts);
    if (vat && std::ranges::none_of(target.rows(), isOfThisRegime)) {
        ItemParams params;
        vat->AskParam(params);
        params.flags = params.flags->without({EcoFlag::Deleted}); // who entered none may have taken it away
        target.addRow(vat->className(), params).SetEcoFlags({EcoFlag::Computed}, target.variant()->GetOptionE());
    }
    target.followTaxRegime();
}

void registerPlanCosts()
{
    registerRows(adapterClass);
    ClassRegistry::add<TCostPriceFamily>();
}
