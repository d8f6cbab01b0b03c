#pragma once

#include "base/files/TagWriter.h"
#include "base/periods/DayNumber.h"

#include <QString>

#include <cstring>

// The head of a variant as each version of the program wrote it. Its periods are the quarters from 2004 on.
struct OldHead {
    int version = 32;
    bool isFact = false;
    int planKind = 2; // as stored
    int currency = 810;
    QDate toTime = QDate(2005, 1, 1);
    int entType = 1;
    QString options = QStringLiteral("Z");
    int costSharing = 2, entryOfWages = 1;

    bool since(int v) const { return version >= v; }

    QByteArray bytes() const
    {
        TagWriter w;
        if (since(2)) {
            for (char letter : {'T', 'E', 'S', 'K'})
                w.writeRaw(letter);
            w.writeRaw(std::int32_t(version));
        }
        if (since(19))
            w.WriteInteger(7);
        if (since(10))
            w.writeRaw(DayNumber::fromDate(QDate(2010, 1, 1)));
        w.WriteInteger(0), w.WriteBoolean(true), w.WriteBoolean(true);
        w.WriteInteger(entType), w.WriteInteger(5), w.WriteInteger(42);
        w.WriteString(u"Завод"), w.WriteString(u"План"), w.WriteBoolean(isFact);
        w.WriteInteger(2), w.WriteFloat(DayNumber::fromDate(QDate(2004, 4, 1))),
            w.WriteFloat(DayNumber::fromDate(toTime));
        if (!since(15))
            w.WriteBoolean(true);
        if (since(28))
            w.WriteInteger(entType);
        if (since(15))
            w.WriteInteger(planKind);
        if (since(15) && !since(26) && planKind != 0)
            w.WriteInteger(99);
        w.WriteFloat(1000), w.WriteInteger(17), w.WriteInteger(3), w.WriteInteger(currency);
        if (!since(15))
            w.WriteInteger(99), w.WriteBoolean(true);
        w.WriteInteger(entryOfWages);
        if (!since(12))
            w.WriteInteger(99);
        w.WriteString(u"Тысячи"), w.WriteString(u"7701"), w.WriteString(u"0123");
        w.WriteString(since(25) ? u"7701001" : u"61110"); // KPP in place of a code that went
        if (!since(25))
            w.WriteInteger(99);
        if (since(27))
            w.WriteString(u"1027"), w.WriteFloat(DayNumber::fromDate(QDate(2001, 1, 1)));
        if (since(10))
            w.WriteString(options);
        if (since(11))
            w.WriteInteger(16), w.WriteInteger(65);
        if (since(17))
            w.WriteString(u"Частная"), w.WriteString(u"ООО");
        if (since(15))
            w.WriteInteger(8), w.WriteString(u"15.11");
        if (since(21)) {
            QByteArray record(since(25) ? 1416 : 1336, '\0');
            const std::int32_t head[] = {1, std::int32_t(record.size())};
            std::memcpy(record.data(), head, sizeof head);
            std::memcpy(record.data() + 1304, "45", 2);
            w.writeRaw(record.constData(), std::size_t(record.size()));
        }
        w.WriteInteger(since(9) ? costSharing : 77);
        if (since(10))
            w.WriteFloat(DayNumber::fromDate(QDate(2003, 1, 1)));
        if (since(18))
            w.WriteString(u"Заметки");
        if (since(15))
            w.WriteInteger(0);
        return w.bytes();
    }
};
