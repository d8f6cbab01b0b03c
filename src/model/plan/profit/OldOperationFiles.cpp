#include "OldOperationFiles.h"

#include "model/families/Family.h"
#include "model/families/RemakeRow.h"
#include "model/names/Groups.h"
#include "model/names/ProfitRows.h"
#include "model/rows/CopyPeriods.h"
#include "model/variant/TemplateRow.h"

namespace {

constexpr int OperatingRowsAdded = 11, ExchangeDifferencesSplit = 14, OperatingTotalsDropped = 23; // format versions

constexpr int OperatingIdent = 100; // up to version 22 operating income and expenses had totals of their own
constexpr RowKey BankChargesInCosts{Family::Costs, RowGroup::Overheads, OperationRow::BankCharges.ident};
constexpr ItemId OwnTaxesRow{RowGroup::Expenses, 35};
constexpr ItemId FormerStandardRows[] = {
    {RowGroup::Income, 12}, {RowGroup::Income, 28}, {RowGroup::Expenses, 13}, {RowGroup::Expenses, 29}};

constexpr std::pair<RowKey, int> operationsOfVersion11[] = {{OperationRow::AssetSaleGains, 10},
    {OperationRow::AssetSaleLosses, 40}, {OperationRow::RoubleInterest, 50}, {OperationRow::CurrencyInterest, 55},
    {OperationRow::BankCharges, 60}}; // and their places

constexpr StdRow formerRow(ItemId id, ItemId parent, int order, const char16_t *name)
{
    return {.className = "TOneDataEcoItem",
        .id = id,
        .parent = parent,
        .flags = {EcoFlag::Leaf},
        .order = order,
        .name = name};
}

void addOperatingRows(TFamily &family)
{
    for (const auto &[row, order] : operationsOfVersion11)
        ensureTemplateRow(family, row, {.order = order});
    family.ensureRow(formerRow(FormerStandardRows[1], OperationRow::Income, 30, u"Прочие операционные доходы"));
    family.ensureRow(formerRow(FormerStandardRows[3], OperationRow::Expenses, 70, u"Прочие операционные расходы"));
    if (TVyrItem *cost = family.variant()->findRow(BankChargesInCosts)) {
        TVyrItem &charges = requireRow(family, OperationRow::BankCharges);
        copyPeriods(*cost, charges);
        charges.SetDeleted(cost->IsDeleted());
        cost->Host()->Remove(*cost);
    }
    requireRow(family, OperationRow::Rent).CreateParam({.parent = OperationRow::Income, .order = 20});
}

// What was entered for exchange differences arose on cash.
void splitExchangeDifferences(TFamily &family)
{
    for (RowKey row : {OperationRow::ExchangeGainsOnCash, OperationRow::ExchangeLossesOnCash})
        ensureTemplateRow(family, row, {.order = 1});
    for (RowKey row : {OperationRow::ExchangeGainsOnLoans, OperationRow::ExchangeLossesOnLoans})
        ensureTemplateRow(family, row, {.order = 2});
    copyPeriods(requireRow(family, OperationRow::ExchangeGains), requireRow(family, OperationRow::ExchangeGainsOnCash));
    copyPeriods(
        requireRow(family, OperationRow::ExchangeLosses), requireRow(family, OperationRow::ExchangeLossesOnCash));
}

void dropOperatingTotals(TFamily &family)
{
    for (TVyrItem *row : family.rows()) {
        if (row->GetIdentNo() == OperatingIdent)
            family.Remove(*row);
        else if (row->parentId().ident == OperatingIdent)
            row->setParentId({row->parentId().group, 0});
    }
    requireRow(family, OperationRow::Result).SetName(QStringLiteral("Результат от прочей деятельности"));
    requireRow(family, OperationRow::Income).SetName(QStringLiteral("Прочие доходы"));
    requireRow(family, OperationRow::Expenses).SetName(QStringLiteral("Прочие расходы"));
}

// They become rows of the user, and keep the rows below them.
void releaseFormerStandardRows(TFamily &family)
{
    for (ItemId id : FormerStandardRows) {
        TVyrItem *const row = family.FindItem(id);
        if (row && row->IsDeleted())
            family.Remove(*row);
        else if (row)
            renumberRow(*row, family.NextIdentNo(id.group));
    }
}

} // namespace

void convertOldOperations(TFamily &operations)
{
    if (operations.isFromBefore(OperatingRowsAdded))
        addOperatingRows(operations);
    if (operations.isFromBefore(ExchangeDifferencesSplit))
        splitExchangeDifferences(operations);
    if (operations.isFromBefore(OperatingTotalsDropped))
        dropOperatingTotals(operations);
    if (TVyrItem *taxes = operations.FindItem(OwnTaxesRow))
        operations.Remove(*taxes);
    if (operations.FindItem(FormerStandardRows[0]))
        releaseFormerStandardRows(operations);
}
