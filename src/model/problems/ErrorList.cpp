#include "ErrorList.h"

#include <algorithm>
#include <climits>
#include <tuple>

bool TErrorList::ByRow::operator()(const TErrorItem &a, const TErrorItem &b) const
{
    const auto place = [](const TErrorItem &item) {
        return std::tie(item.GroupNo, item.IdentNo, item.DateIndex, item.MessageID, item.LastDateIndex, item.Text);
    };
    return place(a) < place(b);
}

int TErrorList::MinDateIndex() const
{
    const auto first = std::ranges::min_element(m_items, {}, &TErrorItem::DateIndex);
    return first == end() ? -1 : first->DateIndex;
}

std::vector<TErrorItem> TErrorList::sorted() const
{
    std::vector<TErrorItem> items(begin(), end());
    std::ranges::stable_sort(items, {}, &TErrorItem::DateIndex);
    return items;
}

bool TErrorList::AppendDescription(int index, const QString &text)
{
    if (index < 0 || index >= GetCount())
        return false;
    auto entry = m_items.extract(std::next(begin(), index));
    entry.value().Text += text;
    m_items.insert(std::move(entry));
    return true;
}

void TErrorList::DeleteAll(std::initializer_list<ProblemText> problems)
{
    DeleteIf([problems](const TErrorItem &item) {
        return std::ranges::find(problems, item.MessageID, &ProblemText::number) != problems.end();
    });
}

void TErrorList::DeleteOf(int group, int ident, int from, int to, std::optional<int> messageId)
{
    auto item = m_items.lower_bound({.MessageID = INT_MIN, .DateIndex = from, .GroupNo = group, .IdentNo = ident});
    while (item != end() && item->GroupNo == group && item->IdentNo == ident && item->DateIndex <= to)
        item = !messageId || item->MessageID == *messageId ? m_items.erase(item) : std::next(item);
}
