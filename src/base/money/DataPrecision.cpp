#include "DataPrecision.h"

#include "base/settings/SettingsFolder.h"
#include "base/settings/VyrRegIniFile.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

const QString key = u"Precision"_s, decimalSeparator = u"DecimalSeparator"_s,
              thousandSeparator = u"ThousandSeparator"_s;
constexpr const char16_t *names[] = {u"Cost", u"Quantity", u"Salary", u"Price", u"Coef", u"Percent", u"Days"};

} // namespace

TDataPrecision &DataPrecision()
{
    static TDataPrecision precision;
    return precision;
}

void TDataPrecision::Load()
{
    const TVyrRegIniFile settings(SettingsRootPath());
    for (std::size_t i = 0; i < m_decimals.size(); ++i)
        SetPrecision(ValueKind(i + 1), settings.ReadIntegerDef(key, QString::fromUtf16(names[i]), m_decimals[i]));
    const auto character = [&](const QString &name, QChar otherwise) {
        return QChar(char16_t(settings.ReadIntegerDef(key, name, otherwise.unicode())));
    };
    const NumberText::Separators present = NumberText::separators();
    NumberText::setSeparators(
        {character(decimalSeparator, present.decimal), character(thousandSeparator, present.thousands)});
}

void TDataPrecision::Save() const
{
    TVyrRegIniFile settings(SettingsRootPath());
    for (std::size_t i = 0; i < m_decimals.size(); ++i)
        settings.WriteInteger(key, QString::fromUtf16(names[i]), m_decimals[i]);
    settings.WriteInteger(key, decimalSeparator, NumberText::separators().decimal.unicode());
    settings.WriteInteger(key, thousandSeparator, NumberText::separators().thousands.unicode());
    settings.save();
}

void TDataPrecision::SetPrecision(ValueKind kind, int decimals)
{
    if (kind >= ValueKind::Money && kind <= ValueKind::Days)
        m_decimals[std::size_t(kind) - 1] = std::clamp(decimals, 0, Fixed::Decimals);
}

int TDataPrecision::GetPrecision(ValueKind kind) const
{
    switch (kind) {
    case ValueKind::OneDecimal: return 1;
    case ValueKind::TwoDecimals: return 2;
    case ValueKind::FourDecimals: return 4;
    case ValueKind::Total: return m_decimals[0];
    default: return kind >= ValueKind::Money && kind <= ValueKind::Days ? m_decimals[std::size_t(kind) - 1] : 0;
    }
}

QString TDataPrecision::FormatValue(ValueKind kind, Fixed value, NumberText::Grouping grouping, Zero zero) const
{
    return value == Fixed() && zero == Zero::Hidden ? QString() : NumberText::text(value, GetPrecision(kind), grouping);
}

QString TDataPrecision::FormatValueSigned(ValueKind kind, SignStyle style, Fixed value, Zero zero) const
{
    const bool negative = value < Fixed();
    if (style == SignStyle::Minus || (style == SignStyle::NegativeInBrackets && !negative))
        return FormatValue(kind, value, NumberText::Grouping::Thousands, zero);
    if (value == Fixed())
        return u"(\u00a0)"_s;
    const QString size = FormatValue(kind, negative ? Fixed() - value : value);
    return negative == (style == SignStyle::NegativeInBrackets) ? u'(' + size + u')' : size;
}
