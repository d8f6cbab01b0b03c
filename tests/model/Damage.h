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

// Changes single bytes, mostly by one bit. Runs of zeros are spared: they are amounts, and any amount can be read.
inline QByteArray withWrongBytes(QByteArray bytes, std::mt19937 &random)
{
    for (int change = 1 + int(random() % 3); change > 0;) {
        char &byte = bytes[qsizetype(random() % std::uint32_t(bytes.size()))];
        if (byte == 0 && random() % 16 != 0)
            continue;
        byte = random() % 4 != 0 ? char(byte ^ 1 << random() % 8) : char(random());
        --change;
    }
    return bytes;
}
