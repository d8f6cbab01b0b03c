#include "NumberText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string>
#include <vector>

namespace {

__extension__ using Wide = unsigned __int128; // holds every digit of a product

constexpr QChar minus = u'\u2212';
NumberText::Separators current;

bool isBlank(QChar c) { return c == u' ' || c == u'\u00a0' || c == u'\u202f'; }

bool isDigit(QChar c) { return c >= u'0' && c <= u'9'; }

// A thousands separator stands before groups of three digits and before the decimal sign. Anywhere else it may be a
// decimal sign of another country, or a second number.
bool groupsThousands(QStringView typed, qsizetype place)
{
    const QStringView group = typed.mid(place + 1, 3), next = typed.mid(place + 4, 1);
    return place > 0 && isDigit(typed[place - 1]) && !typed.first(place).contains(current.decimal) && group.size() == 3
        && std::ranges::all_of(group, isDigit) && (next.isEmpty() || !isDigit(next.front()));
}

// What was typed, with a point and without grouping, and where each character stood.
struct Plain {
    QStringView typed;
    std::string text = {};
    std::vector<qsizetype> places = {};

    explicit Plain(QStringView what) : typed(what)
    {
        for (qsizetype i = 0; i < typed.size(); ++i) {
            const QChar c = typed[i];
            const bool isSeparator = c == current.thousands || (isBlank(c) && isBlank(current.thousands));
            const bool begins = text.empty() || text == "-" || text == "+";
            if ((isSeparator && groupsThousands(typed, i)) || (isBlank(c) && begins))
                continue;
            text += c == current.decimal           ? '.'
                : c == minus                       ? '-'
                : isBlank(c)                       ? ' '
                : isSeparator || c.unicode() > 127 ? '?'
                                                   : char(c.unicode());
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

std::uint64_t sizeOf(Fixed value)
{
    return value.raw() < 0 ? 0 - std::uint64_t(value.raw()) : std::uint64_t(value.raw());
}

template<class Integer> QString written(Integer digits, bool negative, int decimals, NumberText::Grouping grouping)
{
    QChar buffer[64];
    QChar *out = std::end(buffer);
    const QChar *const end = out;
    negative = negative && digits > 0;
    for (int place = 0; digits > 0 || place <= decimals; ++place) {
        if (place == decimals && decimals > 0)
            *--out = current.decimal;
        else if (place > decimals && (place - decimals) % 3 == 0 && grouping == NumberText::Grouping::Thousands)
            *--out = current.thousands;
        *--out = QChar(char16_t(u'0' + int(digits % 10)));
        digits /= 10;
    }
    if (negative)
        *--out = minus;
    return QString(out, end - out);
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
    std::uint64_t unit = 1;
    for (int i = decimals; i < Fixed::Decimals; ++i)
        unit *= 10;
    return written((sizeOf(value) + unit / 2) / unit, value < Fixed(), decimals, grouping);
}

QString NumberText::shown(Fixed value, int decimals)
{
    const QString shown = text(value, decimals, Grouping::Thousands);
    return std::any_of(shown.begin(), shown.end(), [](QChar c) { return c >= u'1' && c <= u'9'; }) ? shown : QString();
}

QString NumberText::whole(Fixed value) { return withoutTrailingZeros(shown(value, Fixed::Decimals)); }

QString NumberText::edited(Fixed value, Unit unit)
{
    int decimals = Fixed::Decimals;
    Wide digits = Wide(sizeOf(value)) * Wide(unit.shown);
    for (std::int64_t rest = unit.stored; rest > 0; rest /= 10, ++decimals) // enough to give the value back
        digits *= 10;
    const Wide divisor = Wide(unit.stored);
    return withoutTrailingZeros(written((digits + divisor / 2) / divisor, value < Fixed(), decimals, Grouping::None))
        .replace(minus, u'-');
}

std::optional<Fixed> NumberText::StrToCurrChecked(QStringView typed, Fault *fault, Unit unit)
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

    // One whole number of all digits, which is rounded only in the stored unit.
    constexpr std::size_t KeptDecimals = 20;
    const bool hasMore = decimals.find_first_not_of('0', KeptDecimals) != std::string::npos;
    decimals.resize(KeptDecimals, '0');
    Wide digits = 0, divisor = Wide(unit.shown);
    bool fits = true;
    for (const char c : text.substr(start, point - start) + decimals)
        fits = fits && !__builtin_mul_overflow(digits, Wide(10), &digits) && (digits += Wide(c - '0'), true);
    digits |= Wide(hasMore); // above a half, if it seemed to be one
    fits = fits && !__builtin_mul_overflow(digits, Wide(unit.stored), &digits);
    for (std::size_t i = Fixed::Decimals; i < KeptDecimals; ++i)
        divisor *= 10;
    Wide raw = digits / divisor;
    const Wide passed = digits % divisor, lacking = divisor - passed;
    raw += passed > lacking || (passed == lacking && raw % 2 != 0);
    if (!fits || raw > Wide(INT64_MAX) + negative)
        return tooLarge(plain, fault);
    return Fixed::fromRaw(std::int64_t(negative ? 0 - std::uint64_t(raw) : std::uint64_t(raw)));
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
    return withoutTrailingZeros(real(value, std::max(Digits - 1 - int(std::floor(std::log10(std::abs(value)))), 1)));
}
