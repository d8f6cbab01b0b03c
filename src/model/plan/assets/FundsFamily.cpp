#include "FundsFamily.h"

#include "InvestFamily.h"
#include "InvestItems.h"
#include "LaterStart.h"
#include "NewFundsItem.h"
#include "OPFSupplierItem.h"

#include "model/economy/RowEdits.h"
#include "model/economy/Stock.h"
#include "model/names/AssetRows.h"
#include "model/names/Groups.h"
#include "model/objects/ClassRegistry.h"
#include "model/problems/ProblemTable.h"

#include <set>

namespace {

constexpr int IdentsOfGroup = 100;
constexpr int HighestAssetIdent = INT16_MAX - RowGroup::AssetSuppliers; // the rows of its suppliers add the two

constexpr StdRow depreciationTotal = {
    .className = TTotalFundsItem::ClassName, .id = AssetRow::Depreciation, .flags = {EcoFlag::Total}, .listed = false};

using Funds = TCustomFundsItem;

// Of rows that have a cost and wear at the start of the plan.
constexpr auto bookColumns = std::to_array<ValueColumn>({
    {.code = AssetCode::Cost, .column = Funds::Cost, .firstPeriod = 0},
    {.code = AssetCode::Depreciation, .column = Funds::Depreciation},
    {.code = AssetCode::Wear, .column = Funds::Wear, .firstPeriod = 0},
    {.code = AssetCode::Rate, .column = Funds::Rate, .kind = Kind::Percent},
    {.code = AssetCode::SaleProceeds, .column = Funds::SaleProceeds},
    {.code = AssetCode::SoldCost, .column = Funds::SoldCost},
    {.code = AssetCode::SoldWear, .column = Funds::SoldWear},
});

constexpr auto oldFundsColumns = withColumns(bookColumns,
    {
        {.code = AssetCode::WriteOff, .column = TFundsItem::WriteOff},
        {.code = AssetCode::WriteOffPercent, .column = TFundsItem::WriteOffPercent, .kind = Kind::Percent},
        {.code = AssetCode::Charge, .column = TFundsItem::WriteOffPercent + 1, .entered = false, .stored = false},
        {.code = AssetCode::WriteOffBase, .column = TFundsItem::WriteOffPercent + 2, .entered = false, .stored = false},
    });

constexpr ValueColumn newFundsColumns[] = {
    {.code = AssetCode::Cost, .column = Funds::Cost, .entered = false},
    {.code = AssetCode::Depreciation, .column = Funds::Depreciation},
    {.code = AssetCode::Wear, .column = Funds::Wear, .entered = false},
    {.code = AssetCode::Rate, .column = Funds::Rate, .kind = Kind::Percent},
    {.code = AssetCode::SaleProceeds, .column = Funds::SaleProceeds},
    {.code = AssetCode::SoldCost, .column = Funds::SoldCost},
    {.code = AssetCode::SoldWear, .column = Funds::SoldWear, .entered = false},
    {.code = AssetCode::WriteOff, .column = TFundsItem::WriteOff},
    {.code = AssetCode::WriteOffPercent, .column = TFundsItem::WriteOffPercent, .kind = Kind::Percent},
    {.code = AssetCode::VatWriteOff, .column = TNewFundsItem::VatWriteOff, .entered = false},
    {.code = AssetCode::Charge, .column = TNewFundsItem::VatWriteOff + 1, .entered = false, .stored = false},
    {.code = AssetCode::WriteOffBase, .column = TNewFundsItem::VatWriteOff + 2, .entered = false, .stored = false},
    {.code = AssetCode::DeductedInterest, .column = TNewFundsItem::VatWriteOff + 3, .entered = false, .stored = false},
};

constexpr auto fundsGroupColumns = withColumns(bookColumns,
    {
        {.code = AssetCode::SaleResult, .column = TSubTotalFundsItem::SaleResult},
        {.code = AssetCode::TaxableResult, .column = TSubTotalFundsItem::SaleResult},
        {.code = AssetCode::WriteOff, .column = TSubTotalFundsItem::WriteOff},
    });

constexpr RowClass fundsClasses[] = {
    {TOldFundsItem::ClassName, makeRow<TOldFundsItem>, oldFundsColumns,
        [](int version) { return version < 25 ? 7 : 9; }},
    {TNewFundsItem::ClassName, makeRow<TNewFundsItem>, newFundsColumns,
        [](int version) { return version < 25 ? 4 : 6; }},
    {TSubTotalFundsItem::ClassName, makeRow<TSubTotalFundsItem>, fundsGroupColumns,
        [](int version) { return version < 25 ? 8 : 9; }},
    {TTotalFundsItem::ClassName, makeRow<TTotalFundsItem>, {}},
};

int nextHundred(int ident) { return (ident / IdentsOfGroup + 1) * IdentsOfGroup; }

// The first hundred behind the last group that nothing uses.
int nextGroupIdent(int lastGroup, const std::set<int> &taken)
{
    int ident = nextHundred(lastGroup);
    while (taken.lower_bound(ident) != taken.lower_bound(nextHundred(ident)))
        ident = nextHundred(ident);
    return ident;
}

// A group whose hundred is full goes on in the first one above all that are in use.
int nextAssetIdent(int lastOfGroup, const std::set<int> &taken)
{
    const int next = lastOfGroup + 1;
    return next % IdentsOfGroup != 0 ? next : nextHundred(*taken.rbegin()) + 1;
}

int firstFreeIdent(const std::set<int> &taken)
{
    int ident = IdentsOfGroup;
    while (taken.contains(ident))
        ++ident;
    return ident;
}

} // namespace

