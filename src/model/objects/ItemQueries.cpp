#include "ItemSums.h"
#include "VyrItem.h"

std::optional<Param> TVyrItem::GetParam(int code, int period, int valueCode) const
{
    const VariantContext *const context = variant();
    const int firstShown = context ? context->GetLookUpFromIndex() : 0, ratio = context ? context->GetLookUpRatio() : 1;
    switch (code) {
    case 2: return GetName();
    case 3: return GetData(period, valueCode);
    case 111: return GetUnitName();
    case 187: return GetCode();
    case 191: return int(false);
    case 197: return GetScaledData(*this, period, valueCode);
    case 199: return int(GetValueKind(valueCode));
    case 200: return GetData(period, 200);
    case 249: return int(!IsDeleted());
    case 280: return GetStepMax(*this, valueCode, firstShown, period);
    case 281: return GetStepMin(*this, valueCode, firstShown, period);
    case 282: return GetStepAverage(*this, valueCode, firstShown, period);
    case 283: return GetSum(valueCode, firstShown - ratio + 1, period);
    default: return std::nullopt;
    }
}
