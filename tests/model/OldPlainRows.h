#pragma once

#include "OldRows.h"

// Rows without the head of an economic row, as older versions of the program wrote them: assets, investments, terms of
// payment, and rows that mirror a template.

struct OldPlainRow {
    const char *className; // null in a family that mirrors a template: it stores the id instead
    ItemId id, parent = {};
    EcoSet flags = {};
    int columns = 0;
    std::map<int, std::vector<int>> values = {}; // of some columns, from period 0 on
    const char16_t *name = u"Статья"; // null: its class keeps none
    std::function<void(TagWriter &)> more = {}; // what its class adds to the head
};

// Without the name of its class. For versions before 27, which do not tell the number of columns.
inline void writeOldPlainRow(TagWriter &out, const OldPlainRow &row, int version, int lastPeriod)
{
    out.WriteInteger(0), out.WriteBoolean(false), out.WriteBoolean(false);
    for (int number : {row.id.group, row.id.ident, row.parent.group, row.parent.ident, row.id.ident})
        out.WriteInteger(number);
    out.WriteInteger(std::int32_t(version < 16 ? oldFlagWord(row.flags.word()) : row.flags.word()));
    for (int column = 0; column < row.columns; ++column) {
        std::vector<int> cells = row.values.contains(column) ? row.values.at(column) : std::vector<int>();
        cells.resize(std::size_t(lastPeriod + 1));
        for (int cell : cells)
            out.writeRaw(Fixed::whole(cell));
    }
    if (row.name)
        out.WriteString(row.name), out.WriteInteger(0);
    if (row.more)
        row.more(out);
}

// The rows take the place of those of these families; economic rows of others may come from the same file.
inline void readOldPlainFamilies(TProject &project, int version,
    const std::vector<std::pair<int, std::vector<OldPlainRow>>> &families, const OldFamilies &ecoFamilies = {})
{
    project.bulk([&] {
        const QScopedValueRollback opened(project.formatVersion, version);
        const auto read = [&](int number, const auto &rows, const auto &write) {
            TagWriter out;
            out.WriteInteger(int(rows.size()));
            out.WriteListBegin();
            for (const auto &row : rows)
                write(out, row);
            out.WriteListEnd();
            TagReader reader(out.bytes());
            project.family(number)->LoadTailFromStream(reader);
            EXPECT_EQ(reader.left(), 0);
        };
        for (const auto &[number, rows] : ecoFamilies)
            read(
                number, rows, [&](TagWriter &out, const OldRow &row) { writeOldRow(out, row, version, row.id.ident); });
        for (const auto &[number, rows] : families) {
            read(number, rows, [&](TagWriter &out, const OldPlainRow &row) {
                if (row.className)
                    out.WriteString(row.className);
                else
                    out.WriteInteger(row.id.group), out.WriteInteger(row.id.ident);
                writeOldPlainRow(out, row, version, project.periods().lastIndex());
            });
        }
        project.ParseFamilies();
    });
}
