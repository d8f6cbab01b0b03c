#pragma once

#include "ui/views/ViewButtons.h"

// The layouts on which the economic windows stand. Each answers a whole table, which the window then adjusts:
// `root` stands above the rows as their total, under `total` or else its own name; its children are the rows, in an
// outline; the menu copies and clears values. An empty `nameCaption` keeps the usual one.

void dropCommand(TableSpec &table, const ViewButton &command); // from its menu

// One sum in each period.
TableSpec oneColumn(TVyrItem &root, const QString &nameCaption = {}, const QString &total = {});

// Sum, quantity and price in each period; the family's active factor is worked out from the other two.
TableSpec threeFactors(TVyrItem &root, const QString &nameCaption = {}, const QString &total = {});

// Quantities in their units; a group shows them only while its rows share a unit.
TableSpec quantities(TVyrItem &root, const QString &nameCaption, const QString &total, std::vector<SubColumn> columns);

// The values at the start of planning, side by side.
TableSpec openingValues(
    TVyrItem &root, const QString &nameCaption, const QString &total, std::vector<SubColumn> columns);

// Amounts of one row, a line for each, under the row's name. Lines are money.
struct CodeLine {
    QString caption;
    RowInt code;
    bool editable = false;
};
TableSpec itemCodes(TVyrItem &item, const std::vector<CodeLine> &lines, const std::optional<CodeLine> &total = {});

// Parts of tables

void setCodes(std::vector<SubColumn> &columns, const std::vector<RowInt> &codes); // from the left
void showQuantityOnly(TableSpec &table, int enteredIn); // of three factors: that window has the cells for it
SubColumn quantityColumn(const QString &caption, RowInt code); // filled in rows that have a common unit
RowRule totalLine(TVyrItem &row, const QString &caption = {}); // for head and foot

// Two lines below the table: the stock of the current row at the start and at the end of each period.
// The codes are one for each column of a period, Cell::Name where it stays empty. Negative stocks are red.
struct StockBand {
    std::vector<int> opening, closing;
    RowBool editable = never; // an opening stock, asked with the period at whose end it is kept
    int enteredIn = 0; // the window that has the opening stock of a plan
};
void addStockBand(TableSpec &table, const StockBand &band);

// An export gives each row a block of lines: its opening stock, the columns of the table and its closing stock.
struct ExportedBlock {
    int stock; // its value code
    RowBool listed, hasStock = listed;
    bool closes = true; // else without the closing stock
};
void exportColumnsAsLines(TableSpec &table, const ExportedBlock &block);

// In a fact variant stocks either follow from the movements all the time, or are typed and worked out on request.
struct StockSwitch {
    char option; // on: all the time
    QString text; // of its command
    std::function<TVyrItem &(TVyrItem &current)> scope = {}; // what the button works out; else the current row
};
void addStockSwitch(TableSpec &table, const TProject &project, const StockSwitch &stocks);
