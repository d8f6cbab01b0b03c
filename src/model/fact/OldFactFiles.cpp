#include "OldFactFiles.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/families/Family.h"
#include "model/families/RemakeRow.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/ProfitRows.h"
#include "model/rows/CopyPeriods.h"
#include "model/variant/TemplateRow.h"

namespace {

// The first format version with each change.
enum FactVersion {
    StocksOfMaterials = 5,
    ProfitUseApart = 7,
    ClassesByKindOfCost = 9,
    RevenueTotalAlone = 10,
    FiveProfitFunds = 11,
    FamiliesApart = 12,
    FullCostOfGoods = 13,
    TransportTaxAdded = 14,
    MaterialsFlagged = 16,
    ProfitPaymentsInOne = 24,
    FarmsMakeProducts = 31,
};

// Rows that only older files have.
constexpr ItemId oldTaxesInCosts{RowGroup::Overheads, 22}, oldProfitFunds{RowGroup::ProfitTaxes, 20},
    oldProfitFund{FactProfitUseRow::Total.group, 50};
constexpr ItemId oldDerivedTax{RowGroup::ProfitTaxes, 4};
constexpr ItemId oldResults[] = {{RowGroup::Auxiliary, 19}, {RowGroup::Auxiliary, 20}, {RowGroup::Auxiliary, 21}};
constexpr ItemId oldProfitPayments[] = {{RowGroup::Purchases, 0}, {RowGroup::Purchases, 11}, {RowGroup::Purchases, 12}};
constexpr int OldProductGroupIdent = 2, FirstOldVariableCost = 61, LastOldVariableCost = 67;

constexpr const char *MaterialTotalClass = "TFactSumMatExpensesItem", *VariableTotalClass = "TFactSumVarExpenseItem";

constexpr ItemId materialGroups[] = {
    CostRow::RawMaterials, CostRow::OtherMaterials, CostRow::Components, CostRow::Fuel, CostRow::Energy};

bool isMaterialGroup(ItemId id) { return std::ranges::count(materialGroups, id) > 0; }
bool isVariableTotal(ItemId id) { return id == CostRow::DirectWages.id() || id == CostRow::OtherVariable.id(); }
bool isFarmOfOld(const TFamily &family)
{
    return family.isFromBefore(FarmsMakeProducts) && family.variant()->GetEntType() == Activity::Agriculture;
}

std::vector<TVyrItem *> rowsOfGroup(const TFamily &family, int group)
{
    std::vector<TVyrItem *> rows = family.rows();
    std::erase_if(rows, [group](const TVyrItem *row) { return row->GetGroupNo() != group; });
    return rows;
}

void giveToUser(TFamily &family, ItemId id)
{
    if (TVyrItem *row = family.FindItem(id))
        renumberRow(*row, family.NextIdentNo(id.group));
}

// Makes a group that the file lacks, in the place of the first of the rows that go under it if no other is given.
void ensureGroup(
    TFamily &family, ItemId group, std::initializer_list<ItemId> members, EcoSet memberFlags = {}, int order = 0)
{
    if (family.FindItem(group))
        return;
    for (ItemId id : members) {
        if (TVyrItem *row = family.FindItem(id)) {
            order = order != 0 ? order : row->Order();
            row->setParentId(group);
            row->SetEcoFlags(memberFlags, true);
        }
    }
    ensureTemplateRow(family, group, {.order = order});
}

int orderOf(const TFamily &family, ItemId id) { return family.FindItem(id) ? family.FindItem(id)->Order() : 0; }

void takeValues(TVyrItem &row, int from, int code)
{
    for (int period : PeriodRange{1, row.lastPeriod()})
        row.SetData(period, code, row.GetData(period, from));
}

// Farms once kept their costs as sums alone, as services do.
void convertFarmCost(TVyrItem &row)
{
    const auto isMaterials = [](ItemId id) {
        return id == CostRow::RawMaterials.id() || id == CostRow::Materials.id();
    };
    TFamily &costs = *row.GetFamily();
    if (isMaterials(row.id())) {
        remakeRow(row, costs, MaterialTotalClass,
            {.id = CostRow::Materials,
                .flags = EcoSet{EcoFlag::Section, EcoFlag::Computed, EcoFlag::Permanent, EcoFlag::Material}});
    } else if (isMaterials(row.parentId())) {
        TVyrItem &material = remakeRow(row, costs, "TFactMaterialExpensesItem",
            {.parent = CostRow::RawMaterials, .flags = EcoSet{EcoFlag::Material, EcoFlag::CommonUnit}});
        takeValues(material, Material::UsedSum, Material::BoughtSum); // it was bought as it was used
    } else if (isVariableTotal(row.id())) {
        changeClass(row, VariableTotalClass);
    } else if (isVariableTotal(row.parentId())) {
        changeClass(row, "TFactVarExpenseItem");
    } else if (row.isOfClass("TFactOneDataCostItem")) {
        changeClass(row, "TEcoItem");
    }
}

// Their totals and overheads must follow the coefficient, and their contributions the wages, as in any production.
void convertFarmCosts(TFamily &costs)
{
    for (TVyrItem *row : costs.rows()) {
        if (row->GetGroupNo() == RowGroup::DirectCosts)
            convertFarmCost(*row);
        else if (row->isOfClass("TFactOneDataCostItem"))
            changeClass(*row, "TEcoItem");
    }
    if (TVyrItem *contributions = costs.FindItem(CostRow::DirectContributions))
        contributions->CreateParam({.source = CostRow::DirectWages.in(0)});
    for (ItemId group : materialGroups) {
        if (costs.FindItem(group)) // no such farm had any
            throw EReadError();
        ensureTemplateRow(costs, group, {.order = group.ident + 1}).SetDeleted(group != CostRow::RawMaterials.id());
    }
}

const char *classOfOldRow(const TVyrItem &row)
{
    const ItemId id = row.id(), above = row.parentId();
    if (id.group == RowGroup::Revenue)
        return row.IsStandard() ? row.className() : "TFactProductItem";
    if (id.group != RowGroup::DirectCosts)
        return row.className();
    if (isMaterialGroup(above))
        return "TFactMaterialExpensesItem";
    if (isMaterialGroup(id) || isVariableTotal(id))
        return isVariableTotal(id) ? VariableTotalClass : MaterialTotalClass;
    const bool isSingle =
        above == CostRow::Direct.id() && id > CostRow::DirectWages.id() && id != CostRow::DirectContributions.id();
    return isSingle || isVariableTotal(above) ? "TFactVarExpenseItem" : row.className();
}

// All rows were of one class, which knew neither output nor purchases nor stocks: what was sold or used in a period had
// been made or bought in it.
void convertPlainRow(TVyrItem &old)
{
    const char *className = classOfOldRow(old);
    const bool wasPlain = !old.isOfClass(className);
    TVyrItem &row = changeClass(old, className);
    if (wasPlain && row.GetGroupNo() == RowGroup::Revenue)
        takeValues(row, EcoCode::Quantity, ProductCode::Produced);
    if (isMaterialGroup(row.parentId()) && (wasPlain || row.isFromBefore(StocksOfMaterials))) {
        takeValues(row, EcoCode::Quantity, Material::BoughtQuantity);
        takeValues(row, EcoCode::Sum, Material::BoughtSum);
    }
}

// The revenue once stood among the costs, in several standard rows.
void keepRevenueTotalAlone(TFamily &costs)
{
    for (TVyrItem *row : rowsOfGroup(costs, RowGroup::Revenue)) {
        if (row->id() == FactRevenueRow::Total.id())
            remakeRow(*row, costs, "TFactGainItem",
                {.parent = FactProfitRow::MainActivity, .order = 1, .name = QStringLiteral("Выручка от реализации")});
        else if (row->IsStandard())
            costs.Remove(*row);
        else if (row->parentId().ident == OldProductGroupIdent)
            row->setParentId(FactRevenueRow::Total);
    }
}

void moveProfitUseOut(TFamily &costs)
{
    constexpr int ToUserRows = 254;
    TFamily &use = *costs.variant()->family(Family::FactProfitUse);
    for (TVyrItem *row : rowsOfGroup(costs, RowGroup::ProfitTaxes)) {
        const ItemId id = ItemId::of(FactProfitUseRow::Total.group, row->GetIdentNo() + ToUserRows);
        if (row->parentId() == oldProfitFunds)
            remakeRow(*row, use, "TOneDataEcoItem", {.id = id, .parent = FactProfitUseRow::OtherPurposes});
        else if (row->GetIdentNo() > 1)
            costs.Remove(*row);
    }
}

void RemoveOldItems(TFamily &costs)
{
    if (costs.isFromBefore(ProfitUseApart))
        moveProfitUseOut(costs);
    for (TVyrItem *row : costs.isFromBefore(FamiliesApart) ? costs.rows() : std::vector<TVyrItem *>()) {
        if (row->GetGroupNo() >= RowGroup::ProfitTaxes)
            remakeRow(*row, *costs.variant()->family(Family::FactProfit), row->className());
    }
    removeRows(costs, oldResults);
}

void ensureOtherVariableCosts(TFamily &costs)
{
    constexpr int BehindContributions = 10;
    if (costs.FindItem(CostRow::OtherVariable))
        return;
    TVyrItem &total = ensureTemplateRow(costs, CostRow::OtherVariable,
        {.order = orderOf(costs, CostRow::DirectContributions) + BehindContributions,
            .flags = EcoSet{EcoFlag::Group, EcoFlag::Deleted, EcoFlag::SumOnly}});
    for (TVyrItem *row : rowsOfGroup(costs, RowGroup::DirectCosts)) {
        if (!row->IsStandard() && (row->parentId() == CostRow::Direct.id() || row->parentId() == total.id())) {
            row->setParentId(total.id());
            total.SetDeleted(false);
        }
    }
}

} // namespace

