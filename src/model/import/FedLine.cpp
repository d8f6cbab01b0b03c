#include "FedLine.h"

#include "base/money/NumberText.h"
#include "base/text/Cp1251.h"

#include <algorithm>

namespace {

constexpr int MostFedFields = 16; // more than any section tells apart
constexpr int LongestFedText = 255;

bool isAsciiDigit(QChar character) { return character >= u'0' && character <= u'9'; }

// As a user would type it; nothing if it holds more than a sign, digits and separators.
std::optional<QString> asTypedNumber(QStringView text)
{
    qsizetype point = std::max(text.lastIndexOf(u'.'), text.lastIndexOf(u','));
    if (point >= 0 && text.indexOf(text[point]) != point)
        point = -1;
    QString typed;
    for (qsizetype at = 0; at < text.size(); ++at) {
        const QChar character = text[at];
        if (at == point)
            typed += NumberText::separators().decimal;
        else if (isAsciiDigit(character) || (at == 0 && character == u'-'))
            typed += character;
        else if (!QStringView(u"., \u00a0").contains(character) && !(at == 0 && character == u'+'))
            return std::nullopt;
    }
    return std::ranges::any_of(typed, isAsciiDigit) ? std::optional(typed) : std::nullopt;
}

} // namespace

void ImportProtocol::AddError(const QString &text, int lineNumber)
{
    if (++m_count <= MostEntries)
        m_errors << (lineNumber == 0 ? text : QStringLiteral("%1 (строка %2).").arg(text, QString::number(lineNumber)));
}

QStringList ImportProtocol::Errors() const
{
    if (m_count <= MostEntries)
        return m_errors;
    return m_errors + QStringList{QStringLiteral("Остальные ошибки (%1) не показаны.").arg(m_count - MostEntries)};
}

FedLine::FedLine(SourceLine source, ImportProtocol &protocol) : m_number(source.number), m_protocol(&protocol)
{
    QStringView rest = source.text;
    while (!rest.isEmpty() && FieldCount() < MostFedFields) {
        const qsizetype end = rest.indexOf(u';');
        m_fields.append(trimFedText(end < 0 ? rest : rest.first(end)));
        rest = end < 0 ? QStringView() : rest.sliced(end + 1);
    }
}

QString FedLine::text(int field) const { return given(field) ? storableText(m_fields[field]) : QString(); }

std::optional<int> FedLine::integer(int field) const
{
    bool isNumber = false;
    const int number = given(field) ? m_fields[field].toInt(&isNumber) : 0;
    return isNumber ? std::optional(number) : std::nullopt;
}

Fixed FedLine::amount(int field, long double scale) const
{
    if (!given(field))
        return {};
    const std::optional<Fixed> number = ParseFEDNumber(m_fields[field], scale);
    if (!number)
        log(QStringLiteral("Недопустимое число <%1>").arg(text(field)));
    return number.value_or(Fixed());
}

bool FedLine::hasFields(int least, int most) const
{
    const bool fits = FieldCount() >= least && FieldCount() <= most;
    if (!fits)
        m_protocol->AddError(QStringLiteral("Строка %1 содержит недопустимое число полей").arg(m_number), 0);
    return fits;
}

bool FedLine::require(int field, QStringView complaint) const
{
    if (!given(field))
        log(complaint);
    return given(field);
}

void FedLine::log(QStringView complaint) const { m_protocol->AddError(complaint.toString(), m_number); }

void FedLine::logUnknown(const QString &code) const { log(QStringLiteral("Не найдена статья с кодом <%1>").arg(code)); }

QStringView trimFedText(QStringView text)
{
    const auto isBlank = [](QChar character) { return character == u' ' || character == u'\t' || character == u'\f'; };
    while (!text.isEmpty() && isBlank(text.front()))
        text = text.sliced(1);
    while (!text.isEmpty() && isBlank(text.back()))
        text.chop(1);
    return text;
}

QString storableText(QStringView text)
{
    QString storable = text.left(LongestFedText).toString();
    for (QChar &character : storable) {
        if (character.category() == QChar::Other_Control || !Cp1251::contains(character))
            character = u'?';
    }
    return storable;
}

std::optional<Fixed> ParseFEDNumber(QStringView text, long double scale)
{
    const std::optional<QString> typed = text.size() <= LongestFedText ? asTypedNumber(text) : std::nullopt;
    const std::optional<Fixed> number = typed ? NumberText::StrToCurrChecked(*typed) : std::nullopt;
    if (!number || number->times(scale).isAtLimit())
        return std::nullopt;
    return number->times(scale);
}

QDate ParseFEDDate(QStringView text)
{
    constexpr int ShortestMonth = 28, LastYear = 9999;
    if (text.count(u'.') != 2)
        return {};
    const QList<QStringView> parts = text.split(u'.');
    const int day = parts[0].toInt(), month = parts[1].toInt(), year = parts[2].toInt();
    if (year < 1 || year > LastYear)
        return {};
    return QDate(year, month, day).addDays(day >= ShortestMonth ? 1 : 0);
}
