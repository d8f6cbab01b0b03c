#pragma once

#include "base/Error.h"
#include "base/ListEdits.h"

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

    // These four throw EOutOfRange for a value outside the range.
    void Put(int index, int value);
    void Insert(int index, int value);
    int Add(int value); // at the end; answers its index
    void AddList(const TIntegerList &source);

    void Delete(int index) { ListEdits::erase(m_values, index); }
    void Exchange(int first, int second) { ListEdits::exchange(m_values, first, second); }
    void Move(int from, int to) { ListEdits::move(m_values, from, to); }
    void Remove(int value); // the one that IndexOf finds
    void Clear() { m_values.clear(); }
    void Sort();
    ListEdits::Place Find(int value) const { return ListEdits::find(m_values, value); } // in an ascending list
    int IndexOf(int value) const; // of the last one in an unsorted list; -1: there is none

    void LoadFromStream(TagReader &reader);
    void SaveToStream(TagWriter &writer) const;

private:
    int checked(int value) const;

    std::vector<int> m_values;
    int m_duplicates = 0; // only kept for the file format
};
