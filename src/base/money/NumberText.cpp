#include "NumberText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string>
#include <vector>

namespace {

constexpr QChar minus = u'\u2212';
NumberText::Separators current;

bool isBlank(QChar c) { return c == u' ' || c == u'\u00a0' || c == u'\u202f'; }

// What was typed, with a point and without grouping, and where each character stood.
struct Plain {
    QStringView typed;
    std::string text = {};
    std::vector<qsizetype> places = {};

    explicit Plain(QStringView what) : typed(what)
    {
        for (qsizetype i = 0; i < typed.size(); ++i) {
            const QChar c = typed[i];
            if (c == current.thousands || (isBlank(c) && (isBlank(current.thousands) || text.empty())))
                continue;
            text += c == current.decimal ? '.'
                : c == minus             ? '-'
                : isBlank(c)             ? ' '
                : c.unicode() < 0x80     ? char(c.unicode())
                                         : '?';
            places.push_back(i);
        }
        text.resize(text.find_last_not_of(' ') + 1);
    }

    std::nullopt_t refuse(std::size_t place, NumberText::Fault *fault) const
    {
        if (fault) {
            const qsizetype position = places[std::min(place, text.size() - 1)];
            *fault = {position + 1,
                text == "-"
                    ? QStringLiteral("Недопустимый символ \"-\"")
                    : QStringLiteral("Недопустимый символ \"%1\" в строке <%2>.").arg(typed[position]).arg(typed)};
        }
        return std::nullopt;
    }
};

QString withoutTrailingZeros(QString text)
{
    while (text.endsWith(u'0'))
        text.chop(1);
    if (text.endsWith(current.decimal))
        text.chop(1);
    return text;
}

std::nullopt_t tooLarge(const Plain &plain, NumberText::Fault *fault)
{
    if (fault)
        *fault = {1, QStringLiteral("Слишком большое число: %1").arg(plain.typed)};
    return std::nullopt;
}

} // namespace

const NumberText::Separators &NumberText::separators() { return current; }

void NumberText::setSeparators(Separators chosen)
{
    const auto serves = [](QChar c) {
        return c.isPrint() && !c.isLetterOrNumber() && c != u'-' && c != u'+' && c != minus;
    };
    if (serves(chosen.decimal) && serves(chosen.thousands) && chosen.decimal != chosen.thousands
        && !isBlank(chosen.decimal))
        current = chosen;
}

QString NumberText::text(Fixed value, int decimals, Grouping grouping)
{
    std::uint64_t raw = value.raw() < 0 ? 0 - std::uint64_t(value.raw()) : std::uint64_t(value.raw());
    std::uint64_t unit = 1;
    for (int i = decimals; i < Fixed::Decimals; ++i)
        unit *= 10;
    raw = (raw + unit / 2) / unit;
    const bool negative = value.raw() < 0 && raw > 0;
    QChar buffer[40];
    QChar *out = std::end(buffer);
    const QChar *const end = out;
    for (int place = 0; raw > 0 || place <= decimals; ++place) {
        if (place == decimals && decimals > 0)
            *--out = current.decimal;
        else if (place > decimals && (place - decimals) % 3 == 0 && grouping == Grouping::Thousands)
            *--out = current.thousands;
        *--out = QChar(char16_t(u'0' + raw % 10));
        raw /= 10;
    }
    if (negative)
        *--out = minus;
    return QString(out, end - out);
}

QString NumberText::shown(Fixed value, int decimals)
{
    const QString shown = text(value, decimals, Grouping::Thousands);
    return std::any_of(shown.begin(), shown.end(), [](QChar c) { return c >= u'1' && c <= u'9'; }) ? shown : QString();
}

QString NumberText::whole(Fixed value) { return withoutTrailingZeros(shown(value, Fixed::Decimals)); }

QString NumberText::edited(Fixed value)
{
    return withoutTrailingZeros(text(value, Fixed::Decimals, Grouping::None)).replace(minus, u'-');
}

std::optional<Fixed> NumberText::StrToCurrChecked(QStringView typed, Fault *fault)
{
    const Plain plain(typed);
    const std::string &text = plain.text;
    if (text.empty())
        return Fixed();
    const auto digitsEnd = [&](std::size_t from) {
        return std::min(text.find_first_not_of("0123456789", from), text.size());
    };
    const bool negative = text[0] == '-';
    const std::size_t start = negative || text[0] == '+' ? 1 : 0, point = digitsEnd(start);
    const std::size_t end = point < text.size() && text[point] == '.' ? digitsEnd(point + 1) : point;
    std::string decimals = point < end ? text.substr(point + 1, end - point - 1) : std::string();
    if (end < text.size() || (point == start && decimals.empty()))
        return plain.refuse(end < text.size() ? end : start, fault);

    decimals.resize(std::max<std::size_t>(decimals.size(), Fixed::Decimals + 1), '0');
    const std::string digits = '0' + text.substr(start, point - start) + decimals.substr(0, Fixed::Decimals),
                      rest = decimals.substr(Fixed::Decimals);
    std::uint64_t raw = 0;
    const bool fits = std::from_chars(digits.data(), digits.data() + digits.size(), raw).ec == std::errc()
        && raw <= std::uint64_t(INT64_MAX) + 1;
    const bool half = rest[0] == '5' && rest.find_first_not_of('0', 1) == std::string::npos;
    if (half ? raw % 2 != 0 : rest[0] >= '5')
        ++raw;
    if (!fits || raw > std::uint64_t(INT64_MAX) + negative)
        return tooLarge(plain, fault);
    return Fixed::fromRaw(std::int64_t(negative ? 0 - raw : raw));
}

std::optional<double> NumberText::StrToFloatChecked(QStringView typed, Fault *fault)
{
    const Plain plain(typed);
    if (plain.text.empty())
        return 0.0;
    const char *const start = plain.text.data() + (plain.text[0] == '+'),
                      *const last = plain.text.data() + plain.text.size();
    double value = 0;
    const auto [end, error] = std::from_chars(start, last, value);
    if (error == std::errc::result_out_of_range)
        return tooLarge(plain, fault);
    if (error != std::errc() || end != last || !std::isfinite(value))
        return plain.refuse(std::size_t(end - plain.text.data()), fault);
    return value;
}

QString NumberText::real(double value, int decimals)
{
    return QString::number(value, 'f', decimals).replace(u'.', separators().decimal);
}

QString NumberText::editedReal(double value)
{
    constexpr int Digits = 12; // beyond them a product of doubles has noise
    if (value == 0)
        return QStringLiteral("0");
    QString text = real(value, std::max(Digits - 1 - int(std::floor(std::log10(std::abs(value)))), 1));
    while (text.endsWith(u'0'))
        text.chop(1);
    return text.endsWith(separators().decimal) ? text.chopped(1) : text;
}
