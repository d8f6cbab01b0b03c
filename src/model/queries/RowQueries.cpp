#include "Queries.h"

#include "model/families/Family.h"
#include "model/rows/ItemSums.h"

std::optional<Param> TVyrItem::GetParam(int question, int period, int code) const
{
    const VariantContext *const context = variant();
    const int firstShown = context ? context->GetLookUpFromIndex() : 0, ratio = context ? context->GetLookUpRatio() : 1;
    switch (question) {
    case RowQuery::Name: return GetName();
    case RowQuery::Value: return GetData(period, code);
    case RowQuery::Remark: return QString();
    case RowQuery::BranchCount: return int(branches().size());
    case RowQuery::UnitName: return GetUnitName();
    case RowQuery::Code: return GetCode();
    case RowQuery::PrintedSign: return int(false);
    case RowQuery::ScaledValue: return GetScaledData(*this, period, code);
    case RowQuery::ValueKind: return int(GetValueKind(code));
    case RowQuery::Sum: return GetData(period, RowQuery::Sum);
    case RowQuery::IsAlive: return int(!IsDeleted());
    case RowQuery::StepMaximum: return GetStepMax(*this, code, firstShown, period);
    case RowQuery::StepMinimum: return GetStepMin(*this, code, firstShown, period);
    case RowQuery::StepAverage: return GetStepAverage(*this, code, firstShown, period);
    case RowQuery::ShownSum: return GetWeightedSumScaled(*this, code, firstShown - ratio + 1, period);
    default: return GetFamily() ? GetFamily()->ask(question, period, code) : std::nullopt;
    }
}

// Its own answer, else the variant's.
std::optional<Param> TFamily::ask(int question, int index, int extra) const
{
    if (std::optional<Param> own = GetParam(question, index, extra))
        return own;
    if (question == RowQuery::BranchCount)
        return Count();
    return variant() ? variant()->GetParam(question, index, extra) : std::nullopt;
}
