#pragma once

#include "IRTFCell.h"

class IRTFRow : public IRTFObject {
public:
    virtual int GetCellCount() const = 0;
    virtual Ref<IRTFCell> GetCell(int index) const = 0; // null: there is none
};
