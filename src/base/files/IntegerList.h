#pragma once

#include "base/Error.h"

#include <vector>

class TagReader;
class TagWriter;

class EOutOfRange : public Error {
public:
    using Error::Error;
};

// A list of integers as files store it, with an optional allowed range.
class TIntegerList {
public:
    int Min = 0, Max = 0; // equal: no limits
    bool Sorted = false; // the caller promises ascending order

    int Count() const { return int(m_values.size()); }
    int operator[](int index) const { return m_values.at(std::size_t(index)); }
    auto begin() const { return m_values.begin(); }
    auto end() const { return m_values.end(); }

    int Add(int value); // at the end; answers its index
    void Remove(int value); // the one that IndexOf finds
    void Clear() { m_values.clear(); }
    void Sort();
    int IndexOf(int value) const; // of the last one in an unsorted list; -1: there is none

    void LoadFromStream(TagReader &reader);
    void SaveToStream(TagWriter &writer) const;

private:
    std::vector<int> m_values;
    int m_duplicates = 0; // only kept for the file format
};