bool isOldVariableCost(ItemId id)
{
    return id.group == RowGroup::DirectCosts && id.ident >= FirstOldVariableCost && id.ident <= LastOldVariableCost;
}

void convertOldRevenue(TFamily &revenue)
{
    if (!isFarmOfOld(revenue))
        return;
    for (TVyrItem *row : revenue.rows()) {
        if (row->id() == FactRevenueRow::Total.id())
            remakeRow(*row, revenue, "TFactGainItem",
                {.flags = EcoSet{EcoFlag::Total, EcoFlag::Computed, EcoFlag::Permanent}});
        else
            remakeRow(*row, revenue, "TFactProductItem", {.flags = EcoSet{EcoFlag::CommonUnit}});
    }
}

void completeOldRevenue(TFamily &revenue)
{
    if (!revenue.isFromBefore(FamiliesApart) || revenue.variant()->GetEntType() != Activity::Production)
        return;
    for (TVyrItem *row : rowsOfGroup(*revenue.variant()->family(Family::FactCosts), RowGroup::Revenue))
        remakeRow(*row, revenue, row->className());
}

void convertOldCosts(TFamily &costs)
{
    if (const TVyrItem *taxes = costs.isFromBefore(TransportTaxAdded) ? costs.FindItem(oldTaxesInCosts) : nullptr) {
        // Beside the one row that such a file has for all taxes, and like it.
        costs.ensureRow({.className = taxes->className(),
            .id = CostRow::TransportTax,
            .parent = taxes->parentId(),
            .flags = taxes->GetEcoFlags(),
            .order = taxes->Order(),
            .name = u"Транспортный налог"});
    }
    if (isFarmOfOld(costs))
        convertFarmCosts(costs);
}

