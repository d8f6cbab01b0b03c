#pragma once

#include "Reads.h"

#include "model/families/Family.h"
#include "model/rows/ReadWatch.h"

// While it lives, it collects what the evaluation of a family reads although the table of reads does not say so. Such a
// family keeps old values after an edit.
class ReadCheck final : public ReadWatch {
public:
    explicit ReadCheck(const TFamily &evaluated);
    ~ReadCheck() override;
    ReadCheck(const ReadCheck &) = delete;
    ReadCheck &operator=(const ReadCheck &) = delete;

    void noteRead(const TVyrItem &row, int period, int column) override;
    void noteStore(const TVyrItem &row) override;

    static std::set<QString> &unlisted(); // of all evaluations so far

private:
    const TFamily &m_evaluated;
    std::vector<const Read *> m_listed;
    using Place = std::pair<int, ItemId>; // family and row
    std::set<std::pair<Place, int>> m_missing; // with the column
    std::set<Place> m_stored; // in other families: what an evaluation works out itself is no source of it
    ReadWatch *const m_before;
};
