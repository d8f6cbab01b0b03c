#include "VyrRegIniFile.h"

#include "base/periods/DayNumber.h"

#include <cmath>
#include <cstring>

using namespace Qt::StringLiterals;

namespace {

QString mark(TVyrRegIniFile::Type type)
{
    constexpr const char16_t *marks[] = {u"", u"text:", u"integer:", u"binary:"};
    return QString::fromUtf16(marks[int(type)]);
}

bool isBelow(const QString &section, const QString &key)
{
    return section.startsWith(key + u'\\', Qt::CaseInsensitive);
}

} // namespace

bool TVyrRegIniFile::keyExists(const QString &key) const
{
    return m_file.sections().contains(key, Qt::CaseInsensitive) || !keysBelow(key).isEmpty();
}

QStringList TVyrRegIniFile::keysBelow(const QString &key) const
{
    QStringList keys;
    for (const QString &section : m_file.sections()) {
        if (isBelow(section, key))
            keys << section.sliced(key.size() + 1).section(u'\\', 0, 0);
    }
    keys.removeDuplicates();
    return keys;
}

TVyrRegIniFile::Type TVyrRegIniFile::ValueType(const QString &key, const QString &name) const
{
    for (Type type : {Type::Text, Type::Integer, Type::Binary}) {
        if (read(key, name, type))
            return type;
    }
    return Type::Missing;
}

std::optional<QString> TVyrRegIniFile::read(const QString &key, const QString &name, Type type) const
{
    const QString value = m_file.text(key, name);
    return value.startsWith(mark(type)) ? std::optional(value.sliced(mark(type).size())) : std::nullopt;
}

QString TVyrRegIniFile::ReadStringDef(const QString &key, const QString &name, const QString &otherwise) const
{
    return read(key, name, Type::Text).value_or(otherwise);
}

int TVyrRegIniFile::ReadIntegerDef(const QString &key, const QString &name, int otherwise) const
{
    bool ok = false;
    const int value = read(key, name, Type::Integer).value_or(QString()).toInt(&ok);
    return ok ? value : otherwise;
}

std::optional<QByteArray> TVyrRegIniFile::ReadBinary(const QString &key, const QString &name) const
{
    const std::optional<QString> hex = read(key, name, Type::Binary);
    return hex ? std::optional(QByteArray::fromHex(hex->toLatin1())) : std::nullopt;
}

double TVyrRegIniFile::ReadBinaryFloatDef(const QString &key, const QString &name, double otherwise) const
{
    const std::optional<QByteArray> bytes = ReadBinary(key, name);
    double value = 0;
    if (!bytes || bytes->size() != sizeof value)
        return otherwise;
    std::memcpy(&value, bytes->data(), sizeof value);
    return value;
}

// A moment is kept as a day number whose fraction is the time of day.
QDateTime TVyrRegIniFile::ReadTimeDef(const QString &key, const QString &name, const QDateTime &otherwise) const
{
    constexpr double MillisecondsPerDay = 24 * 60 * 60 * 1000;
    const double days = ReadBinaryFloatDef(key, name);
    const QDate date = DayNumber::toDate(days);
    if (!date.isValid())
        return otherwise;
    return {date, QTime::fromMSecsSinceStartOfDay(int((days - std::floor(days)) * MillisecondsPerDay))};
}

void TVyrRegIniFile::WriteString(const QString &key, const QString &name, const QString &value)
{
    m_file.set(key, name, mark(Type::Text) + value);
}

void TVyrRegIniFile::WriteInteger(const QString &key, const QString &name, int value)
{
    m_file.set(key, name, mark(Type::Integer) + QString::number(value));
}

void TVyrRegIniFile::WriteBinary(const QString &key, const QString &name, const QByteArray &value)
{
    m_file.set(key, name, mark(Type::Binary) + QString::fromLatin1(value.toHex()));
}

void TVyrRegIniFile::deleteKey(const QString &key)
{
    for (const QString &section : m_file.sections()) {
        if (section.compare(key, Qt::CaseInsensitive) == 0 || isBelow(section, key))
            m_file.removeSection(section);
    }
}
