#include "ItemFlags.h"

namespace {

constexpr struct {
    char16_t letter;
    std::uint32_t flag;
} letters[] = {
    // in the order in which they are written
    {u'A', 0x4}, {u'a', 0x8}, {u'C', 0x1}, {u'x', 0x2}, {u'o', 0x40}, {u'M', 0x80}, {u'\u0436', 0x100},
    {u'\u0434', 0x200}, // ж, д
    {u'B', 0x10000}, {u'0', 0x400}, {u'Q', 0x800}, {u'U', 0x1000}, {u'c', 0x2000}, {u'R', 0x4000}, {u'b', 0x8000},
    {u'\u0430', 0x20000}, // Cyrillic а
};

} // namespace

std::uint32_t LettersToItemFlags(QStringView text)
{
    std::uint32_t flags = 0;
    for (const auto &[letter, flag] : letters)
        flags |= text.contains(letter) ? flag : 0;
    return flags;
}

QString ItemFlagsToLetters(std::uint32_t flags)
{
    QString text;
    for (const auto &[letter, flag] : letters) {
        if (flags & flag)
            text += letter;
    }
    return text;
}
