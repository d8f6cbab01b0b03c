#include "ExpandList.h"

#include "model/objects/Family.h"

namespace {

constexpr struct {
    int viewKind, family;
    std::int16_t group, ident;
} expanded[] = {
    {16, 1, 2, 0}, {16, 1, 4, 0},
    {23, 21, 2, 1},
    {25, 22, 16, 0}, {25, 22, 32, 0},
    {26, 21, 2, 7}, {26, 21, 4, 33},
    {27, 21, 2, 0}, {27, 21, 4, 0},
    {32, 23, 0, 1}, {32, 23, 6, 35}, {32, 23, 48, 35}, {32, 23, 64, 0},
    {34, 31, 16, 0}, {34, 31, 32, 0},
    {41, 24, 16, 0}, {41, 24, 32, 0},
    {68, 36, 2, 7}, {68, 36, 4, 33},
    {79, 9, 16, 0}, {79, 9, 32, 0},
    {84, 1, 2, 1},
    {85, 1, 2, 7}, {85, 1, 4, 33},
    {303, 1, 2, 0}, {303, 1, 4, 0},
    {304, 1, 2, 7}, {304, 1, 4, 33},
    {324, 21, 2, 0}, {324, 21, 4, 0},
    {326, 21, 2, 7}, {326, 21, 4, 33},
};

} // namespace

void ApplyExpandedItems(TFamily &family)
{
    for (TVyrItem *row : family.rows())
        row->ClearMarks();
    for (const auto &entry : expanded) {
        TVyrItem *const row = entry.family == family.GetFamilyNo() ? family.FindItem({entry.group, entry.ident}) : nullptr;
        if (row)
            row->SetMark(entry.viewKind, true);
    }
}
