#include "ReadableText.h"

#include <algorithm>

namespace {

bool isPlain(QChar character)
{
    return character >= u' ' && !character.isSurrogate() && character < QChar(0xFFFE)
        && (character < QChar(0x7F) || character > QChar(0x9F));
}

} // namespace

QString readableText(const QString &text)
{
    if (std::all_of(text.begin(), text.end(), isPlain))
        return text;
    QString result;
    result.reserve(text.size());
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar character = text[i];
        const bool pair = character.isHighSurrogate() && i + 1 < text.size() && text[i + 1].isLowSurrogate();
        if (pair)
            result += text.sliced(i++, 2);
        else if (isPlain(character) || character == u'\t' || character == u'\n' || character == u'\f')
            result += character;
        else if (character == u'\r' && text.sliced(i + 1).startsWith(u'\n'))
            continue;
        else if (character == u'\r')
            result += u'\n';
        else if (character == QChar(19))
            result += QChar::Nbsp;
        else if (character == QChar(20))
            result += QChar(0x2011);
        else if (character == QChar(21))
            result += QChar::SoftHyphen;
        else if (character > QChar(0x9F))
            result += QChar::ReplacementCharacter;
    }
    return result;
}
