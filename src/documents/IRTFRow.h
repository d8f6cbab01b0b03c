#pragma once

#include "IRTFCell.h"

class IRTFRow : public QSharedData {
public:
    virtual ~IRTFRow() = default;

    virtual int GetCellCount() const = 0;
    virtual Ref<IRTFCell> GetCell(int index) const = 0; // null: there is none
};
