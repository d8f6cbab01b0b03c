#include "PlanBaseExpensesFamily.h"

#include "model/economy/ChildSums.h"
#include "model/economy/RowSeries.h"
#include "model/economy/Stock.h"
#include "model/economy/expenses/CostCode.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/names/StatementRows.h"
#include "model/names/TaxRows.h"
#include "model/plan/taxes/TaxFamily.h"
#include "model/plan/taxes/Taxes.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr EcoSet copiedTaxFlags = {
    EcoFlag::Leaf, EcoFlag::Computed, EcoFlag::Permanent, EcoFlag::SumOnly, EcoFlag::OutsideVatBase};

constexpr StdRow copiedTaxRows[] = {
    {.className = "",
        .id = CostRow::PropertyTax,
        .parent = CostRow::Taxes,
        .flags = copiedTaxFlags,
        .source = TaxRow::PropertyTax,
        .entry = Entry::Parent,
        .name = u"Налог на имущество"},
    {.className = "",
        .id = CostRow::LandTax,
        .parent = CostRow::Taxes,
        .flags = copiedTaxFlags,
        .source = TaxRow::LandTax,
        .entry = Entry::Parent,
        .name = u"Земельный налог"},
};

constexpr StdRow vatBaseRow{.className = "TOneDataItem",
    .id = CostRow::VatBase,
    .name = u"База для расчета НДС по работам, услугам",
    .listed = false};

constexpr StdRow profitChangeRow{.className = "TOneDataEcoItem",
    .id = CostRow::ProfitChange,
    .flags = {EcoFlag::Total, EcoFlag::SumOnly},
    .name = u"Абсолютное изменение прибыли от основной деятельности",
    .listed = false};

StdRow allContributionsRow(const VariantContext &variant)
{
    return {.className = variant.makesProducts() ? "TExpensesItem" : "TOneDataCostItem",
        .id = CostRow::Contributions,
        .flags = {EcoFlag::Section, EcoFlag::SumOnly, EcoFlag::Tax},
        .name = u"Начисления на ФОТ"};
}

} // namespace

TVyrItem &TPlanBaseExpensesFamily::ownRow(ItemId id) const { return requireRow(*this, id.in(GetFamilyNo())); }

void TPlanBaseExpensesFamily::ensureProfitChange(TVyrItem &revenue)
{
    setAddends(*ensureRow(profitChangeRow), {&revenue, &ownRow(CostRow::Total)});
}

void TPlanBaseExpensesFamily::Parse()
{
    const VariantContext &context = *variant();
    ensureTaxesInCosts(*this);
    for (StdRow copy : copiedTaxRows) {
        if (FindItem(copy.id))
            continue;
        copy.className = ownRow(CostRow::OtherOverheads).className(); // which differs by activity
        copy.order = placeInCosts(copy.source);
        ensureRow(copy);
    }
    ensureRow(vatBaseRow);
    if (context.GetEntType() != Activity::Trade) {
        setAddends(*ensureRow(allContributionsRow(context)),
            {FindItem(CostRow::DirectContributions), FindItem(CostRow::OverheadContributions)});
    }
    TEcoFamily::Parse();
    optionChanges(Option::PropertyTaxInCosts, context.GetOption200());
    optionChanges(Option::LandTaxInCosts, context.GetOption199());
    if (TVyrItem *row = FindItem(OldTaxRow::InCosts))
        row->SetEcoFlags({EcoFlag::Permanent}, false);
}

// A farm under the agricultural tax pays no property tax.
void TPlanBaseExpensesFamily::optionChanges(char letter, bool on)
{
    if (letter == Option::PropertyTaxInCosts)
        showTaxRow(CostRow::PropertyTax, on && !variant()->GetOptionE());
    else if (letter == Option::LandTaxInCosts)
        showTaxRow(CostRow::LandTax, on);
}

void TPlanBaseExpensesFamily::showTaxRow(ItemId id, bool shown)
{
    if (TVyrItem *row = FindItem(id)) {
        row->SetDeleted(!shown);
        variant()->familyReshaped(GetFamilyNo());
    }
}

// The property and land tax follow from assets and leasing alone. They are worked out here, before the other taxes, or
// every edit of an asset would calculate the costs twice.
void TPlanBaseExpensesFamily::takeTaxes(PeriodRange periods)
{
    periods.from = std::max(periods.from, 1);
    for (RowKey key : {TaxRow::PropertyTax, TaxRow::LandTax}) {
        if (TVyrItem *assetTax = variant()->findRow(key); assetTax && !assetTax->IsDeleted())
            assetTax->evaluate(periods);
    }
    const TVyrItem *const tax = variant()->findRow(TaxRow::Contributions);
    for (ItemId id : {CostRow::DirectContributions.id(), CostRow::OverheadContributions.id()}) {
        TVyrItem *const row = FindItem(id);
        if (!tax || !row || row->IsDeleted())
            continue;
        for (int period : periods)
            row->SetData(period, EcoCode::Price, tax->GetData(period, EcoCode::Price));
    }
}

void TPlanBaseExpensesFamily::evaluateWages(PeriodRange periods)
{
    TVyrItem &wages = ownRow(CostRow::Wages);
    for (const Addend &addend : wages.addends())
        addend.row->evaluate(periods);
    wages.evaluate(periods);
}

void TPlanBaseExpensesFamily::CalcNDSBase(PeriodRange periods)
{
    SeriesSum base(*this);
    base.plus(FindItem(CostRow::OtherVariable), CostCode::VatBase);
    forRowsBelow(ownRow(CostRow::Overheads), [&base](const TVyrItem &row) {
        if (!row.HasEcoFlag(EcoFlag::OutsideVatBase))
            base.plus(&row, CostCode::VatBase);
    });
    base.storeIn(FindItem(CostRow::VatBase), {std::max(periods.from, 1), periods.to});
}

// A new enterprise has no opening balance to agree with.
void TPlanBaseExpensesFamily::checkOpeningMaterials()
{
    if (variant()->GetPlanKind() == ProjectCreateStruct::NewEnterpriseProject)
        return;
    compareOpening(*this, ownRow(CostRow::Materials).GetData(0, Material::StockSum),
        RowSeries(*this, StockLine::Materials)[0], Problem::MaterialStocksBelowBalance,
        Problem::MaterialStocksAboveBalance);
}
