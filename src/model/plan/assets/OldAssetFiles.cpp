#include "OldAssetFiles.h"

#include "InvestItems.h"
#include "NewFundsItem.h"

#include "base/text/ItemFlags.h"
#include "model/families/Family.h"
#include "model/names/AssetRows.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Format versions
constexpr int OneSupplierAdded = 4, SupplierRowsAdded = 9, InvestedAssetsAdded = 14, LandGroupMoved = 25,
              NewAssetSalesAdded = 27;

// Until version 13 a group had two rows behind its own number: all that was in operation, and the rates of new assets.
constexpr int OldGroupSize = 100, OldAssetsRow = 1, OldRatesRow = 2;
constexpr ItemId OldLandGroup{AssetOrigin::Planned, AssetRow::Land.ident};

TVyrItem &oldGroupRow(const TFamily &assets, int ident)
{
    return requireRow(assets, {Family::FixedAssets, AssetOrigin::Existing, ident});
}

void addAssetWithGroupRates(TFamily &assets, const ItemParams &params)
{
    TVyrItem &asset = assets.addRow(TNewFundsItem::ClassName, params);
    if (!asset.HasEcoFlag(AssetFlag::Depreciable))
        return;
    const TVyrItem &rates = oldGroupRow(assets, asset.parentId().ident + OldRatesRow);
    for (int period = 1; period <= asset.lastPeriod(); ++period)
        asset.SetData(period, AssetCode::Rate, rates.GetData(period, AssetCode::Rate));
}

// Investments had no assets yet, but groups of their own. False: the row is not needed any more.
bool giveAssetTo(TVyrItem &investment, TFamily &assets)
{
    constexpr int SecondInGroup = 2;
    ItemParams params;
    investment.AskParam(params);
    if (investment.GetGroupNo() == AssetOrigin::Unfinished) {
        if (investment.GetData(0, InvestCode::Unfinished) == Fixed())
            return false;
        const TVyrItem &group = oldGroupRow(assets, investment.GetIdentNo());
        const bool isSingular = group.id() == AssetRow::Other.id();
        params.name = group.GetName() + (isSingular ? u", вводимое в действие"_s : u", вводимые в действие"_s);
        params.parent = group.id();
        params.flags = EcoSet{AssetFlag::Tangible, AssetFlag::Depreciable};
        params.order = SecondInGroup;
    } else if (investment.HasEcoFlag(EcoFlag::Section)) {
        params.parent = AssetRow::Total;
        params.order = assets.Count() + OldGroupSize;
        if (investment.id() == OldLandGroup)
            assets.addRow(TSubTotalFundsItem::ClassName, params);
        return false;
    } else {
        params.parent->group = AssetOrigin::Existing;
        *params.order += SecondInGroup;
    }
    addAssetWithGroupRates(assets, params);
    investment.setParentId(InvestmentRow::Total);
    return true;
}

// False: the row is not needed any more.
bool renewRowOfStart(TCustomFundsItem &row)
{
    const int place = row.GetIdentNo() % OldGroupSize;
    if (row.HasEcoFlag(EcoFlag::Total)) {
        row.SetName(u"Основные средства, всего"_s);
    } else if (place == 0) {
        row.SetEcoFlags({EcoFlag::Section}, true);
        if (row.id() == AssetRow::Intangible.id())
            row.setParentId(AssetRow::Total);
        else
            row.SetEcoFlags({AssetFlag::Tangible}, true);
    } else if (place == OldAssetsRow) {
        row.SetName(oldGroupRow(*row.GetFamily(), row.GetIdentNo() - place).GetName() + u" на балансе предприятия"_s);
        row.SetEcoFlags({AssetFlag::Tangible}, true);
        if (row.GetSum(AssetCode::SoldCost, 1, row.lastPeriod()) != Fixed())
            row.SetUsageFlags(AssetUse::MainProduction | AssetUse::Sale);
    }
    return place != OldRatesRow;
}

