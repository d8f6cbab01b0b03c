#pragma once

#include <algorithm>
#include <stdexcept>
#include <vector>

// Edits of a vector by index. All throw std::out_of_range for an index that it doesn't have.
namespace ListEdits {

template<class Value> auto at(std::vector<Value> &list, int index)
{
    if (index < 0 || index >= std::ssize(list))
        throw std::out_of_range("list index out of bounds");
    return list.begin() + index;
}

template<class Value> void insert(std::vector<Value> &list, int index, Value value) // also behind the last
{
    list.insert(index == std::ssize(list) ? list.end() : at(list, index), std::move(value));
}

template<class Value> void erase(std::vector<Value> &list, int index) { list.erase(at(list, index)); }

template<class Value> void exchange(std::vector<Value> &list, int first, int second)
{
    std::iter_swap(at(list, first), at(list, second));
}

template<class Value> void move(std::vector<Value> &list, int from, int to)
{
    const auto source = at(list, from), target = at(list, to);
    if (from < to)
        std::rotate(source, source + 1, target + 1);
    else
        std::rotate(target, source, source + 1);
}

// Where a value stands in an ascending list, or would have to be inserted.
struct Place {
    int index;
    bool found;
};

template<class Value> Place find(const std::vector<Value> &list, const Value &value)
{
    const auto place = std::lower_bound(list.begin(), list.end(), value);
    return {int(place - list.begin()), place != list.end() && *place == value};
}

} // namespace ListEdits
