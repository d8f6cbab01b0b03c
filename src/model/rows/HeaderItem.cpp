#include "HeaderItem.h"

#include "EcoLetters.h"

void THeaderItem::take(const StdRow &row)
{
    TCustomHeaderItem::take(row);
    m_source = row.source;
}

void THeaderItem::CreateParam(const ItemParams &params)
{
    TCustomHeaderItem::CreateParam(params);
    m_source = params.source.value_or(m_source);
}

void THeaderItem::AskParam(ItemParams &params) const
{
    TCustomHeaderItem::AskParam(params);
    params.source = m_source;
}

void THeaderItem::SaveHeadToStream(TagWriter &writer) const
{
    TCustomHeaderItem::SaveHeadToStream(writer);
    for (int number : {m_source.family, m_source.group, m_source.ident})
        writer.WriteInteger(number);
}

void THeaderItem::LoadHeadFromStream(TagReader &reader)
{
    TCustomHeaderItem::LoadHeadFromStream(reader);
    const auto number = [&reader] { return int(std::int16_t(reader.ReadInteger())); };
    m_source.family = number();
    m_source.group = number();
    m_source.ident = number();
}

void TGlobalItem::LoadHeadFromStream(TagReader &reader)
{
    THeaderItem::LoadHeadFromStream(reader);
    if (fileVersion() == 25) // which held the letters in another place, and the word beside them
        keepFlagWord(EcoFlagsFromLetters(reader.ReadString()));
}
