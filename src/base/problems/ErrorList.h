#pragma once

#include <QString>

#include <vector>

// One problem of a variant's data: in which period, and of which row when it concerns one.
struct TErrorItem {
    int MessageID = 0, DateIndex = 0;
    int GroupNo = 0, IdentNo = 0;
    QString Text = {};

    bool operator==(const TErrorItem &) const = default;
};

// The errors, or the warnings, that the checks of one family have found.
class TErrorList {
public:
    int GetCount() const { return int(m_items.size()); }
    const TErrorItem &operator[](int index) const { return m_items.at(std::size_t(index)); }
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }
    int MinDateIndex() const; // -1: there is no problem

    int Add(TErrorItem item); // its index; -1: the same problem is there already
    bool AppendDescription(int index, const QString &text); // false: there is no such entry
    void Clear() { m_items.clear(); }
    template<class Condition> void DeleteIf(Condition condition) { std::erase_if(m_items, condition); }
    void Sort(); // by period, then by row

private:
    std::vector<TErrorItem> m_items;
};
