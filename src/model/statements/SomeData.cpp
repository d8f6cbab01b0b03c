#include "SomeData.h"

#include "base/Error.h"
#include "model/objects/ClassRegistry.h"
#include "model/rows/EcoLetters.h"

template<> const char *const TStreamableString::ClassName = "TStreamableString";
template<> const char *const TStreamableInteger::ClassName = "TStreamableInteger";
template<> const char *const TStreamableFlags::ClassName = "TStreamableFlags";

template<> void TStreamableString::LoadFromStream(TagReader &reader) { SetContents(reader.ReadString()); }
template<> void TStreamableString::SaveToStream(TagWriter &writer) { writer.WriteString(m_value); }

template<> void TStreamableInteger::LoadFromStream(TagReader &reader) { SetContents(reader.ReadInteger()); }
template<> void TStreamableInteger::SaveToStream(TagWriter &writer) { writer.WriteInteger(m_value); }

template<> void TStreamableFlags::LoadFromStream(TagReader &reader)
{
    SetContents(FinFlagsFromLetters(reader.ReadString()));
}
template<> void TStreamableFlags::SaveToStream(TagWriter &writer) { writer.WriteString(FinFlagsToLetters(m_value)); }

TStreamable *TSomeData::GetItem(int index) const
{
    return index >= 0 && index < Count() ? m_slots[std::size_t(index)].get() : nullptr;
}

TStreamable *TSomeData::GetNearest(int index) const
{
    if (index >= Count())
        return nullptr;
    while (index > 0 && !m_slots[std::size_t(index)])
        --index;
    return GetItem(index);
}

bool TSomeData::SetItem(int index, Owned<TStreamable> object)
{
    if (index < 0 || index >= Count())
        return false;
    m_slots[std::size_t(index)] = std::move(object);
    return true;
}

void TSomeData::LoadFromStream(TagReader &reader)
{
    const TagReader::Nesting nesting(reader);
    const int count = reader.ReadInteger();
    if (count < 0 || count > MostSlots)
        throw EReadError();
    const UpdateLock lock(*this);
    ClearAll();
    m_slots.resize(std::size_t(count));
    reader.ReadListBegin();
    while (!reader.EndOfList()) {
        const int index = reader.ReadInteger();
        Owned<TStreamable> object = ClassRegistry::create(reader.ReadString());
        if (!object)
            throw EReadError();
        object->LoadFromStream(reader);
        if (!SetItem(index, std::move(object)))
            throw EReadError();
    }
    reader.ReadListEnd();
}

void TSomeData::SaveToStream(TagWriter &writer)
{
    writer.WriteInteger(Count());
    writer.WriteListBegin();
    for (int index = 0; index < Count(); ++index) {
        if (TStreamable *object = GetItem(index)) {
            writer.WriteInteger(index);
            writer.WriteString(object->className());
            object->SaveToStream(writer);
        }
    }
    writer.WriteListEnd();
}

void registerHolders()
{
    ClassRegistry::add<TSomeData>();
    ClassRegistry::add<TStreamableString>();
    ClassRegistry::add<TStreamableInteger>();
    ClassRegistry::add<TStreamableFlags>();
}
