#pragma once

#include "VyrItem.h"

// Points to a row of the variant, and to nothing once that row has ended.
class RowPointer final : public RowObserver {
public:
    RowPointer(TVyrItem *row = nullptr) { point(row); }
    ~RowPointer() override { point(nullptr); }
    RowPointer(const RowPointer &) = delete;
    RowPointer &operator=(const RowPointer &) = delete;

    void point(TVyrItem *row)
    {
        if (m_row)
            m_row->detach(*this);
        m_row = row;
        if (m_row)
            m_row->attach(*this);
    }
    operator TVyrItem *() const { return m_row; }
    TVyrItem *operator->() const { return m_row; }

    void rowEnds() override { m_row = nullptr; }

private:
    TVyrItem *m_row = nullptr;
};
