#include "RealText.h"

#include <charconv>
#include <cmath>

namespace {

QString written(long double value, auto... format)
{
    char buffer[5000]; // the largest number has 4933 digits
    const auto [end, error] = std::to_chars(std::begin(buffer), std::end(buffer), value, format...);
    return error == std::errc() ? QString::fromLatin1(buffer, end - buffer).replace(u'.', u',') : QString();
}

// Halves away from zero, as in the grid: the digits of 2,345 decide, not those of its binary neighbour.
QString rounded(long double value, int decimals)
{
    const long double scaled = std::round(value * std::pow(10.0L, decimals));
    if (!std::isfinite(scaled))
        return written(value, std::chars_format::fixed, decimals);
    QString digits = written(std::fabs(scaled), std::chars_format::fixed, 0).rightJustified(decimals + 1, u'0');
    if (decimals > 0)
        digits.insert(digits.size() - decimals, u',');
    return scaled < 0 ? u'-' + digits : digits;
}

QString grouped(QString text)
{
    const int first = text.startsWith(u'-') ? 1 : 0;
    int end = first;
    while (end < text.size() && text[end].isDigit())
        ++end;
    for (int place = end - 3; place > first; place -= 3)
        text.insert(place, u'\u00a0');
    return text;
}

} // namespace

QString RealText::shown(long double value, Style style, int decimals)
{
    QString text;
    switch (style) {
    case Style::General: text = grouped(edited(value)); break;
    case Style::Exponent: text = written(value, std::chars_format::scientific, decimals); break;
    case Style::Fixed: text = rounded(value, decimals); break;
    case Style::Number: text = grouped(rounded(value, decimals)); break;
    case Style::Currency: text = grouped(rounded(value, decimals)) + QStringLiteral("\u00a0₽"); break;
    }
    return text.replace(u'-', u'\u2212');
}

QString RealText::edited(long double value)
{
    const long double size = std::fabs(value);
    const bool isLong = size != 0 && (size < 1e-9L || size >= 1e18L);
    return written(value, isLong ? std::chars_format::scientific : std::chars_format::fixed);
}

QString RealText::normalized(QStringView text)
{
    QString number;
    bool negative = text.contains(u'('), hasComma = false;
    for (QChar c : text) {
        const bool afterExponent = number.endsWith(u'e', Qt::CaseInsensitive);
        if (c == u'-' || c == u'\u2212') {
            if (afterExponent)
                number += u'-';
            else
                negative = true;
        } else if (c == u',' || c == u'.') {
            if (std::exchange(hasComma, true))
                break;
            number += u',';
        } else if ((c >= u'0' && c <= u'9') || c == u'+' || c == u'e' || c == u'E') {
            number += c;
        }
    }
    return negative ? u'-' + number : number;
}

std::optional<long double> RealText::parse(QStringView text)
{
    const QByteArray plain = normalized(text).replace(u',', u'.').remove(u'+').toLatin1();
    long double value = 0;
    const auto [end, error] = std::from_chars(plain.cbegin(), plain.cend(), value);
    return error == std::errc() && end == plain.cend() ? std::optional(value) : std::nullopt;
}
