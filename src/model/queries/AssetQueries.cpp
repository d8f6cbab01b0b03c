#include "Queries.h"

#include "model/plan/assets/NewFundsItem.h"
#include "model/rows/ItemSums.h"

std::optional<Param> TCustomFundsItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case AssetQuery::ShownRate: return GetYearWeightedSum(*this, AssetCode::Rate, period);
    case AssetQuery::ShownAcquisition: return GetYearWeightedSum(*this, InvestCode::Acquisition, period);
    case AssetQuery::IsForSale: return int(isForSale());
    default: return TDescItem::GetParam(question, period, code);
    }
}

std::optional<Param> TSubTotalFundsItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case AssetQuery::HoldsExisting: return int(holds(AssetOrigin::Existing));
    case AssetQuery::HoldsUnfinished: return int(holds(AssetOrigin::Unfinished));
    case AssetQuery::HoldsPlanned: return int(holds(AssetOrigin::Planned));
    default: return TCustomFundsItem::GetParam(question, period, code);
    }
}

std::optional<Param> TFundsItem::GetParam(int question, int period, int code) const
{
    if (question == AssetQuery::LandPeriod && isLand())
        return landPeriod();
    return TCustomFundsItem::GetParam(question, period, code);
}

std::optional<Param> TNewFundsItem::GetParam(int question, int period, int code) const
{
    return question == AssetQuery::CommissionPeriod ? commissionPeriod() : TFundsItem::GetParam(question, period, code);
}
