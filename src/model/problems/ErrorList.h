#pragma once

#include "ProblemText.h"

#include <QString>

#include <optional>
#include <set>
#include <vector>

// One problem of a variant's data: in which period, and of which row when it concerns one.
struct TErrorItem {
    int MessageID = 0, DateIndex = 0;
    int GroupNo = 0, IdentNo = 0;
    QString Text = {};
    int LastDateIndex = DateIndex; // of a problem that lasts

    bool operator==(const TErrorItem &) const = default;
};

// The errors, or the warnings, that the checks of one family have found. A large plan can have tens of thousands, so
// they are kept by row, where one is found and removed without a look at all others.
class TErrorList {
public:
    int GetCount() const { return int(m_items.size()); }
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }
    const TErrorItem &operator[](int index) const { return *std::next(begin(), index); }
    int MinDateIndex() const; // -1: there is no problem
    std::vector<TErrorItem> sorted() const; // by period, then by row

    bool Add(TErrorItem item) { return m_items.insert(std::move(item)).second; } // false: it is there already
    bool AppendDescription(int index, const QString &text); // false: there is no such entry
    void Clear() { m_items.clear(); }
    void DeleteAll(std::initializer_list<ProblemText> problems); // whichever rows have them
    template<class Condition> void DeleteIf(Condition condition) { std::erase_if(m_items, condition); }
    // The problems of a row that begin in these periods, or those with one number.
    void DeleteOf(int group, int ident, int from, int to, std::optional<int> messageId = {});

private:
    struct ByRow {
        bool operator()(const TErrorItem &a, const TErrorItem &b) const;
    };
    std::set<TErrorItem, ByRow> m_items;
};
