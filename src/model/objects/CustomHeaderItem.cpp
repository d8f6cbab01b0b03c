#include "CustomHeaderItem.h"

#include "EcoLetters.h"
#include "LoadScope.h"

void TCustomHeaderItem::SetFlags(std::uint32_t flags)
{
    AssignEcoFlags(m_ecoFlags.without(EcoSet::fromWord(UINT32_MAX)).with(EcoSet::fromWord(flags)));
}

void TCustomHeaderItem::AssignEcoFlags(EcoSet flags)
{
    if (flags == m_ecoFlags)
        return;
    const bool sameWord = flags.word() == Flags();
    m_ecoFlags = flags;
    TDescItem::SetFlags(flags.word());
    if (sameWord) // the difference shows only in flags without a bit
        reshaped();
}

void TCustomHeaderItem::SetEcoFlags(EcoSet flags, bool include)
{
    AssignEcoFlags(include ? m_ecoFlags.with(flags) : m_ecoFlags.without(flags));
}

void TCustomHeaderItem::SaveHeadToStream(TagWriter &writer) const
{
    TDescItem::SaveHeadToStream(writer);
    writer.WriteString(EcoFlagsToLetters(m_ecoFlags));
}

void TCustomHeaderItem::LoadHeadFromStream(TagReader &reader)
{
    TDescItem::LoadHeadFromStream(reader);
    if (!LoadScope::isBelow(EcoFlagsVersion()))
        AssignEcoFlags(EcoFlagsFromLetters(reader.ReadString()));
}
