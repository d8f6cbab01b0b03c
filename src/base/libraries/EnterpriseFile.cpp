#include "EnterpriseFile.h"

#include "OrgInfoRec.h"

#include "base/Error.h"

TextTable EnterpriseFile::read(const QString &path)
{
    const TextTable table = TextTable::read(path);
    const int numberAt = table.column(Number);
    if (numberAt < 0 && !table.columns.isEmpty())
        throw Error(QStringLiteral("Файл поврежден: %1").arg(path));
    for (std::size_t row = 0; row < table.rows.size(); ++row) {
        const QString number = table.rows[row].value(numberAt);
        bool isNumber = true;
        if ((!number.isEmpty() && number.toInt(&isNumber) > HighestEnterpriseNumber) || !isNumber
            || table.rows[row].size() > table.columns.size())
            throw Error(QStringLiteral("Файл поврежден: %1, строка %2").arg(path, QString::number(row + 2)));
    }
    return table;
}

std::map<int, std::size_t> EnterpriseFile::rowsByNumber(const TextTable &table)
{
    const int numberAt = table.column(Number);
    std::map<int, std::size_t> rows;
    for (std::size_t row = 0; row < table.rows.size(); ++row)
        rows.emplace(table.rows[row].value(numberAt).toInt(), row);
    return rows;
}
