#pragma once

#include "GridSource.h"

// The row that was typed last: where that began and where the user has gone since. So the next new row can begin in the
// column that he means. Where Enter and Tab lead behind a number doesn't count.
class RowEntry {
public:
    explicit RowEntry(const GridSource &source) : m_source(source) { }

    int row() const { return m_from ? m_from->row : -1; }
    // The leftmost column typed into there, or the cursor's if it stands further left. That of the cursor too, once the
    // user has gone to another column elsewhere.
    int start(int cursor) const { return m_from ? m_start : cursor; }
    // Where the numbers of the total end that is being divided; -1 once the user has left the column where he does so.
    int lastDivided() const { return m_from ? m_lastDivided : -1; }
    // By a click or a key; the way back to the number just typed is no choice.
    bool isChosen(int column) const { return column == m_chosen; }

    void typed(GridCell cell);
    void beginPart(GridCell cell, int lastDivided); // a new row; its entry starts with what is typed there first
    void moved(GridCell before, GridCell now);
    void went(GridCell before, GridCell now); // by a key that ended no number
    void chose(GridCell cell); // by a click, or such a key
    void followRow(); // the table was listed anew
    void forget() { m_from.reset(); }

private:
    bool dividesOn(int column) const { return lastDivided() >= 0 && column == m_start; }

    const GridSource &m_source;
    std::optional<GridCell> m_from; // where the typing began
    CellFinder m_find;
    int m_start = 0, m_typed = -1, m_chosen = -1, m_lastDivided = -1; // columns
};
