#pragma once

#include "TableSpec.h"

// One line of a table: the row of the variant that it shows. It is empty once that row has ended.
class TReflector final : public RowObserver {
public:
    TReflector(TVyrItem &row, const RowRule &rule, int depth, bool hasBox) : m_row(&row), m_rule(&rule), m_depth(depth), m_hasBox(hasBox) { row.attach(*this); }
    ~TReflector() override
    {
        if (m_row)
            m_row->detach(*this);
    }
    TReflector(const TReflector &) = delete;
    TReflector &operator=(const TReflector &) = delete;

    TVyrItem *row() const { return m_row; }
    const RowRule &rule() const { return *m_rule; }
    int depth() const { return m_depth; } // below the rows with which the table begins
    bool hasBox() const { return m_hasBox; }

    void rowEnds() override { m_row = nullptr; }

private:
    TVyrItem *m_row;
    const RowRule *m_rule;
    int m_depth;
    bool m_hasBox;
};
