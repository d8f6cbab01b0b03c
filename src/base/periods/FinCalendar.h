#pragma once

#include "base/files/IntegerList.h"

#include <QDate>

// The days from which the editions of the statement forms apply.
class TFinCalendar {
public:
    int Count() const { return m_dates.Count(); }
    QDate GetDate(int index) const;
    int IndexOfDate(QDate date) const; // the entry that covers the day; -1: it lies before the first
    int GetValue(QDate date) const; // of that entry; throws EOutOfRange if there is no entry, or it has none

    void Add(QDate start); // after those that are there
    TIntegerList Values; // one for each entry; not stored

    void LoadFromStream(TagReader &reader);
    void SaveToStream(TagWriter &writer) const { m_dates.SaveToStream(writer); }

private:
    TIntegerList m_dates; // day numbers
};
