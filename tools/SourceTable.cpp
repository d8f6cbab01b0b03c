#include "SourceTable.h"

#include "base/Cp1251.h"
#include "base/SafeFile.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

SourceTable::SourceTable(const QString &path) : m_path(path)
{
    QStringList lines = QString::fromUtf8(SafeFile::read(path)).split(u'\n', Qt::SkipEmptyParts);
    if (lines.isEmpty())
        throw Error(u"%1 is empty"_s.arg(path));
    columns = lines.takeFirst().split(u'\t');
    for (const QString &line : lines)
        rows.push_back(line.split(u'\t'));
}

void SourceTable::forEach(const std::function<void(const QStringList &)> &body) const
{
    int line = 1;
    for (const QStringList &row : rows) {
        ++line;
        try {
            if (!Cp1251::encode(row.join(u' ')))
                throw Error(u"a character has no place in code page 1251"_s);
            body(row);
        } catch (const Error &error) {
            throw Error(u"%1:%2: %3"_s.arg(QFileInfo(m_path).fileName()).arg(line).arg(error.text()));
        }
    }
}

void writeFixedWidth(const TextTable &table, const std::vector<FixedField> &fields, const QString &path, const QString &suffix)
{
    QString text;
    for (const QStringList &row : table.rows) {
        for (std::size_t i = 0; i < fields.size(); ++i) {
            const QString value = row.value(qsizetype(i));
            if (value.size() > fields[i].width)
                throw Error(u"%1: \"%2\" is too wide"_s.arg(path, value));
            text += value.leftJustified(fields[i].width);
        }
        text += u"\r\n"_s;
    }
    QString schema = u"FILETYPE=FIXED\r\n"_s;
    int number = 0;
    for (const FixedField &field : fields)
        schema += u"FIELD%1=%2,%3,%4\r\n"_s.arg(++number).arg(field.name, field.number ? u"NUMBER"_s : u"CHAR"_s).arg(field.width);
    SafeFile::replace(path + suffix, Cp1251::encode(text).value());
    SafeFile::replace(path + u".SCH"_s, schema.toLatin1());
}
