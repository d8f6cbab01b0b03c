#pragma once

#include "ListEdits.h"

#include "base/text/TextOrder.h"

#include <QString>

#include <memory>

// Owns its entries and keeps them sorted by one text member, until they are moved by hand. Pointers to entries stay
// valid while others are added or removed.
template<class Entry, QString Entry::*Text> class TSortedList {
public:
    TSortedList() = default;
    TSortedList(TSortedList &&) noexcept = default;
    TSortedList &operator=(TSortedList &&) noexcept = default;
    TSortedList(const TSortedList &other) : m_sorted(other.m_sorted) // copies the entries
    {
        for (const auto &entry : other.m_entries)
            m_entries.push_back(std::make_unique<Entry>(*entry));
    }

    void Assign(const TSortedList &other) // a sorted list stays sorted
    {
        m_entries = TSortedList(other).m_entries;
        SetSorted(m_sorted);
    }

    int Count() const { return int(m_entries.size()); }
    Entry &Items(int index) { return *m_entries.at(std::size_t(index)); }
    const Entry &Items(int index) const { return *m_entries.at(std::size_t(index)); }
    Entry *FindByID(int id) { return const_cast<Entry *>(std::as_const(*this).FindByID(id)); }
    const Entry *FindByID(int id) const
    {
        const auto found =
            std::find_if(m_entries.begin(), m_entries.end(), [id](const auto &entry) { return entry->ID == id; });
        return found == m_entries.end() ? nullptr : found->get();
    }
    int IndexOf(const Entry &entry) const // of this very entry; -1: it is not here
    {
        const auto found =
            std::find_if(m_entries.begin(), m_entries.end(), [&entry](const auto &own) { return own.get() == &entry; });
        return found == m_entries.end() ? -1 : int(found - m_entries.begin());
    }
    ListEdits::Place Find(const QString &text) const // lower bound of the text; the list must be sorted
    {
        const auto place = std::lower_bound(m_entries.begin(), m_entries.end(), text,
            [](const auto &entry, const QString &sought) { return compareTexts((*entry).*Text, sought) < 0; });
        return {int(place - m_entries.begin()), place != m_entries.end() && compareTexts((**place).*Text, text) == 0};
    }

    int Add(Entry entry)
    {
        const int index = m_sorted ? Find(entry.*Text).index : Count();
        m_entries.insert(m_entries.begin() + index, std::make_unique<Entry>(std::move(entry)));
        return index;
    }
    void Delete(int index) { m_entries.erase(m_entries.begin() + index); }
    void Remove(const Entry &entry)
    {
        if (const int index = IndexOf(entry); index >= 0)
            Delete(index);
    }
    void Clear() { m_entries.clear(); }

    void Exchange(int first, int second)
    {
        std::swap(m_entries.at(std::size_t(first)), m_entries.at(std::size_t(second)));
        m_sorted = false;
    }
    void Move(int from, int to)
    {
        for (const int step = to > from ? 1 : -1; from != to; from += step)
            Exchange(from, from + step);
    }
    bool Sorted() const { return m_sorted; }
    void SetSorted(bool sorted)
    {
        if (sorted)
            Sort();
        m_sorted = sorted;
    }
    void Sort() // after texts have changed
    {
        std::stable_sort(m_entries.begin(), m_entries.end(),
            [](const auto &a, const auto &b) { return compareTexts((*a).*Text, (*b).*Text) < 0; });
    }

private:
    std::vector<std::unique_ptr<Entry>> m_entries;
    bool m_sorted = true;
};
