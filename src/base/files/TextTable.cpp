#include "TextTable.h"

#include "SafeFile.h"
#include "base/Error.h"
#include "base/text/Cp1251.h"

#include <QFileInfo>
#include <QRegularExpression>

namespace {

const QString lineEnd = QStringLiteral("\r\n");
constexpr QChar endOfData = u'\x1a'; // old programs closed their files with it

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
        if (fields.back().width < 1)
            throw Error(QStringLiteral("Ошибка считывания схемы при обработке поля %1").arg(table.columns.back()));
    }
    for (const QString &whole : linesOf(path)) {
        const QString text = whole.section(endOfData, 0, 0);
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
                      .arg(i + 1)
                      .arg(columns.value(qsizetype(i)), fields[i].type)
                      .arg(fields[i].width)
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

int TextTable::column(QStringView name) const
{
    for (int column = 0; column < columns.size(); ++column) {
        if (name.compare(columns[column].trimmed(), Qt::CaseInsensitive) == 0)
            return column;
    }
    return -1;
}
