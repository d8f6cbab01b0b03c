#include "TextTable.h"

#include "SafeFile.h"
#include "base/Error.h"
#include "base/text/Cp1251.h"

#include <QDateTime>
#include <QFileInfo>
#include <QRegularExpression>

namespace {

const QString lineEnd = QStringLiteral("\r\n");

QStringList linesOf(const QString &path)
{
    static const QRegularExpression anyLineEnd(QStringLiteral("\r\n|\r|\n"));
    return Cp1251::decode(SafeFile::read(path)).split(anyLineEnd, Qt::SkipEmptyParts);
}

// A value can't hold what separates values.
QString line(QStringList values)
{
    static const QRegularExpression separator(QStringLiteral("\r\n|[\r\n\t]"));
    return values.replaceInStrings(separator, QStringLiteral(" ")).join(u'\t') + lineEnd;
}

QByteArray encoded(const QString &text)
{
    const std::optional<QByteArray> bytes = Cp1251::encode(text);
    if (!bytes)
        throw Error(QStringLiteral("Текст содержит символ, которого нет в кодовой странице 1251"));
    return *bytes;
}

QString schemaOf(const QString &path)
{
    const QFileInfo file(path);
    return file.path() + u'/' + file.completeBaseName() + QStringLiteral(".SCH");
}

const QString dateFormat = QStringLiteral("dd.MM.yyyy"), timeFormat = QStringLiteral("H:mm");

template<class Moment> QVariant ifValid(const Moment &moment) { return moment.isValid() ? moment : QVariant(); }

QVariant integerOf(const QString &text)
{
    bool isNumber = false;
    const int number = text.toInt(&isNumber);
    return isNumber ? number : QVariant();
}

QVariant realOf(const QString &text)
{
    bool isNumber = false;
    const double number = QString(text).replace(u',', u'.').toDouble(&isNumber);
    return isNumber ? number : QVariant();
}

QVariant dateOf(const QString &text)
{
    static const QRegularExpression anySeparator(QStringLiteral("\\D"));
    return ifValid(QDate::fromString(QString(text).replace(anySeparator, QStringLiteral(".")), u"d.M.yyyy"));
}

QVariant timeOf(const QString &text)
{
    for (const char16_t *format : {u"H:mm", u"H:mm:ss", u"h:mm AP", u"h:mm:ss AP"}) {
        if (const QTime time = QTime::fromString(text.toUpper(), QStringView(format)); time.isValid())
            return time;
    }
    return {};
}

QVariant timestampOf(const QString &text)
{
    const QString clock = text.section(u' ', 1).trimmed();
    const QVariant date = dateOf(text.section(u' ', 0, 0)), time = clock.isEmpty() ? QTime(0, 0) : timeOf(clock);
    return date.isValid() && time.isValid() ? QDateTime(date.toDate(), time.toTime()) : QVariant();
}

using ReadField = QVariant (*)(const QString &text);

ReadField readerOf(const QString &type) // null for an unknown type
{
    constexpr struct {
        const char16_t *name;
        ReadField read;
    } fieldTypes[] = {
        {u"CHAR", [](const QString &text) { return QVariant(text); }},
        {u"FLOAT", realOf},
        {u"NUMBER", integerOf},
        {u"LONGINT", integerOf},
        {u"LONG INTEGER", integerOf},
        {u"BOOL", [](const QString &text) { return QVariant(text.startsWith(u'T', Qt::CaseInsensitive)); }},
        {u"DATE", dateOf},
        {u"TIME", timeOf},
        {u"TIMESTAMP", timestampOf},
    };
    for (const auto &known : fieldTypes) {
        if (type == QStringView(known.name))
            return known.read;
    }
    return nullptr;
}

bool isText(const TextTable::Field &field) { return field.type == u"CHAR"; }

QString withoutTrailingBlanks(QString text)
{
    while (text.endsWith(u' '))
        text.chop(1);
    return text;
}

} // namespace

TextTable TextTable::read(const QString &path)
{
    TextTable table;
    for (const QString &text : linesOf(path)) {
        if (table.columns.isEmpty())
            table.columns = text.split(u'\t');
        else
            table.rows.push_back(text.split(u'\t'));
    }
    return table;
}

