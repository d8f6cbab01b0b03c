#pragma once

#include "base/Error.h"
#include "base/files/TextTable.h"

#include <QMap>

#include <functional>

int toNumber(const QString &text); // of a row or a line; throws Error

// The readable tables of the data folder: UTF-8, TAB between the values, the columns' names in the first line. Above
// them may stand what holds for the whole table, such as "FAMILY: Costs".
class SourceTable : public TextTable {
public:
    explicit SourceTable(const QString &path); // throws Error

    QString property(const QString &name) const { return m_properties.value(name); }
    QString cell(const QStringList &line, QStringView column) const; // empty where the table has no such column

    // Throws Error if a value is missing, as where a TAB was forgotten.
    void requireAll(const QStringList &line) const;

    // Calls for each row; what that refuses is told with the row's place.
    void forEach(const std::function<void(const QStringList &)> &body) const;

private:
    QString m_path;
    QMap<QString, QString> m_properties;
};
