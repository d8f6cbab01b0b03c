#include "Markup.h"

QByteArray escaped(const QString &text)
{
    QByteArray bytes = text.toUtf8();
    const auto isSpecial = [](char c) { return c == '&' || c == '<' || c == '>' || c == '"'; };
    if (std::none_of(bytes.begin(), bytes.end(), isSpecial))
        return bytes;
    return text.toHtmlEscaped().toUtf8();
}

QByteArray colorDigits(quint32 color)
{
    const quint32 digits = (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
    return QByteArray::number(digits, 16).rightJustified(6, '0').toUpper();
}
