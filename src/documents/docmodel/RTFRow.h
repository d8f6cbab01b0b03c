#pragma once

#include "RTFCell.h"

#include "documents/IRTFRow.h"

class TRTFTable;

class TRTFRow final : public Formatted<IRTFRow> {
public:
    TRTFRow(TRTFTable &ownTable, int ownIndex, const Shared<FontFormat> &ownFont) :
        Formatted(ownFont), table(&ownTable), index(ownIndex)
    {
    }
    ~TRTFRow() override;

    void setCellCount(int count); // cells that stay keep their place
    int GetCellCount() const override { return int(m_cells.size()); }
    Ref<IRTFCell> GetCell(int column) const override;
    TRTFCell &cell(int column) const { return *m_cells[std::size_t(column)]; }

    TRTFTable *table;
    const int index;

private:
    std::vector<Ref<TRTFCell>> m_cells;
};
