#pragma once

#include <QStringList>
#include <QVariant>

#include <vector>

// A table as the data files hold it: texts under named columns.
struct TextTable {
    QStringList columns;
    std::vector<QStringList> rows; // row.value(column): a line may be short
    QStringList types = {}; // of the columns of a fixed-width table

    // Code page 1251, TAB between the values, one record a line, the columns' names in the first.
    static TextTable read(const QString &path); // throws Error
    void write(const QString &path) const; // throws Error; the old file stays

    // No separators: a schema beside the file tells the columns' widths and types, such as CHAR or LONGINT.
    struct Field {
        QString type;
        int width;
    };
    static TextTable readFixedWidth(const QString &path); // throws Error
    // Throws Error, also for a value that is too long.
    void writeFixedWidth(const QString &path, const std::vector<Field> &fields) const;

    // A cell by the type of its column: text, number, truth, date or time. Null where it is empty or can't be read.
    QVariant value(std::size_t row, int column) const;
    static QString textOf(const QVariant &value); // as a cell holds it

    int column(QStringView name) const; // case-insensitive; -1: not found
};
