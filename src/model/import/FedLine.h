#pragma once

#include "base/money/Fixed.h"

#include <QDate>
#include <QStringList>
#include <QVarLengthArray>

#include <climits>
#include <optional>

// The faults of single lines, in the order in which the import met them.
class ImportProtocol {
public:
    static constexpr int MostEntries = 10000; // further ones are only counted

    void AddError(const QString &text, int lineNumber); // 0: the text names its line itself
    int ErrorCount() const { return m_count; }
    QStringList Errors() const;

private:
    QStringList m_errors;
    int m_count = 0;
};

// A line of a data file, trimmed.
struct SourceLine {
    QStringView text;
    int number; // from 1
};

// A line split into its fields, which are counted from 0. It logs its faults with its number.
class FedLine {
public:
    static constexpr int AnyNumber = INT_MAX; // of fields

    FedLine(SourceLine source, ImportProtocol &protocol);

    int FieldCount() const { return int(m_fields.size()); }
    bool given(int field) const { return field < FieldCount() && !m_fields[field].isEmpty(); }
    QString text(int field) const; // empty if it is not given
    std::optional<int> integer(int field) const;
    Fixed amount(int field, long double scale = 1) const; // 0 if it is not given; an unreadable one is logged, too

    // These log what is wrong.
    bool hasFields(int least, int most) const;
    bool require(int field, QStringView complaint) const;
    bool hasCode() const { return require(0, u"Не задан код статьи"); }

    void log(QStringView complaint) const;
    void logUnknown(const QString &code) const;

private:
    QVarLengthArray<QStringView, 5> m_fields;
    int m_number;
    ImportProtocol *m_protocol;
};

QStringView trimFedText(QStringView text); // of blanks, tabs and form feeds
QString storableText(QStringView text); // with "?" for what the file of a variant can't hold

// The last "." or "," is the decimal point, unless it occurs twice; the others and blanks group the thousands.
std::optional<Fixed> ParseFEDNumber(QStringView text, long double scale = 1);

// dd.mm.yyyy. From the 28th on it answers the next day, so that the end of a period reads as the start of the next.
QDate ParseFEDDate(QStringView text);
