#include "FactInputFlowFamily.h"

#include "model/objects/ClassRegistry.h"

// The cash-flow report in a variant's file. Names and codes of the standard rows are those of the present forms; the
// file says which are shown, their order and their amounts, and brings the rows of the user.

void TFactInputFlowFamily::SaveHeadToStream(TagWriter &writer) const
{
    TTreeFamily::SaveHeadToStream(writer);
    writer.WriteInteger(m_cumulative);
    writer.WriteBoolean(m_autoCalc);
}

void TFactInputFlowFamily::SaveTailToStream(TagWriter &writer) const
{
    writer.WriteInteger(Count());
    if (Count() == 0)
        return;
    writer.WriteListBegin();
    for (TVyrItem *row : rows()) {
        writer.WriteString(row->className());
        writer.WriteInteger(row->GetGroupNo());
        writer.WriteInteger(row->GetIdentNo());
        row->SaveToStream(writer);
    }
    writer.WriteListEnd();
}

void TFactInputFlowFamily::LoadHeadFromStream(TagReader &reader)
{
    TTreeFamily::LoadHeadFromStream(reader);
    if (isFromBefore(FlowVersion::FinalForm2011))
        RequestEditionConversion(isFromBefore(FlowVersion::Editions) ? FlowEdition::Form2003 : FlowEdition::Form2011);
    m_cumulative = m_autoCalc = false;
    if (isFromBefore(FlowVersion::TodaysIdents))
        return;
    m_cumulative = reader.ReadInteger() == 1;
    reader.ReadBoolean(); // automatic totals, which would overwrite the reported ones
}

void TFactInputFlowFamily::LoadTailFromStream(TagReader &reader)
{
    if (reader.ReadInteger() <= 0)
        return;
    reader.ReadListBegin();
    if (isFromBefore(FlowVersion::TodaysIdents))
        ConvertEarlyFlowData(reader);
    while (!reader.EndOfList()) {
        const QString storedClass = reader.ReadString();
        if (isFromBefore(FlowVersion::Editions)) {
            loadOldLine(storedClass, reader);
            continue;
        }
        const int group = reader.ReadInteger(), ident = reader.ReadInteger();
        if (group < 0 || ident < 0 || std::max(group, ident) > INT16_MAX)
            throw EReadError();
        if (group == FlowEdition::Data)
            loadDataRow(ident, reader);
        else
            mergeLine(loadStoredLine(storedClass, reader), ItemId::of(group, ident));
    }
    reader.ReadListEnd();
}

void TFactInputFlowFamily::loadDataRow(int ident, TagReader &reader)
{
    TDataFactFlowItem &data = ensureData(ident);
    data.LoadFromStream(reader);
    if (data.id() != ItemId::of(FlowEdition::Data, ident) || ident <= FlowLine::Outflows)
        throw EReadError();
    data.setParentId({});
}

// The row has joined the family, but nothing finds it yet.
TCustomFactFlowItem &TFactInputFlowFamily::loadStoredLine(const QString &storedClass, TagReader &reader)
{
    auto *stored = dynamic_cast<TCustomFactFlowItem *>(&CreateObjectByClassName(storedClass));
    if (!stored || (stored->sort() == TCustomFactFlowItem::Sort::Old) != isFromBefore(FlowVersion::Editions))
        throw EReadError();
    stored->LoadFromStream(reader);
    return *stored;
}

void TFactInputFlowFamily::mergeLine(TCustomFactFlowItem &stored, ItemId id)
{
    stored.setId({});
    if (TCustomFactFlowItem *present = line(id.group, id.ident)) {
        if (id.group == FlowEdition::Form2003 || !isFromBefore(FlowVersion::FinalForm2011))
            present->setOrder(stored.Order());
        present->SetDeleted(stored.IsDeleted());
        return Remove(stored);
    }
    const ItemId parent = stored.parentId();
    const auto isSum = [](int ident) { return ident == FlowLine::Inflows || ident == FlowLine::Outflows; };
    if (isSum(id.ident) || isSum(parent.ident) || (parent != ItemId() && parent.group != id.group))
        throw EReadError();
    stored.setId(id);
    if (isFromBefore(FlowVersion::FinalForm2011) && id.group == FlowEdition::Form2011
        && stored.IsStandard()) // the form has dropped it
        stored.SetEcoFlags({FlowFlag::Deleted, FlowFlag::Hidden}, true);
    if (!stored.isHeading())
        ensureData(id.ident, stored.GetName());
}
