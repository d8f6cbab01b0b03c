#include "ItemSums.h"
#include "VyrItem.h"

std::optional<Param> TVyrItem::GetParam(int question, int period, int code) const
{
    const VariantContext *const context = variant();
    const int firstShown = context ? context->GetLookUpFromIndex() : 0, ratio = context ? context->GetLookUpRatio() : 1;
    switch (question) {
    case 2: return GetName();
    case 3: return GetData(period, code);
    case 111: return GetUnitName();
    case 187: return GetCode();
    case 191: return int(false);
    case 197: return GetScaledData(*this, period, code);
    case 199: return int(GetValueKind(code));
    case 200: return GetData(period, 200);
    case 249: return int(!IsDeleted());
    case 280: return GetStepMax(*this, code, firstShown, period);
    case 281: return GetStepMin(*this, code, firstShown, period);
    case 282: return GetStepAverage(*this, code, firstShown, period);
    case 283: return GetSum(code, firstShown - ratio + 1, period);
    default: return std::nullopt;
    }
}
