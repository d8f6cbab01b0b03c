#pragma once

#include "tools/SourceTable.h"

#include "model/objects/Family.h"

// Rows of a family that is no statement: CLASS, ROW, PARENT, FLAGS, CODE, SOURCE, ENTRY, UNIT, HELP, IN, NAME.
// ROW and PARENT are group/ident, SOURCE may name a family before them, IN the templates that have the row.
// FLAGS are letters, as in files, or numbers in braces: {0,4}. ENTRY is unit, volume, whole or parent.
// Columns that a table does not need may be missing; the order of the lines is that of the rows.
class RowTable {
public:
    explicit RowTable(const QString &path) : m_table(path) { }

    void fill(TFamily &family, const QString &templateName = {}, const QString &rowClass = {}) const;

private:
    void addRow(TFamily &family, const QStringList &line, const QString &className, int order) const;
    QString cell(const QStringList &line, QStringView column) const;

    const SourceTable m_table;
};
