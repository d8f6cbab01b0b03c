#include "ServiceFamilies.h"

#include "OldServiceFiles.h"
#include "PlanRevenueItems.h"
#include "ServiceMaterialItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/RowSeries.h"
#include "model/objects/ClassRegistry.h"

namespace {

constexpr StdRow wagesOfAllStaff{.className = "TCostItem",
    .id = CostRow::Wages,
    .flags = {EcoFlag::Section, EcoFlag::Staff, EcoFlag::AtEndOfInterval, EcoFlag::CommonUnit},
    .name = u"Затраты на оплату труда",
    .listed = false};

} // namespace

void registerServices()
{
    registerPlanRevenueRows();
    registerServiceMaterialRows();
    registerOldServiceRows();
    ClassRegistry::add<TPlanServiceFamily>();
    ClassRegistry::add<TPlanGainFamily>();
    ClassRegistry::add<TPlanExpensesFamily>();
}

// PlanRevenueFamily

void PlanRevenueFamily::Parse()
{
    requireRow(*this, RevenueRow::Total);
    ensureRow({.className = "TOneDataEcoItem",
        .id = RevenueRow::WithVat,
        .flags = {EcoFlag::Total},
        .source = RevenueRow::Total.in(0),
        .name = m_nameWithVat,
        .listed = false});
    TTreeFamily::Parse();
}

void PlanRevenueFamily::Evaluate(int from, int to)
{
    const PeriodRange periods{std::max(from, 1), to};
    TVyrItem *const total = GetRootItem();
    total->evaluate(periods);
    SeriesSum(*this).plus(total).plus(total, EcoCode::Vat).storeIn(FindItem(RevenueRow::WithVat), periods);
}

// TPlanExpensesFamily

TVyrItem *TPlanExpensesFamily::FindItem(ItemId id) const
{
    const bool meansMaterials = id == CostRow::RawMaterials.id() || id == CostRow::Purchases.id();
    return TPlanBaseExpensesFamily::FindItem(meansMaterials ? CostRow::Materials.id() : id);
}

void TPlanExpensesFamily::Parse()
{
    for (ItemId id : {CostRow::Direct.id(), CostRow::Overheads.id(), CostRow::Materials.id()})
        ownRow(id);
    TVyrItem *const directWages = FindItem(CostRow::DirectWages);
    if (directWages)
        variant()->SetInTotal(int(directWages->GetInTotal()));
    setAddends(*ensureRow(wagesOfAllStaff), {directWages, FindItem(CostRow::OverheadWages)});
    ensureProfitChange(requireRow(*this, RevenueRow::Total));
    TPlanBaseExpensesFamily::Parse();
}

void TPlanExpensesFamily::Evaluate(int from, int to)
{
    const PeriodRange periods{std::max(from, 1), to};
    takeContributionRates(periods);
    evaluateWages(periods);
    ownRow(CostRow::Total).evaluate({from, to});
    ownRow(CostRow::Contributions).evaluate(periods);
    CalcNDSBase(periods);
    ownRow(CostRow::ProfitChange).evaluate(periods);
    if (variant()->GetEntType() != Activity::Services)
        return;

    auto *services = dynamic_cast<TGainItem *>(variant()->findRow(RevenueRow::Total));
    if (services && !variant()->isInputOnly())
        services->CalcCostOneRealize(periods);
    if (from == 0)
        checkOpeningMaterials();
}

QString TPlanExpensesFamily::MapClassName(const QString &stored) const { return classOfOldServiceCost(stored); }

void TPlanExpensesFamily::LoadTailFromStream(TagReader &reader)
{
    TPlanBaseExpensesFamily::LoadTailFromStream(reader);
    convertOldPlanOfServices(*this);
}