void registerAssets()
{
    registerRows(fundsClasses);
    registerInvestItems();
    registerAssetSuppliers();
    ClassRegistry::add<TFundsFamily>();
    ClassRegistry::add<TInvestFamily>();
    ClassRegistry::add<TSubInvestFamily>();
}

bool TFundsFamily::accepts(const TVyrObject &child) const
{
    return dynamic_cast<const TFundsItem *>(&child) || dynamic_cast<const TSubTotalFundsItem *>(&child);
}

TVyrItem *TFundsFamily::GetRootItem() const { return FindItem(AssetRow::Total); }

// New rows

TSubTotalFundsItem &TFundsFamily::addGroup(const QString &name)
{
    const ItemParams params{.id = NextIdentNo(0),
        .name = name,
        .flags = EcoSet{EcoFlag::Section, AssetFlag::Tangible, AssetFlag::Depreciable}};
    return static_cast<TSubTotalFundsItem &>(
        insertRow(*GetRootItem(), QString::fromLatin1(TSubTotalFundsItem::ClassName), params));
}

TFundsItem &TFundsFamily::addAsset(TVyrItem &group, AssetOrigin::Group origin, const QString &name)
{
    const ItemParams params{.id = ItemId::of(origin, NextIdentNo(group.GetIdentNo()).ident),
        .name = name,
        .flags = group.GetEcoFlags().without({EcoFlag::Section, AssetFlag::AutoWriteOff})};
    const char *rowClass = origin == AssetOrigin::Existing ? TOldFundsItem::ClassName : TNewFundsItem::ClassName;
    auto &asset = static_cast<TFundsItem &>(insertRow(group, QString::fromLatin1(rowClass), params));
    asset.SetUsageFlags(static_cast<TCustomFundsItem &>(group).UsageFlags());
    return asset;
}

// The hundreds only keep a file readable. When they run out, any number that is free will do.
ItemId TFundsFamily::NextIdentNo(int parentIdent) const
{
    std::set<int> taken;
    for (const TVyrItem *row : rows())
        taken.insert(row->GetIdentNo());
    const int highest = highestIdentBelow(parentIdent);
    int ident = parentIdent == 0 ? nextGroupIdent(highest, taken) : nextAssetIdent(highest, taken);
    if (ident > HighestAssetIdent || taken.contains(ident))
        ident = firstFreeIdent(taken);
    if (ident > HighestAssetIdent)
        throw EDataObjError(QStringLiteral("Слишком много объектов основных средств: свободных номеров нет"));
    return ItemId::of(AssetOrigin::Existing, ident);
}

int TFundsFamily::highestIdentBelow(int parentIdent) const
{
    int highest = parentIdent;
    for (const TVyrItem *row : requireRow(*this, {GetFamilyNo(), AssetOrigin::Existing, parentIdent}).branches()) {
        if (row->id() != AssetRow::Intangible.id())
            highest = std::max(highest, row->GetIdentNo());
    }
    return highest;
}

void TFundsFamily::CloneTo(TFamily &target) const
{
    TTreeFamily::CloneTo(target);
    carryAssetsToLaterStart(*this, target);
}

// Evaluation

void TFundsFamily::Parse()
{
    for (RowKey group : {AssetRow::Total, AssetRow::Land, AssetRow::Intangible}) {
        if (!dynamic_cast<TSubTotalFundsItem *>(&requireRow(*this, group)))
            throw EReadError();
    }
    ensureRow(depreciationTotal);
    TTreeFamily::Parse();
    OldAssetFiles::dropEmptyPlots(*this);
}

// A write-off looks at later periods, so all are evaluated, and the rows file all their problems anew.
void TFundsFamily::Evaluate(int from, int to)
{
    warnings.Clear();
    errors.DeleteIf([](const TErrorItem &error) { return error.DateIndex > 0; });
    requireRow(*this, AssetRow::Total).evaluate({1, to});
    requireRow(*this, AssetRow::Depreciation).evaluate({1, to});
    if (from == 0)
        compareWithBalance();
}

void TFundsFamily::compareWithBalance()
{
    const auto residual = [this](RowKey group) { return requireRow(*this, group).GetData(0, AssetCode::Residual); };
    compareOpening(*this, residual(AssetRow::Total) - residual(AssetRow::Intangible) - residual(AssetRow::Land),
        requireRow(*this, AssetLine::FixedAssets), Problem::FixedAssetsBelowBalance, Problem::FixedAssetsAboveBalance);
    compareOpening(*this, residual(AssetRow::Intangible), requireRow(*this, AssetLine::Intangibles),
        Problem::IntangiblesBelowBalance, Problem::IntangiblesAboveBalance);
}
