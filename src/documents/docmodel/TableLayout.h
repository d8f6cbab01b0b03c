#pragma once

#include "TextRun.h"

#include "documents/IRTFTable.h"

#include <vector>

// The layout of a table, shared by all formats: its parts, column widths and the boxes of each row. It does not change
// the table and stores nothing per cell.

// Widths of the four border lines, in twips.
struct Borders {
    int top, left, bottom, right;
};

// A cell's merging, alignment and borders after the table's automatic rules are applied.
struct CellLayout {
    IRTFCell::Merge vMerge, hMerge;
    IRTFAlignment::Alignment alignment;
    int level;
    Borders borders;
};

// A cell, or a group of merged ones.
struct TableBox {
    int columns = 1, rows = 1;
    int width = 0;
    bool continued = false; // the lower part of a box that began in a row above: without text
    Borders borders = {};
    IRTFAlignment::Alignment alignment = IRTFAlignment::Left;
    IRTFCell::VAlign vAlign = IRTFCell::Top;
    int indent = 0, level = 0; // of the text: twips and outline levels
    int rightIndent = 0, firstIndent = 0, spaceBefore = 0, spaceAfter = 0;
    quint32 shading = 0;
    bool verticalText = false, keepNext = false;
    int fontSize = 0; // of the cell itself: without text it decides how high the row is
    TextRuns runs = {};

    int indentWithLevels() const { return indent + level * 8 * (runs.isEmpty() ? 0 : runs[0].font.size); }
};

class TableLayout {
public:
    struct Column {
        int index, width;
    };
    struct Part {
        std::vector<Column> columns;
        QString caption = {}; // above a part that continues a numbered table
        bool onNewPage = false; // a long table's next parts

        int width() const;
    };

    explicit TableLayout(const IRTFTable &table);

    const std::vector<Part> &parts() const { return m_parts; }
    Part whole() const; // the unsplit table
    std::vector<TableBox> boxes(int row, const Part &part) const; // none: all its cells are merged with the row above
    CellLayout look(const IRTFCell &cell, int row, int column) const;

    bool isEmpty() const { return m_rows == 0 || m_widths.empty(); }
    int rowCount() const { return m_rows; }
    int headerRows() const { return m_headerRows; }

private:
    std::vector<std::vector<int>> split() const;
    std::vector<int> widths(const std::vector<int> &firstPart) const;
    int share(int column) const;
    bool isPeriod(int column) const
    {
        return column >= m_fixed + m_leading && column < m_fixed + m_leading + m_periods * m_subCols;
    }
    IRTFCell::Merge vMerge(const IRTFCell &cell, int row, int column) const;
    IRTFCell::Merge hMerge(const IRTFCell &cell, int row, int column) const;
    bool isContinued(int row, int column) const;
    bool isMergedAway(int row, const Part &part) const;
    void addRuns(TableBox &box, int row, int column) const;
    void takeFormat(TableBox &box, const IRTFCell &cell) const;
    void mergeDownwards(TableBox &box, int row, int column, const Part &part) const;

    const IRTFTable &m_table;
    const IRTFAlignment::Unit m_unit;
    const int m_fixed, m_leading, m_periods, m_subCols, m_trailing, m_headerRows, m_bodyEnd, m_rows;
    const bool m_autoHMerge, m_autoVMerge, m_formatFirstCol, m_framed, m_bare;
    std::vector<int> m_widths;
    std::vector<Part> m_parts;
};
