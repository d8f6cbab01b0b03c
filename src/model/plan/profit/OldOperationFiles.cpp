#include "OldOperationFiles.h"

#include "model/families/Family.h"
#include "model/families/RemakeRow.h"
#include "model/names/Groups.h"
#include "model/names/ProfitRows.h"
#include "model/rows/CopyPeriods.h"

namespace {

constexpr int OperatingRowsAdded = 11, ExchangeDifferencesSplit = 14, OperatingTotalsDropped = 23; // format versions

constexpr int OperatingIdent = 100; // up to version 22 operating income and expenses had totals of their own
constexpr RowKey BankChargesInCosts{Family::Costs, RowGroup::Overheads, OperationRow::BankCharges.ident};
constexpr ItemId OwnTaxesRow{RowGroup::Expenses, 35};
constexpr ItemId FormerStandardRows[] = {
    {RowGroup::Income, 12}, {RowGroup::Income, 28}, {RowGroup::Expenses, 13}, {RowGroup::Expenses, 29}};

constexpr EcoSet EnteredOperation = {EcoFlag::Leaf}, ComputedOperation = {EcoFlag::Leaf, EcoFlag::Computed},
                 HiddenOperation = ComputedOperation.with({EcoFlag::Deleted});

constexpr StdRow operationRow(ItemId id, ItemId parent, EcoSet flags, int order, const char16_t *name)
{
    return {.className = "TOneDataEcoItem", .id = id, .parent = parent, .flags = flags, .order = order, .name = name};
}

constexpr StdRow operationsOfVersion11[] = {
    operationRow(
        OperationRow::AssetSaleGains, OperationRow::Income, ComputedOperation, 10, u"Доходы от реализации имущества"),
    operationRow(FormerStandardRows[1], OperationRow::Income, EnteredOperation, 30, u"Прочие операционные доходы"),
    operationRow(OperationRow::AssetSaleLosses, OperationRow::Expenses, ComputedOperation, 40,
        u"Убытки от реализации имущества"),
    operationRow(OperationRow::RoubleInterest, OperationRow::Expenses, ComputedOperation, 50,
        u"Проценты по рублевым заемным средствам"),
    operationRow(OperationRow::CurrencyInterest, OperationRow::Expenses, ComputedOperation, 55,
        u"Проценты по валютным заемным средствам"),
    operationRow(OperationRow::BankCharges, OperationRow::Expenses, EnteredOperation, 60, u"Затраты на услуги банков"),
    operationRow(FormerStandardRows[3], OperationRow::Expenses, EnteredOperation, 70, u"Прочие операционные расходы"),
};

constexpr StdRow operationsOfVersion14[] = {
    operationRow(OperationRow::ExchangeGainsOnCash, OperationRow::ExchangeGains, EnteredOperation, 1,
        u"Курсовая разница (+) по валютным денежным средствам"),
    operationRow(OperationRow::ExchangeGainsOnLoans, OperationRow::ExchangeGains, HiddenOperation, 2,
        u"Курсовая разница (+) по валютным заемным средствам"),
    operationRow(OperationRow::ExchangeLossesOnCash, OperationRow::ExchangeLosses, EnteredOperation, 1,
        u"Курсовая разница (-) по валютным денежным средствам"),
    operationRow(OperationRow::ExchangeLossesOnLoans, OperationRow::ExchangeLosses, HiddenOperation, 2,
        u"Курсовая разница (-) по валютным заемным средствам"),
};

void addOperatingRows(TFamily &family)
{
    for (const StdRow &row : operationsOfVersion11)
        family.ensureRow(row);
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
    for (const StdRow &row : operationsOfVersion14)
        family.ensureRow(row);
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