void completeOldCosts(TFamily &costs)
{
    giveToUser(costs, oldTaxesInCosts);
    TVyrItem *materials = costs.FindItem(CostRow::RawMaterials);
    if (materials && !costs.variant()->makesProducts() && !costs.FindItem(CostRow::Materials))
        renumberRow(*materials, CostRow::Materials);
}

void convertOldProductionCosts(TFamily &costs)
{
    for (TVyrItem *row : costs.isFromBefore(MaterialsFlagged) ? costs.rows() : std::vector<TVyrItem *>()) {
        if (isMaterialGroup(row->id()) || isMaterialGroup(row->parentId()))
            row->SetEcoFlags({EcoFlag::Material}, true);
    }
    if (costs.isFromBefore(RevenueTotalAlone))
        keepRevenueTotalAlone(costs);
    for (TVyrItem *row : costs.isFromBefore(ClassesByKindOfCost) ? costs.rows() : std::vector<TVyrItem *>())
        convertPlainRow(*row);
}

void completeOldProductionCosts(TFamily &costs)
{
    using namespace CostRow;
    RemoveOldItems(costs);
    ensureGroup(costs, OverheadWages, {AuxiliaryWages, ManagementWages}, {}, 1);
    if (!costs.FindItem(OtherMaterials))
        ensureTemplateRow(costs, OtherMaterials, {.order = orderOf(costs, DirectWages)}).SetDeleted(true);
    ensureOtherVariableCosts(costs);
    ensureGroup(costs, Commercial, {Advertising, Selling, Storage, Packaging}, {EcoFlag::SumOnly});
    ensureGroup(costs, Taxes, {TransportTax});
    ensureGroup(costs, Materials, {RawMaterials, Components, Fuel, Energy, OtherMaterials});
    if (TVyrItem *other = costs.FindItem(OtherCosts))
        other->SetEcoFlags({EcoFlag::SumOnly, EcoFlag::Derived}, true);
    if (TVyrItem *tax = costs.FindItem(oldDerivedTax))
        tax->SetEcoFlags({EcoFlag::Derived}, true);
    for (int ident = FirstOldVariableCost; ident <= LastOldVariableCost; ++ident)
        giveToUser(costs, ItemId::of(RowGroup::DirectCosts, ident));
}

