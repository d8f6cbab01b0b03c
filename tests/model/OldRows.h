#pragma once

#include "model/rows/EcoLetters.h"
#include "model/variant/Project.h"

#include <gtest/gtest.h>

#include <QScopedValueRollback>

#include <map>

// Economic rows as older versions of the program wrote them, for a variant of one period.

struct OldRow {
    const char *className;
    ItemId id, parent;
    EcoSet flags = {};
    int sum = 0;
    int columns = 0; // 0: as its class name suggests
    std::function<void(TagWriter &)> more = {}; // what its class adds to the head
    std::map<int, int> others = {}; // the values of further columns
    std::map<int, int> opening = {}; // those of period 0, by column
};

// The flag word of the files before version 16.
inline std::uint32_t oldFlagWord(std::uint32_t word)
{
    std::uint32_t old = 0;
    for (int bit = 0; bit < 32; ++bit)
        old |= (ConvertOldItemFlags(1u << bit) & word) != 0 ? 1u << bit : 0;
    return old;
}

inline void writeOldRow(TagWriter &out, const OldRow &row, int version, int order)
{
    const bool hasTriple = row.className == std::string_view("TEcoItem");
    const int columns = row.columns > 0 ? row.columns : hasTriple ? 3 : 1;
    out.WriteString(row.className);
    out.WriteInteger(0), out.WriteBoolean(false), out.WriteBoolean(false);
    for (int number : {int(row.id.group), int(row.id.ident), int(row.parent.group), int(row.parent.ident), order})
        out.WriteInteger(number);
    out.WriteInteger(std::int32_t(version < 16 ? oldFlagWord(row.flags.word()) : row.flags.word()));
    if (version >= 27)
        out.WriteInteger(columns);
    std::map<int, int> opening = row.opening, values = row.others;
    values[0] = row.sum;
    for (int column = 0; column < columns; ++column)
        out.writeRaw(Fixed::whole(opening[column])), out.writeRaw(Fixed::whole(values[column]));
    out.WriteString(u"Статья"), out.WriteInteger(0);
    if (version >= 26)
        out.WriteString(EcoFlagsToLetters(row.flags));
    out.WriteInteger(0), out.WriteInteger(0), out.WriteInteger(0);
    if (version >= 11 || (hasTriple && version >= 8))
        out.WriteString(u"Код");
    if (version >= 23 && version < 26)
        out.WriteString(EcoFlagsToLetters(row.flags));
    if (row.more)
        row.more(out);
}

using OldFamilies = std::map<int, std::vector<OldRow>>;

// They take the place of the variant's families of these numbers.
inline void readOldFamilies(TProject &project, int version, const OldFamilies &families)
{
    qputenv("TARVIK_DATA", TEMPLATES "/.."); // which have the rows that came later
    project.bulk([&] {
        const QScopedValueRollback opened(project.formatVersion, version);
        for (const auto &[number, rows] : families) {
            TagWriter out;
            out.WriteInteger(1);
            out.WriteListBegin();
            for (int order = 0; const OldRow &row : rows)
                writeOldRow(out, row, version, ++order);
            out.WriteListEnd();
            TagReader reader(out.bytes());
            project.family(number)->LoadTailFromStream(reader);
            EXPECT_EQ(reader.left(), 0);
        }
        project.ParseFamilies();
    });
}
