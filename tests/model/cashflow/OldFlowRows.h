#pragma once

#include "base/files/TagWriter.h"
#include "base/money/Fixed.h"
#include "model/names/Families.h"
#include "model/names/RowKey.h"

#include <vector>

// A row of a file before version 31, with the same amount in each period.
struct OldFlowRow {
    ItemId id;
    int amount, parent = 0, flags = 0;
    QByteArray className = "TInpFactFlowItem";
};

inline void writeListHead(TagWriter &writer)
{
    writer.WriteInteger(0);
    writer.WriteBoolean(false);
    writer.WriteBoolean(true);
}

inline QByteArray oldFlowFamily(int version, int periods, const std::vector<OldFlowRow> &rows)
{
    TagWriter writer;
    writeListHead(writer);
    writer.WriteInteger(Family::CashFlow);
    if (version >= 16) {
        writer.WriteInteger(1);
        writer.WriteBoolean(true);
    }
    writer.WriteInteger(int(rows.size()));
    writer.WriteListBegin();
    int order = 100;
    for (const OldFlowRow &row : rows) {
        writer.WriteString(row.className);
        const int columns = row.className == "TOneDataItem" ? 1 : 2;
        writeListHead(writer);
        for (int number : {int(row.id.group), int(row.id.ident), int(row.id.group), row.parent, ++order, row.flags})
            writer.WriteInteger(number);
        if (version >= 27)
            writer.WriteInteger(columns);
        for (int cell = 0; cell < columns * (periods + 1); ++cell)
            writer.writeRaw(Fixed::whole(cell > 0 && cell <= periods ? row.amount : 0));
        writer.WriteString(u"Статья");
        writer.WriteInteger(0); // help topic
        if (columns == 1)
            continue;
        writer.WriteInteger(1); // counts from the start of the year
        for (double date : {0.0, 0.0})
            writer.WriteFloat(date);
        for (int period : {0, periods})
            writer.WriteInteger(period);
    }
    writer.WriteListEnd();
    return writer.bytes();
}
