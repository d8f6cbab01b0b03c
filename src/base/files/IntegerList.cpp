#include "IntegerList.h"

#include "TagReader.h"

#include <algorithm>

int TIntegerList::Add(int value)
{
    if (Min != Max && (value < Min || value > Max))
        throw EOutOfRange(QStringLiteral("Value must be within %1..%2").arg(Min).arg(Max));
    m_values.push_back(value);
    return Count() - 1;
}

void TIntegerList::Remove(int value)
{
    if (const int index = IndexOf(value); index >= 0)
        m_values.erase(m_values.begin() + index);
}

void TIntegerList::Sort() { std::sort(m_values.begin(), m_values.end()); }

int TIntegerList::IndexOf(int value) const
{
    if (Sorted) {
        const auto found = std::lower_bound(begin(), end(), value);
        return found != end() && *found == value ? int(found - begin()) : -1;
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