// The costs of trading were once the whole of the costs.
void convertOldTradeCosts(TFamily &costs)
{
    TVyrItem *total = costs.isFromBefore(FullCostOfGoods) ? costs.FindItem(CostRow::Total) : nullptr;
    if (!total)
        return;
    renumberRow(*total, CostRow::TradeCosts);
    total->setParentId(CostRow::Total);
    total->AssignEcoFlags({EcoFlag::Total, EcoFlag::Computed, EcoFlag::Permanent, EcoFlag::SumOnly});
}

void completeOldProfit(TFamily &profit)
{
    for (ItemId id : {FactProfitRow::Total, FactProfitRow::MainActivity}) {
        if (TVyrItem *total = profit.FindItem(id)) // that class adds up what revenue and costs report
            changeClass(*total, "TOneDataEcoItem");
    }
    if (!profit.isFromBefore(ProfitPaymentsInOne))
        return;
    removeRows(profit, oldProfitPayments);
    if (TVyrItem *other = profit.FindItem(FactProfitRow::OtherActivity))
        other->SetName(QStringLiteral("Прочая деятельность"));
}

void completeOldProfitUse(TFamily &use)
{
    using namespace FactProfitUseRow;
    if (use.isFromBefore(FiveProfitFunds))
        removeRows(use, {&oldProfitFund, 1});
    if (!use.isFromBefore(ProfitUseApart))
        return;
    for (RowKey row : {Total, AccumulationFund, ConsumptionFund, SocialFund, ReserveFund, OtherPurposes})
        ensureTemplateRow(use, row);
}
