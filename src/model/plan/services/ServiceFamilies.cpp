#include "ServiceFamilies.h"

#include "OldServiceFiles.h"
#include "PlanRevenueItems.h"
#include "ServiceMaterialItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/RowSeries.h"
#include "model/economy/expenses/SharedCosts.h"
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
    return PeriodCostsFamily::FindItem(meansMaterials ? CostRow::Materials.id() : id);
}

void TPlanExpensesFamily::Parse()
{
    for (ItemId id : {CostRow::Direct.id(), CostRow::Overheads.id(), CostRow::Materials.id()})
        ownRow(id);
    TVyrItem *const directWages = FindItem(CostRow::DirectWages);
    if (directWages)
        variant()->SetInTotal(int(directWages->GetInTotal()));
    setAddends(*ensureRow(wagesOfAllStaff), {directWages, FindItem(CostRow::OverheadWages)});
    PeriodCostsFamily::Parse();
}

void TPlanExpensesFamily::Evaluate(int from, int to)
{
    PeriodCostsFamily::Evaluate(from, to);
    if (variant()->GetEntType() != Activity::Services)
        return;

    auto *services = dynamic_cast<TGainItem *>(variant()->findRow(RevenueRow::Total));
    if (services && !variant()->isInputOnly())
        services->CalcCostOneRealize({from, to});
    checkCostSharing(*this);
    if (from == 0)
        checkOpeningMaterials();
}

QString TPlanExpensesFamily::MapClassName(const QString &stored) const { return classOfOldServiceCost(*this, stored); }

void TPlanExpensesFamily::LoadTailFromStream(TagReader &reader)
{
    PeriodCostsFamily::LoadTailFromStream(reader);
    convertOldPlanOfServices(*this);
}
