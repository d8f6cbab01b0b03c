#pragma once

#include "base/Error.h"
#include "base/files/TextTable.h"

#include <functional>

// The readable tables of the data folder: UTF-8, TAB between the values, the columns' names in the first line.
class SourceTable : public TextTable {
public:
    explicit SourceTable(const QString &path); // throws Error

    // Calls for each row; what that refuses is told with the row's place.
    void forEach(const std::function<void(const QStringList &)> &body) const;

private:
    QString m_path;
};
