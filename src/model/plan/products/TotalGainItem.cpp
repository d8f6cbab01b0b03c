#include "TotalGainItem.h"

#include "PlanProductItem.h"
#include "ProductGroups.h"

#include "model/economy/ChildSums.h"
#include "model/economy/GeneralVatRate.h"
#include "model/names/TaxRows.h"

namespace {

constexpr auto totalGainColumns = withColumns(productColumns,
    {
        productQuantity(ProductCode::ToMaterials, 7),
        productMoney(EcoCode::Vat, 8),
        productMoney(ProductCode::Excise, 9),
        productMoney(ProductCode::OtherTotal, 10),
        productMoney(ProductCode::ExportDuty, 11),
        productMoney(ProductCode::OutputAtPrice, 12), // kept only where the overheads are shared by it
        productQuantity(ProductCode::UsedAsSemi, 13),
        productMoney(ProductCode::InProgress, 14, 0),
        productMoney(ProductCode::Spare, 15),
        productMoney(ProductCode::SemiCost, 16, 0),
        productMoney(ProductCode::SharingBase, 17),
    });

constexpr Fixed Thousand = Fixed::whole(1000);

// The codes under which windows ask a single product for its sales and its use.
int codeOfTotal(int code)
{
    const bool isSales = code >= ProductCode::OnlyCustomerSum && code <= ProductCode::OnlyCustomerPrice;
    return isSales ? code - ProductCode::OnlyCustomerSum : code;
}

} // namespace

const RowClass TTotalGainItem::Class{"TTotalGainItem", makeRow<TTotalGainItem>, totalGainColumns, [](int version) {
                                         return version < 4 ? 7 : version < 25 ? 13 : version < 30 ? 16 : 18;
                                     }};

Fixed TTotalGainItem::GetNDSRate() const { return generalVatRate(*this, TaxRow::VatOnSales); }

bool TTotalGainItem::needsOption(char letter) const { return needsProductOption(*this, letter); }

void TTotalGainItem::SetEcoFlags(EcoSet flags, bool include)
{
    const bool hadUnit = HasEcoFlag(EcoFlag::CommonUnit);
    TCustomProductItem::SetEcoFlags(flags, include);
    if (hadUnit && !HasEcoFlag(EcoFlag::CommonUnit))
        CheckCostSharingMethod(GetIdentNo());
}

void TTotalGainItem::sumUp(PeriodRange periods)
{
    sumProducts(*this, periods);
    if (variant()->GetCostSharing() != CostSharing::OutputAtPrice)
        return;
    for (int period : periods)
        SetData(period, ProductCode::OutputAtPrice, GetPNSValue(period));
}

Fixed TTotalGainItem::GetData(int period, int code) const
{
    using namespace ProductCode;
    switch (code) {
    case OtherTotalInThousands: return GetData(period, OtherTotal) / Thousand;
    case UsedInProduction: return GetData(period, ToMaterials) + GetData(period, UsedAsSemi);
    case SemiStockValue:
    case SemiSoldAtUnitCost: return sumBelow(*this, period, code);
    case Unfinished: return GetData(period, SemiStockValue) + GetData(period, InProgress);
    default: return TCustomProductItem::GetData(period, codeOfTotal(code));
    }
}

void TTotalGainItem::SetData(int period, int code, Fixed value)
{
    if (code == ProductCode::OtherTotalInThousands)
        TCustomProductItem::SetData(period, ProductCode::OtherTotal, value * Thousand);
    else
        TCustomProductItem::SetData(period, code, value);
}

Kind TTotalGainItem::GetValueKind(int code) const
{
    return TCustomProductItem::GetValueKind(
        code == ProductCode::UsedInProduction ? int(ProductCode::ToMaterials) : codeOfTotal(code));
}