void TextTable::write(const QString &path) const
{
    QString text = line(columns);
    for (const QStringList &row : rows)
        text += line(row);
    SafeFile::replace(path, encoded(text));
}

TextTable TextTable::readFixedWidth(const QString &path)
{
    TextTable table;
    std::vector<Field> fields;
    for (const QString &text : linesOf(schemaOf(path))) {
        const QString key = text.section(u'=', 0, 0).trimmed().toUpper(),
                      value = text.section(u'=', 1).trimmed().toUpper();
        if (key == u"FILETYPE" && value != u"FIXED")
            throw Error(QStringLiteral("Ошибка чтения схемы. Тип файла должен быть FIXED"));
        if (!key.contains(u"FIELD") || key.startsWith(u'[') || value.isEmpty())
            continue;
        const QStringList parts = value.split(u',');
        table.columns << parts.first().trimmed();
        fields.push_back({parts.value(1).trimmed(), parts.value(2).trimmed().toInt()});
        table.types << fields.back().type;
        if (fields.back().width < 1 || !readerOf(fields.back().type))
            throw Error(QStringLiteral("Ошибка считывания схемы при обработке поля %1").arg(table.columns.back()));
    }
    // Any control character but the tab ends the data: old programs closed their files with one.
    static const QRegularExpression endOfData(QStringLiteral("[\\x01-\\x08\\x0b-\\x1f]"));
    for (const QString &whole : linesOf(path)) {
        const QString text = whole.left(whole.indexOf(endOfData));
        if (text.isEmpty())
            break;
        QStringList row;
        qsizetype start = 0;
        for (const Field &field : fields) {
            const QString value = text.mid(start, field.width);
            row << (isText(field) ? withoutTrailingBlanks(value) : value.trimmed());
            start += field.width;
        }
        table.rows.push_back(row);
        if (text.size() < whole.size())
            break;
    }
    return table;
}

void TextTable::writeFixedWidth(const QString &path, const std::vector<Field> &fields) const
{
    QString schema = QStringLiteral("FILETYPE=FIXED") + lineEnd, text;
    for (std::size_t i = 0; i < fields.size(); ++i)
        schema += QStringLiteral("FIELD%1=%2,%3,%4")
                      .arg(QString::number(i + 1), columns.value(qsizetype(i)), fields[i].type,
                          QString::number(fields[i].width))
            + lineEnd;
    for (const QStringList &row : rows) {
        for (std::size_t i = 0; i < fields.size(); ++i) {
            const QString value = row.value(qsizetype(i));
            if (value.size() > fields[i].width)
                throw Error(QStringLiteral("%1: значение \"%2\" не помещается в поле %3")
                        .arg(path, value, columns.value(qsizetype(i))));
            text += isText(fields[i]) ? value.leftJustified(fields[i].width) : value.rightJustified(fields[i].width);
        }
        text += lineEnd;
    }
    SafeFile::replace(schemaOf(path), encoded(schema));
    SafeFile::replace(path, encoded(text));
}

QVariant TextTable::value(std::size_t row, int column) const
{
    const QString text = rows.at(row).value(column);
    const ReadField readField = readerOf(types.value(column, QStringLiteral("CHAR")));
    return readField && !text.trimmed().isEmpty() ? readField(text) : QVariant();
}

QString TextTable::textOf(const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::Bool: return value.toBool() ? QStringLiteral("T") : QStringLiteral("F");
    case QMetaType::QDate: return value.toDate().toString(dateFormat);
    case QMetaType::QTime: return value.toTime().toString(timeFormat);
    case QMetaType::QDateTime: return value.toDateTime().toString(dateFormat + u' ' + timeFormat);
    default: return value.toString();
    }
}

int TextTable::column(QStringView name) const
{
    for (int column = 0; column < columns.size(); ++column) {
        if (name.compare(columns[column].trimmed(), Qt::CaseInsensitive) == 0)
            return column;
    }
    return -1;
}
