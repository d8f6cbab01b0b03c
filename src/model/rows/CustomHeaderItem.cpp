#include "CustomHeaderItem.h"

#include "EcoLetters.h"

void TCustomHeaderItem::SetFlags(std::uint32_t flags)
{
    AssignEcoFlags(m_ecoFlags.without(EcoSet::fromWord(UINT32_MAX)).with(EcoSet::fromWord(flags)));
}

void TCustomHeaderItem::AssignEcoFlags(EcoSet flags)
{
    if (flags == m_ecoFlags)
        return;
    const std::uint32_t wordAlone = Flags() & ~m_ecoFlags.word(); // of an old file: a bit that names no single flag
    const bool sameWord = (flags.word() | wordAlone) == Flags();
    m_ecoFlags = flags;
    TDescItem::SetFlags(flags.word() | wordAlone);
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
    if (isFromBefore(EcoFlagsVersion()))
        m_ecoFlags = EcoSet::fromWord(Flags());
    else
        AssignEcoFlags(EcoFlagsFromLetters(reader.ReadString()));
}
