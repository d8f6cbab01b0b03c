#include "GainItem.h"

#include "model/objects/VariantContext.h"

void TGainItem::CalcCostOneRealize(PeriodRange periods)
{
    for (TVyrItem *branch : branches()) {
        if (auto *row = dynamic_cast<TGainItem *>(branch))
            row->CalcCostOneRealize(periods);
    }
}

bool TGainItem::hasEntries() const
{
    return TPlanEcoItem::hasEntries() || std::ranges::any_of(norms(), &Norm::hasEntries)
        || std::ranges::any_of(semiProductNorms(), &Norm::hasEntries);
}

Fixed TGainItem::GetData(int period, int code) const
{
    return code == EcoCode::Vat ? GetNDSValue(period) : TPlanEcoItem::GetData(period, code);
}

void TGainItem::SetNewUnitValue(int unit, double factor)
{
    if (unit != GetUnitCode())
        rescaleNorms(factor);
    TPlanEcoItem::SetNewUnitValue(unit, factor);
}

void TGainItem::handOver(TCustomEcoItem &heir)
{
    TPlanEcoItem::handOver(heir);
    if (auto *row = dynamic_cast<TGainItem *>(&heir))
        moveNormsTo(*row);
}

void TGainItem::SaveHeadToStream(TagWriter &writer) const
{
    TPlanEcoItem::SaveHeadToStream(writer);
    if (!HasEcoFlag(EcoFlag::Total))
        writer.WriteInteger(GetUnitCode());
}

void TGainItem::LoadHeadFromStream(TagReader &reader)
{
    constexpr int UnitAdded = 8, CodeMoved = 11; // format versions; between them the code text stood here
    TPlanEcoItem::LoadHeadFromStream(reader);
    if (HasEcoFlag(EcoFlag::Total) || isFromBefore(UnitAdded))
        return;
    if (isFromBefore(CodeMoved))
        SetCode(reader.ReadString());
    loadUnit(reader);
}
