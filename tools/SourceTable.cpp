#include "SourceTable.h"

#include "base/files/SafeFile.h"
#include "base/text/Cp1251.h"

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
