#pragma once

#include "model/objects/Streamable.h"
#include "model/rows/EcoSet.h"

#include <QString>

// One stored value.
template<class Value> class TStreamableValue final : public TStreamable {
public:
    static const char *const ClassName;

    explicit TStreamableValue(Value value = {}) : m_value(std::move(value)) { }

    const Value &contents() const { return m_value; }
    void SetContents(const Value &value)
    {
        if (value == m_value)
            return;
        const UpdateLock lock(*this);
        m_value = value;
    }

    const char *className() const override { return ClassName; }
    void LoadFromStream(TagReader &reader) override;
    void SaveToStream(TagWriter &writer) override;

private:
    Value m_value;
};

using TStreamableString = TStreamableValue<QString>;
using TStreamableInteger = TStreamableValue<int>;
using TStreamableFlags = TStreamableValue<EcoSet>; // of a statement row

// A sparse array of objects: an empty slot inherits from the nearest filled slot before it.
class TSomeData : public TStreamable {
public:
    static constexpr const char *ClassName = "TSomeData";
    static constexpr int MostSlots = 1000; // keeps a damaged file from exhausting memory

    explicit TSomeData(int count = 0) : m_slots(std::size_t(count)) { }

    int Count() const { return int(m_slots.size()); }
    TStreamable *GetItem(int index) const; // nothing for an empty slot and outside
    TStreamable *GetNearest(int index) const;
    bool SetItem(int index, Owned<TStreamable> object); // false: there is no such slot
    void ClearAll() { m_slots.clear(); }

    template<class Value> Value nearest(int index) const
    {
        const auto *object = dynamic_cast<const TStreamableValue<Value> *>(GetNearest(index));
        return object ? object->contents() : Value();
    }
    template<class Value> void set(int index, const Value &value)
    {
        SetItem(index, makeOwned<TStreamableValue<Value>>(value));
    }

    const char *className() const override { return ClassName; }
    void LoadFromStream(TagReader &reader) override;
    void SaveToStream(TagWriter &writer) override;

private:
    std::vector<Owned<TStreamable>> m_slots;
};

void registerHolders();
