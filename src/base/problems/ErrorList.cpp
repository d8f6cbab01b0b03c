#include "ErrorList.h"

#include <algorithm>
#include <tuple>

int TErrorList::MinDateIndex() const
{
    const auto first = std::min_element(
        begin(), end(), [](const TErrorItem &a, const TErrorItem &b) { return a.DateIndex < b.DateIndex; });
    return first == end() ? -1 : first->DateIndex;
}

int TErrorList::Add(TErrorItem item)
{
    if (std::find(begin(), end(), item) != end())
        return -1;
    m_items.push_back(std::move(item));
    return GetCount() - 1;
}

bool TErrorList::AppendDescription(int index, const QString &text)
{
    if (index < 0 || index >= GetCount())
        return false;
    m_items[std::size_t(index)].Text += text;
    return true;
}

void TErrorList::Sort()
{
    const auto place = [](const TErrorItem &item) { return std::tie(item.DateIndex, item.GroupNo, item.IdentNo); };
    std::stable_sort(
        m_items.begin(), m_items.end(), [&](const TErrorItem &a, const TErrorItem &b) { return place(a) < place(b); });
}
