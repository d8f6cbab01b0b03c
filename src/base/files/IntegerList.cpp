#include "IntegerList.h"

#include "TagReader.h"

#include <algorithm>

int TIntegerList::checked(int value) const
{
    if (Min != Max && (value < Min || value > Max))
        throw EOutOfRange(QStringLiteral("Value must be within %1..%2").arg(Min).arg(Max));
    return value;
}

void TIntegerList::Put(int index, int value) { m_values.at(std::size_t(index)) = checked(value); }

void TIntegerList::Insert(int index, int value) { ListEdits::insert(m_values, index, checked(value)); }

int TIntegerList::Add(int value)
{
    Insert(Count(), value);
    return Count() - 1;
}

void TIntegerList::AddList(const TIntegerList &source)
{
    for (int value : std::vector(source.m_values)) // a copy: the source may be this list
        Add(value);
}

void TIntegerList::Remove(int value)
{
    if (const int index = IndexOf(value); index >= 0)
        Delete(index);
}

void TIntegerList::Sort() { std::sort(m_values.begin(), m_values.end()); }

int TIntegerList::IndexOf(int value) const
{
    if (Sorted) {
        const ListEdits::Place place = Find(value);
        return place.found ? place.index : -1;
    }
    const auto last = std::find(m_values.rbegin(), m_values.rend(), value);
    return int(m_values.rend() - last) - 1;
}

void TIntegerList::LoadFromStream(TagReader &reader)
{
    TIntegerList loaded;
    loaded.m_duplicates = reader.ReadInteger();
    loaded.Min = reader.ReadInteger();
    loaded.Max = reader.ReadInteger();
    loaded.Sorted = reader.ReadBoolean();
    reader.ReadListBegin();
    while (!reader.EndOfList())
        loaded.Add(reader.ReadInteger());
    reader.ReadListEnd();
    *this = std::move(loaded);
}

void TIntegerList::SaveToStream(TagWriter &writer) const
{
    writer.WriteInteger(m_duplicates);
    writer.WriteInteger(Min);
    writer.WriteInteger(Max);
    writer.WriteBoolean(Sorted);
    writer.WriteListBegin();
    for (int value : m_values)
        writer.WriteInteger(value);
    writer.WriteListEnd();
}
