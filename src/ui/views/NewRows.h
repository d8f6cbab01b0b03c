#pragma once

#include "TableModel.h"

// The row that a new one follows or divides, and the other one that may be meant; mostly both are the current row.
struct RowsBeforeNew {
    TVyrItem *first, *other;
};

// Where a row goes that is added while one types, and in which column its entry begins. Users do so without looking:
// - Behind a number that Enter or Tab has ended, a row goes beside the one just filled, though the cursor has gone on.
//   Once the parts of a line make up its number, the next row divides that of the line on which the cursor stands.
// - The first row below a line gets its numbers. They are divided where they stand, or in the cell to which the user
//   has gone. Further rows begin in the same column, until two or more make up what the line held, or the user goes on
//   in another column of that line.
// - All others begin in the column where the row before them was typed. If that has a number further left, it was only
//   corrected, and they begin with the first column; but who fills a column downwards stays in it.
// - In facts, and in plans with "↓" or "↵", a row begins in the period that is being entered. In other plans it begins
//   in the first one, unless the user has gone to a later period of a line that is empty before it.
class NewRows {
public:
    explicit NewRows(const TableModel &table) : m_table(table) { }

    // What the user does in the grid
    void typed(GridCell cell);
    void went(GridCell from, GridCell to);

    using Test = std::function<bool(TVyrItem &)>;
    // `left` is the cell whose number Enter or Tab has just ended. Only users' own rows can be followed then.
    RowsBeforeNew rowsBefore(
        GridCell cursor, std::optional<GridCell> left, const Test &canFollow, const Test &canDivide) const;
    GridCell begin(const TVyrItem &row, After after); // a row that is listed

private:
    struct Place {
        RowPointer row;
        int column = 0;

        void set(TVyrItem *newRow, int newColumn)
        {
            row.point(newRow);
            column = newColumn;
        }
    };

    Fixed numberAt(const TVyrItem &row, int column) const;
    bool holdsNumber(const TVyrItem &row, int from, int end) const; // that can be typed, or adds up such ones
    bool isDivided() const;
    int placeOf(const TVyrItem &row) const;
    std::optional<int> columnToDivide(const TVyrItem &row, int place, After after);
    int usualColumn(const TVyrItem &row, int place, After after) const;

    const TableModel &m_table;
    Place m_typed; // where the typing of the last row began
    Place m_gone; // in the column that the user has chosen since
    Place m_divided; // the line whose number is being divided
    Fixed m_held; // by that line
    bool m_isList = false; // the user had chosen no column before he typed there
    int m_detail = 0; // the line of the row that was typed into, where it has several
};
