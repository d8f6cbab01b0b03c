#pragma once

#include "tools/SourceTable.h"

#include "model/families/Family.h"

// Rows of a family that is no statement: CLASS, ROW, PARENT, FLAGS, CODE, SOURCE, ENTRY, UNIT, HELP, IN, NAME.
// ROW and PARENT are names among those that the table gives as its ROWS, or DirectCosts/256; SOURCE may name a row of
// another family, IN the templates that have the row. ENTRY is unit, volume, whole or parent.
// Columns that a table does not need may be missing; the order of the lines is that of the rows.
class RowTable {
public:
    explicit RowTable(const SourceTable &table);

    void fill(TFamily &family, const QString &templateName = {}, const QString &rowClass = {}) const;

private:
    void addRow(TFamily &family, const QStringList &line, const QString &className, int order) const;

    const SourceTable &m_table;
    const QStringList m_rows; // the namespaces of its rows
};