void giveAssetsToInvestments(TFamily &assets, TFamily &investments)
{
    std::vector<TVyrItem *> objects = investments.rows();
    std::erase_if(objects, [](const TVyrItem *row) {
        return row->HasEcoFlag(EcoFlag::Total) || row->GetGroupNo() >= RowGroup::AssetSuppliers;
    });
    for (TVyrItem *row : objects) {
        if (!giveAssetTo(*row, assets))
            investments.Remove(*row);
    }
    for (TVyrItem *row : assets.rows()) {
        if (row->GetGroupNo() == AssetOrigin::Existing && !renewRowOfStart(static_cast<TCustomFundsItem &>(*row)))
            assets.Remove(*row);
    }
}

// Until version 24 land could only be bought, so its group stood among the new assets.
void moveLandGroup(TFamily &assets)
{
    for (TVyrItem *row : assets.rows()) {
        if (row->id() == OldLandGroup)
            row->setId(AssetRow::Land);
        else if (row->GetGroupNo() == AssetOrigin::Planned && row->parentId().ident == AssetRow::Land.ident)
            row->setParentId(AssetRow::Land);
        else
            continue;
        row->SetEcoFlags({AssetFlag::Land}, true);
    }
}

} // namespace

// Versions 4 to 8 knew one supplier for an object, and kept its marks and its money unit in the object's row.
std::optional<OldAssetFiles::Supplier> OldAssetFiles::readSupplier(const TVyrItem &investment, TagReader &reader)
{
    if (!investment.isFromBefore(SupplierRowsAdded) || investment.isFromBefore(OneSupplierAdded))
        return std::nullopt;
    const std::uint32_t marks = LettersToItemFlags(reader.ReadString());
    reader.ReadInteger(); // the id of the scale
    const int currency = Currency::IsoCurrencyFromOldId(reader.ReadInteger(), investment.fileVersion());
    const double scale = reader.ReadFloat();
    const bool isValid = currency >= 0 && std::isfinite(scale) && scale > 0;
    return Supplier{
        (marks & PartnerMark::Import) != 0, isValid ? std::optional(MoneyUnit{currency, scale}) : std::nullopt};
}

// All objects shared the row of the other suppliers, so the import mark is the row's alone.
void OldAssetFiles::applySupplier(const Supplier &stored, TCustomerItem &row)
{
    row.takeForeignMark(stored.imports);
    if (stored.moneyUnit)
        row.setMoneyUnit(*stored.moneyUnit);
}

// Until version 26 new assets could not be sold, and their write-off stood in the columns of the sale.
void OldAssetFiles::moveWriteOff(TNewFundsItem &asset)
{
    if (!asset.isFromBefore(NewAssetSalesAdded) || !asset.variant()->GetOptionE())
        return;
    for (int period = 1; period <= asset.lastPeriod(); ++period) {
        asset.store(period, TFundsItem::WriteOff, asset.value(period, TFundsItem::SaleProceeds));
        asset.store(period, TFundsItem::WriteOffPercent, asset.value(period, TFundsItem::SoldCost));
        asset.store(period, TFundsItem::SaleProceeds, {});
        asset.store(period, TFundsItem::SoldCost, {});
    }
}

void OldAssetFiles::convertRows(TFamily &assets, TFamily &investments)
{
    if (assets.isFromBefore(InvestedAssetsAdded))
        giveAssetsToInvestments(assets, investments);
    if (assets.isFromBefore(LandGroupMoved))
        moveLandGroup(assets);
}

void OldAssetFiles::dropEmptyPlots(TFamily &assets)
{
    if (!assets.isFromBefore(LandGroupMoved))
        return;
    const auto plots = requireRow(assets, AssetRow::Land).branches();
    for (TVyrItem *plot : std::vector(plots.begin(), plots.end())) {
        const auto isBlank = [plot](int code) { return plot->GetSum(code, 1, plot->lastPeriod()) == Fixed(); };
        if (dynamic_cast<TNewFundsItem *>(plot) && isBlank(InvestCode::Acquisition) && isBlank(InvestCode::OtherCosts))
            assets.Remove(*plot);
    }
}
