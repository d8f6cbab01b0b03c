#pragma once

#include <QByteArray>

#include <algorithm>
#include <random>

// Changes, cuts and repeats bytes.
inline QByteArray damaged(QByteArray bytes, std::mt19937 &random)
{
    const auto below = [&random](
                           qsizetype end) { return qsizetype(random() % std::uint32_t(std::max<qsizetype>(end, 1))); };
    for (int change = 1 + int(random() % 4); change > 0; --change) {
        const qsizetype at = below(bytes.size());
        switch (random() % 4) {
        case 0: bytes.truncate(at); break;
        case 1: bytes.remove(at, below(64)); break;
        case 2: bytes.insert(at, bytes.mid(below(bytes.size()), below(64))); break;
        default:
            if (at < bytes.size())
                bytes[at] = char(random());
            break;
        }
    }
    return bytes;
}

// Changes single bytes. Most of a file is names and amounts, so it mostly picks the byte behind the tag of a small
// number: ids, parents, counts and kinds are stored so.
inline QByteArray withWrongBytes(QByteArray bytes, std::mt19937 &random)
{
    constexpr char Int8Tag = 2, Int16Tag = 3;
    for (int change = 1 + int(random() % 3); change > 0;) {
        const qsizetype at = 1 + qsizetype(random() % std::uint32_t(bytes.size() - 1));
        if (bytes[at - 1] != Int8Tag && bytes[at - 1] != Int16Tag && random() % 100 != 0)
            continue;
        const auto choice = random() % 12;
        bytes[at] = char(choice < 8 ? bytes[at] ^ 1 << choice : choice < 10 ? 0 : int(random() % 256));
        --change;
    }
    return bytes;
}
