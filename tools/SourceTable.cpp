#include "SourceTable.h"

#include "base/files/SafeFile.h"
#include "base/text/Cp1251.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

int toNumber(const QString &text)
{
    bool ok = false;
    const int number = text.toInt(&ok);
    if (!ok || number < 0 || number > INT16_MAX)
        throw Error(u"\"%1\" is no number"_s.arg(text));
    return number;
}

SourceTable::SourceTable(const QString &path) : m_path(path)
{
    QStringList lines = QString::fromUtf8(SafeFile::read(path)).split(u'\n', Qt::SkipEmptyParts);
    if (lines.isEmpty())
        throw Error(u"%1 is empty"_s.arg(path));
    for (qsizetype end; (end = lines.first().indexOf(u": ")) > 0 && lines.size() > 1;) {
        const QString property = lines.takeFirst();
        m_properties.insert(property.left(end), property.mid(end + 2));
    }
    columns = lines.takeFirst().split(u'\t');
    for (const QString &line : lines)
        rows.push_back(line.split(u'\t'));
}

QString SourceTable::cell(const QStringList &line, QStringView name) const
{
    const int place = column(name);
    return place < 0 ? QString() : line.value(place);
}

void SourceTable::requireAll(const QStringList &line) const
{
    if (line.size() != columns.size())
        throw Error(u"%1 values expected, %2 found"_s.arg(columns.size()).arg(line.size()));
}

void SourceTable::forEach(const std::function<void(const QStringList &)> &body) const
{
    int line = 1 + int(m_properties.size());
    for (const QStringList &row : rows) {
        ++line;
        try {
            if (!Cp1251::encode(row.join(u' ')))
                throw Error(u"a character has no place in code page 1251"_s);
            if (row.size() > columns.size())
                requireAll(row);
            body(row);
        } catch (const Error &error) {
            throw Error(u"%1:%2: %3"_s.arg(QFileInfo(m_path).fileName()).arg(line).arg(error.text()));
        }
    }
}
