#pragma once

#include "base/text/Cp1251.h"

#include <QList>

#include <algorithm>

// Hands over a text character by character: as a byte of code page 1251, or else as its number in Unicode.
template<class Byte, class Other> void forEachCharacter(const QString &text, Byte byte, Other other)
{
    if (const auto bytes = Cp1251::encode(text)) {
        std::for_each(bytes->begin(), bytes->end(), byte);
        return;
    }
    for (const char32_t character : text.toUcs4()) {
        if (const auto own = Cp1251::encode(QString::fromUcs4(&character, 1)))
            byte(own->front());
        else
            other(character);
    }
}
